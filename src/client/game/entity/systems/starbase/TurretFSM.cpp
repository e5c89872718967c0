/*
 * Turns an idle turret's head step by step. Each call of advanceState() picks a target, moves the
 * heading towards it or counts down a rest, and then draw() converts the heading to a picture of
 * the head.
 */
#include "game/entity/systems/starbase/TurretFSM.h"

#include <cmath>
#include <numbers>

#include "base/Chance.h"
#include "game/entity/IRender.h"
#include "game/entity/components/shared/Animation.h"
#include "model/asset/SpriteSheet.h"

bool TurretFSM::advanceState(Entity&) {
    constexpr double SPEED = 0.0625;      // radians a frame
    constexpr double LONGEST_REST = 150;  // frames
    auto anywhere = [] { return chance() * 2 * std::numbers::pi; };
    if (_step == INIT) {
        // Negative only before the first turn: later headings stay between 0 and a full circle,
        // because a turn stops short of its target.
        if (_heading < 0) _heading = anywhere();
        _target = anywhere();
        _step = SCANNING;
    } else if (_step == SCANNING) {
        // From 1 to 2 radians the turret makes 14 steps and stops at 1.875. A target that lies
        // against the current direction gives a negative product, so the turret rests at once and
        // can turn the other way afterwards.
        if ((_target - _heading) * _direction <= 2 * SPEED) {
            _direction = -_direction;
            _rest = chance() * LONGEST_REST;
            _step = PAUSED;
        } else {
            _heading += SPEED * _direction;
        }
    } else if (--_rest <= 0) {
        _step = INIT;
    }
    draw();
    return true;
}

void TurretFSM::draw() const {
    constexpr double DEGREES_A_FRAME = 8.18;
    auto head = animation.lock();
    if (!head) return;
    double degrees = std::fmod(_heading * 180 / std::numbers::pi, 360);
    if (degrees < 0) degrees += 360;
    // A quarter turn, 90 degrees, gives frame 11. Just under 360 degrees gives 44, the last frame.
    turn(*head, int(degrees / DEGREES_A_FRAME));
}

void TurretFSM::turn(Animation& head, int frame) {
    // The frame is recorded only when it can be drawn, so a head that isn't ready yet is tried
    // again at the next call.
    if (frame == head.frame || !head.ready || !head.render()) return;
    head.frame = frame;
    head.render()->updateFrame(head.spritePack->getFrame(head.label(), frame), head);
}
