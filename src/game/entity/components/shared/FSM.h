#pragma once
#include "base/Object.h"

class Entity;

// A state machine that belongs to one entity: for a force field that lights up, or a turret that looks around.
class FSM : public Object {
public:
    virtual bool advanceState(Entity& entity) = 0;  // once a frame; false when it has ended

    virtual int state() const { return _state; }
    virtual void setState(int state) { _state = state; }

private:
    int _state = 0;
};
