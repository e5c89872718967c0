#pragma once
#include <string>

#include "base/Object.h"

// Small components that tell one thing about an entity.

struct Owned : Object {};           // it belongs to the player
struct Enemy : Object {};           // it is hostile to him
struct EventComponent : Object {};  // a timed event has brought it into the sector
struct Mission : Object {};         // a mission asks for it
struct Shown : Object {};           // it is on the screen: the render system gives and takes this

// The player can select it.
struct Interactable : Object {
    bool selected = false;
};

// It is hidden while it is out of sight: the cells of the world in which it lies.
struct Grid : Object {
    struct Cells {
        int left = 0, top = 0, right = -1, bottom = -1;
        bool meets(const Cells& other) const {
            return left <= other.right && right >= other.left && top <= other.bottom && bottom >= other.top;
        }
        bool operator==(const Cells&) const = default;
    };
    Cells cells;
};

// What a fleet in the sector carries.
struct Cargo : Object {
    double cargo = 0;
};

// The glow of a ship's weapon that charges.
struct Muzzle : Object {
    int moduleIdx = 0;
    std::string weaponClass;
    bool charging = false;
    double currentFrame = -1;   // -1 while it rests
    double chargeDuration = 0;  // in frames
    double baseScale = 1;       // when fully charged
};

// The smoke of a ship that is badly hit.
struct Damage : Object {
    double rotOffset = 0;  // each cloud looks another way
};

// The flame of a ship's engine.
struct Thruster : Object {
    std::string direction;  // "Forward", "Right", "Backward" or "Left"
};
