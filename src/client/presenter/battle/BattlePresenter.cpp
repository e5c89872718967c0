/*
 * Answers the battle screens' questions from the models and the game's systems, and passes their
 * orders on as events or to the interact system. init() puts the participants in order of side,
 * and sideOf() also decides whose defeat is shared. Systems are looked up at each call and may be
 * absent, in which case the methods do nothing or return a fallback. The models are used without
 * such a test, so inject() has to run before anything else.
 */
#include "presenter/battle/BattlePresenter.h"

#include <algorithm>

#include "event/SectorEvent.h"
#include "event/StarbaseEvent.h"
#include "event/StateEvent.h"
#include "game/entity/components/battle/Ship.h"
#include "game/entity/systems/battle/VitalsSystem.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/asset/AssetModel.h"
#include "model/battle/BattleEntityVO.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/sector/SectorModel.h"
#include "service/ExternalInterfaceAPI.h"

void BattlePresenter::inject(Context& context) {
    GamePresenter::inject(context);
    context.fill(_battleModel, _fleetModel, _playerModel, _sectorModel);
}

void BattlePresenter::init() {
    GamePresenter::init();
    // Sorts the model's own list, so everyone who reads participants() sees this order: own side,
    // other players, then the rest. A list of computer player, enemy, user becomes user, enemy,
    // computer player. The sort is stable, so players of one side keep their order. highfive()
    // calls init() again, which sorts the list anew.
    std::ranges::stable_sort(_battleModel->participants, {}, [this](const std::string& id) { return sideOf(id); });
}

BattlePresenter::Side BattlePresenter::sideOf(const std::string& id) const {
    auto player = getPlayer(id);
    // Tested before the record, so the user is on the own side even if getPlayer() finds nothing.
    if (id == currentUser().id) return OWN_SIDE;
    // Comes before the comparison of factions: a computer player is NOBODY even if it has the
    // user's faction.
    if (!player || player->isNPC) return NOBODY;
    return player->faction == currentUser().battleFaction ? OWN_SIDE : OTHER_PLAYER;
}

void BattlePresenter::destroy() {
    _started.removeAll();
    GamePresenter::destroy();
}

IBattleInteractSystem* BattlePresenter::interact() const {
    return _game->getSystem<IBattleInteractSystem>();
}

void BattlePresenter::onBattleStarted() {
    _started.dispatch();
}

// Also calls the listeners that are still waiting for a start. Those that onBattleStarted() has
// called aren't called again, since addStartListener() adds them for one call only.
void BattlePresenter::onBattleEnded() {
    _started.dispatch();
    if (interact()) interact()->progressFTE();
}

void BattlePresenter::addStartListener(const Listener<>& listener) {
    _started.addOnce(listener);
}

// Returns to the fleet that fought if it is near, otherwise to the place from which the player came.
void BattlePresenter::exitCombat() {
    // Any earlier state other than the sector leads to the starbase.
    if (_battleModel->oldGameState != StateEvent::GAME_SECTOR)
        return _events->dispatch(StarbaseEvent(StarbaseEvent::ENTER_BASE));
    auto fleet = _fleetModel->getFleet(_sectorModel->focusFleetID());
    // Near means in the sector from before the battle or in the one that the sector model holds
    // now. A fleet in any other sector is ignored.
    if (fleet && (fleet->sector() == _battleModel->oldSector || fleet->sector() == _sectorModel->sectorID()))
        return _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, fleet->sector(), fleet->id));
    // The view returns to the stored location instead. int() cuts off the fraction, so 120.9
    // becomes 120.
    const Point& focus = _battleModel->focusLocation;
    _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, _battleModel->oldSector, "", int(focus.x), int(focus.y)));
}

// Names only the first opponent in the list, even if there were several. Without an opposing
// player nothing is shared. The record can be dereferenced because sideOf() returns OTHER_PLAYER
// only if there is one.
void BattlePresenter::sharePvPVictory() {
    auto enemy = std::ranges::find(participants(), OTHER_PLAYER, [this](auto& id) { return sideOf(id); });
    if (enemy != participants().end()) ExternalInterfaceAPI::shareVictory(*getPlayer(*enemy), isBaseCombat());
}

