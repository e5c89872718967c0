#pragma once
#include "game/entity/factories/BaseFactory.h"
#include "game/entity/factories/IVCFactory.h"

class PlayerModel;
class SectorModel;

class VCFactory : public BaseFactory, public IVCFactory {
public:
    void inject(Context& context) override;

    EntityPtr createBuildingAnimation(const BuildingVO& building, Entity& parent) override;
    EntityPtr createBuildingConstruction(const BuildingVO& building, Entity& parent) override;
    EntityPtr createDebuffTray(Entity& parent) override;
    EntityPtr createHealthBar(Entity& parent) override;
    EntityPtr createIsoSquare(Entity& parent, const std::string& type) override;
    EntityPtr createName(Entity& parent, const std::string& text) override;
    EntityPtr createBuildingShield(const BuildingVO& building, Entity& parent) override;
    EntityPtr createShield(Entity& parent) override;
    EntityPtr createStateBar(Entity& parent) override;
    EntityPtr createTurret(const BuildingVO& building, Entity& parent) override;
    EntityPtr createStarbaseShield(Entity& parent) override;
    EntityPtr createDepotCannisters(const BuildingVO& building, Entity& parent) override;
    void destroyComponent(Entity& component) override;

private:
    PlayerModel* _playerModel = nullptr;
    SectorModel* _sectorModel = nullptr;
};
