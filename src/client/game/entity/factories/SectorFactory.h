#pragma once
#include "game/entity/factories/BaseFactory.h"

class PlayerModel;
class SectorModel;
struct SectorEntityData;
struct SectorObjectiveData;

// Creates the entities of a sector: fleets, bases, gates, depots, derelicts, and the objectives of missions.
class SectorFactory : public BaseFactory {
public:
    void inject(Context& context) override;

    EntityPtr create(const SectorEntityData& data);  // null for an unknown type or an unknown ship
    EntityPtr createObjective(const SectorObjectiveData& data);
    EntityPtr createOutpost(const SectorEntityData& data);

    // Shows the damage and the protection of a base.
    void updateSectorBase(Entity& base, double health, bool isProtected);

private:
    EntityPtr createFleet(const SectorEntityData& data);
    EntityPtr createSectorBase(const SectorEntityData& data);
    EntityPtr createThing(const SectorEntityData& data, const std::string& asset);  // an entity that doesn't move
    EntityPtr createAt(const std::string& id, const std::string& asset, double x, double y, const Look& look);

    PlayerModel* _playerModel = nullptr;
    SectorModel* _sectorModel = nullptr;
};
