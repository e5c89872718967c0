/*
 * Declares which components an entity needs to be handled by a kind of system. A node gives its
 * system direct access to those components. None of them is optional here, so an entity that lacks
 * one doesn't match the node.
 */
#pragma once
#include "orv/Node.h"

class Animation;
class Detail;
class FSM;
class Move;
class Position;
class VCList;
struct Enemy;
struct Grid;
struct Interactable;
struct Owned;
struct Shown;

// Nodes for the systems that all places have in common.

struct AnimationNode : Node {
    Component<Detail> detail{this};
    Component<Animation> animation{this};
};

// An entity without a Position can match AnimationNode, but not this node.
struct RenderNode : Node {
    Component<Animation> animation{this};
    Component<Detail> detail{this};
    Component<Position> position{this};
};

// Has the same components as EnemyNode except for Owned in place of Enemy, which tells the two
// groups apart.
struct OwnedNode : Node {
    Component<Animation> animation{this};
    Component<Detail> detail{this};
    Component<Interactable> interactable{this};
    Component<Owned> owned{this};
    Component<Position> position{this};
};

struct EnemyNode : Node {
    Component<Animation> animation{this};
    Component<Detail> detail{this};
    Component<Interactable> interactable{this};
    Component<Enemy> enemy{this};
    Component<Position> position{this};
};

// A visible entity that can have parts.
struct VCNode : Node {
    Component<Shown> shown{this};
    Component<VCList> vcList{this};
};

struct MoveNode : Node {
    Component<Animation> animation{this};
    Component<Detail> detail{this};
    Component<Move> move{this};
    Component<Position> position{this};
};

// The attack icon of a sector battle matches through its Grid component.
struct GridNode : Node {
    Component<Animation> animation{this};
    Component<Grid> grid{this};
    Component<Position> position{this};
};

struct FSMNode : Node {
    Component<Detail> detail{this};
    Component<FSM> fsm{this};
};
