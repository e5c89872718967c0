#pragma once
#include <optional>

#include "base/Context.h"
#include "platform/Geometry.h"

class Entity;
class FleetModel;
class FleetVO;
class Game;
class ISectorInteractSystem;
class MissionModel;
class SectorModel;
class StarbaseModel;

// Where the view goes when the player asks for a place, a fleet or his mission: it glides there, or another sector
// opens.
class TravelController : public Injectable {
public:
    void inject(Context& context) override;

    void gotoCoords(int x, int y, const std::string& sector);
    void gotoFleet(const FleetVO& fleet);  // into its battle, if it is in one
    void showFleet(const FleetVO& fleet, bool jump = true);
    std::string moveToMissionTarget();          // a text key when the player has to do something first
    std::optional<Point> awaitedPlace() const;  // where the mission leads, for whoever sets out to it from elsewhere

private:
    ISectorInteractSystem* hand() const;
    std::shared_ptr<FleetVO> fleetAway() const;
    void glideTo(const Point& place);
    std::optional<Point> missionPlace() const;  // in the sector that is shown: its target, or the gate on the way
    std::optional<Point> nearestGate(const Entity& fleet) const;

    EventDispatcher* _events = nullptr;
    FleetModel* _fleetModel = nullptr;
    Game* _game = nullptr;
    MissionModel* _missionModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
};
