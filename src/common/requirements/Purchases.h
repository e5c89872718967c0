#pragma once
#include "base/Clock.h"
#include "base/Context.h"
#include "requirements/PurchaseVO.h"

class BaseVO;
class BlueprintVO;
class IPrototype;
class StarbaseModel;
enum class PurchaseTypeEnum : int;

// Computes prices, and withdraws them before the server has answered. The functions without a base are for the client's
// current base.
class Purchases : public Injectable {
public:
    void inject(Context& context) override;

    static Resources priceOf(const IPrototype& item, const BaseVO& base);
    static PurchaseVO checkCost(const IPrototype& item, int buildTimeSeconds, const BaseVO& base);
    PurchaseVO checkCost(const IPrototype& item) const;
    void withdraw(const PurchaseVO& purchase, PurchaseTypeEnum purchaseType);
    // Pays back the resources or, if `premium`, the palladium price for having the item at once.
    void refund(const IPrototype& item, bool premium = false);

    // Prices in palladium.
    static int getHardCurrencyCostFromSeconds(double seconds);
    static int getHardCurrencyCostFromResource(int amount, std::string_view currency, const BaseVO& base);
    int getHardCurrencyCostFromResource(int amount, std::string_view currency) const;
    static int getBlueprintHardCurrencyCost(const BlueprintVO& blueprint, int parts);
    static int getStoreItemCost(const IPrototype& item, const BaseVO& base);

    static constexpr double FREE_TIME = millis(5min);  // the last milliseconds of each work, which the store gives free
    // The amount that the store sells as `percent` of a depot's capacity; 100 stands for as much as still fits.
    static int getStoreAmount(int percent, int capacity, int stored);

private:
    StarbaseModel* _starbaseModel = nullptr;
};
