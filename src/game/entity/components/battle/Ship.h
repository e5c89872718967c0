#pragma once
#include <array>
#include <map>

#include "model/prototype/EquippedVO.h"
#include "orv/Entity.h"
#include "platform/Geometry.h"

// A ship in a battle, and what burns on it while it is seen.
struct Ship : Object {
    std::vector<std::shared_ptr<Entity>> attachments;    // thrusters, and guns that charge
    std::vector<std::shared_ptr<Entity>> damageEffects;  // smoke
    std::array<Point, 3> samples;                        // where it was led, the last one first
    int lastSample = 0;                                  // a tick
    double accelThreshold = 0.1;
    bool thrustersBack = false;  // they fire
};

// What is built into it, by the server's numbers and by where it sits.
struct Modules : Object {
    struct Module {
        int index = 0;
        PrototypePtr prototype;
    };
    std::map<std::string, Module> byAttachPoint;
    SlotModules bySlot;
    std::map<int, int> moduleStates;               // 1: it charges, 2: it fires
    std::map<int, PrototypePtr> activatedModules;  // those that are switched on by hand

    const Module* getModuleByAttachPoint(const std::string& attachPoint) const {
        auto found = byAttachPoint.find(attachPoint);
        return found == byAttachPoint.end() ? nullptr : &found->second;
    }

    // Once switched on, a module has to load again. Milliseconds.
    void activateModule(int index);
    double getModuleReloadTime(int index) const;
    double moduleCooldownTimeRemaining(int index) const;
    bool isActive(int index) const { return activatedModules.contains(index) && !moduleCooldownTimeRemaining(index); }

private:
    std::map<int, std::int64_t> _activated;  // since when
};

// What weakens it: kinds by their assets, in the order in which they came, and how strong each is (1 to 3).
struct DebuffTray : Object {
    std::vector<std::pair<std::string, int>> stacks;
};
