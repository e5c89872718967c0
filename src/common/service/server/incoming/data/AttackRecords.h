#pragma once
#include "base/Geometry.h"
#include "enum/RemoveReasonEnum.h"
#include "service/server/replicable/IReplicable.h"

// The entity id of an attack in the world: "Attack" and its number.
std::string attackId(int id);

struct AttackData : IReplicable {
    std::string playerOwnerId;
    std::string entityOwnerId;
    int id = 0;
    Point start;
    int startTick = 0;
    std::string targetEntityId;
    std::string weaponPrototype;
    int subsystemTarget = 0;
    double rotation = 0;  // radians

    void fields(Fields& f) override;
};

struct AreaAttackData : AttackData {
    double endX = 0;
    double endY = 0;
    double reloadTime = 0;
    int finishTick = 0;
    int nextFireTick = 0;
    std::string sourceAttachPoint;

    void fields(Fields& f) override;
};

struct BeamAttackData : AttackData {
    enum {
        TARGET = 0,
        ROTATION = 1,
        TARGET_ATTACH_POINT = 2,
        SCATTER_X = 3,
        SCATTER_Y = 4,
        ATTACK_HIT = 5,
        HIT_LOCATION = 6,
        HIT_TARGET = 7
    };

    std::string sourceAttachPoint;
    std::string targetAttachPoint;
    double targetScatterX = 0;
    double targetScatterY = 0;
    double maxRange = 0;
    bool attackHit = false;
    Point hitLocation;
    std::string hitTarget;

    void fields(Fields& f) override;
    int change(int property, Fields& f) override;
};

// A shot whose position and direction the server updates as it flies.
struct FlyingAttackData : AttackData {
    enum { LOCATION = 0, ROTATION = 1, TARGET = 2 };

    Point location;

    void fields(Fields& f) override;
    int change(int property, Fields& f) override;
};

struct DroneAttackData : FlyingAttackData {
    enum { ORBITING = 3 };

    bool isOrbiting = false;

    void fields(Fields& f) override;
    int change(int property, Fields& f) override;
};

struct ProjectileAttackData : FlyingAttackData {
    Point end;  // destination, if the shot isn't guided
    int finishTick = 0;
    bool guided = false;
    double fadeTime = -1;  // not sent: ticks before finishTick at which the shot starts to fade; below 0: the default

    void fields(Fields& f) override;
};

struct RemovedAttackData : IServerData {
    int id = 0;
    RemoveReasonEnum reason = RemoveReasonEnum::Unknown;
    double x = 0;  // where the attack ended, if a hit, a shield or an interception ended it
    double y = 0;

    void fields(Fields& f) override;
};

struct AreaAttackHitData {
    int attack = 0;
    std::string target;
    double locationX = 0;
    double locationY = 0;

    void fields(Fields& f);
};

// The ship that intercepted an attack.
struct ActiveDefenseHitData {
    std::string attachPoint;
    std::string owningShip;
};
