/*
 * Turns the player's actions at the base, in the docks, in missions and in the store into
 * requests, and pairs these with an Order that holds what the answer will need. Work whose price
 * comes from Purchases goes through buy(), which withdraws the price and fills in the expected
 * cost. Orders that aren't tracked go through send(), which states at most a palladium price. Both
 * end in addTransaction(), which a few functions call directly. Functions that change a model
 * themselves save the old state in the order's undo function first. These functions hold shared
 * pointers or copies, since they may run long after the caller has returned.
 */
#include <algorithm>

#include "base/Numbers.h"
#include "controller/transaction/BuildingSite.h"
#include "controller/transaction/TransactionController.h"
#include "enum/CurrencyEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "event/TransactionEvent.h"
#include "model/Transition.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/ShipVO.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/Constant.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/starbase/TradeRouteVO.h"
#include "requirements/Purchases.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "util/StringUtil.h"

// The functions of TransactionController that send a request each.

namespace {

// A double, so that a duration in seconds is multiplied in floating point before toInt() makes it
// a whole number: 90 seconds become 90000.
constexpr double MILLISECONDS = 1000;

// Lists the owner's slots in the order of its "slots" value, including the empty ones. A slot that
// `modules` lacks and one that it maps to null both get the name "". With the slots a and b and a
// module X for b, the result is {a, ""}, {b, "X"}. Entries of `modules` for slots that the owner
// doesn't have are left out.
std::vector<ModuleSlot> slotsOf(const IPrototype& owner, const SlotModules& modules) {
    std::vector<ModuleSlot> slots;
    for (const Value& slot : owner.getUnsafeValue("slots").list()) {
        auto module = modules.find(slot.text());
        slots.push_back({slot.text(), module == modules.end() || !module->second ? "" : module->second->name()});
    }
    return slots;
}

}  // namespace

// The price is whatever checkCost() finds for the item at this moment, so callers must finish all
// changes that influence it before they call. They needn't fill in the purchase type or the
// expected cost. The order is taken by value, as the amount paid is added to it here.
void TransactionController::buy(TransactionRequest& request, const IPrototype& item, PurchaseTypeEnum purchaseType,
                                Order order) {
    const PurchaseVO purchase = _purchases->checkCost(item);
    // This must read the stock before withdraw() lowers it, because the amount paid is limited by
    // what the base had at the time of the purchase.
    order.paid = purchase.costs.upTo(_starbaseModel->currentBase()->stock());
    _purchases->withdraw(purchase, purchaseType);
    // from now on, the stock doesn't show what comes back: later income would be taken for a refund
    _awaitedRefunds.clear();
    const bool instant = purchaseType == PurchaseTypeEnum::INSTANT;
    request.purchaseType = purchaseType;
    auto& cost = request.expectedCost;
    // Work of 90 seconds is stated as 90000, but as 0 if it's bought instantly. The four resource
    // costs below are stated in full for every purchase type.
    cost.time_cost_milliseconds = instant ? 0 : toInt(purchase.seconds * MILLISECONDS);
    cost.alloyCost = purchase.costs.alloy;
    cost.creditsCost = purchase.costs.credits;
    cost.energyCost = purchase.costs.energy;
    cost.syntheticCost = purchase.costs.synthetic;
    // Palladium is stated for two purchase types: an instant purchase costs the premium price, and
    // GET_RESOURCES costs the price of the resources. With another type, the field keeps the value
    // that the request came with.
    if (instant) cost.hardCurrencyCost = purchase.premium;
    if (purchaseType == PurchaseTypeEnum::GET_RESOURCES) cost.hardCurrencyCost = purchase.resourcePremiumCost;
    addTransaction(request, std::move(order));
}

// The request names only the prototype and the place. The building's own id goes into the order,
// so that the order can be matched with this record. The place must be set in the record before
// the call.
void TransactionController::starbaseBuild(const std::shared_ptr<BuildingVO>& building, PurchaseTypeEnum purchaseType) {
    StarbaseBuildNewBuildingRequest request;
    request.buildingPrototype = building->name();
    request.locationX = building->baseX;
    request.locationY = building->baseY;
    const bool instant = purchaseType == PurchaseTypeEnum::INSTANT;
    buy(request, *building, purchaseType, {.type = TransactionEvent::STARBASE_BUILDING_BUILD, .id = building->id});
    building->buildState = instant ? StarbaseBuildStateEnum::DONE : StarbaseBuildStateEnum::BUILDING;
}

