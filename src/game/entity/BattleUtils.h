#pragma once
#include <string>

#include "base/Context.h"
#include "platform/Geometry.h"

class AssetModel;
class Entity;
class IPrototype;
class PrototypeModel;
class PrototypeVO;

// The server and the game data know the world as a flat plane; it is seen from above at a slant. This tells where a
// point of a hull (a gun, an engine, the pivot of a turret) is on the screen, for an entity as it stands now.
class BattleUtils : public Injectable, public Reachable<BattleUtils> {
public:
    void inject(Context& context) override;

    // Those of a hull whose type begins so.
    std::vector<std::shared_ptr<PrototypeVO>> attachPointsOf(const IPrototype& hull, std::string_view type) const;

    // Without such an attach point, the entity's own.
    Point getAttachPointLocation(const Entity& entity, const std::string& attachPoint) const;
    double getAttachPointRotation(const Entity& entity, const std::string& attachPoint) const;
    // A child whose prototype is an attach point of its parent.
    void moveToAttachPoint(const Entity& parent, Entity& child, bool rotate = true) const;

    static double isoCrunchAngle(double angle);  // as it looks
    static int headingFrame(double angle);       // of a ship's 120 pictures, that which looks there

private:
    AssetModel* _assetModel = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
};
