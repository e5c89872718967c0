#pragma once
#include "base/Geometry.h"
#include "enum/server/BattleEntityTypeEnum.h"
#include "enum/server/WeaponStateEnum.h"
#include "service/server/replicable/ReplicableMap.h"
#include "service/server/replicable/ReplicableVector.h"

// Ships, buildings and their modules in a battle. Prototypes are named by their keys; angles are in radians unless a
// comment says otherwise. The enums number the properties as the server does: it changes a property by its number.
// Recordings contain these numbers, too. Never change one, and add none: other servers and clients would refuse it.

struct ModuleData : IReplicable {
    int moduleIdx = 0;
    int type = 0;
    bool isActive = false;
    int offsetX = 0;
    int offsetY = 0;
    std::string modulePrototype;
    std::string weaponPrototype;         // empty unless the module is a weapon
    std::string activeDefensePrototype;  // empty unless the module is an active defense
    std::string slotPrototype;
    std::string attachPointPrototype;

    void fields(Fields& f) override;
};

struct WeaponData : ModuleData {
    enum { WEAPON_STATE = 0, ROTATION = 1 };

    WeaponStateEnum weaponState = WeaponStateEnum::READY;
    static constexpr int STEPS = 256;  // steps of a full turn
    int rotation = 0;

    void fields(Fields& f) override;
    int change(int property, Fields& f) override;
};

struct ActiveDefenseData : ModuleData {
    void fields(Fields& f) override;
};

struct BattleDebuff : IReplicable {
    enum { BEGIN_TICK = 0, END_TICK = 1, STACK_COUNT = 2, MAGNITUDE = 3 };

    std::string prototype;
    int beginTick = 0;
    int endTick = 0;
    int stackCount = 0;
    double magnitude = 0;

    void fields(Fields& f) override;
    int change(int property, Fields& f) override;
};

using DebuffMapByWeapon = ReplicableMap<BattleDebuff>;
using DebuffMapByType = ReplicableMap<DebuffMapByWeapon>;

struct BattleEntityData : IReplicable {
    enum {
        LOCATION = 0,
        TARGET_LOCATION = 1,
        ROTATION = 2,
        VELOCITY = 3,
        RADIUS = 4,
        CURRENT_HEALTH = 5,
        MAX_HEALTH = 6,
        SHIELDS_ENABLED = 7,
        SELECTED_TARGET = 8,
        ORGANIC_TARGET = 9,
        SHIELDS_HEALTH = 10,
        WEAPONS = 11,
        ACTIVE_DEFENSES = 12,
        DEBUFFS = 13
    };
    static constexpr const char* NO_TARGET = "UNSET";

    std::string id;
    std::string ownerId;
    std::string factionId;
    BattleEntityTypeEnum type = BattleEntityTypeEnum::UNKNOWN;
    Point location;
    int gridLocationX = 0;  // only for buildings and platforms
    int gridLocationY = 0;
    Point targetLocation;
    double rotation = 0;
    Point velocity;
    int radius = 0;
    int currentHealth = 0;
    int maxHealth = 0;
    bool shieldsEnabled = false;
    int shieldsCurrentHealth = 0;
    std::string selectedTargetId;  // chosen by the player; takes precedence
    std::string organicTargetId;   // chosen by the ship or turret itself
    int subsystemTarget = 0;
    std::string shipPrototype;
    std::string buildingPrototype;
    std::string factionPrototype;  // FactionEnum
    // all modules of the baseline, including weapons and active defenses
    std::vector<std::shared_ptr<ModuleData>> modules;
    ReplicableVector<WeaponData> weapons;
    ReplicableVector<ActiveDefenseData> activeDefenses;
    std::vector<std::string> subsystems;       // prototype keys
    std::vector<std::string> connectedPylons;  // for a force field: the two pylons at its ends
    DebuffMapByType debuffs;

    void fields(Fields& f) override;
    int change(int property, Fields& f) override;
    void resetDeltas() override;
};

struct BattleParticipantInfo : IServerData {
    std::string id;
    int level = 0;

    void fields(Fields& f) override;
};

// A line that the battle server asks the client to draw, for debugging.
struct DebugLineData : IServerData {
    int id = 0;
    double startX = 0;
    double startY = 0;
    double endX = 0;
    double endY = 0;
    int startColor = 0;  // 0xRRGGBB
    int endColor = 0;
    std::string relativeToKey;

    void fields(Fields& f) override;
};
