/*
 * Checks tweens on two clocks: display.pass() moves those of Tween, in milliseconds, and
 * updateAll() those of TweenManual, in the unit of their durations. The tests start tweens, let
 * time pass, and compare the object's properties, the number handed to a callback, and how often
 * the completion callback ran.
 */
#include <doctest/doctest.h>

#include "platform/Tween.h"
#include "tests/platform/Display.h"

namespace {

struct Ends : Object {
    int count = 0;
    std::function<void()> one() {
        return whileAlive(this, [this] { ++count; });
    }
};

}  // namespace

TEST_CASE("tween: reaches its values in the given time, and completes once") {
    Display display;
    auto ends = make<Ends>();
    auto object = make<Container>();
    Tween::to(*object, 1, {.x = 100, .alpha = 0, .ease = easeNone, .onComplete = ends->one()});
    display.pass(500);
    CHECK(object->x() == doctest::Approx(50));
    CHECK(object->alpha() == doctest::Approx(0.5));
    CHECK(ends->count == 0);
    // Together 1020 ms, a little more than the tween's second, so the end value is reached exactly
    // and needs no Approx.
    display.pass(520);
    CHECK(object->x() == 100);
    CHECK(ends->count == 1);
    CHECK_FALSE(Tween::running(*object));

    // With a duration of 0, value and completion come within the call, before any time has passed.
    Tween::to(*object, 0, {.x = 7, .onComplete = ends->one()});
    CHECK(object->x() == 7);
    CHECK(ends->count == 2);
    // from() sets 107 at once, even before the delay is over, and runs back to the present 7.
    // After 600 ms, half of the way is done: 107 - 50 = 57.
    Tween::from(*object, 1, {.x = 107, .delay = 0.1, .ease = easeNone});
    CHECK(object->x() == 107);
    display.pass(600);
    CHECK(object->x() == doctest::Approx(57));
    display.pass(600);
    CHECK(object->x() == 7);
}

TEST_CASE("tween: a new one stops the object's others, unless it is `alongside`") {
    Display display;
    auto ends = make<Ends>();
    auto object = make<Container>();
    Tween::to(*object, 1, {.x = 100, .onComplete = ends->one()});
    Tween::to(*object, 1, {.x = -100, .alongside = true, .onComplete = ends->one()});
    display.pass(1020);
    CHECK(object->x() == -100);  // the later tween wins
    CHECK(ends->count == 2);

    Tween::to(*object, 1, {.x = 100, .y = 100, .onComplete = ends->one()});
    // Takes only x out of the tween: y still arrives, and the completion still counts.
    Tween::stop(*object, {Tween::X});
    display.pass(1020);
    CHECK(object->x() == -100);
    CHECK(object->y() == 100);
    CHECK(ends->count == 3);

    Tween::to(*object, 1, {.x = 0, .onComplete = ends->one()});
    // Stops the tween of x, although it changes only y itself.
    Tween::to(*object, 2, {.y = 0});
    Tween::stop(*object, {Tween::Y});
    display.pass(2020);
    CHECK(object->x() == -100);
    CHECK(ends->count == 3);  // stopped tweens never complete

    double number = 0;
    Tween::number(*object, 1, 0, 5, [&](double value) { number = value; });
    // Stops other tweens of properties, but not that of the number, which still reaches 5.
    Tween::to(*object, 1, {.x = 0});
    display.pass(1020);
    CHECK(number == 5);
}

TEST_CASE("tween: that of a number ends with its owner") {
    Display display;
    auto owner = make<Ends>();
    double last = 0;
    Tween::number(
        *owner, 1, 10, 20, [&](double value) { last = value; }, {}, easeNone);
    display.pass(500);
    CHECK(last == doctest::Approx(15));
    owner = nullptr;
    display.pass(500);
    CHECK(last == doctest::Approx(15));

    SUBCASE("another object at the same address is not the owner") {
        // The optional reuses its storage, so emplace() puts a new Ends where the tween's owner
        // was. If owners were told apart by address alone, complete() would set `last` to 20.
        std::optional<Ends> place(std::in_place);
        TweenManual::number(*place, 1, 10, 20, [&](double value) { last = value; });
        place.emplace();
        TweenManual::complete(*place);
        CHECK(last == doctest::Approx(15));
    }
}

TEST_CASE("world tweens: only updateAll() advances them") {
    Display display;
    auto ends = make<Ends>();
    auto object = make<Container>();
    double alpha = 0;
    TweenManual::number(
        *object, 3, 0, 1, [&](double value) { alpha = value; }, ends->one());
    display.pass(5000);
    TweenManual::updateAll(0);
    CHECK(alpha == 0);
    TweenManual::updateAll(1.5);
    // Half the time gives 0.75 because the default ease is faster at the beginning; a linear one
    // would give 0.5.
    CHECK(alpha == doctest::Approx(0.75));
    TweenManual::updateAll(1.6);
    CHECK(alpha == 1);
    CHECK(ends->count == 1);
    bool called = false;
    TweenManual::delayedCall(1, [&] { called = true; });
    TweenManual::updateAll(0.9);
    CHECK(!called);
    TweenManual::updateAll(0.2);
    CHECK(called);

    // A pulse: growing and shrinking start each other when they complete.
    std::function<void()> shrink;
    // `shrink` is still empty here. It is captured by reference and copied into the tween only
    // when grow() runs, so it must be assigned before that.
    auto grow = [&] { TweenManual::to(*object, 0.4, {.scaleX = 1.7, .scaleY = 1.7, .onComplete = shrink}); };
    shrink = [&] { TweenManual::to(*object, 0.4, {.scaleX = 1, .scaleY = 1, .onComplete = grow}); };
    grow();
    TweenManual::updateAll(0.4);
    CHECK(object->scaleX() == 1.7);
    TweenManual::updateAll(0.4);
    CHECK(object->scaleX() == 1);
    TweenManual::complete(*object);
    CHECK(object->scaleX() == 1.7);
    // complete() has ended the pulse: if shrinking had begun, this step would bring the scale back
    // to 1.
    TweenManual::updateAll(0.4);
    CHECK(object->scaleX() == 1.7);

    TweenManual::to(*object, 1, {.x = 100, .ease = easeNone});
    object->setX(80);  // the tween begins at the value of its first step
    TweenManual::updateAll(0.5);
    CHECK(object->x() == 90);

    TweenManual::to(*object, 1, {.x = 100, .onComplete = ends->one()});
    TweenManual::killAll();
    TweenManual::updateAll(2);
    CHECK(object->x() == 90);
    CHECK(ends->count == 1);
}
