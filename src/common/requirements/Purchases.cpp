/*
 * Turns an item's plain costs and build time into a PurchaseVO for one base, then takes or gives
 * back what it names. checkCost() compares the costs with the stock, the depot limits and the
 * wallet, and withdraw() later reads the same record, so the amounts charged are those that were
 * checked. Prices pass through StatCalcUtil::baseStatCalc() with the base, which is why most
 * functions need one. The static functions use only their arguments and global data, while the
 * others need inject() to have run, because they reach the current base through _starbaseModel.
 */
#include "requirements/Purchases.h"

#include <algorithm>
#include <cmath>

#include "enum/CurrencyEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "model/mission/BlueprintVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/Constant.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "util/StatCalcUtil.h"

namespace {

// What the depots of a base hold. Palladium is absent because it lies in the user's wallet and is
// handled apart from these loops.
constexpr const char* CURRENCIES[] = {CurrencyEnum::CREDIT, CurrencyEnum::ALLOY, CurrencyEnum::ENERGY,
                                      CurrencyEnum::SYNTHETIC};

int premiumPrice(double price, const BaseVO& base) {
    return toInt(StatCalcUtil::baseStatCalc(base, "hardCurrencyCost", price));
}

}  // namespace

void Purchases::inject(Context& context) {
    context.fill(_starbaseModel);
}

// Each currency has a stat name of its own, so the base can change one price and leave the others.
// A result below zero counts as zero.
Resources Purchases::priceOf(const IPrototype& item, const BaseVO& base) {
    auto stat = [&](const char* name, double cost) {
        return std::max(0, toInt(StatCalcUtil::baseStatCalc(base, name, cost)));
    };
    const Resources plain = item.costs();
    return {.credits = double(stat("creditsCost", plain.credits)),
            .alloy = double(stat("alloyCost", plain.alloy)),
            .energy = double(stat("energyCost", plain.energy)),
            .synthetic = double(stat("syntheticCost", plain.synthetic))};
}

PurchaseVO Purchases::checkCost(const IPrototype& item) const {
    return checkCost(item, item.buildTimeSeconds(), *_starbaseModel->currentBase());
}

// Time and resources are priced separately, then added. With a cost of 500 alloy and 300 in stock,
// 200 are missing: `premium` is the price of the time plus that of 200 alloy, and
// `resourcePremiumCost` is the latter alone.
PurchaseVO Purchases::checkCost(const IPrototype& item, int buildTimeSeconds, const BaseVO& base) {
    const Resources caps = base.caps();
    PurchaseVO purchase;
    purchase.costs = priceOf(item, base);
    purchase.seconds = buildTimeSeconds;
    purchase.premium = premiumPrice(getHardCurrencyCostFromSeconds(purchase.seconds), base);
    for (const char* currency : CURRENCIES) {
        const double held = base.getAmount(currency), cost = *purchase.costs.of(currency);
        const double missing = std::max(0.0, cost - held);
        *purchase.missing.of(currency) = missing;
        if (cost > held) purchase.canPurchase = false;
        // One currency over its limit is enough, however much of the others is held.
        if (cost > *caps.of(currency)) purchase.costExceedsMaxResources = true;
        // `premium` still holds only the price of the time here. The resources are added after the
        // loop, so this test gives the same answer for each currency.
        if (purchase.premium > 0)
            purchase.resourcePremiumCost += getHardCurrencyCostFromResource(toInt(missing), currency, base);
    }
    purchase.premium += purchase.resourcePremiumCost;
    const int wallet = int(currentUser().wallet.premium());
    purchase.canPurchaseWithPremium = purchase.premium <= wallet;
    purchase.canPurchaseResourcesWithPremium = purchase.resourcePremiumCost <= wallet;
    // Must follow the assignments above, which would set the flags again for a rich player.
    if (purchase.costExceedsMaxResources)
        purchase.canPurchase = purchase.canPurchaseWithPremium = purchase.canPurchaseResourcesWithPremium = false;
    return purchase;
}

