/*
 * Builds the effects with which a View appears and disappears, each a small class behind a factory
 * function. View::run calls goIn on its effects when the screen opens and goOut when it closes,
 * and the phase ends once each has called its done. Effects derived from FollowingEffect also
 * listen to the stage's size and lay themselves out again in follow(). Some place or scale the
 * view itself, others put a Sheet directly beneath it in the same parent. Order matters within a
 * list: the moves and the letterbox read the view's scale, so an effect that sets it has to come
 * earlier.
 */
#include "pavrel/EffectFactory.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "base/PerClient.h"
#include "enum/ui/PanelEnum.h"
#include "pavrel/View.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "ui/kit/UIFactory.h"

namespace {

// An effect that also acts whenever the stage changes its size.
class FollowingEffect : public Effect {
public:
    void goIn(View& view, Done done) override {
        // Held weakly, as the view owns its effects: a strong pointer would keep both alive
        // forever.
        _view = shared(view);
        _done = std::move(done);
        stage().resize.add(on<&FollowingEffect::resized>(this));
    }
    void goOut(View&, Done done) override {
        // From here on a resize no longer calls follow(), which would lay out a screen that is
        // leaving.
        dropListeners();
        done();
    }

protected:
    virtual void follow(View& view) = 0;
    // Calls a copy of _done, because the callback can lead to the view closing and clearing its
    // effects, which would destroy this object and the function while it runs. An empty _done is
    // skipped.
    void report() {
        if (Done kept = _done) kept();
    }

private:
    void resized() {
        // The locked pointer keeps the view alive until follow() returns, even if the report
        // closes the screen.
        if (auto view = _view.lock()) follow(*view);
    }

    std::weak_ptr<View> _view;
    Done _done;
};

// Height that windows may use: the stage without the scaled strip at its foot.
double roomForWindows() {
    return stage().height() - application->FOOT * application->SCALE;
}

class ResizeEffect : public FollowingEffect {
public:
    void goIn(View& view, Done done) override {
        FollowingEffect::goIn(view, std::move(done));
        follow(view);
    }

private:
    void follow(View& view) override {
        constexpr double MARGIN = 20;
        const Rectangle& frame = view.frame();
        // The 1.0 keeps small screens from being enlarged. A frame 780 wide on a stage 600 wide
        // gives 600 / (780 + 20) = 0.75, unless the height demands less.
        view.setScale(
            std::min({1.0, stage().width() / (frame.width + MARGIN), roomForWindows() / (frame.height + MARGIN)}));
        report();
    }
};

// A position just outside the stage on the given side, for a screen that otherwise stands at `at`.
Point beyond(const View& view, Direction side, Point at) {
    // The extent is in the view's own unscaled units, hence the factors below. With y = -10,
    // height 410 and scale 0.5, UP gives -200, which puts the lower edge at -200 + 400 * 0.5 = 0,
    // just above the stage.
    const Rectangle all = view.extent();
    switch (side) {
        case Direction::UP:
            return {at.x, -(all.y + all.height) * view.scaleY()};
        case Direction::DOWN:
            return {at.x, stage().height() - all.y * view.scaleY()};
        case Direction::LEFT:
            return {-(all.x + all.width) * view.scaleX(), at.y};
        case Direction::RIGHT:
            return {stage().width() - all.x * view.scaleX(), at.y};
    }
    return at;
}

void glide(View& view, Point to, double seconds, Effect::Done done) {
    // A glide still under way would pull the view towards its old target, for example after a
    // resize during the opening.
    Tween::stop(view, {Tween::X, Tween::Y});
    Tween::to(view, seconds, {.x = to.x, .y = to.y, .alongside = true, .onComplete = std::move(done)});
}

class MoveEffect : public FollowingEffect {
public:
    MoveEffect(Direction from, Direction to, double secondsIn, double secondsOut)
        : _from(from), _to(to), _in(secondsIn), _out(secondsOut) {}
    void goIn(View& view, Done done) override {
        FollowingEffect::goIn(view, std::move(done));
        // The start is computed from the middle, so that only the axis of _from changes during the
        // slide.
        view.move(beyond(view, _from, middle(view)));
        follow(view);
    }
    void goOut(View& view, Done done) override {
        // Must come before the glide: a resize would otherwise send the closing view back to the
        // middle.
        dropListeners();
        glide(view, beyond(view, _to, middle(view)), _out, std::move(done));
    }

private:
    static Point middle(const View& view) {
        const Rectangle& frame = view.frame();
        // Centres the frame, not the extent, so decorations don't shift the window. With stage
        // width 1000, frame.x 10, frame width 400 and scale 0.5, x is (1000 - 200) / 2 - 5 = 395,
        // and the frame starts at 400. Rounding keeps the view on whole pixels.
        return {std::round((stage().width() - frame.width * view.scaleX()) / 2 - frame.x * view.scaleX()),
                std::round((roomForWindows() - frame.height * view.scaleY()) / 2 - frame.y * view.scaleY())};
    }
    void follow(View& view) override {
        // Runs for the opening and again after each resize, with the same duration. The tween may
        // outlive this effect, so its callback is bound to the effect's lifetime.
        glide(view, middle(view), _in, whileAlive(this, [this] { report(); }));
    }

