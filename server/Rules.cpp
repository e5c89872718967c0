#include "server/Rules.h"

#include <algorithm>
#include <array>
#include <utility>

#include "base/Clock.h"
#include "base/Numbers.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/asset/AssetRecords.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "requirements/Purchases.h"
#include "requirements/Requirements.h"
#include "server/Events.h"
#include "server/Trade.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "util/StatCalcUtil.h"

namespace {

PrototypeModel& makeTables(Context& context) {
    context.single<AssetRecords>();
    context.single<PrototypeModel>();
    context.single<StarbaseModel>();
    return context.get<PrototypeModel>();
}

// Where a captain's money is kept: palladium with the player, all else with the base.
struct Purse {
    explicit Purse(const Account& captain) : stock(captain.base().stock), player(captain.player()) {}

    // Negative prices are refused: paying one would bring a gain.
    bool holds(const Stock& price) const {
        auto covers = [](double held, double amount) { return amount >= 0 && held >= amount; };
        return std::ranges::all_of(Resources::ALL, [&](auto one) { return covers(stock.*one, price.*one); }) &&
               covers(player.premium, price.palladium);
    }
    void add(const Stock& more, double sign) {
        auto changed = [sign](double held, double amount) {
            return std::clamp(held + sign * std::floor(amount), 0.0, 4294967295.0);
        };
        for (auto one : Resources::ALL) stock.*one = changed(stock.*one, more.*one);
        player.premium = unsigned(changed(player.premium, more.palladium));
    }

    Resources& stock;
    BaselinePlayerData& player;
};

// Whether the palladium that a request offers is enough for something that costs `price` now. Clients compute these
// prices when they send the request: until it arrives, income, buffs and the end of an action may change the price. So
// half of the price is enough.
bool isFair(const TransactionRequest& request, double price) {
    constexpr double LEAST = 0.5;
    return request.expectedCost.hardCurrencyCost >= LEAST * price;
}

}  // namespace

Rules::Rules() : texts(GameTables::game()), tables(makeTables(context)), bases(context.get<StarbaseModel>()) {
    static const Value all = Value::parse(texts.file("data/StoragePrototypes.txt"));
    static const Value events = Value::parse(texts.file("data/Event_Castovar_01.txt"));
    tables.addPrototypeData(all);
    tables.addPrototypeData(events);
}

void Rules::enter(const Account& captain) {
    for (const auto& base : captain.property->bases) bases.importBaseWithoutTrade(*base);
    captain.learnAll();
}

BaseVO& Rules::base(const Account& captain) const {
    return *bases.getBaseByID(captain.base().id);
}

double Rules::constant(const std::string& key) const {
    return tables.getConstantPrototypeValueByName(key).number();
}

bool Rules::met(const Account& captain, const IPrototype& wanted) const {
    const std::string& research = wanted.getUnsafeValue("requiredResearch").text();
    const std::string& plan = wanted.getUnsafeValue("requiredBlueprint").text();
    const auto blueprint = captain.blueprint(plan);
    const bool isComplete =
        blueprint && blueprint->partsCollected >= tables.getBlueprintPrototype(plan)->getValue("parts").integer();
    const bool isForeign = std::ranges::any_of(std::array{"faction", "requiredFaction"}, [&](const char* field) {
        const std::string& people = wanted.getUnsafeValue(field).text();
        return !people.empty() && people != captain.player().faction;
    });
    return !isForeign && (research.empty() || captain.knows(research)) && (plan.empty() || isComplete) &&
           Requirements::hasBuilding(base(captain), wanted);
}

bool Rules::known(const Account& captain, const IPrototype& carrier, const std::vector<ModuleSlot>& wanted,
                  const std::vector<ModuleSlot>& fitted) const {
    const Value::List& slots = carrier.getUnsafeValue("slots").list();
    std::vector<ModuleSlot> result = fitted, changes = wanted;
    fit(result, changes);
    return std::ranges::all_of(wanted, [&](const ModuleSlot& slot) {
        if (std::ranges::count(wanted, slot.slot, &ModuleSlot::slot) > 1) return false;
        const bool stays = std::ranges::any_of(
            fitted, [&](const ModuleSlot& one) { return one.slot == slot.slot && one.module == slot.module; });
        if (stays) return true;
        if (std::ranges::none_of(slots, [&](const Value& own) { return own.text() == slot.slot; })) return false;
        if (slot.module.empty()) return true;
        PrototypeList others;
        for (const ModuleSlot& other : result)
            if (other.slot != slot.slot) others.push_back(tables.getWeaponPrototype(other.module));
        const auto module = tables.getWeaponPrototype(slot.module);
        const std::string& kind = tables.getSlotPrototype(slot.slot)->getValue("slotType").text();
        return std::ranges::count(tables.getModulesBySlotType(kind), module) && met(captain, *module) &&
               Requirements::fitsBeside(*module, others);
    });
}

Stock Rules::price(const Account& captain, const IPrototype& wanted) const {
    return {Purchases::priceOf(wanted, base(captain))};
}

