#pragma once
#include <functional>
#include <memory>

#include "base/Geometry.h"
#include "base/Object.h"

class View;

// How a screen appears and disappears. An effect calls `done` when it has finished, and again whenever it has adjusted
// the screen to a new size of the stage.
class Effect : public Object {
public:
    using Done = std::function<void()>;
    virtual void goIn(View& view, Done done) = 0;
    virtual void goOut(View& view, Done done) = 0;
};

enum class Direction { UP, DOWN, LEFT, RIGHT };

struct EffectFactory {
    using EffectPtr = std::shared_ptr<Effect>;
    using Place = std::function<Point(double width, double height)>;

    static EffectPtr resizeEffect();  // shrinks the screen if it is larger than the stage
    // Darkens everything beneath the screen and blocks its pointer events. If several open screens have this effect,
    // only the shade of the topmost one is visible.
    static EffectPtr simpleBackingEffect(double alpha, std::function<void()> onClick = {});
    // Slides from outside to the middle of the stage, and out again.
    static EffectPtr genericMoveEffect(Direction from, Direction to, double secondsIn, double secondsOut);
    // Slides from outside to the screen's own position, and out again.
    static EffectPtr simpleMoveEffect(Direction from, Direction to, double secondsIn, double secondsOut);
    // Scales the screen to `end` when it opens, and to `start` when it closes, about its upper left corner or its
    // middle. The screen has to set its first scale itself.
    static EffectPtr scaleEffect(double start, double end, double secondsIn, double secondsOut,
                                 bool aboutMiddle = false);
    // Keeps the screen at the position that `place` returns for the size of the stage.
    static EffectPtr repositionEffect(Place place);
    static EffectPtr alphaEffect(double start, double middle, double end, double secondsIn, double secondsOut);
    // Fades everything to black when the screen opens, and back when it closes.
    static EffectPtr fullScreenFadeEffect(double secondsIn, double secondsOut);
    // A black bar along the upper or lower edge. Its height follows the screen's scale.
    static EffectPtr stageLetterboxEffect(Direction edge, double height, double seconds,
                                          std::function<void()> onClick = {});
};