    const Direction _from, _to;
    const double _in, _out;
};

class SimpleMoveEffect : public Effect {
public:
    SimpleMoveEffect(Direction from, Direction to, double secondsIn, double secondsOut)
        : _from(from), _to(to), _in(secondsIn), _out(secondsOut) {}
    void goIn(View& view, Done done) override {
        // Has to be read before the move, which overwrites it. This effect doesn't follow the
        // stage: the target stays the position the screen had when it opened.
        const Point home{view.x(), view.y()};
        view.move(beyond(view, _from, home));
        glide(view, home, _in, std::move(done));
    }
    void goOut(View& view, Done done) override {
        glide(view, beyond(view, _to, {view.x(), view.y()}), _out, std::move(done));
    }

private:
    const Direction _from, _to;
    const double _in, _out;
};

class ScaleEffect : public Effect {
public:
    ScaleEffect(double start, double end, double secondsIn, double secondsOut, bool aboutMiddle)
        : _start(start), _end(end), _in(secondsIn), _out(secondsOut), _aboutMiddle(aboutMiddle) {}
    void goIn(View& view, Done done) override { scale(view, _end, _in, std::move(done)); }
    void goOut(View& view, Done done) override {
        // Stops an opening that is still running, which would otherwise go on changing the scale,
        // even when scale() finds nothing to do.
        Tween::stop(view, {Tween::SCALE_X, Tween::SCALE_Y});
        scale(view, _start, _out, std::move(done));
    }

private:
    void scale(View& view, double to, double seconds, Done done) const {
        // Without a difference there is nothing to animate, but done must still be called or the
        // phase would never end. Only the horizontal scale is compared; both are then set to the
        // same value.
        if (view.scaleX() == to) return done();
        if (_aboutMiddle) {
            // Scaling works about the view's origin, so the position moves against the growth. An
            // extent from 0 to 200 that grows from 0.5 to 1 shifts x by -100 * 0.5 = -50, and its
            // middle stays at the old x + 50.
            const double growth = to - view.scaleX();
            const Rectangle all = view.extent();
            Tween::to(view, seconds,
                      {.x = view.x() - std::round((all.x + all.width / 2) * growth),
                       .y = view.y() - std::round((all.y + all.height / 2) * growth),
                       .alongside = true});
        }
        Tween::to(view, seconds, {.scaleX = to, .scaleY = to, .alongside = true, .onComplete = std::move(done)});
    }

    const double _start, _end, _in, _out;
    const bool _aboutMiddle;
};

class RepositionEffect : public FollowingEffect {
public:
    explicit RepositionEffect(EffectFactory::Place place) : _place(std::move(place)) {}
    void goIn(View& view, Done done) override {
        FollowingEffect::goIn(view, std::move(done));
        follow(view);
    }

private:
    void follow(View& view) override {
        // Jumps without a tween, so the effect can report at once. _place must not be empty, as
        // calling an empty std::function throws.
        view.move(_place(stage().width(), stage().height()));
        report();
    }