void TransactionController::starbaseUpgradeBuilding(const std::shared_ptr<BuildingVO>& building,
                                                    const PrototypeVOPtr& next, PurchaseTypeEnum purchaseType) {
    // The price is that of `next`, the prototype after the upgrade, while the order and the
    // request name the existing building by its id.
    StarbaseUpgradeBuildingRequest request;
    request.buildingPersistence = building->id;
    buy(request, *next, purchaseType,
        {.type = TransactionEvent::STARBASE_BUILDING_UPGRADE,
         .id = building->id,
         .item = next,
         .undo = [building, before = building->prototype()] { building->setPrototype(before); }});
    // Until timed work is done, the building keeps its old prototype and only its state shows the
    // upgrade. An instant purchase changes the prototype right away. The undo function has saved
    // the old one by then, as its capture was evaluated when the order was made.
    const bool instant = purchaseType == PurchaseTypeEnum::INSTANT;
    building->buildState = instant ? StarbaseBuildStateEnum::DONE : StarbaseBuildStateEnum::UPGRADING;
    if (instant) building->setPrototype(next);
}

// `modules` is a copy, as the caller's own list may change while the order is sent.
void TransactionController::starbaseRefitBuilding(const std::shared_ptr<BuildingVO>& building, SlotModules modules,
                                                  PurchaseTypeEnum purchaseType) {
    // insert() skips keys that exist already, so the caller's choice wins and only the slots that
    // he didn't name are filled in. If the building has X in a and Y in b, and `modules` maps a to
    // null, the result is a: null, b: Y. Slot a is thus emptied and b is kept.
    modules.insert(building->modules().begin(), building->modules().end());
    StarbaseRefitBuildingRequest request;
    request.buildingPersistence = building->id;
    request.modules = slotsOf(*building, modules);
    // The order of steps matters: calculateCosts() works from the refit modules, and buy() then
    // reads the price that it has set. If either step came later, the player would be charged for
    // a different set of modules.
    building->setRefitModules(modules);
    building->calculateCosts();  // the modules determine the price
    buy(request, *building, purchaseType,
        {.type = TransactionEvent::STARBASE_REFIT_BUILDING,
         .id = building->id,
         .undo = [building, before = building->modules()] { building->setModules(before); }});
    // Only an instant refit installs the modules here. The undo function has already copied the
    // former ones, as the order was made before this line.
    if (purchaseType == PurchaseTypeEnum::INSTANT) building->setModules(modules);
}

void TransactionController::starbaseStartResearch(const std::shared_ptr<IPrototype>& research,
                                                  PurchaseTypeEnum purchaseType) {
    // The order keeps the id of the base that is current now, as the player may be looking at
    // another base when the answer arrives.
    StarbaseResearchRequest request;
    request.researchPrototype = research->name();
    buy(request, *research, purchaseType,
        {.type = TransactionEvent::STARBASE_RESEARCH, .baseID = _starbaseModel->currentBaseID(), .item = research});
}

void TransactionController::dockBuildShip(const ShipVO& ship, PurchaseTypeEnum purchaseType) {
    StarbaseBuildShipRequest request;
    request.shipPrototype = ship.name();
    // All slots of the ship are sent, with "" for those that stay empty.
    request.modules = slotsOf(ship, ship.modules());
    buy(request, ship, purchaseType, {.type = TransactionEvent::STARBASE_BUILD_SHIP, .id = ship.id});
}

void TransactionController::dockRefitShip(const ShipVO& ship, PurchaseTypeEnum purchaseType) {
    StarbaseRefitShipRequest request;
    request.shipPersistence = ship.id;
    request.shipName = StringUtil::escapeHTML(ship.refitShipName);  // other clients may show it as markup
    // Unlike a new ship, a refit sends just the slots that refitModules() holds. A null module is
    // sent as "", which marks the slot as empty.
    for (const auto& [slot, module] : ship.refitModules())
        request.modules.push_back({slot, module ? module->name() : ""});
    buy(request, ship, purchaseType, {.type = TransactionEvent::STARBASE_REFIT_SHIP, .id = ship.id});
}

