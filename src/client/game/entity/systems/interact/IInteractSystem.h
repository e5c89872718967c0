#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/Listener.h"

class Entity;
class FleetVO;
class IPrototype;
class ISectorPresenter;
class IStarbasePresenter;
enum class PurchaseTypeEnum : int;

// The interface through which presenters use the system for the player's actions in the world. Each place has its own
// system: outside a sector, Game::getSystem<ISectorInteractSystem>() returns null. Places are in world units.
class IInteractSystem {
public:
    virtual ~IInteractSystem() = default;
    virtual void jumpToLocation(double x, double y) = 0;
    virtual void moveToLocation(double x, double y, double seconds = 1) = 0;
    virtual void followEntity(std::shared_ptr<Entity> entity) = 0;  // null: stop following
    virtual void progressFTE() = 0;  // continues the training if it waits for an action in the world
};

class IStarbaseInteractSystem : public virtual IInteractSystem {
public:
    virtual void setPresenter(IStarbasePresenter* presenter) = 0;
    virtual void buildFromPrototype(const std::shared_ptr<IPrototype>& building, PurchaseTypeEnum purchaseType) = 0;
    virtual void moveSelected() = 0;
    virtual void updateRanges() = 0;  // must be called when a building has changed
};

class ISectorInteractSystem : public virtual IInteractSystem {
public:
    virtual void setPresenter(ISectorPresenter* presenter) = 0;
    virtual std::shared_ptr<Entity> selected() const = 0;  // the player's selected fleet; null for none
    virtual std::shared_ptr<Entity> selectedEnemy() const = 0;
    virtual void selectEntity(const std::shared_ptr<Entity>& entity, bool jump = true) = 0;
    void selectInPlace(const std::shared_ptr<Entity>& entity) { selectEntity(entity, false); }  // the view stays
    virtual void awaitFleet(const std::string& id) = 0;  // selects a launched fleet when it appears
    virtual void removeTargetSelection() = 0;
    virtual std::vector<std::shared_ptr<Entity>> missionEntities() const = 0;
    virtual void addSelectionChangeListener(const Listener<Entity*>& listener) = 0;
    virtual void addCoordsListener(const Listener<double, double>& listener) = 0;
};

class IBattleInteractSystem : public virtual IInteractSystem {
public:
    virtual void selectOwnedShipByID(const std::string& id) = 0;
    // The player's fleet to which keys for slots and groups refer; null if he has none in this battle. In a simulation
    // it holds the ships that the server lends him.
    virtual std::shared_ptr<FleetVO> fleet() const = 0;
    virtual void addControlledListener(const Listener<const std::vector<std::shared_ptr<Entity>>&>& listener) = 0;
};