    const EffectFactory::Place _place;
};

// Covers the whole stage, and keeps all pointer events from what lies beneath.
class Sheet : public Container {
public:
    explicit Sheet(std::function<void()> onClick = {}) : _onClick(std::move(onClick)) {
        for (auto* signal : {&mouseDown, &mouseWheel, &rightMouseDown, &rightMouseUp, &rightClick})
            signal->add(on<&Sheet::stop>(this));
        click.add(on<&Sheet::press>(this));
    }

private:
    void stop(MouseEvent& event) { event.stop(); }
    void press(MouseEvent& event) {
        event.stop();
        // The callback may close the screen and thereby release this sheet, so a copy is called.
        // Without a callback the click is just swallowed.
        if (auto kept = _onClick) kept();
    }

    const std::function<void()> _onClick;
};

class BackingEffect;
// Holds plain pointers, so an effect has to take itself out before it dies; see leave().
PerClient<std::vector<BackingEffect*>> backings;  // of all open screens, the topmost last

class BackingEffect : public FollowingEffect {
public:
    BackingEffect(double alpha, std::function<void()> onClick)
        : _alpha(alpha), _sheet(make<Sheet>(std::move(onClick))) {}
    ~BackingEffect() override { leave(); }
    void goIn(View& view, Done done) override {
        FollowingEffect::goIn(view, std::move(done));
        Container& parent = *view.parent();
        // Inserting at the view's own index pushes the view up by one, so the sheet lies directly
        // beneath it. The view must already have a parent.
        parent.addChildAt(_sheet, parent.childIndex(view));
        _type = view.type();
        // Keeps the list sorted by type, with a newcomer after those of equal type. If a lower and
        // a higher type are open, another of the lower goes between them, and the shade of the
        // higher stays the visible one.
        backings->insert(std::ranges::upper_bound(*backings, _type, {}, &BackingEffect::_type), this);
        follow(view);
        showTopmost();
    }
    void goOut(View& view, Done done) override {
        // The shade goes as soon as closing starts, while other effects may still move the screen,
        // and the next one below becomes visible.
        leave();
        FollowingEffect::goOut(view, std::move(done));
    }

private:
    // Only the topmost shade is visible: two would darken everything else twice.
    static void showTopmost() {
        // With an empty list the loop body never runs, so back() isn't called on an empty vector.
        for (auto* one : *backings) one->_sheet->setVisible(one == backings->back());
    }
    // Called by goOut and again by the destructor, which also covers a view that is abandoned
    // without goOut. The second time, erase finds nothing.
    void leave() {
        _sheet->removeFromParent();
        std::erase(*backings, this);
        showTopmost();
    }
    void follow(View&) override {
        // Cleared first, as translucent rectangles drawn over each other would get darker with
        // each resize.
        _sheet->drawing().clear().fill(0, _alpha).rectangle(0, 0, stage().width(), stage().height());
        report();
    }

    const double _alpha;
    ViewEnum _type{};
    const std::shared_ptr<Sheet> _sheet;
};

class AlphaEffect : public Effect {
public:
    AlphaEffect(double start, double middle, double end, double secondsIn, double secondsOut)
        : _start(start), _middle(middle), _end(end), _in(secondsIn), _out(secondsOut) {}
    void goIn(View& view, Done done) override {
        view.setAlpha(_start);
        Tween::to(view, _in, {.alpha = _middle, .alongside = true, .onComplete = std::move(done)});
    }
    void goOut(View& view, Done done) override {
        // The fade out starts from the current alpha, so closing during the opening causes no
        // jump.
        Tween::stop(view, {Tween::ALPHA});
        Tween::to(view, _out, {.alpha = _end, .alongside = true, .onComplete = std::move(done)});
    }

private:
    const double _start, _middle, _end, _in, _out;
};

class FullscreenFadeEffect : public FollowingEffect {
public:
    FullscreenFadeEffect(double secondsIn, double secondsOut) : _in(secondsIn), _out(secondsOut) {}
    ~FullscreenFadeEffect() override { _cover->removeFromParent(); }
    void goIn(View& view, Done done) override {
        // The base gets an empty callback because done belongs to the cover's tween; a later
        // resize redraws the cover without reporting.
        FollowingEffect::goIn(view, {});
        follow(view);
        Container& parent = *view.parent();
        parent.addChildAt(_cover, parent.childIndex(view));
        _cover->setAlpha(0);
        Tween::to(*_cover, _in, {.alpha = 1, .onComplete = std::move(done)});
    }
    void goOut(View& view, Done done) override {
        view.setCached(true);  // fades as one picture; otherwise overlapping parts would shine through each other
        Tween::to(view, _out, {.alpha = 0});
        // The listener stays in place, so the cover still fits if the stage changes during the
        // fade. The destructor removes the cover once the view drops its effects.
        Tween::to(*_cover, _out, {.alpha = 0, .onComplete = std::move(done)});
    }

private:
    void follow(View&) override {
        _cover->drawing().clear().fill(0).rectangle(0, 0, stage().width(), stage().height());
    }

