#pragma once
#include <functional>
#include <memory>

#include "base/Object.h"
#include "platform/Geometry.h"

class View;

// What a screen does when it comes and when it goes. Each effect says when it is through, and again each time it has
// followed the stage to another size.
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

    static EffectPtr resizeEffect();  // never larger than the stage
    // Darkens what lies beneath, and keeps the pointer from it. One shade serves all screens: it lies beneath the
    // topmost.
    static EffectPtr simpleBackingEffect(double alpha, std::function<void()> onClick = {});
    // From outside to the middle of the stage, and out again.
    static EffectPtr genericMoveEffect(Direction from, Direction to, double secondsIn, double secondsOut);
    // From outside to where it stands, and out again.
    static EffectPtr simpleMoveEffect(Direction from, Direction to, double secondsIn, double secondsOut);
    // Between two scales, about its corner or about its middle.
    static EffectPtr scaleEffect(double start, double end, double secondsIn, double secondsOut,
                                 bool aboutMiddle = false);
    // Keeps the screen's origin where it belongs on a stage of that size.
    static EffectPtr repositionEffect(Place place);
    static EffectPtr alphaEffect(double start, double middle, double end, double secondsIn, double secondsOut);
    // All turns black, and the screen's going shows it again.
    static EffectPtr fullScreenFadeEffect(double secondsIn, double secondsOut);
    // A black bar along the upper or the lower edge, as high as the screen's scale makes it.
    static EffectPtr stageLetterboxEffect(bool atTop, double height, double seconds,
                                          std::function<void()> onClick = {});
};