void TransactionController::dockRecycleShip(const ShipVO& ship) {
    StarbaseRecycleShipRequest request;
    request.shipPersistence = ship.id;
    addTransaction(request, {.type = TransactionEvent::STARBASE_RECYCLE_SHIP, .id = ship.id});
}

// The ships' health rises while the repair runs. undo() restores that of before, or of a record that came later.
void TransactionController::dockRepairShip(FleetVO& fleet, PurchaseTypeEnum purchaseType) {
    StarbaseRepairFleetRequest request;
    request.fleetId = fleet.id;
    // The present health must be stored before the purchase, since an instant repair changes it
    // below. Places in the fleet without a ship are null and are skipped here and in the undo
    // function.
    for (const auto& ship : fleet.ships())
        if (ship) ship->storedHealth = ship->currentHealth();
    buy(request, fleet, purchaseType,
        {.type = TransactionEvent::STARBASE_REPAIR_FLEET, .id = fleet.id, .undo = [=, this, fleet = shared(fleet)] {
             // The ships and their stored health are read when this runs, not when the order is
             // made. The fleet's stats are derived from its ships, so they are updated after the
             // loop and before the model is told.
             for (const auto& ship : fleet->ships())
                 if (ship) ship->setCurrentHealth(ship->storedHealth);
             fleet->updateFleetStats();
             _fleetModel->updateFleet(fleet.get());
         }});
    // A timed repair changes no health here; only an instant one is completed at once.
    if (purchaseType == PurchaseTypeEnum::INSTANT) _fleetModel->repairFleet(&fleet, true);
}

void TransactionController::buyBlueprintTransaction(const BlueprintVO& blueprint, int parts,
                                                    std::function<void(bool sold)> answered) {
    // Nothing is withdrawn here and no model is changed, so the order needs no undo function. The
    // palladium price is merely stated, and `answered` tells the caller whether the sale went
    // through.
    StarbaseBuyoutBlueprintRequest request;
    request.blueprintPersistence = blueprint.id;
    request.partsPurchased = parts;
    send(request, {.type = TransactionEvent::STARBASE_BLUEPRINT_PURCHASE, .answered = std::move(answered)},
         _purchases->getBlueprintHardCurrencyCost(blueprint, parts));
}

void TransactionController::starbaseMoveBuilding(const std::shared_ptr<BuildingVO>& building, int previousX,
                                                 int previousY) {
    StarbaseMoveBuildingRequest request;
    request.buildingKey = building->id;
    request.locationX = building->baseX;
    request.locationY = building->baseY;
    // The record already has the new place, so the old one can't be read from it and must come
    // from the caller. The lambda copies both coordinates and the shared pointer, which keeps the
    // building alive until the answer.
    send(request, {.type = TransactionEvent::STARBASE_BUILDING_MOVE, .id = building->id, .undo = [=, this] {
                       _buildingSite->move(*building, previousX, previousY);
                   }});
}

void TransactionController::starbaseRecycleBuilding(const std::shared_ptr<BuildingVO>& building) {
    StarbaseRecycleBuildingRequest request;
    request.buildingPersistence = building->id;
    // The building leaves the site before the request is sent. The undo function holds the same
    // object and adds it again, so that other holders of the pointer still see the right record.
    _buildingSite->remove(building->id);
    addTransaction(request, {.type = TransactionEvent::STARBASE_BUILDING_RECYCLE,
                             .id = building->id,
                             .undo = [=, this] { _buildingSite->add(building); }});
}

void TransactionController::starbaseRepairBuildings(PurchaseTypeEnum purchaseType) {
    // This doesn't go through buy(): no price is worked out or withdrawn, and the request carries
    // the purchase type alone. It names no building, because the repair concerns the whole base.
    StarbaseRepairBaseRequest request;
    request.purchaseType = purchaseType;
    send(request, {.type = TransactionEvent::STARBASE_REPAIR_BASE});
}

