#pragma once
#include "game/entity/nodes/shared/SharedNodes.h"
#include "orv/Game.h"

// Runs the state machines of entities. A building is removed when its machine has ended.
class FSMSystem : public System {
public:
    void addToGame(Game& game) override;
    void update(double seconds) override;

private:
    Game* _game = nullptr;
    NodeList<FSMNode>* _nodes = nullptr;
};

// Runs the tweens of TweenManual in simulated time, and stops them when the place is left.
class TweenSystem : public System {
public:
    void update(double seconds) override;
    void removeFromGame(Game& game) override;
};
