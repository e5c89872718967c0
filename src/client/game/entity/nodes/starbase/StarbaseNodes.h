/*
 * Declares the component sets by which starbase systems find buildings, platforms and entities
 * with a State.
 */
#pragma once
#include "orv/Node.h"

class Animation;
class Detail;
class Position;
class State;
class VCList;
struct Building;
struct Platform;
struct Pylon;

struct BuildingNode : Node {
    Component<Animation> animation{this};
    Component<Building> building{this};
    Component<Detail> detail{this};
    Component<Position> position{this};
    // Optional, so that buildings without a Pylon match as well; check it before use.
    Component<Pylon> pylon{this, OPTIONAL};
    Component<VCList> vcList{this, OPTIONAL};  // a force field has none
};

struct PlatformNode : Node {
    Component<Animation> animation{this};
    Component<Detail> detail{this};
    Component<Platform> platform{this};
    Component<Position> position{this};
};

// Here VCList is required, unlike in BuildingNode.
struct StateNode : Node {
    Component<Animation> animation{this};
    Component<Detail> detail{this};
    Component<State> state{this};
    Component<VCList> vcList{this};
};
