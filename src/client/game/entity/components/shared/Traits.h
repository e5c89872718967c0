#pragma once
#include <string>

#include "base/Object.h"

// Small components that tell one thing about an entity.

struct Owned : Object {};           // it belongs to the player
struct Enemy : Object {};           // hostile to the player
struct EventComponent : Object {};  // a timed event has brought it into the sector
struct Mission : Object {};         // target of a mission
struct Shown : Object {};           // it has a display object; RenderSystem adds and removes this

// The player can click the entity. `selected` is used in battles only.
struct Interactable : Object {
    bool selected = false;
};

// The cells of the world that an entity touches. GridSystem hides the entity while none of them is in view.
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

// The goods in a fleet's hold, or those left in a wreck.
struct Cargo : Object {
    double cargo = 0;
};

// The glow at a ship's gun while it charges.
struct Muzzle : Object {
    int moduleIdx = 0;
    std::string weaponClass;
    bool charging = false;
    double currentFrame = -1;   // below 0 while there is no glow
    double chargeDuration = 0;  // in frames
    double baseScale = 1;       // when fully charged
};

// The smoke of a ship that is badly hit.
struct Damage : Object {
    double rotOffset = 0;  // radians; different for each cloud
};

// The flame of a ship's engine.
struct Thruster : Object {
    std::string direction;  // "Forward", "Right", "Backward" or "Left"
};
