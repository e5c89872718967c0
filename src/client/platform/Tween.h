#pragma once
#include <functional>
#include <initializer_list>
#include <optional>

#include "platform/DisplayObject.h"

// Maps the elapsed part of a tween's time to the part of the way that is done, both from 0 to 1.
using Ease = double (*)(double);
double easeNone(double time);
// These three are quadratic.
double easeIn(double time);
double easeOut(double time);
double easeInOut(double time);

// Animations in real time:
//     Tween::to(*_window, 0.5, {.x = 340, .y = 200, .onComplete = whileAlive(this, [this] { arrived(); })});
// A tween of 0 seconds without a delay is complete before the call returns. to() and from() keep the object alive until
// the tween ends, so an object can't call them for itself in its constructor. If two tweens change the same property,
// the later one wins. A stopped tween never calls onComplete.
struct Tween {
    enum Property { X, Y, ALPHA, SCALE_X, SCALE_Y, WIDTH, HEIGHT, ROTATION };

    struct Values {
        std::optional<double> x = {};
        std::optional<double> y = {};
        std::optional<double> alpha = {};
        std::optional<double> scaleX = {};
        std::optional<double> scaleY = {};
        std::optional<double> width = {};
        std::optional<double> height = {};
        std::optional<double> rotation = {};
        double delay = 0;        // seconds
        Ease ease = easeOut;     // null: easeOut
        bool alongside = false;  // if false, the object's other tweens stop, except those of number()
        std::function<void()> onUpdate = {};
        std::function<void()> onComplete = {};
    };

    static void to(DisplayObject& object, double seconds, Values values);
    // Sets the given values at once, and returns from them to the present ones.
    static void from(DisplayObject& object, double seconds, Values values);

    // Animates a plain number: calls `step` with values from `from` to `to`. The tween ends when its owner is gone, and
    // stop(owner) stops it, too.
    static void number(Object& owner, double seconds, double from, double to, std::function<void(double)> step,
                       std::function<void()> onComplete = {}, Ease ease = easeOut);

    static void stop(const Object& object);
    static void stop(const Object& object, std::initializer_list<Property> properties);
    static bool running(const Object& object);

private:
    friend class Window;
    static void advance();
    static bool any();
};

// The same animations in the time of the game's world: updateAll() advances them, so they pause together with the
// world.
//     TweenManual::number(animation, 3, 0, 1, [&animation](double alpha) { animation.setAlpha(alpha); });
struct TweenManual {
    static void to(DisplayObject& object, double seconds, Tween::Values values);
    static void from(DisplayObject& object, double seconds, Tween::Values values);
    static void number(Object& owner, double seconds, double from, double to, std::function<void(double)> step,
                       std::function<void()> onComplete = {}, Ease ease = easeOut);

    static void delayedCall(double seconds, std::function<void()> call);

    static void updateAll(double seconds);
    static void complete(const Object& object);  // sets the tweens' final values, and calls onComplete
    static void killTweensOf(const Object& object);
    static void killAll();
};
