#include "controller/StarbaseBaselineController.h"

#include <algorithm>

#include "Place.h"
#include "base/Log.h"
#include "controller/EventController.h"
#include "controller/ServerController.h"
#include "controller/SettingsController.h"
#include "controller/fte/FTEController.h"
#include "controller/transaction/BuildingSite.h"
#include "controller/transaction/TransactionController.h"
#include "enum/CurrencyEnum.h"
#include "event/TransactionEvent.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/mission/MissionModel.h"
#include "model/motd/MotDDailyRewardModel.h"
#include "model/player/ClientID.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuffVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionModel.h"
#include "service/server/incoming/StarbaseBaselineResponse.h"

namespace {

const Logger logger("StarbaseBaselineController");

// Calls `import` for each record. If a record causes an error, the others are still imported.
template <class T, class Import>
void each(const std::vector<std::shared_ptr<T>>& records, Import import) {
    for (const auto& record : records) {
        try {
            import(*record);
        } catch (const std::exception& error) {
            logger.error("{} is left out: {}", record->id, error.what());
        }
    }
}

}  // namespace

void StarbaseBaselineController::inject(Context& context) {
    context.fill(_battleModel, _blueprintModel, _buildingSite, _dailyRewardModel, _eventController, _fteController,
                 _fleetModel, _missionModel, _prototypeModel, _sectorModel, _serverController, _settingsController,
                 _starbaseModel, _transactionController, _transactionModel);
}

void StarbaseBaselineController::init() {
    _serverController->receive<StarbaseBaselineResponse>(
        on<&StarbaseBaselineController::handleStarbaseBaselineResponse>(this));
}

void StarbaseBaselineController::handleStarbaseBaselineResponse(StarbaseBaselineResponse& baseline) {
    logger.debug(
        "Received StarbaseBaselineResponse [bases: {0}, buildings: {1}, fleets: {2}, ships: {3}, isUpdate: {4}, "
        "reason: {5}]",
        baseline.bases.size(), baseline.buildings.size(), baseline.fleets.size(), baseline.ships.size(),
        baseline.update, baseline.updateReason);
    if (!baseline.update) _transactionController->beginSession();
    _starbaseModel->setBaseDirty();
    if (!baseline.update) _prototypeModel->setSplits(baseline.activeSplitPrototypes);

    each(baseline.players, [&](auto& player) { importPlayer(player, baseline.update); });
    if (baseline.has(StarbaseBaselineResponse::BASELINE_PLAYER))
        currentUser().playerWalletKey = baseline.playerWalletKey;
    if (baseline.has(StarbaseBaselineResponse::BASELINE_OFFER)) currentUser().setOffers(baseline.offers);

    each(baseline.bases, [&](auto& base) {
        currentUser().setBaseRating(base.baseRating);
        _starbaseModel->importBaseData(base);
    });
    showSector();
    if (!baseline.update) removeMissing(baseline);
    each(baseline.buildings, [&](auto& building) { importBuilding(building); });
    if (!baseline.update) _buildingSite->showAll();
    each(baseline.buffs, [&](auto& buff) { _starbaseModel->importBuffData(buff); });
    each(baseline.blueprints, [&](auto& blueprint) { importBlueprint(blueprint, baseline.update); });
    each(baseline.missions, [&](auto& mission) { _missionModel->importMissionData(mission); });
    each(baseline.research, [&](auto& research) { _starbaseModel->importResearchData(research); });
    if (!baseline.update && baseline.has(StarbaseBaselineResponse::BASELINE_RESEARCH))
        _starbaseModel->addBeginnerResearch(_prototypeModel->getResearchPrototypes());
    each(baseline.tradeRoutes, [&](auto& route) { _starbaseModel->importTradeRouteData(route); });
    importFleets(baseline);
    if (!baseline.update) _eventController->addEvents(baseline.nowMillis);
    if (!baseline.update && baseline.has(StarbaseBaselineResponse::BASELINE_SETTING))
        _settingsController->setSettings(baseline.clientSettings());
    if (_starbaseModel->currentBase()) _starbaseModel->currentBase()->updateResources();
    _transactionModel->dataImported();
    const auto mission = _missionModel->currentMission();
    if (mission && !baseline.missions.empty()) _fteController->checkMissionRequired(*mission);
}

// The base may be moved while the player sees it. SectorModel must change, too, as it decides which chat room he joins.
void StarbaseBaselineController::showSector() const {
    const auto base = _starbaseModel->currentBase();
    const bool moved = isInStarbase() && base && base->sector && base->sectorID() != _sectorModel->sectorID();
    if (moved) _sectorModel->updateSector(*base->sector);
}

// Redraws the building if its level or module has changed: the record may arrive before or after the message that ends
// the work.
void StarbaseBaselineController::importBuilding(const BuildingData& data) {
    if (_transactionModel->ordered(TransactionEvent::STARBASE_BUILDING_RECYCLE, data.id)) return;
    using Look = std::pair<PrototypeVOPtr, PrototypeVOPtr>;
    auto look = [&] {
        auto building = _starbaseModel->findBuilding(data.id);
        return building ? Look{building->prototype(), building->firstModule()} : Look{};
    };
    const Look before = look();
    _starbaseModel->importBuildingData(data);
    if (before.first && look() != before) _buildingSite->refresh(data.id);
}

