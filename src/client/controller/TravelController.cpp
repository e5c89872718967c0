/*
 * Takes the player to coordinates, fleets and mission targets. If the place lies in the sector on
 * the screen, the view moves there; otherwise an event asks for a change of sector, battle or
 * base. The mission methods build on each other: fleetInSpace() picks a fleet, missionPlace()
 * finds the target or the gate on the way to it, and glideTo() moves the view. The models and the
 * game are read afresh in each call, so no state about a journey is kept here.
 */
#include "controller/TravelController.h"

#include <algorithm>
#include <limits>

#include "Place.h"
#include "event/BattleEvent.h"
#include "event/MissionEvent.h"
#include "event/SectorEvent.h"
#include "event/StarbaseEvent.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/nodes/shared/SharedNodes.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "orv/Game.h"
#include "pavrel/ViewController.h"

void TravelController::inject(Context& context) {
    _events = &context.events;
    context.fill(_fleetModel, _game, _missionModel, _sectorModel, _starbaseModel);
}

// Null unless a sector is on the screen.
ISectorInteractSystem* TravelController::interactSystem() const {
    // The result changes with the screen, so it is fetched again for each use instead of being
    // stored.
    return _game->getSystem<ISectorInteractSystem>();
}

void TravelController::gotoCoords(int x, int y, const std::string& sector) {
    // The screen is checked first: SectorModel's sector alone doesn't tell whether a sector is
    // being shown. The event carries the coordinates along with an empty fleet ID.
    if (!interactSystem() || sector != _sectorModel->sectorID())
        return _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, sector, "", x, y));
    ViewController::instance().closeWindows();  // they would cover the place
    interactSystem()->moveToLocation(x, y);
}

void TravelController::gotoFleet(const FleetVO& fleet) {
    if (!fleet.inBattle) return showFleet(fleet);
    // The focus is set before the event, so that it is in place when the battle is joined.
    _sectorModel->setFocusFleetID(fleet.id);
    _events->dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, fleet.battleServerAddress));
}

// A docked fleet is shown at its base. If it has just been launched, it is selected as soon as it appears there.
void TravelController::showFleet(const FleetVO& fleet, bool jump) {
    // An empty sector means that the fleet is docked. If its base isn't known either, the sector
    // remains empty.
    std::string sector = fleet.sector();
    auto base = _starbaseModel->getBaseByID(fleet.starbaseID);
    if (sector.empty() && base) sector = base->sectorID();
    if (interactSystem() && sector == _sectorModel->sectorID()) {
        if (jump) ViewController::instance().closeWindows();
        if (auto entity = _game->getEntity(fleet.id)) return interactSystem()->selectEntity(entity, jump);
        // The fleet has no entity in this sector. Waiting for it makes sense only for a jump to a
        // docked fleet with a known base; a fleet that is in space is left alone.
        if (!jump || !base || !fleet.sector().empty()) return;
        interactSystem()->awaitFleet(fleet.id);
        glideTo(base->sectorLocation());
    } else if (jump) {
        _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, sector, fleet.id));
    }
}

// Returns a fleet that is in space: the selected one, one in the mission's sector, or the first. Null if there is none.
std::shared_ptr<FleetVO> TravelController::fleetInSpace() const {
    auto chosen = _fleetModel->getFleet(_sectorModel->focusFleetID());
    if (chosen && !chosen->sector().empty()) return chosen;
    auto mission = _missionModel->currentMission();
    std::shared_ptr<FleetVO> first;
    for (const auto& fleet : _fleetModel->fleets()) {
        // A match ends the search at once, while the first fleet in space is merely remembered.
        // With fleets docked, in sector A and in sector B, a mission in B yields the third, and no
        // mission yields the second.
        if (mission && !fleet->sector().empty() && fleet->sector() == mission->sector) return fleet;
        if (!first && !fleet->sector().empty()) first = fleet;
    }
    return first;
}

