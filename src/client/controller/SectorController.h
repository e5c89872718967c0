#pragma once
#include <functional>
#include <vector>

#include "base/Context.h"
#include "base/Signal.h"

class Entity;
class FleetModel;
class Game;
class PlayerModel;
class SectorFactory;
class SectorModel;
class ServerController;
class SoundController;
class Timer;
class VFXFactory;
struct RemovedObjectData;
struct SectorAlwaysVisibleBaselineResponse;
struct SectorAlwaysVisibleUpdateResponse;
struct SectorBaselineResponse;
struct SectorBattleData;
struct SectorEntityData;
struct SectorEntityUpdateData;
struct SectorFleetTravelAlertResponse;
struct SectorOrderData;
struct SectorUpdateResponse;
struct UniverseSectorListResponse;

// Shows the sector. Its server sends two kinds of messages: about the surroundings of the view, and about entities that
// are always visible. The player's own entities are taken from the second kind only.
class SectorController : public Injectable {
public:
    SectorController();
    void inject(Context& context) override;
    void init() override;

    void handleSectorBaselineResponse(SectorBaselineResponse& message);
    void handleSectorUpdateResponse(SectorUpdateResponse& message);
    void handleSectorAlwaysVisibleBaselineResponse(SectorAlwaysVisibleBaselineResponse& message);
    void handleSectorAlwaysVisibleUpdateResponse(SectorAlwaysVisibleUpdateResponse& message);
    void sectorFleetTravelAlert(SectorFleetTravelAlertResponse& message);
    void handleUniverseSectorListResponse(UniverseSectorListResponse& message);

    void sectorMoveFleet(const std::string& fleetID, int x, int y);

    Signal<> ordersAssigned;  // orders have arrived: the selected fleet may have a new destination

private:
    template <class T>
    using List = std::vector<std::shared_ptr<T>>;
    void beginSectorChange();
    bool awaitsSector() const;
    void handleWaiting();
    enum Scope { NEAR_VIEW, ALWAYS_VISIBLE };  // the two kinds of messages
    void showEntities(const List<SectorEntityData>& entities, Scope scope);
    void assignOrders(const List<SectorOrderData>& orders, Scope scope);
    void assignBattles(const List<SectorBattleData>& battles);
    void removeBattles(const List<RemovedObjectData>& battles);
    void updateEntities(const List<SectorEntityUpdateData>& updates);
    void destroyEntity(const RemovedObjectData& removed);
    void applyOrder(Entity& entity, const SectorOrderData& order);
    void openGate(const Entity& fleet);
    // Marks the fleets and the base that `participants` names as being in `battle`; null for none.
    void setBattle(const SectorBattleData& participants, const std::shared_ptr<SectorBattleData>& battle);

    EventDispatcher* _events = nullptr;
    FleetModel* _fleetModel = nullptr;
    Game* _game = nullptr;
    PlayerModel* _playerModel = nullptr;
    SectorFactory* _sectorFactory = nullptr;
    SectorModel* _sectorModel = nullptr;
    ServerController* _serverController = nullptr;
    SoundController* _soundController = nullptr;
    VFXFactory* _vfxFactory = nullptr;
    bool _sectorKnown = false;                    // the new sector's always-visible baseline has arrived, or is late
    bool _clockSet = false;                       // the new sector's baseline has set the simulation clock
    List<SectorOrderData> _ordersBeforeBaseline;  // kept until the clock is set, as they refer to its ticks
    // handle the near view's messages that have arrived before the always-visible baseline. It contains the new
    // sector's record, on which the looks of all entities depend.
    std::vector<std::function<void()>> _messagesBeforeSector;
    const std::shared_ptr<Timer> _patience;  // runs while such messages wait
};
