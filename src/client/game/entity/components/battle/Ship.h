#pragma once
#include <array>
#include <map>

#include "base/Geometry.h"
#include "enum/server/WeaponStateEnum.h"
#include "model/prototype/EquippedVO.h"
#include "orv/Entity.h"

// A ship in a battle, with the effects that are attached to it while it is visible.
struct Ship : Object {
    std::vector<std::shared_ptr<Entity>> attachments;    // flames of its engines, glows of its charging guns
    std::vector<std::shared_ptr<Entity>> damageEffects;  // smoke
    std::array<Point, 3> samples;  // positions from the server, one every three ticks, the newest first
    int lastSample = 0;            // tick at which the newest sample was taken
    double accelThreshold = 0.1;
    bool thrustersBack = false;  // the rear engines burn
};

// The modules of a ship: by attach point, by slot, and by the server's index.
struct Modules : Object {
    struct Module {
        int index = 0;
        PrototypePtr prototype;
    };
    std::map<std::string, Module> byAttachPoint;
    SlotModules bySlot;
    std::map<int, WeaponStateEnum> moduleStates;   // by index
    std::map<int, PrototypePtr> activatedModules;  // by index; modules that the player can switch on

    const Module* getModuleByAttachPoint(const std::string& attachPoint) const {
        auto found = byAttachPoint.find(attachPoint);
        return found == byAttachPoint.end() ? nullptr : &found->second;
    }

    // After a module was switched on, it can't be used again for its reload time. isActive() tells whether it can be
    // used now. Times are in milliseconds.
    void activateModule(int index);
    double getModuleReloadTime(int index) const;
    double moduleCooldownTimeRemaining(int index) const;
    bool isActive(int index) const { return activatedModules.contains(index) && !moduleCooldownTimeRemaining(index); }

private:
    std::map<int, std::int64_t> _activated;  // times when modules were last switched on, by index
};

// Debuffs on a ship or building, the oldest first: each kind's asset, and how often the debuff has been applied.
struct DebuffTray : Object {
    std::vector<std::pair<std::string, int>> stacks;
};
