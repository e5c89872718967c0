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

// Turns visible fleets to their direction, and shows the flames of their engines during long movements.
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