void TransactionController::dockUpdateFleet(FleetVO& fleet, const FleetVO::Ships& ships) {
    StarbaseUpdateFleetRequest request;
    request.fleetId = fleet.id;
    // An empty place is sent as "" instead of being skipped, since a ship's position in the list
    // is its place in the fleet.
    for (const auto& ship : ships) request.ships.push_back(ship ? ship->id : "");
    // Both lambdas copy the fleet's present ships, so they must be made before setShips() replaces
    // them.
    Order order{.type = TransactionEvent::STARBASE_UPDATE_FLEET, .id = fleet.id};
    order.undo = [this, fleet = shared(fleet), before = fleet.ships()] { _fleetModel->setShips(*fleet, before); };
    // Records that were sent before the server knew of the change still name the old places.
    order.answered = [ships, before = fleet.ships()](bool granted) {
        // Only ships that have left the fleet lose their stored slot, and only if the server
        // agrees. If the fleet changes from A, B to A, C, then B's slot is cleared and A's is
        // kept. With the old slot, B could be put back into the fleet that it has just left.
        for (const auto& ship : before)
            if (granted && ship && std::ranges::find(ships, ship) == ships.end()) ship->storedSlot = {};
    };
    _fleetModel->setShips(fleet, ships);
    send(request, std::move(order));
}

void TransactionController::dockChangeFleetName(FleetVO& fleet, const std::string& newName) {
    StarbaseRenameFleetRequest request;
    request.fleetId = fleet.id;
    // Only the request gets the escaped name. The local fleet is given the name as the player
    // typed it.
    request.newName = StringUtil::escapeHTML(newName);
    Order order{.type = TransactionEvent::STARBASE_RENAME_FLEET, .id = fleet.id};
    // The old name is copied before renameFleet() overwrites it in the next step.
    order.undo = [this, fleet = shared(fleet), before = fleet.name()] { _fleetModel->renameFleet(*fleet, before); };
    _fleetModel->renameFleet(fleet, newName);
    send(request, std::move(order));
}

// The fleets' states aren't changed here, so there is nothing to take back. The order has no id,
// as one request can name several fleets.
void TransactionController::dockLaunchFleet(const std::vector<std::string>& fleetIDs) {
    StarbaseLaunchFleetRequest request;
    request.fleets = fleetIDs;
    send(request, {.type = TransactionEvent::STARBASE_LAUNCH_FLEET});
}

void TransactionController::dockRecallFleet(FleetVO& fleet) {
    StarbaseRecallFleetRequest request;
    request.fleet = fleet.id;
    // The fleet shows as docking before the server has answered. The undo function sets it to OUT
    // rather than to a saved state, so call this only for a fleet that is out.
    fleet.state = FleetStateEnum::DOCKING;
    addTransaction(
        request,
        {.type = TransactionEvent::STARBASE_RECALL_FLEET, .id = fleet.id, .undo = [this, fleet = shared(fleet)] {
             // An order may be taken back after the fleet has arrived. Without this check, a fleet
             // at home would be shown as out again.
             if (fleet->sector().empty()) return;  // the fleet is home already
             fleet->state = FleetStateEnum::OUT;
             _fleetModel->updateFleet(fleet.get());
         }});
    _fleetModel->updateFleet(&fleet);
}

void TransactionController::requestContract(StarbaseNegotiateContractRequest& request,
                                            std::function<void(bool signs)> answered) {
    request.accepted = true;
    // The caller has filled in the rest of the request, and its corporation is used to find the
    // route. There may be no such route; the order then carries null.
    const auto route = _starbaseModel->getTradeRouteByCorporation(request.factionPrototype);
    if (route) route->rejected = false;  // this was the answer to an earlier offer
    send(request, {.type = TransactionEvent::STARBASE_NEGOTIATE_CONTRACT_REQUEST,
                   .route = route,
                   .answered = std::move(answered)});
}

void TransactionController::cancelContract(const std::string& tradeRouteID) {
    StarbaseCancelContractRequest request;
    request.tradeRoutePersistence = tradeRouteID;
    send(request, {.type = TransactionEvent::STARBASE_CANCEL_CONTRACT_REQUEST, .id = tradeRouteID});
}

