#pragma once
#include "game/entity/factories/BaseFactory.h"

class BuildingVO;
class PlayerModel;
class SectorModel;

// Makes the parts that an entity has while it is seen. Some have nothing to show: none then.
class VCFactory : public BaseFactory {
public:
    void inject(Context& context) override;

    EntityPtr createBuildingAnimation(const BuildingVO& building, Entity& parent);
    EntityPtr createBuildingConstruction(const BuildingVO& building, Entity& parent);
    EntityPtr createDebuffTray(Entity& parent);
    EntityPtr createHealthBar(Entity& parent);
    EntityPtr createIsoSquare(Entity& parent, const std::string& type);
    EntityPtr createName(Entity& parent, const std::string& text);
    static double heightOfName(const Entity& parent);  // of its upper edge above the middle of the thing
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
