/*
 * Fills a server baseline with the records of one captain and hands it to the client's own
 * controller, so that tests can check the models that result. The constructor puts in a player and
 * his base, and the methods after it append buildings, buffs, trade routes, fleets and ships. The
 * models see none of this until apply() is called, and a further apply() sends the earlier records
 * again. The accessors at the end take their models from the same context that apply() uses.
 */
#include "tests/model/Captain.h"

#include "controller/EventController.h"
#include "controller/ServerController.h"
#include "controller/StarbaseBaselineController.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/fleet/FleetModel.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/MissionModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionModel.h"

namespace {

// The id ends in the record's index, so the first ship is 7.base1.ship0 and the second
// 7.base1.ship1. The returned reference stays valid when the vector grows, because the vector
// holds shared pointers and not the records themselves.
template <class T>
T& add(std::vector<std::shared_ptr<T>>& records, const std::string& kind) {
    records.push_back(make<T>());
    records.back()->id = "7.base1." + kind + std::to_string(records.size() - 1);
    return *records.back();
}

}  // namespace

Captain::Captain(const std::string& language) : GameData(language) {
    auto player = make<BaselinePlayerData>();
    player->id = "7";
    player->name = "Harrow";
    player->faction = "VUR";
    player->homeBase = "7.base1";
    player->xp = 100000;
    player->premium = 50;
    baseline.players = {player};
    auto base = make<BaseData>();
    base->id = "7.base1";
    base->stock.alloy = 4000000;
    base->stock.credits = 500;
    base->bubbleTimeRemaining = 5000;
    baseline.bases = {base};
}

BuildingData& Captain::building(const std::string& type, int x, int y) {
    BuildingData& data = add(baseline.buildings, "building");
    data.baseID = "7.base1";
    data.type = type;
    data.baseX = x;
    data.baseY = y;
    data.currentHealth = 1;
    data.buildState = StarbaseBuildStateEnum::DONE;
    return data;
}

// Replaces the id that add() made, so two buffs added with the default id share it.
void Captain::buff(const std::string& prototype, const std::string& id) {
    BuffData& data = add(baseline.buffs, "buff");
    data.id = id;
    data.baseID = "7.base1";
    data.prototype = prototype;
    data.timeRemaining = 5000;
}

TradeRouteData& Captain::route(const std::string& corporation) {
    TradeRouteData& data = add(baseline.tradeRoutes, "route");
    data.baseID = "7.base1";
    data.factionPrototype = corporation;
    return data;
}

FleetData& Captain::fleet(const std::string& name) {
    FleetData& data = add(baseline.fleets, "fleet");
    data.name = name;
    data.starbaseID = "7.base1";
    return data;
}

// The fleet is given by the id of its record, such as 7.base1.fleet0, and not by its name. An
// empty id leaves the ship without a fleet.
ShipData& Captain::ship(const std::string& hull, std::vector<ModuleSlot> modules, const std::string& fleet, int slot) {
    ShipData& data = add(baseline.ships, "ship");
    data.prototype = hull;
    data.modules = std::move(modules);
    data.fleetOwner = fleet;
    data.positionIndex = slot;
    data.currentHealth = 1;
    data.buildState = StarbaseBuildStateEnum::DONE;
    return data;
}

void Captain::apply() {
    context.get<StarbaseBaselineController>().handleStarbaseBaselineResponse(baseline);
}

StarbaseModel& Captain::model() {
    return context.get<StarbaseModel>();
}

BaseVO& Captain::base() {
    return *model().currentBase();
}

FleetModel& Captain::fleets() {
    return context.get<FleetModel>();
}

PrototypeModel& Captain::prototypes() {
    return context.get<PrototypeModel>();
}