// Players without a wallet are led to the page on which they can connect one.
void TransactionController::mintNFTTransaction(int tokenType, int tokenAmount, const std::string& tokenPrototype) {
    // Without a wallet key, the function ends here and no request is sent.
    if (currentUser().playerWalletKey.empty()) return ExternalInterfaceAPI::openWallet();
    StarbaseMintNFTRequest request;
    request.tokenType = tokenType;
    request.tokenAmount = tokenAmount;
    request.tokenPrototype = tokenPrototype;
    send(request, {.type = TransactionEvent::STARBASE_MINT_NFT});
}

void TransactionController::completeBlueprintResearchTransaction(const BlueprintVO& blueprint) {
    StarbaseCompleteBlueprintResearchRequest request;
    request.blueprintPersistence = blueprint.id;
    // This has the same transaction type as the purchase of blueprint parts, but it states a price
    // of 0 and passes no `answered` function. Code that looks at the type alone can't tell the two
    // apart.
    send(request, {.type = TransactionEvent::STARBASE_BLUEPRINT_PURCHASE});
}

void TransactionController::instancedMissionStart(const std::string& missionID) {
    StarbaseInstancedMissionStartRequest request;
    request.instancedMissionID = missionID;
    // No model changes here. If the order is taken back, only the transition has to be told to
    // stay.
    send(request,
         {.type = TransactionEvent::STARBASE_INSTANCED_MISSION_START, .undo = [this] { _transition->stay(); }});
}

// The progress is sent as the caller gives it, and the mission's record isn't touched.
void TransactionController::missionStepRequest(const std::string& missionPrototype, int progress) {
    StarbaseMissionStepRequest request;
    request.missionPrototype = missionPrototype;
    request.progress = progress;
    send(request, {.type = TransactionEvent::STARBASE_MISSION_STEP});
}

void TransactionController::missionAccept(const std::shared_ptr<MissionVO>& mission) {
    StarbaseMissionAcceptRequest request;
    request.missionPersistence = mission->id;
    mission->accepted = true;
    // The flag is set before sending, so the mission counts as accepted while the answer is open.
    // The captured pointer lets undo clear the flag on the same record.
    send(request, {.type = TransactionEvent::STARBASE_MISSION_ACCEPT, .id = mission->id, .undo = [mission] {
                       mission->accepted = false;
                   }});
}

void TransactionController::missionAcceptRewards(const std::shared_ptr<MissionVO>& mission) {
    StarbaseMissionAcceptRewardsRequest request;
    request.missionPersistence = mission->id;
    // The same function marks the reward as accepted and, with false, takes that back. Both calls
    // must therefore be given the same mission.
    _missionModel->missionRewardAccepted(*mission, true);
    send(request, {.type = TransactionEvent::STARBASE_MISSION_ACCEPT_REWARD, .id = mission->id, .undo = [=, this] {
                       _missionModel->missionRewardAccepted(*mission, false);
                   }});
}

void TransactionController::send(TransactionRequest& request, Order order, int price) {
    // This overwrites any palladium cost that the caller has put into the request, so the price
    // must be passed as the argument. Other fields of the expected cost, such as the time, are
    // kept.
    request.expectedCost.hardCurrencyCost = price;
    addTransaction(request, std::move(order), false);
}

void TransactionController::buyResourceTransaction(const std::shared_ptr<IPrototype>& resource, int percent, int price,
                                                   bool centerSpaceBase) {
    StarbaseBuyResourceRequest request;
    request.centerSpaceBase = centerSpaceBase;
    // The server is told the type of the resource and a percentage, not an amount. The price is
    // stated but not withdrawn here.
    request.resource = resource->getUnsafeValue("resourceType").text();
    request.percent = percent;
    send(request, {.type = TransactionEvent::STARBASE_BUY_RESOURCES, .item = resource}, price);
}

