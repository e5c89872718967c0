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

// Creates the shots of a battle. The id of a shot's entity is attackId() of the id in the server's record.
class AttackFactory : public BaseFactory {
public:
    void inject(Context& context) override;

    // The functions that return an entity return null if the weapon is unknown.
    EntityPtr createProjectile(const ProjectileAttackData& data, const Entity* source = nullptr);
    EntityPtr createBeam(const BeamAttackData& data);
    static void aim(Beam& beam, const BeamAttackData& data);
    EntityPtr createDrone(const DroneAttackData& data);
    EntityPtr createArea(const AreaAttackData& data);
    void createActiveDefenseInterceptor(Entity& ship, const std::string& attachPoint, Point place);

    // Shots of drones, which the server doesn't send.
    EntityPtr createDroneBeam(const Entity& drone, const Entity& target, const std::string& weapon);
    void createDroneShot(const Entity& drone, const Entity& target, const std::string& weapon, double seconds);

private:
    EntityPtr create(const AttackData& data, const std::string& asset, Look look, double rotation);
    std::string missileOf(const ProjectileAttackData& data, const Entity* source) const;

    SectorModel* _sectorModel = nullptr;
    int _droneShots = 1;
};
