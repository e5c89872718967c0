/*
 * Implements the sector interface on top of borrowed models and controllers and three signals of
 * its own. Calls from a view enter through the public methods; private helpers decide whether an
 * order may go out, and order() sends it. The presenter keeps no copy of fleets, selection or
 * sector, but asks for them at each call. init() makes it known to the interact system, and
 * destroy() undoes that.
 */
#pragma once
#include "presenter/GamePresenter.h"
#include "presenter/sector/ISectorPresenter.h"

// Declarations are enough here, since the header uses just pointers to these classes; the source
// file includes the definitions it needs.
class AllianceModel;
class FleetModel;
class ISectorInteractSystem;
class MissionModel;
class PlayerModel;
class SectorModel;
class ServerController;
class StarbaseModel;
class TransactionController;
// The underlying type must match that of the definition, or the source file won't compile.
enum class OrderEnum : int;

class SectorPresenter : public GamePresenter<ISectorPresenter> {
public:
    void inject(Context& context) override;
    void init() override;
    void destroy() override;

    void onInteractionWithSectorEntity(int x, int y, Entity& target, Entity* fleet) override;
    void addInteractListener(const Listener<int, int, Entity&, Entity*>& listener) override;
    void addNotificationListener(const Listener<const std::string&, Entity&, Entity&>& listener) override;

    // Default arguments follow the static type: calls through ISectorPresenter may leave out
    // `forced` and `fleet`, but calls on a SectorPresenter must pass all three arguments. The same
    // goes for the next two methods, each with its own parameters.
    void attackEntity(const Entity& target, bool forced, const Entity* fleet) override;
    void tackleEntity(const Entity& target, bool forced, const Entity* fleet) override;
    void lootDerelictFleet(const Entity& derelict, const Entity* fleet) override;
    void recallFleet(const Entity& fleet, const Entity* target = nullptr) override;
    void defendBase(const Entity& fleet, const Entity& base) override;
    void travelViaTransgate(const std::string& sector, const Entity& fleet, const Entity& transgate) override;
    void travelToWaypoint(const Entity& fleet, const Entity& waypoint) override;

    void relocateToTransgate(const std::string& sector, const std::string& transgate) override;
    void enterStarbase(const Entity* base = nullptr) override;
    void joinBattle(const std::string& battleServerAddress) override;
    void watchBattle(const Entity& fighter) override;

    // A parameter called joinBattle would hide the method of that name, so the definition calls it
    // joinsBattle and can still call the method.
    bool selectFleet(const std::string& id, bool jump = true, bool joinBattle = true,
                     bool changeSector = true) override;
    std::shared_ptr<Entity> selectedEntity() const override;
    std::shared_ptr<Entity> selectedEnemy() const override;
    void removeTargetSelection() override;
    void addSelectionChangeListener(const Listener<Entity*>& listener) override;
    void jumpToLocation(double x, double y) override;
    void addListenerOnCoordsUpdate(const Listener<double, double>& listener) override;

    void onBattle() override;
    void addBattleListener(const Listener<bool, const std::string&>& listener) override;

    const RecordList<FleetVO>& getFleets() const override;
    std::shared_ptr<FleetVO> getFleetVO(const std::string& id) const override;
    void addListenerForFleetUpdate(const Listener<FleetVO*>& listener) override;
    const std::string& focusFleetID() const override;
    std::shared_ptr<PlayerVO> getPlayer(const std::string& id) const override;
    std::shared_ptr<BaseVO> getBase(const std::string& id) const override;
    std::shared_ptr<MissionVO> currentMission() const override;

    const SectorVO& currentSector() const override;
    const std::vector<std::shared_ptr<SectorVO>>& getTransgateDestinations() const override;
    const std::vector<std::shared_ptr<SectorVO>>& getPrivateDestinations() const override;

    void addOnGenericAllianceMessageRecievedListener(
        const Listener<AllianceResponseEnum, const std::string&>& listener) override;

private:
    // May be null, so test the result at each use.
    ISectorInteractSystem* interact() const;
    // More than a test: when it returns true, the greeting has already been dispatched, so call it
    // once for each order.
    bool greetsFirst(const Entity& target);
    bool isProtected() const;
    bool isHere(const Entity& entity) const;
    std::shared_ptr<Entity> orSelected(const Entity* fleet) const;
    // asks for a confirmation: the attack would end the player's protection
    void warn(const Entity& target, Entity& fleet);
    void order(OrderEnum type, const Entity& fleet, const Entity* target, const std::string& sector = "");

    // Set by inject() and not owned; the presenter doesn't delete them.
    AllianceModel* _allianceModel = nullptr;
    FleetModel* _fleetModel = nullptr;
    MissionModel* _missionModel = nullptr;
    PlayerModel* _playerModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    ServerController* _serverController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
    Signal<bool, const std::string&> _battle;
    Signal<int, int, Entity&, Entity*> _interacted;
    // Carries the kind of notification, the target and the attacking fleet, in this order. warn()
    // is its one sender, with BUBBLE as the kind.
    Signal<const std::string&, Entity&, Entity&> _notified;
};
