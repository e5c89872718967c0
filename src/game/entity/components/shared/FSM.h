#pragma once
#include "base/Object.h"

class Entity;

// A small machine that one entity runs by itself: a wall that powers up, a turret that looks round.
class FSM : public Object {
public:
    virtual bool advanceState(Entity& entity) = 0;  // once a frame; false when it has ended

    virtual int state() const { return _state; }
    virtual void setState(int state) { _state = state; }

private:
    int _state = 0;
};
