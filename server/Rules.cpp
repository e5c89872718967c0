#include "server/Rules.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Numbers.h"
#include "controller/command/Bindings.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/starbase/TradeRouteVO.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "util/StatCalcUtil.h"

namespace {

constexpr double COLLECTING = 60'000;  // milliseconds between two collections

PrototypeModel& makeTables(Context& context) {
    bindModels(context);
    return context.get<PrototypeModel>();
}

// The places where a captain's stock is kept.
struct Purse {
    explicit Purse(const Account& captain) : base(captain.base()), player(captain.player()) {}

    bool holds(const Stock& price) const {
        return base.credits >= price.credits && base.alloy >= price.alloy && base.energy >= price.energy &&
               base.synthetic >= price.synthetic && player.premium >= price.palladium;
    }
    void add(const Stock& stock, double sign) {
        auto change = [sign](unsigned& field, double amount) {
            field = unsigned(std::clamp(field + sign * std::floor(amount), 0.0, 4294967295.0));
        };
        change(base.credits, stock.credits);
        change(base.alloy, stock.alloy);
        change(base.energy, stock.energy);
        change(base.synthetic, stock.synthetic);
        change(player.premium, stock.palladium);
    }

    BaseData& base;
    BaselinePlayerData& player;
};

}  // namespace

Rules::Rules() : tables(makeTables(context)), bases(context.get<StarbaseModel>()) {
    for (const char* file : {"data/StoragePrototypes.txt", "data/Event_Castovar_01.txt"})
        tables.addPrototypeData(Value::parse(texts.file(file)));
}

void Rules::enter(const Account& captain) {
    const StarbaseBaselineResponse& all = *captain.property;
    for (const auto& base : all.bases) bases.importBaseData(*base, false);
    for (const auto& building : all.buildings) bases.importBuildingData(*building);
    for (const auto& buff : all.buffs) bases.importBuffData(*buff);
    for (const auto& research : all.research) bases.importResearchData(*research);
    for (const auto& route : all.tradeRoutes) bases.importTradeRouteData(*route);
}

BaseVO& Rules::base(const Account& captain) const {
    return *bases.getBaseByID(captain.base().id);
}

double Rules::constant(const std::string& key) const {
    return tables.getConstantPrototypeValueByName(key).number();
}

bool Rules::met(const Account& captain, const IPrototype& wanted) const {
    const BaseVO& own = base(captain);
    const std::string& itemClass = wanted.getUnsafeValue("requiredBuildingClass").text();
    if (!itemClass.empty()) {
        auto building = own.getBuildingByClass(itemClass, true);
        if (!building || building->level() < wanted.getUnsafeValue("requiredBuildingLevel").integer()) return false;
    }
    const std::string& research = wanted.getUnsafeValue("requiredResearch").text();
    return research.empty() ||
           std::ranges::any_of(own.research(), [&](auto& done) { return done->name() == research; });
}

Stock Rules::price(const Account& captain, const IPrototype& wanted) const {
    auto stat = [&](const char* name, double cost) {
        return std::max(0, toInt(StatCalcUtil::baseStatCalc(name, cost, "", captain.base().id)));
    };
    const Resources plain = wanted.costs();
    Stock price;
    price.credits = stat("creditsCost", plain.credits);
    price.alloy = stat("alloyCost", plain.alloy);
    price.energy = stat("energyCost", plain.energy);
    price.synthetic = stat("syntheticCost", plain.synthetic);
    return price;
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

void Rules::collect(Account& captain, double until) const {
    double hours = (until - captain.base().lastUpdateTimeUTCMillis) / HOUR;
    if (hours < COLLECTING / HOUR) return;
    captain.base().lastUpdateTimeUTCMillis = until;
    BaseVO& own = base(captain);
    own.updateResources();
    Stock income;
    income.credits = own.baseCreditIncome();
    income.alloy = income.energy = income.synthetic = own.baseResourceIncome();
    double credits = 0, goods = 0;
    for (const auto& route : own.tradeRoutes()) {
        if (route->end == 0) continue;
        const double share = constant("tradeRouteScalar") * route->productivity * (1 - route->payout);
        const double perHour = own.tradeRouteResourceIncome() * share;
        credits += own.tradeRouteCreditIncome() * route->creditScale() * share;
        income.alloy += perHour * route->alloyScale();
        income.energy += perHour * route->energyScale();
        income.synthetic += perHour * route->syntheticScale();
        goods += perHour * (route->alloyScale() + route->energyScale() + route->syntheticScale());
    }
    income.credits += credits;
    captain.addScore("CreditsTradeRoute", std::floor(credits * hours));
    captain.addScore("ResourcesTradeRoute", std::floor(goods * hours));
    for (auto one : Resources::ALL) income.*one *= hours;
    deposit(captain, income);
}

void Rules::deposit(Account& captain, const Stock& stock) const {
    Purse(captain).add(stock, 1);
    BaseVO& own = base(captain);
    own.updateResources();
    BaseData& kept = captain.base();
    kept.credits = std::min(kept.credits, unsigned(own.maxCredits()));
    for (unsigned* amount : {&kept.alloy, &kept.energy, &kept.synthetic})
        *amount = std::min(*amount, unsigned(own.maxResources()));
    captain.stockChanged();
}

bool Rules::pay(Account& captain, const TransactionRequest& request, const Stock& price, Stock& paid) const {
    collect(captain);
    Purse purse(captain);
    Stock due = price;
    if (request.purchaseType != PurchaseTypeEnum::NORMAL) {
        // Premium prices are the client's reckoning.
        double palladium = request.expectedCost.hardCurrencyCost;
        if (palladium < 0) return false;
        bool instant = request.purchaseType == PurchaseTypeEnum::INSTANT;
        if (instant) due = {};
        due.credits = std::min(due.credits, double(purse.base.credits));
        due.alloy = std::min(due.alloy, double(purse.base.alloy));
        due.energy = std::min(due.energy, double(purse.base.energy));
        due.synthetic = std::min(due.synthetic, double(purse.base.synthetic));
        due.palladium = palladium;
    }
    captain.stockChanged();  // also after a refusal: the client has taken the price off already
    if (!purse.holds(due)) return false;
    purse.add(due, -1);
    paid = due;
    return true;
}

bool Rules::payPalladium(Account& captain, double amount) const {
    captain.stockChanged();
    Stock price;
    price.palladium = amount;
    Purse purse(captain);
    if (!(amount >= 0) || !purse.holds(price)) return false;
    purse.add(price, -1);
    return true;
}
