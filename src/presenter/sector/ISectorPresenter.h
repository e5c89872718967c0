#pragma once
#include "presenter/IGamePresenter.h"

// Behind the display of a sector: what the player's fleets are told, and where the view goes. Without what an order
// needs nothing is sent.
class ISectorPresenter : public IGamePresenter {
public:
    static constexpr const char* BUBBLE = "bubble";  // an attack would end the protection of the player's base

    // What the player clicks on in the world, where on the stage, and the fleet that is selected, if any.
    virtual void onInteractionWithSectorEntity(int x, int y, Entity& target, Entity* fleet) = 0;
    virtual void addInteractListener(const Listener<int, int, Entity&, Entity*>& listener) = 0;
    virtual void addNotificationListener(const Listener<const std::string&, Entity&, Entity&>& listener) = 0;

    // To the fleet for which the player was asked, else to the selected one. What has gone meanwhile is sent nowhere,
    // and nobody is sent there. A forced attack is one that the player has confirmed.
    virtual void attackEntity(const Entity& target, bool forced = false, const Entity* fleet = nullptr) = 0;
    virtual void tackleEntity(const Entity& target, bool forced = false, const Entity* fleet = nullptr) = 0;
    virtual void lootDerelictFleet(const Entity& derelict, const Entity* fleet = nullptr) = 0;

    // To any fleet.
    virtual void recallFleet(const Entity& fleet, const Entity* target = nullptr) = 0;
    virtual void defendBase(const Entity& fleet, const Entity& base) = 0;
    virtual void travelViaTransgate(const std::string& sector, const Entity& fleet, const Entity& transgate) = 0;
    virtual void travelToWaypoint(const Entity& fleet, const Entity& waypoint) = 0;

    virtual void relocateToTransgate(const std::string& sector, const std::string& transgate) = 0;  // the player's base
    virtual void enterStarbase(const Entity* base = nullptr) = 0;                                   // none: his own
    virtual void joinBattle(const std::string& battleServerAddress) = 0;
    virtual void watchBattle(const Entity& fighter) = 0;

    // False when there was nothing to select, or a battle is joined instead.
    virtual bool selectFleet(const std::string& id, bool jump = true, bool joinBattle = true,
                             bool changeSector = true) = 0;
    virtual std::shared_ptr<Entity> selectedEntity() const = 0;
    virtual std::shared_ptr<Entity> selectedEnemy() const = 0;
    virtual void removeTargetSelection() = 0;
    virtual void addSelectionChangeListener(const Listener<Entity*>& listener) = 0;
    virtual void jumpToLocation(double x, double y) = 0;
    virtual void addListenerOnCoordsUpdate(const Listener<double, double>& listener) = 0;  // what the pointer is over

    // Whether the selected fleet is in a battle, and in which. Without one there is none.
    virtual void onBattle() = 0;
    virtual void addBattleListener(const Listener<bool, const std::string&>& listener) = 0;

    virtual const RecordList<FleetVO>& getFleets() const = 0;
    virtual std::shared_ptr<FleetVO> getFleetVO(const std::string& id) const = 0;
    virtual void addListenerForFleetUpdate(const Listener<FleetVO*>& listener) = 0;
    virtual const std::string& focusFleetID() const = 0;
    virtual std::shared_ptr<PlayerVO> getPlayer(const std::string& id) const = 0;
    virtual std::shared_ptr<BaseVO> getBase(const std::string& id) const = 0;
    virtual std::shared_ptr<MissionVO> currentMission() const = 0;

    virtual const SectorVO& currentSector() const = 0;
    virtual const std::vector<std::shared_ptr<SectorVO>>& getTransgateDestinations() const = 0;
    virtual const std::vector<std::shared_ptr<SectorVO>>& getPrivateDestinations() const = 0;

    virtual void addOnGenericAllianceMessageRecievedListener(const Listener<int, const std::string&>& listener) = 0;
};
