/*
 * Declares the system that decorates ships in a battle, and the node through which it reaches
 * their components; as Shown is one of these, the callbacks follow a ship's visibility.
 */
#pragma once
#include "orv/Game.h"

class Animation;
class Detail;
class Health;
class Move;
class Position;
class VFXFactory;
struct Modules;
struct Ship;
struct Shown;
// Declared with its underlying type, so that charge() can take it by value without the full
// definition; both must name the same type.
enum class WeaponStateEnum : int;

struct ShipNode : Node {
    Component<Animation> animation{this};
    Component<Detail> detail{this};
    Component<Health> health{this};
    Component<Modules> modules{this};
    Component<Move> move{this};
    Component<Position> position{this};
    Component<Ship> ship{this};
    Component<Shown> shown{this};
};

// Updates the visible ships of a battle: heading, flames of the engines, glow of charging guns, and smoke.
class ShipSystem : public System {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void update(double seconds) override;

private:
    void onShown(ShipNode& node);
    void onHidden(ShipNode& node);
    static void turn(ShipNode& node);
    static void accelerate(ShipNode& node);
    void smoke(ShipNode& node);
    static void charge(Entity& muzzle, WeaponStateEnum state);

    VFXFactory* _vfxFactory = nullptr;
    // Set by addToGame(), which must run before the first update().
    NodeList<ShipNode>* _ships = nullptr;
};
