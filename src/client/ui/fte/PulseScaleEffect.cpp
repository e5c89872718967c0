/*
 * Runs an endless chain of tweens between scale 1 and the given maximum: each one, when complete,
 * starts its opposite. The destructor breaks the chain and restores scale 1.
 */
#include "ui/fte/PulseScaleEffect.h"

PulseScaleEffect::PulseScaleEffect(std::shared_ptr<DisplayObject> target, double most, double seconds)
    : _target(std::move(target)), _most(most), _seconds(seconds) {
    go(true);
}

void PulseScaleEffect::go(bool grows) {
    const double scale = grows ? _most : 1;
    TweenManual::to(*_target, _seconds,
                    {.scaleX = scale, .scaleY = scale, .onComplete = whileAlive(this, [this, grows] { go(!grows); })});
}

PulseScaleEffect::~PulseScaleEffect() {
    TweenManual::killTweensOf(*_target);
    _target->setScale(1);
}
