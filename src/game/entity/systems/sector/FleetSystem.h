#pragma once
#include "orv/Game.h"

class Animation;
class Detail;
class Move;
class Position;
class VFXFactory;
struct Fleet;
struct Shown;

struct FleetNode : Node {
    Component<Animation> animation{this};
    Component<Detail> detail{this};
    Component<Fleet> fleet{this};
    Component<Move> move{this};
    Component<Position> position{this};
    Component<Shown> shown{this};
};

// Turns the fleets that are seen into their direction, and burns their engines on long ways.
class FleetSystem : public System {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void update(double seconds) override;

private:
    void onShown(FleetNode& node);
    void onHidden(FleetNode& node);
    void burn(FleetNode& node);
    void turn(FleetNode& node);

    VFXFactory* _vfxFactory = nullptr;
    NodeList<FleetNode>* _fleets = nullptr;
};
