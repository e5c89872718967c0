#pragma once
#include "orv/Node.h"

class Animation;
class Detail;
class Position;
class Render;
class RenderSprite;
class VCList;
struct Enemy;
struct Interactable;
struct Owned;

// How the systems of all worlds see their entities.

struct AnimationNode : Node {
    Component<Detail> detail{this};
    Component<Animation> animation{this};
};

struct RenderNode : Node {
    Component<Animation> animation{this};
    Component<Detail> detail{this};
    Component<Position> position{this};
};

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

// What is seen, and has parts: drawn as a picture, or as a container that holds further ones. The render system puts
// the render object on its entity, under its own class.
struct VCNode : Node {
    Component<Render> render{this};
    Component<VCList> vcList{this};
};

struct VCSpriteNode : Node {
    Component<RenderSprite> render{this};
    Component<VCList> vcList{this};
};
