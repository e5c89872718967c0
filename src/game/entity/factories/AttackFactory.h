#pragma once
#include "game/entity/factories/BaseFactory.h"

class SectorModel;
struct AreaAttackData;
struct AttackData;
struct Beam;
struct BeamAttackData;
struct DroneAttackData;
struct Point;
struct ProjectileAttackData;

// The shots of a battle. Each is known by the id of its record.
class AttackFactory : public BaseFactory {
public:
    void inject(Context& context) override;

    // None of an unknown weapon.
    EntityPtr createProjectile(const ProjectileAttackData& data, const Entity* source = nullptr);
    EntityPtr createBeam(const BeamAttackData& data);
    static void aim(Beam& beam, const BeamAttackData& data);
    EntityPtr createDrone(const DroneAttackData& data);
    EntityPtr createArea(const AreaAttackData& data);
    void createActiveDefenseInterceptor(Entity& ship, const std::string& attachPoint, Point place);

    // What a drone fires by itself.
    EntityPtr createDroneBeam(const Entity& drone, const Entity& target, const std::string& weapon);
    void createDroneShot(const Entity& drone, const Entity& target, const std::string& weapon, double seconds);

private:
    EntityPtr create(const AttackData& data, const std::string& asset, Look look, double rotation);
    std::string missileOf(const ProjectileAttackData& data, const Entity* source) const;

    SectorModel* _sectorModel = nullptr;
    int _droneShots = 1;
};