void Rules::rate(Account& captain) const {
    constexpr int EACH_LEVEL = 3;
    int levels = 0;
    for (const auto& building : captain.property->buildings)
        if (building->buildState != StarbaseBuildStateEnum::BUILDING)
            levels += tables.getBuildingPrototype(building->type)->getValue("level").integer();
    captain.base().baseRating = EACH_LEVEL * levels;
    captain.stockChanged();
}

void Rules::collect(Account& captain) const {
    collect(captain, Clock::epoch());
}

// An event's bonus applies to income during the event only: so the time is split where events begin and end.
void Rules::collect(Account& captain, double until, double apart) const {
    const Events events(*this);
    double& since = captain.base().lastUpdateTimeUTCMillis;
    if (until - since >= apart) {
        while (since < until) {
            events.celebrate(captain, events.at(since));
            const double end = std::min(until, events.change(since));
            earn(captain, (end - since) / HOUR);
            since = end;
        }
    }
    deliver(captain, *this, until);
    events.celebrate(captain, events.at(until));
}

void Rules::earn(Account& captain, double hours) const {
    const BaseVO& own = base(captain);
    const double credits = own.baseCreditIncome() * hours, goods = own.baseResourceIncome() * hours;
    Stock income{captain.fractions};
    income += {credits, goods, goods, goods};
    for (auto one : Resources::ALL) captain.fractions.*one = income.*one - std::floor(income.*one);
    Purse(captain).add(income, 1);
    captain.base().stock = captain.base().stock.upTo(own.caps());
    captain.stockChanged();
    unload(captain);
}

void Rules::unload(Account& captain) const {
    const bool waits = std::ranges::any_of(Resources::ALL, [&](auto one) { return captain.owed.*one > 0; });
    if (waits) deposit(captain, {std::exchange(captain.owed, {})});
}

void Rules::deposit(Account& captain, const Stock& stock) const {
    Purse(captain).add(stock, 1);
    Resources& kept = captain.base().stock;
    const Resources caps = base(captain).caps();
    for (auto one : Resources::ALL) captain.owed.*one += std::max(0.0, kept.*one - caps.*one);
    kept = kept.upTo(caps);
    captain.stockChanged();
}

bool Rules::pay(Account& captain, const TransactionRequest& request, const Stock& price, Stock& paid) const {
    collect(captain);
    Purse purse(captain);
    Stock due = price;
    const Resources caps = base(captain).caps();
    const bool fits = std::ranges::all_of(Resources::ALL, [&](auto one) { return price.*one <= caps.*one; });
    const bool instant = request.purchaseType == PurchaseTypeEnum::INSTANT;
    // Income may have arrived since the client offered to buy missing resources: if none is missing now, no palladium
    // is taken.
    const bool lacksResources = request.purchaseType == PurchaseTypeEnum::GET_RESOURCES && !purse.holds(price);
    if (instant || lacksResources) {
        const double palladium = request.expectedCost.hardCurrencyCost;
        due = {instant ? Resources() : due.upTo(purse.stock), palladium};
    }
    // Prices above the depots' capacity can't be paid, not even with palladium, except for fleet repairs and building
    // refits that are to be done at once.
    constexpr int OF_HIS_OWN[] = {RequestEnum::STARBASE_REPAIR_FLEET, RequestEnum::STARBASE_REFIT_BUILDING};
    const bool possible = fits || (instant && std::ranges::count(OF_HIS_OWN, request.header));
    captain.stockChanged();  // also if the payment is refused: the client has subtracted the price already
    if (!possible || !purse.holds(due)) return false;
    purse.add(due, -1);
    paid = due;
    unload(captain);
    return true;
}

// Without a build time there is nothing to speed up: the normal price applies if the captain can afford it, whatever
// the purchase type.
bool Rules::pay(Account& captain, TransactionRequest& request, const IPrototype& wanted, int seconds,
                Stock& paid) const {
    collect(captain);
    const Stock due = price(captain, wanted);
    if (!seconds && Purse(captain).holds(due)) request.purchaseType = PurchaseTypeEnum::NORMAL;
    if (request.purchaseType != PurchaseTypeEnum::NORMAL) {
        bases.importBaseWithoutTrade(captain.base());  // the price depends on the resources that are missing
        const PurchaseVO purchase = Purchases::checkCost(wanted, seconds, base(captain));
        const bool instant = request.purchaseType == PurchaseTypeEnum::INSTANT;
        if (!isFair(request, instant ? purchase.premium : purchase.resourcePremiumCost)) return false;
    }
    return pay(captain, request, due, paid);
}

bool Rules::payPalladium(Account& captain, double amount) const {
    captain.stockChanged();
    Stock price;
    price.palladium = amount;
    Purse purse(captain);
    if (!purse.holds(price)) return false;
    purse.add(price, -1);
    return true;
}

bool Rules::payOffer(Account& captain, const TransactionRequest& request, double price) const {
    return isFair(request, price) && payPalladium(captain, request.expectedCost.hardCurrencyCost);
}