// BlueprintModel doesn't announce the first parts of a blueprint, as most are found, and named where the player found
// them. Those of awards and missions are announced here.
void StarbaseBaselineController::importBlueprint(const BlueprintData& data, bool update) {
    const bool isKnown = _blueprintModel->getBlueprintByName(data.blueprintPrototype) != nullptr;
    _blueprintModel->importPlayerBlueprints(data, update);
    const auto blueprint = _blueprintModel->getBlueprintByName(data.blueprintPrototype);
    if (update && !isKnown && blueprint && blueprint->partsRemaining() > 0 &&
        !isNamedElsewhere(data.blueprintPrototype))
        _blueprintModel->showToast(blueprint);
}

// Whether another message names the new blueprint: the report of a battle, or the answer to a scan, an exchange or a
// crate.
bool StarbaseBaselineController::isNamedElsewhere(const std::string& blueprint) const {
    return (isInBattle() && !_battleModel->isReplay) || _dailyRewardModel->mayName(blueprint) ||
           _transactionModel->ordered(TransactionEvent::STARBASE_REROLL_BLUEPRINT_CHANCE) ||
           _transactionModel->ordered(TransactionEvent::STARBASE_REROLL_RECIEVED_BLUEPRINT);
}

void StarbaseBaselineController::importFleets(const StarbaseBaselineResponse& baseline) {
    each(baseline.fleets, [&](auto& fleet) { _fleetModel->importFleetData(fleet); });
    each(baseline.ships, [&](auto& ship) { _fleetModel->importShipData(ship); });
    _transactionController->returnToFleets();
    if (!baseline.has(StarbaseBaselineResponse::BASELINE_FLEET | StarbaseBaselineResponse::BASELINE_SHIP)) return;
    for (const auto& fleet : _fleetModel->fleets()) {
        const bool out = !fleet->sector().empty();
        if (!baseline.update && out) fleet->state = FleetStateEnum::OUT;  // it may have been stopped on its way home
        fleet->updateFleetStats();
    }
    _fleetModel->updateFleet();
    _fleetModel->maxAvailableShipSlots = FleetModel::shipSlots(currentUser().purchasedShipSlots);
}

// Removes records that a full baseline no longer contains: they may have ended while the connection was lost. New
// buildings stay as long as the server hasn't answered their order.
void StarbaseBaselineController::removeMissing(const StarbaseBaselineResponse& baseline) {
    auto isAwaited = [this](const std::string& id) {
        return isClientID(id) && _transactionModel->ordered(TransactionEvent::STARBASE_BUILDING_BUILD, id);
    };
    auto gone = [&](const auto& held, const auto& named) {
        std::vector<std::string> ids;
        for (const auto& record : held)
            if (!isAwaited(record->id) &&
                std::ranges::none_of(named, [&](auto& data) { return data->id == record->id; }))
                ids.push_back(record->id);
        return ids;
    };
    for (const auto& base : _starbaseModel->bases()) {
        if (baseline.has(StarbaseBaselineResponse::BASELINE_BUILDING))
            for (const auto& id : gone(base->buildings(), baseline.buildings)) _buildingSite->remove(id);
        if (baseline.has(StarbaseBaselineResponse::BASELINE_BUFF))
            for (const auto& id : gone(base->buffs(), baseline.buffs)) _starbaseModel->removeBuffByID(id);
    }
    if (baseline.has(StarbaseBaselineResponse::BASELINE_SHIP)) _fleetModel->removeShipsBut(baseline.ships);
    if (baseline.has(StarbaseBaselineResponse::BASELINE_BLUEPRINT))
        _blueprintModel->removeBlueprintsBut(baseline.blueprints);
}

void StarbaseBaselineController::importPlayer(const BaselinePlayerData& player, bool update) {
    CurrentUser& user = currentUser();
    user.setFaction(player.faction);
    user.avatarName = player.avatarName;
    user.setName(player.name);
    user.setXP(player.xp);
    // Palladium that the player receives is announced, but not what he gets back when he cancels work or the server
    // refuses a purchase. The wallet may lack payments that the server hasn't accepted yet, so compare with the
    // server's last amount.
    const unsigned known = std::exchange(_premium, player.premium);
    const bool refunds = _transactionModel->changesWork() || _transactionController->awaitsRefund();
    const bool gained = update && player.premium > known && !refunds;
    const unsigned gain = gained ? player.premium - known : 0;
    user.wallet.overridePremium(player.premium - gain);
    if (gained) user.wallet.deposit(gain, CurrencyEnum::PREMIUM);
    user.setAlliance(player.alliance);
    user.allianceName = player.allianceName;
    user.homeBase = player.homeBase;
    user.centerSpaceBase = player.centerSpaceBase;
    user.commendationPointsPVE = player.commendationPointsPVE;
    user.commendationPointsPVP = player.commendationPointsPVP;
    user.setPurchasedShipSlots(player.purchasedShipSlots);
    importBookmarks(player);
}

// Known bookmarks remain the same objects, as their window may be open.
void StarbaseBaselineController::importBookmarks(const BaselinePlayerData& player) {
    const std::vector<BookmarkData>& stored = player.bookmarks->bookmarks;
    CurrentUser::Bookmarks bookmarks = currentUser().bookmarks();
    bookmarks.resize(stored.size());
    for (std::size_t i = 0; i < stored.size(); ++i) {
        const BookmarkData& data = stored[i];
        auto& bookmark = bookmarks[i];
        if (!bookmark) bookmark = std::make_shared<BookmarkVO>();
        bookmark->name = data.name;
        bookmark->sector = data.sector;
        bookmark->find(data.sectorPrototype, data.sectorNamePrototype, data.sectorEnumPrototype);
        bookmark->x = data.x;
        bookmark->y = data.y;
        bookmark->index = data.index;
    }
    currentUser().setBookmarks(std::move(bookmarks));
}