// Unlike the store's other items, a buff is paid before the server answers, as its effect is visible at once.
void TransactionController::buyStoreItemTransaction(const std::shared_ptr<IPrototype>& buff,
                                                    const std::string& clientID, int price, bool centerSpaceBase) {
    // If the wallet can't pay, nothing is sent. The price must not be negative, as the conversion
    // to unsigned would turn -1 into 4294967295.
    if (!currentUser().wallet.withdraw(unsigned(price), CurrencyEnum::PREMIUM)) return;
    StarbaseBuyStoreItemRequest request;
    request.centerSpaceBase = centerSpaceBase;
    request.buffPrototype = buff->name();
    // For a buff, the build time is stated as the expected duration. send() leaves this field
    // alone.
    request.expectedCost.time_cost_milliseconds = toInt(buff->buildTimeSeconds() * MILLISECONDS);
    send(request, {.type = TransactionEvent::STARBASE_BUY_STORE_ITEM, .id = clientID, .item = buff}, price);
}

void TransactionController::buyOtherStoreItemTransaction(const std::shared_ptr<IPrototype>& item, int amount,
                                                         const std::string& clientID, int price, bool centerSpaceBase) {
    StarbaseBuyOtherStoreItemRequest request;
    request.centerSpaceBase = centerSpaceBase;
    request.storeItemPrototype = item->name();
    request.itemType = item->getUnsafeValue("resourceType").text();
    request.itemAmount = amount;
    // The order keeps the client's id and the item, so that the answer can be matched with what
    // was bought. No palladium is withdrawn at this point.
    send(request, {.type = TransactionEvent::STARBASE_BUY_OTHER_STORE_ITEM, .id = clientID, .item = item}, price);
}

void TransactionController::starbaseRenamePlayer(const std::string& newName) {
    StarbaseRenamePlayerRequest request;
    request.newName = newName;
    // The price comes from the game's constants, not from the caller, and is only stated in the
    // request.
    send(request, {.type = TransactionEvent::STARBASE_RENAME_PLAYER}, toInt(constant("playerRenamePrice")));
}

void TransactionController::starbaseRelocateStarbase(const std::string& targetPlayer) {
    StarbaseMoveStarbaseRequest request;
    request.targetPlayer = targetPlayer;
    send(request, {.type = TransactionEvent::STARBASE_RELOCATE_STARBASE}, toInt(constant("playerRenamePrice")));
}

void TransactionController::starbaseRelocateStarbaseToTransgate(const std::string& targetSector,
                                                                const std::string& targetTransgate) {
    // The target is a place, not a player, so this is a request of its own. Its order has the same
    // type as a move to another player.
    StarbaseMoveStarbaseToTransgateRequest request;
    request.targetSector = targetSector;
    request.targetTransgate = targetTransgate;
    send(request, {.type = TransactionEvent::STARBASE_RELOCATE_STARBASE}, toInt(constant("playerRenamePrice")));
}

void TransactionController::starbasePurchaseReroll(const std::string& battleKey, const std::string& blueprint,
                                                   std::function<void(bool granted)> answered) {
    StarbaseRerollBlueprintReceivedRequest request;
    request.battleKey = battleKey;
    Order order{
        .type = TransactionEvent::STARBASE_REROLL_RECIEVED_BLUEPRINT, .id = battleKey, .answered = std::move(answered)};
    // The blueprint must be looked up before it is removed below, or there would be nothing to
    // give back. If the player doesn't have it, the order gets no undo function and a refusal
    // changes nothing.
    if (auto owned = _blueprintModel->getBlueprintByName(blueprint))
        order.undo = [=, this] { _blueprintModel->giveBack(owned); };
    _blueprintModel->removeBlueprintByName(blueprint);
    send(request, std::move(order), toInt(constant("rerollItemPrice")));
}

void TransactionController::starbasePurchaseDeepScan(const std::string& battleKey,
                                                     std::function<void(bool granted)> answered) {
    // Unlike a reroll, a scan takes no blueprint from the player, so it needs no undo function.
    // The caller learns the result through `answered`.
    StarbaseRerollBlueprintChanceRequest request;
    request.battleKey = battleKey;
    send(request, {.type = TransactionEvent::STARBASE_REROLL_BLUEPRINT_CHANCE, .answered = std::move(answered)},
         toInt(constant("rerollLootPrice")));
}
