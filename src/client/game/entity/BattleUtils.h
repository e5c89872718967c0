#pragma once
#include <string>

#include "base/Context.h"
#include "base/Geometry.h"

class AssetModel;
class Entity;
class IPrototype;
class PrototypeModel;
class PrototypeVO;

// The server and the game data describe the world as a flat plane, which the player sees at a slant from above. These
// functions convert angles, and find the attach points of a hull (guns, engines, the pivot of a turret) in the world as
// it is drawn.
class BattleUtils : public Injectable, public Reachable<BattleUtils> {
public:
    void inject(Context& context) override;

    // The hull's attach points whose type begins with this text.
    std::vector<std::shared_ptr<PrototypeVO>> attachPointsOf(const IPrototype& hull, std::string_view type) const;

    // If the attach point doesn't exist, these return the entity's own location and rotation.
    Point getAttachPointLocation(const Entity& entity, const std::string& attachPoint) const;
    double getAttachPointRotation(const Entity& entity, const std::string& attachPoint) const;
    // Moves a child to the attach point of its parent. The child's prototype is that attach point.
    void moveToAttachPoint(const Entity& parent, Entity& child, bool rotate = true) const;

    static double isoCrunchAngle(double angle);  // the angle at which a heading on the flat plane is drawn
    static int headingFrame(double angle);       // index of the ship's picture with this heading

private:
    AssetModel* _assetModel = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
};
