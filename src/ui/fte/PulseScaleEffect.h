#pragma once
#include "base/Listener.h"
#include "platform/Tween.h"

// A part of the screen grows and shrinks, in the time of the game's world, as long as this lives.
class PulseScaleEffect : public Object {
public:
    PulseScaleEffect(std::shared_ptr<DisplayObject> target, double most, double seconds);
    ~PulseScaleEffect() override;

private:
    void go(bool grows);

    const std::shared_ptr<DisplayObject> _target;
    const double _most, _seconds;
};