    const double _in, _out;
    const std::shared_ptr<Sheet> _cover = make<Sheet>();
};

class StageLetterboxEffect : public FollowingEffect {
public:
    StageLetterboxEffect(Direction edge, double height, double seconds, std::function<void()> onClick)
        : _atTop(edge == Direction::UP), _height(height), _seconds(seconds), _bar(make<Sheet>(std::move(onClick))) {}
    ~StageLetterboxEffect() override { _bar->removeFromParent(); }
    void goIn(View& view, Done done) override {
        FollowingEffect::goIn(view, std::move(done));
        Container& parent = *view.parent();
        parent.addChildAt(_bar, parent.childIndex(view));
        follow(view);
        _bar->setAlpha(0);
        Tween::to(*_bar, _seconds, {.alpha = 1});
    }
    void goOut(View& view, Done done) override {
        // The fade doesn't delay done, which the base calls at once. The bar is visible only until
        // the view drops its effects, so another effect has to last long enough for the fade to be
        // seen.
        Tween::to(*_bar, _seconds, {.alpha = 0});
        FollowingEffect::goOut(view, std::move(done));
    }

private:
    void follow(View& view) override {
        constexpr double STRIP = 30;
        // With _height 80 and scale 0.75 the bar is 60 high; on a stage 600 high the lower one
        // then stands at y = 540.
        double width = stage().width(), height = _height * view.scaleX(), strip = STRIP * view.scaleX();
        // Each call adds a new header strip for the lower bar, so the former one has to go.
        _bar->removeChildren();
        _bar->drawing().clear().fill(0).rectangle(0, 0, width, height);
        if (!_atTop) {
            _bar->addChild(UIFactory::getPanel(PanelEnum::HEADER, {0, 0, width, strip}));
            _bar->setY(stage().height() - height);
        }
        report();
    }

    const bool _atTop;
    const double _height, _seconds;
    const std::shared_ptr<Sheet> _bar;
};

}  // namespace

using EffectPtr = EffectFactory::EffectPtr;

// Effects keep the state of one view, such as its callback and sheet, so each call makes a new one
// and screens must not share them.
EffectPtr EffectFactory::resizeEffect() {
    return make<ResizeEffect>();
}
EffectPtr EffectFactory::simpleBackingEffect(double alpha, std::function<void()> onClick) {
    return make<BackingEffect>(alpha, std::move(onClick));
}
EffectPtr EffectFactory::genericMoveEffect(Direction from, Direction to, double secondsIn, double secondsOut) {
    return make<MoveEffect>(from, to, secondsIn, secondsOut);
}
EffectPtr EffectFactory::simpleMoveEffect(Direction from, Direction to, double secondsIn, double secondsOut) {
    return make<SimpleMoveEffect>(from, to, secondsIn, secondsOut);
}
EffectPtr EffectFactory::scaleEffect(double start, double end, double secondsIn, double secondsOut, bool aboutMiddle) {
    return make<ScaleEffect>(start, end, secondsIn, secondsOut, aboutMiddle);
}
EffectPtr EffectFactory::repositionEffect(Place place) {
    return make<RepositionEffect>(std::move(place));
}
EffectPtr EffectFactory::alphaEffect(double start, double middle, double end, double secondsIn, double secondsOut) {
    return make<AlphaEffect>(start, middle, end, secondsIn, secondsOut);
}
EffectPtr EffectFactory::fullScreenFadeEffect(double secondsIn, double secondsOut) {
    return make<FullscreenFadeEffect>(secondsIn, secondsOut);
}
EffectPtr EffectFactory::stageLetterboxEffect(Direction edge, double height, double seconds,
                                              std::function<void()> onClick) {
    // An edge other than UP puts the bar at the bottom.
    return make<StageLetterboxEffect>(edge, height, seconds, std::move(onClick));
}
