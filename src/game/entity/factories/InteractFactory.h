#pragma once
#include "enum/LayerEnum.h"
#include "game/entity/factories/BaseFactory.h"
#include "game/entity/factories/RangeBuilder.h"
#include "platform/Geometry.h"

class FleetModel;
class Texture;

// What shows the player's hand in the world: marks of what he selects and orders, and how far his things reach. A mark
// leaves the world when nobody holds it any more.
class InteractFactory : public BaseFactory {
public:
    using Mark = std::shared_ptr<Entity>;

    void inject(Context& context) override;

    // Round the foot of what is selected or aimed at; none for a wall.
    Mark showSelection(Entity& target);
    Mark showDestination(Point place);
    // From the moving fleet to where it is going.
    Mark createRouteLine(const Entity& fleet);
    static void updateRouteLine(Entity& line, const Entity& fleet);
    // The box of a selection. An earlier one is stretched.
    Mark showMultiShipSelection(Mark box, const Rectangle& area);

    Mark createRange(Entity& building);  // none for an unarmed turret
    Mark createShipRange(Entity& ship);
    void clearRanges();

private:
    Mark add(const EntityPtr& mark);
    Mark showRange(Entity& entity, const RangeBuilder::Range& range, double larger = 1);
    Mark createPicture(std::shared_ptr<Texture> picture, Position& place, bool linked, const Look& look,
                       int layer = LayerEnum::RANGE);
    static const std::string& faction();

    FleetModel* _fleetModel = nullptr;
    RangeBuilder* _rangeBuilder = nullptr;
    std::shared_ptr<Texture> _line;
};
