#pragma once
#include "game/entity/nodes/shared/SharedNodes.h"
#include "orv/Game.h"

class FleetModel;

// Moves all entities that have a Move component, by the ticks of the server.
class MoveSystem : public System {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void update(double seconds) override;

private:
    void step(MoveNode& node, double seconds);
    void arrive(MoveNode& node);

    FleetModel* _fleetModel = nullptr;
    Game* _game = nullptr;
    NodeList<MoveNode>* _nodes = nullptr;
};
