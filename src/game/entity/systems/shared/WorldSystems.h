#pragma once
#include "game/entity/nodes/shared/SharedNodes.h"
#include "orv/Game.h"

// Runs the machines of the entities that have one. A building whose machine has ended goes.
class FSMSystem : public System {
public:
    void addToGame(Game& game) override;
    void update(double seconds) override;

private:
    Game* _game = nullptr;
    NodeList<FSMNode>* _nodes = nullptr;
};

// Tweens of the world run in its own time, and end with it.
class TweenSystem : public System {
public:
    void update(double seconds) override;
    void removeFromGame(Game& game) override;
};
