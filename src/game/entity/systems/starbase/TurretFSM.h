#pragma once
#include "game/entity/components/shared/FSM.h"

class Animation;

// An idle turret looks round: to a place here, a rest, to a place there.
class TurretFSM : public FSM {
public:
    std::weak_ptr<Animation> animation;  // of its head, while that is seen

    bool advanceState(Entity& entity) override;

    static void turn(Animation& head, int frame);  // one of its 44 pictures

private:
    enum { INIT, SCANNING, PAUSED };
    void draw() const;

    int _step = INIT;
    double _heading = -1;
    double _target = 0;
    int _direction = 1;
    double _rest = 0;  // frames
};
