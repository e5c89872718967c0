#pragma once
#include "game/entity/components/battle/Attacks.h"
#include "orv/Game.h"

class Animation;
class AttackFactory;
class Position;
class VFXFactory;

template <class Kind>
struct AttackNode : Node {
    Component<Animation> animation{this};
    Component<Kind> attack{this};
    Component<Position> position{this};
};

// Keeps each beam between its gun and the place that it hits.
class BeamSystem : public System {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void update(double seconds) override;

private:
    void aim(AttackNode<Beam>& node);

    Game* _game = nullptr;
    VFXFactory* _vfxFactory = nullptr;
    NodeList<AttackNode<Beam>>* _beams = nullptr;
};

// Turns drones to their targets, and lets them fire. A drone explodes when it is removed.
class DroneSystem : public System {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void update(double seconds) override;

private:
    void onGone(AttackNode<Drone>& node);
    void fire(AttackNode<Drone>& node, Entity& target);

    AttackFactory* _attackFactory = nullptr;
    Game* _game = nullptr;
    VFXFactory* _vfxFactory = nullptr;
    NodeList<AttackNode<Drone>>* _drones = nullptr;
};

// Plays the effects of active defences, and removes them at their end.
class ActiveDefenseSystem : public System {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void update(double seconds) override;

private:
    AttackFactory* _attackFactory = nullptr;
    NodeList<AttackNode<ActiveDefense>>* _defenses = nullptr;
};

class AreaSystem : public System {
public:
    void addToGame(Game& game) override;
    void update(double seconds) override;

private:
    Game* _game = nullptr;
    NodeList<AttackNode<Area>>* _areas = nullptr;
};

// Draws the trails behind missiles.
class TrailFXSystem : public System {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void update(double seconds) override;

private:
    void onGone(AttackNode<TrailFX>& node);
    void extend(AttackNode<TrailFX>& node);

    VFXFactory* _vfxFactory = nullptr;
    NodeList<AttackNode<TrailFX>>* _missiles = nullptr;
    int _lastTick = 0;
};
