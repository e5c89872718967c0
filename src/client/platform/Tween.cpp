/*
 * Moves display objects' properties, and plain numbers, from one value to another over time. Tween
 * and TweenManual hand their work to two timelines: one reads the real clock, the other has a time
 * that moves when updateAll() adds to it. A started tween becomes a Running in its timeline's
 * list, unless it has nothing to wait for and completes at once. The timeline's advance() lets
 * each tween that isn't over set its present values, calls onComplete for those that end, and then
 * removes what is finished. Stopping a tween marks it, and that mark is what a pass of advance()
 * already under way checks.
 */
#include "platform/Tween.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/Clock.h"
#include "base/Error.h"
#include "base/PerClient.h"

double easeNone(double time) {
    return time;
}

double easeIn(double time) {
    return time * time;
}

// Fast at first, then slower: half of the time gives 0.5 * 1.5 = 0.75 of the way.
double easeOut(double time) {
    return time * (2 - time);
}

// The two halves meet at 0.5, where both formulas give 0.5. A quarter of the time gives 0.125 of
// the way, and three quarters give 0.875.
double easeInOut(double time) {
    return time < 0.5 ? 2 * time * time : 1 - 2 * (1 - time) * (1 - time);
}

namespace {

// Fills Change::property in a number's tween. It never reaches get() or set(), whose default case
// would take it for the rotation: begin() and advance() check for the object first.
constexpr int PLAIN_NUMBER = -1;

double get(const DisplayObject& object, int property) {
    switch (property) {
        case Tween::X:
            return object.x();
        case Tween::Y:
            return object.y();
        case Tween::ALPHA:
            return object.alpha();
        case Tween::SCALE_X:
            return object.scaleX();
        case Tween::SCALE_Y:
            return object.scaleY();
        case Tween::WIDTH:
            return object.width();
        case Tween::HEIGHT:
            return object.height();
        default:
            return object.rotation();
    }
}

void set(DisplayObject& object, int property, double value) {
    switch (property) {
        case Tween::X:
            return object.setX(value);
        case Tween::Y:
            return object.setY(value);
        case Tween::ALPHA:
            return object.setAlpha(value);
        case Tween::SCALE_X:
            return object.setScaleX(value);
        case Tween::SCALE_Y:
            return object.setScaleY(value);
        case Tween::WIDTH:
            return object.setWidth(value);
        case Tween::HEIGHT:
            return object.setHeight(value);
        default:
            return object.setRotation(value);
    }
}

// One tween, in one of two forms: with an object it sets properties, without one it passes its
// value to `step`, which must then be callable.
struct Running {
    struct Change {
        int property;
        // For a property this is a placeholder until begin() reads the object. A number has its
        // real value from the start.
        double from;
        double to;
    };
    std::shared_ptr<DisplayObject> object;  // null for a plain number
    // Only compared, never followed, as a number's owner may be gone already.
    const Object* owner = nullptr;
    std::shared_ptr<Object*> ear;  // only for a number: *ear is null once its owner is gone
    double start = 0;
    double duration = 0;  // both in milliseconds
    Ease ease = easeOut;
    bool backwards = false;
    bool begun = false;
    // Set at the end, too, not only by a stop. Timeline::advance() erases the entries that have
    // it.
    bool stopped = false;
    std::vector<Change> changes;
    std::function<void(double)> step;
    std::function<void()> onUpdate;
    std::function<void()> onComplete;

    bool over() const { return stopped || (ear && !*ear); }
    // Checks over() because a new object may have the address of an owner that is gone.
    bool of(const Object& object) const { return owner == &object && !over(); }

    // Reads the starting values. For to() this happens at the first advance after the delay, so
    // the tween sets out from wherever the object is by then. For from() the ends are swapped: an
    // object at x = 300 with a wanted x of 100 gets from = 100 and to = 300.
    void begin() {
        begun = true;
        if (!object) return;
        for (Change& change : changes) {
            change.from = get(*object, change.property);
            if (backwards) std::swap(change.from, change.to);
        }
    }

