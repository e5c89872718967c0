#pragma once
#include "base/Context.h"
#include "controller/transaction/requirements/PurchaseVO.h"

class BlueprintVO;
class IPrototype;
class StarbaseModel;

// What things cost the player, and paying for them ahead of the server.
class Purchases : public Injectable {
public:
    void inject(Context& context) override;

    static Resources priceOf(const IPrototype& item, const std::string& baseID = "");  // the current base, if none
    PurchaseVO checkCost(const IPrototype& item) const;
    void withdraw(const PurchaseVO& purchase, int purchaseType);  // PurchaseTypeEnum
    void refund(const IPrototype& item, bool premium = false);    // to the base, or what it costs at once to the wallet

    // Premium currency.
    static int getHardCurrencyCostFromSeconds(double seconds);
    int getHardCurrencyCostFromResource(int amount, std::string_view currency) const;
    int getBlueprintHardCurrencyCost(const BlueprintVO& blueprint, int parts) const;

private:
    StarbaseModel* _starbaseModel = nullptr;
};
