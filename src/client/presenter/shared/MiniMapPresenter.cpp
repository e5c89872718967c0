/*
 * Shows the entities around the player's view on a small map, and turns the mouse's movements
 * there into movements of the main view. The entities and the view's changes come from the
 * GridSystem of the current place; they are passed on through the presenter's own signals, so the
 * view needn't know when the grid is replaced. One scale, made from the map's width and the zoom,
 * serves both for placing icons and for dragging. The remaining methods lead to the base, the
 * sector or out of a battle, depending on the battle's state.
 */
#include "presenter/shared/MiniMapPresenter.h"

#include <algorithm>

#include "Place.h"
#include "controller/ServerController.h"
#include "event/SectorEvent.h"
#include "event/StarbaseEvent.h"
#include "event/StateEvent.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "game/entity/systems/shared/GridSystem.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/sector/SceneModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "presenter/battle/IBattlePresenter.h"
#include "service/server/outgoing/BattleRequests.h"

namespace {

constexpr double ZOOM_MIN = 0.5;
constexpr double ZOOM_MAX = 2.5;

}  // namespace

void MiniMapPresenter::inject(Context& context) {
    CastovarPresenter::inject(context);
    // Kept because the battle presenter is looked up only when it is needed.
    _context = &context;
    context.fill(_battleModel, _fleetModel, _game, _missionModel, _playerModel, _sceneModel, _sectorModel,
                 _serverController, _starbaseModel, _travelController);
}

void MiniMapPresenter::init() {
    CastovarPresenter::init();
    // Covers a place that is already running; later ones are followed from onStateChange().
    followWorld();
}

void MiniMapPresenter::destroy() {
    CastovarPresenter::destroy();
    _added.removeAll();
    _removed.removeAll();
    _scrolled.removeAll();
    _cleared.removeAll();
}

// Each place has a grid of its own.
void MiniMapPresenter::onStateChange(StateEvent& event) {
    // A cleanup event empties the map. Any other event connects to the new place's grid, if there
    // is one.
    if (StateEvent::isCleanup(event.type))
        _cleared.dispatch();
    else
        followWorld();
    CastovarPresenter::onStateChange(event);
}

void MiniMapPresenter::followWorld() {
    auto grid = _game->getSystem<GridSystem>();
    // Some states may have no grid, and then there is nothing to follow.
    if (!grid) return;
    grid->entityAdded.add(on<&MiniMapPresenter::onEntityAdded>(this));
    grid->entityRemoved.add(on<&MiniMapPresenter::onEntityRemoved>(this));
    grid->viewChanged.add(on<&MiniMapPresenter::onViewChanged>(this));
}

std::vector<std::shared_ptr<Entity>> MiniMapPresenter::getEntities() const {
    std::vector<std::shared_ptr<Entity>> entities;
    for (GridNode& node : *_game->getNodeList<GridNode>()) entities.push_back(node.entity);
    return entities;
}

double MiniMapPresenter::zoomPercent() const {
    // Maps the zoom's range to 0 to 1: a zoom of 0.5 gives 0, 1 gives 0.25 and 2.5 gives 1.
    return (_zoom - ZOOM_MIN) / (ZOOM_MAX - ZOOM_MIN);
}

void MiniMapPresenter::setZoomPercent(double percent) {
    setZoom(ZOOM_MIN + (ZOOM_MAX - ZOOM_MIN) * percent);
}

void MiniMapPresenter::mouseWheel(double delta) {
    constexpr double STEPS = 30;  // of the wheel for a zoom of 1; `delta` is 3 for each notch
    // One notch changes the zoom by 3 / 30 = 0.1, so 20 notches lead from one end of the range to
    // the other.
    setZoom(_zoom + delta / STEPS);
}

void MiniMapPresenter::setZoom(double zoom) {
    // The slider and the wheel both end up here, so neither can leave the range. The signal is
    // sent even if the zoom stays the same.
    _zoom = std::clamp(zoom, ZOOM_MIN, ZOOM_MAX);
    _scrolled.dispatch();
}

double MiniMapPresenter::scale() const {
    // At a zoom of 1 the map's width shows one quadrant, at 2 half of one. The result is 0 until
    // the width has been set.
    return _miniMapWidth / GridSystem::quadrantSize() * _zoom;
}

