#pragma once
#include "game/entity/components/shared/FSM.h"

class Animation;

// Lets an idle turret look around: it turns to a random heading, rests, and turns again.
class TurretFSM : public FSM {
public:
    std::weak_ptr<Animation> animation;  // of the turret's head; null while the head isn't visible

    bool advanceState(Entity& entity) override;

    static void turn(Animation& head, int frame);  // frame: 0 to 44

private:
    enum Step { INIT, SCANNING, PAUSED };
    void draw() const;

    Step _step = INIT;
    double _heading = -1;
    double _target = 0;
    int _direction = 1;
    double _rest = 0;  // frames
};
