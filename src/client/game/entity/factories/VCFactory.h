#pragma once
#include "game/entity/factories/BaseFactory.h"

class BuildingVO;
class PlayerModel;
class SectorModel;

// Creates the parts that an entity's VCList names. Each function returns null if there is nothing to show.
class VCFactory : public BaseFactory {
public:
    void inject(Context& context) override;

    EntityPtr createBuildingAnimation(const BuildingVO& building, Entity& parent);
    EntityPtr createBuildingConstruction(const BuildingVO& building, Entity& parent);
    EntityPtr createDebuffTray(Entity& parent);
    EntityPtr createHealthBar(Entity& parent);
    EntityPtr createIsoSquare(Entity& parent, const std::string& type);
    EntityPtr createName(Entity& parent, const std::string& text);
    static double heightOfName(const Entity& parent);  // how far the name's upper edge is above the entity
    EntityPtr createBuildingShield(const BuildingVO& building, Entity& parent);
    EntityPtr createShield(Entity& parent);
    EntityPtr createStateBar(Entity& parent);
    EntityPtr createTurret(const BuildingVO& building, Entity& parent);
    EntityPtr createStarbaseShield(Entity& parent);
    EntityPtr createDepotCannisters(const BuildingVO& building, Entity& parent);
    void destroyComponent(Entity& component);

private:
    PlayerModel* _playerModel = nullptr;
    SectorModel* _sectorModel = nullptr;
};
