#pragma once
#include "base/Object.h"

class Entity;

// A state machine that belongs to one entity: it lights up a force field, turns an idle turret, or moves a construction
// ship.
class FSM : public Object {
public:
    virtual bool advanceState(Entity& entity) = 0;  // called once a frame; returns false when the machine has ended

    virtual int state() const { return _state; }
    virtual void setState(int state) { _state = state; }

private:
    int _state = 0;
};
