#pragma once
#include <functional>
#include <initializer_list>
#include <optional>

#include "platform/DisplayObject.h"

// How far a movement has come when a part of its time has passed, both from 0 to 1.
using Ease = double (*)(double);
double easeNone(double time);
double easeIn(double time);  // quadratic, as the two below
double easeOut(double time);
double easeInOut(double time);

// Movements on the wall clock:
//     Tween::to(*_window, 0.5, {.x = 340, .y = 200, .onComplete = whileAlive(this, [this] { arrived(); })});
// Zero seconds are over before the call returns. A tween holds its object, which can't start one in its constructor;
// when two move the same property, the later one wins. A stopped tween never completes.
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
        Ease ease = easeOut;     // none: easeOut
        bool alongside = false;  // else the object's other movements stop; its numbers go on
        std::function<void()> onUpdate = {};
        std::function<void()> onComplete = {};
    };

    static void to(DisplayObject& object, double seconds, Values values);
    static void from(DisplayObject& object, double seconds, Values values);  // jumps there at once, and comes back

    // A plain number, handed to step from its first value to its last. It ends with its owner, and stops with him.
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

// The same movements in the time of the game's world: they go on by the steps of updateAll, and stand while it does.
//     TweenManual::number(*animation, 3, 0, 1, [animation](double alpha) { animation->alpha = alpha; });
struct TweenManual {
    static void to(DisplayObject& object, double seconds, Tween::Values values);
    static void from(DisplayObject& object, double seconds, Tween::Values values);
    static void number(Object& owner, double seconds, double from, double to, std::function<void(double)> step,
                       std::function<void()> onComplete = {}, Ease ease = easeOut);

    static void delayedCall(double seconds, std::function<void()> call);

    static void updateAll(double seconds);
    static void killTweensOf(const Object& object, bool complete = false);  // complete: they reach their ends first
    static void killAll();
};