// Returns the key of a text for the player, or an empty string if there is nothing to tell him.
// The checks run from the general to the particular: a mission, its dialogue, its kind, a fleet in
// space, and then the sector on the screen.
std::string TravelController::moveToMissionTarget() {
    constexpr const char* LAUNCH_FIRST = "CodeString.Toast.LaunchFleetForMission";
    auto mission = _missionModel->currentMission();
    if (!mission) return "";
    const std::string_view talk = mission->waitingDialogue();
    if (!talk.empty()) {  // the target isn't there yet, or gone
        _events->dispatch(MissionEvent(talk));
        return "";
    }
    if (!mission->leadsIntoSpace()) {
        if (!isInStarbase()) _events->dispatch(StarbaseEvent(StarbaseEvent::ENTER_BASE));
        return "";
    }
    auto fleet = fleetInSpace();
    if (!fleet) return LAUNCH_FIRST;
    // Empty if no sector is shown, so that it matches neither the fleet's sector nor a named
    // mission sector.
    const std::string shown = interactSystem() ? _sectorModel->sectorID() : "";
    // The view may stay in either sector: in the mission's it can show the target, in the fleet's
    // the gate. From anywhere else, the player is first brought to the fleet.
    if (shown != mission->sector && shown != fleet->sector()) {
        SectorEvent event(SectorEvent::CHANGE_SECTOR, fleet->sector(), fleet->id);
        event.toMission = true;
        _events->dispatch(event);
        return "";
    }
    const auto place = missionPlace();
    if (place) glideTo(*place);
    // Here the view shows the fleet's sector and has moved to a gate if one was found. The check
    // for fighting applies to the mission's own sector.
    if (mission->sector != shown) return "";
    // The fleet chosen above may be elsewhere, so all fleets are searched for one that is already
    // with the target.
    const bool canFight = place && std::ranges::any_of(_fleetModel->fleets(), [&](const auto& one) {
                              return one->sector() == mission->sector;
                          });
    return canFight ? "" : LAUNCH_FIRST;
}

std::optional<Point> TravelController::awaitedPlace() const {
    // The screen is checked before missionPlace(), which uses the interact system without a check
    // of its own.
    return _sectorModel->viewMission && interactSystem() ? missionPlace() : std::nullopt;
}

std::optional<Point> TravelController::missionPlace() const {
    auto mission = _missionModel->currentMission();
    auto fleet = fleetInSpace();
    if (!mission || !fleet) return {};
    // The target is in another sector, so the way leads through a gate. Distances start at the
    // fleet; if it has no entity here, there is no place to show.
    if (mission->sector != _sectorModel->sectorID()) {
        auto entity = _game->getEntity(fleet->id);
        return entity ? nearestGate(*entity) : std::nullopt;
    }
    // Needs a sector on the screen. If there are several targets, the first one in the list
    // decides.
    auto targets = interactSystem()->missionEntities();
    if (targets.empty()) return {};
    return targets.front()->get<Position>()->point();
}

// Callers must make sure that a sector is shown, as the interact system is dereferenced.
void TravelController::glideTo(const Point& place) {
    constexpr double SECONDS = 1.3;
    interactSystem()->moveToLocation(place.x, place.y, SECONDS);
}

std::optional<Point> TravelController::nearestGate(const Entity& fleet) const {
    const Point from = fleet.get<Position>()->point();
    // Starting at infinity lets the first gate win at any finite distance. With gates at 500, 300
    // and 300, the second is returned, as an equal distance doesn't replace it. Without gates the
    // result stays empty.
    double nearest = std::numeric_limits<double>::infinity();
    std::optional<Point> gate;
    for (GridNode& node : *_game->getNodeList<GridNode>()) {
        auto detail = node.entity->get<Detail>();
        if (!detail || !detail->isGate()) continue;
        const double way = distance(from, node.position->point());
        if (way >= nearest) continue;
        nearest = way;
        gate = node.position->point();
    }
    return gate;
}
