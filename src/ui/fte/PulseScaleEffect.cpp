/*
 * Lets one display object swell and shrink without end: each tween starts the opposite one when it
 * completes, until destruction cancels them and sets the scale back to 1.
 */
#include "ui/fte/PulseScaleEffect.h"

PulseScaleEffect::PulseScaleEffect(std::shared_ptr<DisplayObject> target, double start, double end, double seconds)
    : _target(std::move(target)), _start(start), _end(end), _seconds(seconds) {
    go(true);
}

void PulseScaleEffect::go(bool grows) {
    const double scale = grows ? _end : _start;
    TweenManual::to(*_target, _seconds,
                    {.scaleX = scale, .scaleY = scale, .onComplete = whileAlive(this, [this, grows] { go(!grows); })});
}

PulseScaleEffect::~PulseScaleEffect() {
    TweenManual::killTweensOf(*_target);
    _target->setScale(1);
}
