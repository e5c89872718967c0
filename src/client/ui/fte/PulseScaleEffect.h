#pragma once
#include "base/Listener.h"
#include "platform/Tween.h"

// Makes an object grow and shrink in the world's time, until this effect is destroyed.
class PulseScaleEffect : public Object {
public:
    PulseScaleEffect(std::shared_ptr<DisplayObject> target, double most, double seconds);
    ~PulseScaleEffect() override;

private:
    void go(bool grows);

    const std::shared_ptr<DisplayObject> _target;
    const double _most, _seconds;
};