    // Returns true at the tween's end.
    bool advance(double now) {
        if (now < start) return false;
        if (!begun) begin();
        // A duration of 0 would divide by zero, so it counts as the end. The minimum makes the
        // last value exactly 1, on which the comparison at the return relies.
        double time = duration > 0 ? std::min(1.0, (now - start) / duration) : 1;
        double part = time < 1 ? ease(time) : 1;
        for (const Change& change : changes) {
            // At the end `to` is taken as it is, so that no rounding error stays behind. Before
            // that, from 100 to 300 with easeOut at half the time: 100 + 200 * 0.75 = 250.
            double value = part == 1 ? change.to : change.from + (change.to - change.from) * part;
            if (object)
                set(*object, change.property, value);
            else
                step(value);
        }
        if (onUpdate) onUpdate();
        return time == 1;
    }
};

// All tweens of one clock, in the order in which they were started: if two change the same property, the later one
// wins.
class Timeline {
public:
    enum Kind { WALL_CLOCK, BY_STEPS };
    enum Direction { TO, FROM };
    explicit Timeline(Kind kind) : _kind(kind) {}

    void start(DisplayObject& object, double seconds, Tween::Values& values, Direction direction);
    void startNumber(Object& owner, double seconds, double from, double to, std::function<void(double)> step,
                     std::function<void()> onComplete, Ease ease);
    void step(double seconds) { _time += seconds * 1000; }
    void advance();
    void stop(const Object& object);
    void stop(const Object& object, std::initializer_list<Tween::Property> properties);
    void stopAll();
    void complete(const Object& object);
    bool running(const Object& object) const;
    // Counts delayed tweens, and also stopped ones until the next advance() removes them.
    bool any() const { return !_all.empty(); }

private:
    // In milliseconds for both kinds, as are Running's times.
    double now() const { return _kind == WALL_CLOCK ? Clock::exact() : _time; }
    void begin(const std::shared_ptr<Running>& tween);

    Kind _kind;
    double _time = 0;
    std::vector<std::shared_ptr<Running>> _all;
};

PerClient<Timeline> wall([] { return Timeline(Timeline::WALL_CLOCK); });
PerClient<Timeline> world([] { return Timeline(Timeline::BY_STEPS); });

void Timeline::begin(const std::shared_ptr<Running>& tween) {
    bool waits = tween->start > now();
    // The values of from() must show at once, even during a delay. This sets `begun`, so the first
    // advance doesn't read the object again and swap the ends back.
    if (tween->backwards) {
        tween->begin();
        for (const Running::Change& change : tween->changes) set(*tween->object, change.property, change.from);
    }
    if (tween->duration > 0 || waits) {
        _all.push_back(tween);
        return;
    }
    // Nothing to wait for: the start time as the present one leads straight to the final values.
    // Errors from the listeners reach the caller here, unlike in Timeline::advance().
    tween->advance(tween->start);
    if (tween->onComplete) tween->onComplete();
}

void Timeline::start(DisplayObject& object, double seconds, Tween::Values& values, Direction direction) {
    // Tweens of plain numbers that the same object owns go on, as they have no `object`.
    if (!values.alongside)
        for (auto& other : _all)
            if (other->of(object) && other->object) other->stopped = true;
    auto tween = std::make_shared<Running>();
    tween->object = shared(object);
    tween->owner = &object;
    tween->start = now() + values.delay * 1000;
    tween->duration = seconds * 1000;
    if (values.ease) tween->ease = values.ease;
    tween->backwards = direction == FROM;
    // Must have the order of Tween::Property, whose values are the indexes below.
    const std::optional<double>* wanted[] = {&values.x,      &values.y,     &values.alpha,  &values.scaleX,
                                             &values.scaleY, &values.width, &values.height, &values.rotation};
    // A tween without any values is allowed: it still takes its time and calls onUpdate and
    // onComplete.
    for (int property = Tween::X; property <= Tween::ROTATION; ++property)
        if (*wanted[property]) tween->changes.push_back({property, 0, **wanted[property]});
    tween->onUpdate = std::move(values.onUpdate);
    tween->onComplete = std::move(values.onComplete);
    begin(tween);
}

void Timeline::startNumber(Object& owner, double seconds, double from, double to, std::function<void(double)> step,
                           std::function<void()> onComplete, Ease ease) {
    auto tween = std::make_shared<Running>();
    tween->owner = &owner;
    // The owner isn't kept alive, unlike the object of start(). The ear tells over() when it is
    // gone.
    tween->ear = owner.ear();
    tween->start = now();
    tween->duration = seconds * 1000;
    if (ease) tween->ease = ease;
    tween->changes.push_back({PLAIN_NUMBER, from, to});
    tween->step = std::move(step);
    tween->onComplete = std::move(onComplete);
    begin(tween);
}

void Timeline::stop(const Object& object) {
    for (auto& tween : _all)
        if (tween->of(object)) tween->stopped = true;
}

void Timeline::stop(const Object& object, std::initializer_list<Tween::Property> properties) {
    for (auto& tween : _all) {
        // Numbers have no property that could be named here, so they go on.
        if (!tween->of(object) || !tween->object) continue;
        auto erased = std::erase_if(tween->changes, [&](const Running::Change& change) {
            return std::ranges::find(properties, change.property) != properties.end();
        });
        // A tween that has no property left doesn't complete.
        if (erased && tween->changes.empty()) tween->stopped = true;
    }
}

// Clearing the list isn't enough: advance() may be walking through its copy, and skips only tweens
// that are marked.
void Timeline::stopAll() {
    for (auto& tween : _all) tween->stopped = true;
    _all.clear();
}

void Timeline::complete(const Object& object) {
    auto present = _all;
    for (auto tween = present.rbegin(); tween != present.rend(); ++tween) {
        Running& one = **tween;
        if (!one.of(object)) continue;
        // Marked before the listeners run, so that a nested complete() for the same object doesn't
        // finish this tween twice.
        one.stopped = true;
        // An infinite time is past any delay and duration, so the final values are set, after
        // begin() if the tween hadn't begun.
        one.advance(INFINITY);
        if (one.onComplete) one.onComplete();
    }
}

bool Timeline::running(const Object& object) const {
    return std::ranges::any_of(_all, [&](auto& tween) { return tween->of(object); });
}

void Timeline::advance() {
    // Use a copy of the list: tweens that listeners start now begin with the next frame. Those that they stop don't
    // move any more.
    double time = now();
    auto present = _all;
    for (auto& tween : present) {
        if (tween->over()) {
            // A tween whose owner is gone isn't marked yet, and the removal at the end looks at
            // the mark alone.
            tween->stopped = true;
            continue;
        }
        bool ended = false;
        if (!guarded([&] { ended = tween->advance(time); })) tween->stopped = true;
        // The tween's own onUpdate or step may have stopped it in its last frame; then onComplete
        // isn't called.
        if (!ended || tween->stopped) continue;
        // Before onComplete, so that running() no longer counts this tween when the listener asks.
        tween->stopped = true;
        if (tween->onComplete) guarded(tween->onComplete);
    }
    std::erase_if(_all, [](auto& tween) { return tween->stopped; });
}

}  // namespace