bool BattlePresenter::battleRunning() const {
    return !_battleModel->finished;
}

double BattlePresenter::battleTimeRemaining() const {
    return _battleModel->timeRemaining();
}

bool BattlePresenter::isBaseCombat() const {
    return _battleModel->isBaseCombat;
}

bool BattlePresenter::isInstancedMission() const {
    return _battleModel->isInstancedMission;
}

// One computer player is enough, even if other players fight too. Participants without a record
// don't count.
bool BattlePresenter::isPVEBattle() const {
    return std::ranges::any_of(participants(), [this](auto& id) {
        auto player = getPlayer(id);
        return player && player->isNPC;
    });
}

// True only for someone who attacks another player's base: the user takes part, doesn't own the
// base, and the owner is a known player who isn't computer-controlled. `owner` has to be tested
// before its isNPC is read.
bool BattlePresenter::showRetreat() const {
    auto owner = getPlayer(_battleModel->baseOwnerID);
    return isBaseCombat() && !isPlayerBaseOwner(currentUser().id) && isPlayerInCombat(currentUser().id) && owner &&
           !owner->isNPC;
}

const std::vector<std::string>& BattlePresenter::participants() const {
    return _battleModel->participants;
}

void BattlePresenter::addListenerOnParticipantsAdded(const Listener<const std::string&>& listener) {
    _battleModel->onParticipantsAdded.add(listener);
}

std::shared_ptr<PlayerVO> BattlePresenter::getPlayer(const std::string& id) const {
    return _playerModel->getPlayer(id);
}

int BattlePresenter::getParticipantRating(const std::string& id) const {
    return _battleModel->getParticipantRating(id);
}

bool BattlePresenter::isPlayerBaseOwner(const std::string& id) const {
    return id == _battleModel->baseOwnerID;
}

bool BattlePresenter::isPlayerInCombat(const std::string& id) const {
    return std::ranges::find(participants(), id) != participants().end();
}

std::vector<std::shared_ptr<BattleEntityVO>> BattlePresenter::getBattleEntitiesByPlayer(
    const std::string& id, const std::string& category) const {
    return _battleModel->getBattleEntitiesByPlayer(id, category);
}

double BattlePresenter::getHealthPercentByPlayerID(const std::string& id) const {
    auto vitals = _game->getSystem<VitalsSystem>();
    // Without the system the answer is 1 and not 0, so that nobody seems to have lost all health.
    return vitals ? vitals->getTotalHealthByPlayer(id) : 1;
}

// The listener is dropped, not kept for later, if the system doesn't exist yet.
void BattlePresenter::addListenerVitalPercentUpdates(const Listener<const std::string&, double>& listener) {
    if (auto vitals = _game->getSystem<VitalsSystem>()) vitals->onHealthChanged.add(listener);
}

// The player's fleet in this battle. Null in recordings, in simulations (where the server lends the ships), and if the
// owner of an attacked base has no fleet there.
std::shared_ptr<FleetVO> BattlePresenter::getSelectedFleet() const {
    if (_battleModel->isReplay || isInstancedMission()) return nullptr;
    // The sources go from the most to the least certain: the fleet that the interact system holds,
    // then the one registered at this battle's server, then the fleet in focus. The last is no
    // answer for a base's owner, whose focus may be on a fleet that isn't in this battle.
    if (auto fleet = interact() ? interact()->fleet() : nullptr) return fleet;
    if (auto fleet = _fleetModel->getFleetByBattleAddress(_battleModel->battleServerAddress)) return fleet;
    return isPlayerBaseOwner(currentUser().id) ? nullptr : _fleetModel->getFleet(_sectorModel->focusFleetID());
}

void BattlePresenter::selectOwnedShipById(const std::string& id) {
    if (interact()) interact()->selectOwnedShipByID(id);
}

void BattlePresenter::addListenerBattleEntitiesControlledUpdated(
    const Listener<const std::vector<std::shared_ptr<Entity>>&>& listener) {
    if (interact()) interact()->addControlledListener(listener);
}

// The ship must have a Modules component, and `index` must exist in its activated modules.
const AssetVO& BattlePresenter::getModuleAssetVo(const Entity& ship, int index) const {
    return assetOf(*ship.get<Modules>()->activatedModules.at(index));
}
