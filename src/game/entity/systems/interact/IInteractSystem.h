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

// What presenters ask of the system that has the world in its hands: game.getSystem<ISectorInteractSystem>() is none
// outside the sector. Places are in the units of the world.
class IInteractSystem {
public:
    virtual ~IInteractSystem() = default;
    virtual void jumpToLocation(double x, double y) = 0;
    virtual void moveToLocation(double x, double y, double seconds = 1) = 0;
    virtual void followEntity(std::shared_ptr<Entity> entity) = 0;  // none: stay
    virtual void progressFTE() = 0;                                 // if the training waits for what was done
};

class IStarbaseInteractSystem : public virtual IInteractSystem {
public:
    virtual void setPresenter(IStarbasePresenter* presenter) = 0;
    virtual void buildFromPrototype(const std::shared_ptr<IPrototype>& building, int purchaseType) = 0;
    virtual void moveSelected() = 0;
    virtual void updateRanges() = 0;  // a building has changed
};

class ISectorInteractSystem : public virtual IInteractSystem {
public:
    virtual void setPresenter(ISectorPresenter* presenter) = 0;
    virtual std::shared_ptr<Entity> selected() const = 0;  // the player's own
    virtual std::shared_ptr<Entity> selectedEnemy() const = 0;
    virtual void selectEntity(const std::shared_ptr<Entity>& entity, bool jump = true) = 0;
    virtual void awaitFleet(const std::string& id) = 0;  // selected as soon as it comes out
    virtual void removeTargetSelection() = 0;
    virtual std::vector<std::shared_ptr<Entity>> missionEntities() const = 0;
    virtual void addSelectionChangeListener(const Listener<Entity*>& listener) = 0;
    virtual void addCoordsListener(const Listener<double, double>& listener) = 0;
};

class IBattleInteractSystem : public virtual IInteractSystem {
public:
    virtual void selectOwnedShipByID(const std::string& id) = 0;
    virtual std::shared_ptr<FleetVO> fleet() const = 0;  // of the player's, whose ships he has in hand
    virtual void addControlledListener(const Listener<const std::vector<std::shared_ptr<Entity>>&>& listener) = 0;
};