void Tween::to(DisplayObject& object, double seconds, Values values) {
    wall->start(object, seconds, values, Timeline::TO);
}

void Tween::from(DisplayObject& object, double seconds, Values values) {
    wall->start(object, seconds, values, Timeline::FROM);
}

void Tween::number(Object& owner, double seconds, double from, double to, std::function<void(double)> step,
                   std::function<void()> onComplete, Ease ease) {
    wall->startNumber(owner, seconds, from, to, std::move(step), std::move(onComplete), ease);
}

void Tween::stop(const Object& object) {
    wall->stop(object);
}

void Tween::stop(const Object& object, std::initializer_list<Property> properties) {
    wall->stop(object, properties);
}

bool Tween::running(const Object& object) {
    return wall->running(object);
}

void Tween::advance() {
    wall->advance();
}

bool Tween::any() {
    return wall->any();
}

void TweenManual::to(DisplayObject& object, double seconds, Tween::Values values) {
    world->start(object, seconds, values, Timeline::TO);
}

void TweenManual::from(DisplayObject& object, double seconds, Tween::Values values) {
    world->start(object, seconds, values, Timeline::FROM);
}

void TweenManual::number(Object& owner, double seconds, double from, double to, std::function<void(double)> step,
                         std::function<void()> onComplete, Ease ease) {
    world->startNumber(owner, seconds, from, to, std::move(step), std::move(onComplete), ease);
}

// A number's tween whose steps do nothing. Its owner is known to nobody else, so only killAll()
// can cancel the call. With 0 seconds the call happens before this returns.
void TweenManual::delayedCall(double seconds, std::function<void()> call) {
    auto owner = make<Object>();  // the tween itself keeps it alive
    number(
        *owner, seconds, 0, 1, [owner](double) {}, std::move(call));
}

// The time must move first: updateAll(0.05) adds 50 ms, and the tweens then take their values for
// the new time.
void TweenManual::updateAll(double seconds) {
    world->step(seconds);
    world->advance();
}

void TweenManual::complete(const Object& object) {
    world->complete(object);
    // Stops the tweens that onComplete listeners have just started for the same object, so that
    // none of its tweens is running afterwards.
    world->stop(object);
}

void TweenManual::killTweensOf(const Object& object) {
    world->stop(object);
}

void TweenManual::killAll() {
    world->stopAll();
}
