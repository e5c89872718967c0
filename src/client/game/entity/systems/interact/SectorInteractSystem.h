#pragma once
#include <map>

#include "base/Signal.h"
#include "game/entity/nodes/shared/SharedNodes.h"
#include "game/entity/systems/interact/InteractSystem.h"

class FleetModel;
class InteractFactory;
class SectorController;
class SectorModel;
struct Mission;

struct MissionNode : Node {
    Component<Mission> mission{this};
    Component<Position> position{this};
};

// The player's control of a sector: selects one of his fleets, sends it to places, and marks its route and its target.
// Clicks on other things are passed to the presenter.
class SectorInteractSystem : public InteractSystem, public ISectorInteractSystem {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void removeFromGame(Game& game) override;
    void update(double seconds) override;

    void setPresenter(ISectorPresenter* presenter) override { _presenter = presenter; }
    std::shared_ptr<Entity> selected() const override { return _selected; }
    std::shared_ptr<Entity> selectedEnemy() const override { return _enemy.lock(); }
    void selectEntity(const std::shared_ptr<Entity>& entity, bool jump = true) override;
    void awaitFleet(const std::string& id) override;
    void removeTargetSelection() override;
    std::vector<std::shared_ptr<Entity>> missionEntities() const override;
    void addSelectionChangeListener(const Listener<Entity*>& listener) override { _selectionChanged.add(listener); }
    void addCoordsListener(const Listener<double, double>& listener) override { _coords.add(listener); }

protected:
    void onClick(Point at) override;
    void onMove(Point at) override;
    void onKey(int key) override;

private:
    using Mark = std::shared_ptr<Entity>;
    void onJoined(OwnedNode& node);
    void onLeft(OwnedNode& node);
    void clickEntity(Point at, const std::shared_ptr<Entity>& entity);
    void sendSelected(Point at);
    bool obeys(const std::string& id) const;
    bool isSettled(const std::string& id, double timeout);
    void cycle(bool forwards);
    void showSelector();
    void clear();

    FleetModel* _fleetModel = nullptr;
    InteractFactory* _interactFactory = nullptr;
    ISectorPresenter* _presenter = nullptr;
    SectorController* _sectorController = nullptr;
    SectorModel* _sectorModel = nullptr;
    NodeList<MissionNode>* _missions = nullptr;
    NodeList<OwnedNode>* _owned = nullptr;
    Signal<Entity*> _selectionChanged;
    Signal<double, double> _coords;

    std::shared_ptr<Entity> _selected;
    std::weak_ptr<Entity> _enemy;
    Mark _selector;
    Mark _selectorEnemy;
    Mark _destination;
    Mark _routeLine;
    std::string _awaitedFleet;  // id of a fleet that has just been launched; empty for none
    double _launchTimeout = 0;  // seconds for which no other fleet is selected when it appears
    // seconds until an order that the server hasn't followed is given up, by the id of the fleet that was sent
    std::map<std::string, double> _orderTimeouts;
};
