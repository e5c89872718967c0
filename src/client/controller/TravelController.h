#pragma once
#include <optional>

#include "base/Context.h"
#include "base/Geometry.h"

class Entity;
class FleetModel;
class FleetVO;
class Game;
class ISectorInteractSystem;
class MissionModel;
class SectorModel;
class StarbaseModel;

// Shows a place, a fleet or the mission's target to the player: moves the view there, or enters another sector.
class TravelController : public Injectable {
public:
    void inject(Context& context) override;

    void gotoCoords(int x, int y, const std::string& sector);
    void gotoFleet(const FleetVO& fleet);  // joins the fleet's battle if there is one
    void showFleet(const FleetVO& fleet, bool jump = true);
    // Shows the mission's greeting or thanks instead if the player hasn't heard them yet. Returns a text key if he must
    // launch a fleet first, otherwise "".
    std::string moveToMissionTarget();
    std::optional<Point> awaitedPlace() const;  // missionPlace(), if the sector was entered to show it

private:
    ISectorInteractSystem* interactSystem() const;
    std::shared_ptr<FleetVO> fleetInSpace() const;
    void glideTo(const Point& place);
    // the mission's target, or the gate nearest to the fleet if the target is in another sector
    std::optional<Point> missionPlace() const;
    std::optional<Point> nearestGate(const Entity& fleet) const;

    EventDispatcher* _events = nullptr;
    FleetModel* _fleetModel = nullptr;
    Game* _game = nullptr;
    MissionModel* _missionModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
};
