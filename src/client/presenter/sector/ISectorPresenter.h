#pragma once
#include "presenter/IGamePresenter.h"

// For the display of a sector: orders for the player's fleets, and movements of the view. An order without its fleet or
// target isn't sent.
class ISectorPresenter : public IGamePresenter {
public:
    // notification: this attack would end the protection of the player's base
    static constexpr const char* BUBBLE = "bubble";

    // The entity on which the player clicked, the position on the stage, and the selected fleet (null if none).
    virtual void onInteractionWithSectorEntity(int x, int y, Entity& target, Entity* fleet) = 0;
    virtual void addInteractListener(const Listener<int, int, Entity&, Entity*>& listener) = 0;
    virtual void addNotificationListener(const Listener<const std::string&, Entity&, Entity&>& listener) = 0;

    // Orders for `fleet`, or for the selected fleet if it is null. Nothing is sent if the fleet or the target no longer
    // exists. `forced`: the player has confirmed that his protection ends.
    virtual void attackEntity(const Entity& target, bool forced = false, const Entity* fleet = nullptr) = 0;
    virtual void tackleEntity(const Entity& target, bool forced = false, const Entity* fleet = nullptr) = 0;
    virtual void lootDerelictFleet(const Entity& derelict, const Entity* fleet = nullptr) = 0;

    // Orders for the given fleet.
    virtual void recallFleet(const Entity& fleet, const Entity* target = nullptr) = 0;
    virtual void defendBase(const Entity& fleet, const Entity& base) = 0;
    virtual void travelViaTransgate(const std::string& sector, const Entity& fleet, const Entity& transgate) = 0;
    virtual void travelToWaypoint(const Entity& fleet, const Entity& waypoint) = 0;

    // moves the player's base
    virtual void relocateToTransgate(const std::string& sector, const std::string& transgate) = 0;
    virtual void enterStarbase(const Entity* base = nullptr) = 0;  // null: the player's own base
    virtual void joinBattle(const std::string& battleServerAddress) = 0;
    virtual void watchBattle(const Entity& fighter) = 0;

    // Returns true if the fleet is selected in this sector, or the view changes to the fleet's sector. False if the
    // fleet's battle is joined instead.
    virtual bool selectFleet(const std::string& id, bool jump = true, bool joinBattle = true,
                             bool changeSector = true) = 0;
    virtual std::shared_ptr<Entity> selectedEntity() const = 0;
    virtual std::shared_ptr<Entity> selectedEnemy() const = 0;
    virtual void removeTargetSelection() = 0;
    virtual void addSelectionChangeListener(const Listener<Entity*>& listener) = 0;
    virtual void jumpToLocation(double x, double y) = 0;
    virtual void addListenerOnCoordsUpdate(const Listener<double, double>& listener) = 0;  // position under the pointer

    // Tells listeners whether the selected fleet is in a battle, and that battle's address. Without a selected fleet:
    // false.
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

    virtual void addOnGenericAllianceMessageRecievedListener(
        const Listener<AllianceResponseEnum, const std::string&>& listener) = 0;
};
