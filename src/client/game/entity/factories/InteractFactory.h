#pragma once
#include "base/Geometry.h"
#include "game/entity/factories/BaseFactory.h"
#include "game/entity/factories/RangeBuilder.h"

class FleetModel;
class Texture;

// Creates the marks for the player's selections and orders in the world, and the ranges of his ships and buildings. A
// mark is removed when its last pointer is dropped.
class InteractFactory : public BaseFactory {
public:
    using Mark = std::shared_ptr<Entity>;

    void inject(Context& context) override;

    // A ring around the entity that is selected or attacked; null for force fields.
    Mark showSelection(Entity& target);
    Mark showDestination(Point place);
    // A line from a fleet to its destination.
    Mark createRouteLine(const Entity& fleet);
    static void updateRouteLine(Entity& line, const Entity& fleet);
    // The box in which the player selects ships. Creates it if `box` is null, otherwise changes its size.
    Mark showMultiShipSelection(Mark box, const Rectangle& area);

    Mark createRange(Entity& building);  // null for a turret without a weapon
    Mark createShipRange(Entity& ship, RangeBuilder::Company company = RangeBuilder::ALONE);
    void clearRanges();

private:
    Mark add(const EntityPtr& mark);
    Mark showRange(Entity& entity, const RangeBuilder::Range& range, double larger = 1);
    Mark createPicture(std::shared_ptr<Texture> picture, Position* owner, const Look& look,
                       LayerEnum layer = LayerEnum::RANGE);
    static const std::string& faction();

    FleetModel* _fleetModel = nullptr;
    RangeBuilder* _rangeBuilder = nullptr;
    std::shared_ptr<Texture> _line;
};
