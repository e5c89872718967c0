#pragma once
#include <array>
#include <map>

#include "model/prototype/EquippedVO.h"
#include "orv/Entity.h"
#include "platform/Geometry.h"

// A ship in a battle, with the effects that are attached to it while it is visible.
struct Ship : Object {
    std::vector<std::shared_ptr<Entity>> attachments;    // flames of its engines, glows of its charging guns
    std::vector<std::shared_ptr<Entity>> damageEffects;  // smoke
    std::array<Point, 3> samples;                        // latest positions from the server, the newest first
    int lastSample = 0;                                  // tick of the newest position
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
    std::map<int, int> moduleStates;               // by index; 1: charging, 2: firing
    std::map<int, PrototypePtr> activatedModules;  // by index; those that the player switches on

    const Module* getModuleByAttachPoint(const std::string& attachPoint) const {
        auto found = byAttachPoint.find(attachPoint);
        return found == byAttachPoint.end() ? nullptr : &found->second;
    }

    // After it was switched on, a module needs some time until it can be used again. Times are in milliseconds.
    void activateModule(int index);
    double getModuleReloadTime(int index) const;
    double moduleCooldownTimeRemaining(int index) const;
    bool isActive(int index) const { return activatedModules.contains(index) && !moduleCooldownTimeRemaining(index); }

private:
    std::map<int, std::int64_t> _activated;  // times when modules were last switched on, by index
};

// Debuffs on a ship or building, the oldest first: the asset of each kind, and how often it has been applied.
struct DebuffTray : Object {
    std::vector<std::pair<std::string, int>> stacks;
};
