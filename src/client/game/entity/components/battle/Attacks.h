#pragma once
#include <deque>
#include <string>

#include "base/Geometry.h"
#include "orv/Entity.h"

// Components of the shots in a battle. The server decides where shots go; these describe how they are drawn.

// A beam from a gun to the place that it hits, or to the end of its range.
struct Beam : Object {
    std::string ownerID;
    std::string sourceAttachPoint;
    std::string targetID;           // entity at which the gun aims
    std::string targetAttachPoint;  // "HULL" for the middle of the target
    Point targetScatter;
    std::string hitTarget;  // entity that the beam really hits
    Point hitLocation;
    bool attackHit = false;
    double maxRange = 0;
    double baseWidth = 256;     // width of its picture
    double strength = 0;        // 0 to 1: the beam grows to its full length
    int visibleHitCounter = 0;  // updates with a hit until the next one shows an effect
};

// A drone, which circles its target. The client decides when it fires.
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
    std::shared_ptr<Entity> beam;  // of the present shot; null if there is none
};

// The effect of an active defence that stops an attack: a short beam or a burst.
struct ActiveDefense : Object {
    std::weak_ptr<Entity> owner;
    std::string sourceAttachPoint;
    Point hitLocation;
    bool burst = false;
    double time = 0;
};

// An area attack, drawn as a cone or a cloud that grows and fades.
struct Area : Object {
    struct Shape {
        double scaleX = 1, scaleY = 1, alpha = 1;
    };
    std::string sourceAttachPoint;
    bool moveWithSource = false;
    bool rotateWithSource = false;
    bool useBeamDynamics = false;  // its picture begins at the source, like a beam's
    Shape start;
    Shape end;
    double animLength = 0;  // seconds
    double animTime = 0;
};

// The trail behind a missile. It grows by a segment with each tick, up to maxSegments.
struct TrailFX : Object {
    std::size_t maxSegments = 0;
    std::uint32_t color = 0;
    double thickness = 1;
    std::deque<std::shared_ptr<Entity>> segments;  // the newest at the end
    Point lastPosition;
};