Point MiniMapPresenter::getIconPosition(double width, double height, const Point& position) const {
    // Cut to whole pixels: a width of 175 gives 87. The view's focus always falls on this point.
    const Point middle{std::trunc(width / 2), std::trunc(height / 2)};
    return middle + (position - _sceneModel->focus()) * scale();
}

IInteractSystem* MiniMapPresenter::hand() const {
    return _game->getSystem<IInteractSystem>();
}

void MiniMapPresenter::mouseDown() {
    _dragStart = _sceneModel->focus();
    if (hand()) hand()->jumpToLocation(_dragStart.x, _dragStart.y);  // stops the view's own movement
}

void MiniMapPresenter::mouseMove(double dx, double dy) {
    // `dx` and `dy` count from the press, not from the last move, since _dragStart stays fixed.
    // They are subtracted because the world follows the mouse: at a scale of 0.05, 10 pixels to
    // the right move the focus 200 units to the left. The check of the scale prevents a division
    // by 0.
    if (hand() && scale() > 0) hand()->jumpToLocation(_dragStart.x - dx / scale(), _dragStart.y - dy / scale());
}

void MiniMapPresenter::addListenerOnCoordsUpdate(const Listener<double, double>& listener) {
    // Without a sector's system the listener is dropped, not kept for later, so it has to be added
    // while one exists.
    if (auto sector = _game->getSystem<ISectorInteractSystem>()) sector->addCoordsListener(listener);
}

int MiniMapPresenter::focusedFleetRating() const {
    auto fleet = _fleetModel->getFleet(_sectorModel->focusFleetID());
    return fleet ? fleet->level : 0;
}

// Leaves a battle for the place from which the player came. If he defends his own base, leads to its sector instead.
void MiniMapPresenter::showSector() {
    if (inFTE()) return;
    if (isInBattle() && !defendsBase()) return _context->presenter<IBattlePresenter>()->exitCombat();
    _sectorModel->viewBase = true;
    _sectorModel->setFocusFleetID("");
    _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR));
}

bool MiniMapPresenter::defendsBase() const {
    return _battleModel->isBaseCombat && _battleModel->baseOwnerID == currentUser().id;
}

bool MiniMapPresenter::leavesForBase() const {
    // Tells whether leaving the battle leads back to something other than a sector. A defender of
    // his own base is excluded because showSector() takes him to the sector.
    return isInBattle() && !defendsBase() && _battleModel->oldGameState != StateEvent::GAME_SECTOR;
}

void MiniMapPresenter::enterStarbase() {
    _events->dispatch(StarbaseEvent(StarbaseEvent::ENTER_BASE));
}

void MiniMapPresenter::findBase() {
    const auto& base = _starbaseModel->currentBase();
    if (!base) return;
    auto sector = _game->getSystem<ISectorInteractSystem>();
    // In the base's own sector it is enough to move the view; from elsewhere the sector has to be
    // changed first.
    if (sector && base->sectorID() == _sectorModel->sectorID())
        return sector->jumpToLocation(base->sectorLocationX, base->sectorLocationY);
    _sectorModel->viewBase = true;
    _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, base->sectorID()));
}

bool MiniMapPresenter::showRetreat() const {
    // A replay can't be left this way. An instanced mission always allows it, and only for other
    // battles is the battle presenter asked.
    return isInBattle() && !_battleModel->isReplay &&
           (_battleModel->isInstancedMission || _context->presenter<IBattlePresenter>()->showRetreat());
}

void MiniMapPresenter::retreat() {
    _serverController->send(BattleRetreatRequest());
}

bool MiniMapPresenter::isMissionBattle() const {
    auto mission = currentMission();
    // The IDs are compared because the player may have a current mission while fighting a battle
    // that doesn't belong to it.
    return mission && !mission->isFTE() && mission->id == _battleModel->missionID;
}

bool MiniMapPresenter::isInInstancedMission() const {
    auto home = _starbaseModel->homeBase();
    // A filled address is the sign that the mission's battle exists.
    return home && !home->instancedMissionAddress.empty();
}

void MiniMapPresenter::enterInstancedMission() {
    _events->dispatch(StarbaseEvent(StarbaseEvent::ENTER_INSTANCED_MISSION));
}
