#pragma once
#include "game/entity/factories/BaseFactory.h"

class PlayerModel;
class SectorModel;
struct SectorEntityData;
struct SectorObjectiveData;

// What there is in a sector: fleets, bases, gates, depots, derelicts, and the places to which missions lead.
class SectorFactory : public BaseFactory {
public:
    void inject(Context& context) override;

    EntityPtr create(const SectorEntityData& data);  // none of an unknown kind
    EntityPtr createObjective(const SectorObjectiveData& data);
    EntityPtr createOutpost(const SectorEntityData& data);

    // How a base looks at its health, and inside its bubble.
    void updateSectorBase(Entity& base, double health, bool bubbled);

private:
    EntityPtr createFleet(const SectorEntityData& data);
    EntityPtr createSectorBase(const SectorEntityData& data);
    EntityPtr createThing(const SectorEntityData& data, const std::string& asset);  // that stands still
    EntityPtr createAt(const std::string& id, const std::string& asset, double x, double y, const Look& look);

    PlayerModel* _playerModel = nullptr;
    SectorModel* _sectorModel = nullptr;
};