// INSTANT takes palladium only and leaves the stock alone, NORMAL takes resources only, and
// GET_RESOURCES takes both: the stock as far as it goes, and palladium for the rest.
void Purchases::withdraw(const PurchaseVO& purchase, PurchaseTypeEnum purchaseType) {
    BaseVO& base = *_starbaseModel->currentBase();
    const bool buysRest = purchaseType == PurchaseTypeEnum::GET_RESOURCES;
    if (purchaseType == PurchaseTypeEnum::INSTANT || buysRest) {
        const int price = buysRest ? purchase.resourcePremiumCost : purchase.premium;
        currentUser().wallet.withdraw(unsigned(price), CurrencyEnum::PREMIUM);
    }
    if (purchaseType == PurchaseTypeEnum::NORMAL || buysRest)
        for (const char* currency : CURRENCIES) {
            const unsigned cost = unsigned(*purchase.costs.of(currency));
            // With GET_RESOURCES, a cost of 500 and 300 in stock, only 300 are taken, since
            // palladium has paid for the other 200.
            base.withdraw(buysRest ? std::min(cost, base.getAmount(currency)) : cost, currency);
        }
    base.updateResources();
}

void Purchases::refund(const IPrototype& item, bool premium) {
    const PurchaseVO purchase = checkCost(item);
    // Palladium goes back alone, as INSTANT takes no resources.
    if (premium) return currentUser().wallet.deposit(unsigned(purchase.premium), CurrencyEnum::PREMIUM);
    for (const char* currency : CURRENCIES)
        _starbaseModel->currentBase()->deposit(unsigned(*purchase.costs.of(currency)), currency);
}

// One palladium for each half hour that is begun, and at least one. The store sells speed-ups for less
// (pack/tables/store.txt), but the server refuses less than half of this price (isFair() in server/Rules.cpp).
int Purchases::getHardCurrencyCostFromSeconds(double seconds) {
    // 1800 seconds cost 1, 1801 cost 2, and 5400 cost 2 * 1.5 = 3. Zero and negative times fall
    // under the first case and cost 1.
    constexpr double HALF_HOUR = 1800, HOUR = 3600;
    if (seconds <= HALF_HOUR) return 1;
    if (seconds <= HOUR) return 2;
    return toInt(std::ceil(2 * (seconds / HOUR)));
}

int Purchases::getHardCurrencyCostFromResource(int amount, std::string_view currency) const {
    return getHardCurrencyCostFromResource(amount, currency, *_starbaseModel->currentBase());
}

// Measures the amount in halves of the base's income, rounded up. At an income of 1000 and a scale
// of 1, 1200 units are 1200 / 500 = 2.4, so 3 before the base's own price stat applies. Without
// income there is nothing to divide by, and the price is 0.
int Purchases::getHardCurrencyCostFromResource(int amount, std::string_view currency, const BaseVO& base) {
    if (amount <= 0) return 0;
    const bool credits = currency == CurrencyEnum::CREDIT;
    const double income = credits ? base.baseCreditIncome() : base.baseResourceIncome();
    const double scale = credits ? base.baseCreditPurchaseScale() : base.baseResourcePurchaseScale();
    return income > 0 ? premiumPrice(std::ceil(scale * amount / (income / 2)), base) : 0;
}

// If all missing parts are bought at once, each is cheaper.
int Purchases::getBlueprintHardCurrencyCost(const BlueprintVO& blueprint, int parts) {
    const double price = constant("blueprintPartsCost" + blueprint.getUnsafeValue("rarity").text());
    // The discount is taken off each part: at a price of 10, a discount of 2 and a scale of 1, the
    // last 5 parts cost 40 together, but 4 of those 5 cost 40 as well.
    const double discount = parts == blueprint.partsRemaining() ? constant("blueprintBulkDiscount") : 0;
    return price > 0 ? toInt(std::ceil(parts * (price - discount) * blueprint.costScale())) : 0;
}

int Purchases::getStoreItemCost(const IPrototype& item, const BaseVO& base) {
    return premiumPrice(item.getUnsafeValue("hardCurrencyCost").number(), base);
}

int Purchases::getStoreAmount(int percent, int capacity, int stored) {
    constexpr int WHOLE = 100;
    // Below 100 the stock isn't considered: 25 percent of 1000 is 250 even if only 100 still fit.
    // A depot filled beyond its capacity gives 0. The product is computed as double so that a
    // large capacity can't overflow an int.
    return percent >= WHOLE ? std::max(0, capacity - stored) : int(double(capacity) * percent / WHOLE);
}
