#pragma once
#include <deque>
#include <string>

#include "orv/Entity.h"
#include "platform/Geometry.h"

// What the shots of a battle know of themselves. The server decides where they go; these say how they are drawn.

// From a gun to where it hits, or to the end of its range.
struct Beam : Object {
    std::string ownerID;
    std::string sourceAttachPoint;
    std::string targetID;           // what it is aimed at
    std::string targetAttachPoint;  // "HULL": the middle
    Point targetScatter;
    std::string hitTarget;  // what it does hit
    Point hitLocation;
    bool attackHit = false;
    double maxRange = 0;
    double baseWidth = 256;     // of its picture
    double strength = 0;        // it grows to 1
    int visibleHitCounter = 0;  // updates until the next flash
};

// It circles its target, and fires by itself.
struct Drone : Object {
    std::string targetID;
    bool isOrbiting = false;
    std::string weaponProto;
    double fireDuration = 0;  // seconds
    double minWeaponTime = 0;
    double maxWeaponTime = 0;
    double time = 0;  // seconds in orbit
    double nextShot = 0;
    double endOfShot = 0;
    std::shared_ptr<Entity> beam;  // of the present shot
};

// What stops an attack: a short beam or a burst.
struct ActiveDefense : Object {
    std::weak_ptr<Entity> owner;
    std::string sourceAttachPoint;
    Point hitLocation;
    bool burst = false;
    double time = 0;
};

// A cone or a cloud that grows and fades.
struct Area : Object {
    struct Shape {
        double scaleX = 1, scaleY = 1, alpha = 1;
    };
    std::string sourceAttachPoint;
    bool moveWithSource = false;
    bool rotateWithSource = false;
    bool useBeamDynamics = false;  // it reaches out from its source
    Shape start;
    Shape end;
    double animLength = 0;  // seconds
    double animTime = 0;
};

// The line behind a missile: a piece for each tick.
struct TrailFX : Object {
    std::size_t maxSegments = 0;
    std::uint32_t color = 0;
    double thickness = 1;
    std::deque<std::shared_ptr<Entity>> segments;  // the newest at the end
    Point lastPosition;
};
