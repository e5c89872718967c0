#include "ui/fte/FTEOverlayView.h"

#include <cmath>
#include <numbers>

#include "controller/fte/FTEStepVO.h"
#include "platform/Library.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "util/StringUtil.h"

namespace {

// Returns the first visible container with this name, at any depth; null if there is none.
Container* named(const Container& in, const std::string& name) {
    for (const auto& child : in.children()) {
        auto* inner = dynamic_cast<Container*>(child.get());
        if (!inner || !inner->visible()) continue;
        if (inner->name == name) return inner;
        if (auto* found = named(*inner, name)) return found;
    }
    return nullptr;
}

// The point on the box's edge at which an arrow with this direction ends.
Point edgeOf(const Rectangle& box, double degrees) {
    const double turn = degrees * std::numbers::pi / 180;
    return {box.center().x - std::round(std::cos(turn)) * box.width / 2,
            box.center().y - std::round(std::sin(turn)) * box.height / 2};
}

}  // namespace

Container* partOf(Container& screen, const std::string& path) {
    Container* part = &screen;
    for (const std::string& name : StringUtil::split(path, '/'))
        if (part) part = named(*part, name);
    return part;
}

void FTEOverlayView::init() {
    _mute = true;
    parent()->setChildIndex(*this, 0);  // dialogues stay in front of this screen
    _arrow = addChild(make<Container>());
    _arrow->mouseEnabled = _arrow->mouseChildren = false;
    if (auto arrow = Library::symbol("ArrowMC")) _arrow->addChild(arrow);
    _middle = stage().extent().center();
    point();
    click.add(on<&FTEOverlayView::onClick>(this));
    stage().frame.add(on<&FTEOverlayView::point>(this));
    everySecond(on<&FTEOverlayView::countSeconds>(this));
    stage().mouseDown.add(on<&FTEOverlayView::onWorld>(this));
    stage().rightMouseDown.add(on<&FTEOverlayView::onWorld>(this));
    stage().mouseUp.add(on<&FTEOverlayView::onPress>(this));
    stage().mouseMove.add(on<&FTEOverlayView::onMove>(this));
}

FTEOverlayView::Marks FTEOverlayView::marks() const {
    Marks marks{openWorld || isLost() ? Rectangle() : stage().extent(), {}, {}, step->arrowRotation};
    const Point now = stage().extent().center();
    auto onStage = [&](Point own) { return view ? view->toGlobal(own) : own + now - _middle; };
    if (view && (!view->isDoneIn() || view->closing())) return marks;
    if (place) {
        marks.hole = place();
    } else if (view && !step->part.empty()) {
        if (auto part = partOf(*view, step->part)) marks.hole = part->bounds(&stage());
    } else if (step->cutout) {
        const Point from = onStage({step->cutout->x, step->cutout->y}),
                    to = onStage({step->cutout->right(), step->cutout->bottom()});
        marks.hole = Rectangle{from.x, from.y, to.x - from.x, to.y - from.y};
    }
    if (step->arrowPosition && !place)
        marks.arrow = onStage(*step->arrowPosition);
    else if (marks.hole)
        marks.arrow = edgeOf(*marks.hole, marks.rotation);
    if (marks.hole && !openWorld) marks.sheet = stage().extent();
    return marks;
}

void FTEOverlayView::point() {
    if (isLost() && (!view || view->closing())) view = ViewController::instance().getView(step->viewClass());
    if (view && view->parent()) view->parent()->setVisible(true);  // the player may have hidden the panels
    const Marks now = marks();
    if (std::exchange(_marks, now) == now) return;
    Shape& sheet = drawing().clear().fill(0, 0).rectangle(0, 0, now.sheet.width, now.sheet.height);
    if (now.hole) sheet.rectangle(now.hole->x, now.hole->y, now.hole->width, now.hole->height);
    _arrow->setVisible(now.arrow.has_value());
    if (!now.arrow) return;
    _arrow->move(now.arrow->x, now.arrow->y);
    _arrow->setRotation(now.rotation);
}

void FTEOverlayView::countSeconds() {
    const bool waits = !clickToContinue && !openWorld && (place || step->points());
    const bool wasLost = isLost();
    _secondsWithoutTarget = waits && !_marks.hole ? _secondsWithoutTarget + 1 : 0;
    if (wasLost && _marks.hole) uncover();
    if (isLost() && onMissing) onMissing();
}

// Closes the windows over the object, which the player has opened while it was missing: he can't close them, as nothing
// but the object takes clicks again.
void FTEOverlayView::uncover() {
    const auto views = ViewController::instance().currentViews();
    for (auto over = views.rbegin(); over != views.rend() && *over != view; ++over)
        if ((*over)->type() == ViewEnum::MODAL && (*over)->takes(_marks.hole->center())) (*over)->destroy();
}

bool FTEOverlayView::isLost() const {
    constexpr int PATIENCE = 5;  // meanwhile, windows open and the server answers
    return _secondsWithoutTarget >= PATIENCE;
}

// Within the hole, blocks clicks that would hit anything but the part that the step means: a window opened by such a
// click would lie beneath the sheet.
Interactive* FTEOverlayView::find(Point own) {
    Interactive* sheet = PresentedView::find(own);
    if (sheet || place || !view || step->part.empty() || !_marks.hole || !_marks.hole->contains(own)) return sheet;
    Container* meant = partOf(*view, step->part);
    return meant && !meant->takes(toGlobal(own)) ? this : nullptr;
}

void FTEOverlayView::onClick() {
    if (clickToContinue) _presenter->fteNextStep();
}

// If the player acts while the guide is still explaining, the next step starts at once, so that the action counts for
// that step.
void FTEOverlayView::onWorld() {
    if (openWorld && clickToContinue) _presenter->fteNextStep();
}

// Returns the object that takes the click, if it fills the hole or belongs to an object that does; otherwise null.
// Smaller objects in the hole aren't meant by the step.
Interactive* FTEOverlayView::aim(const MouseEvent& event) const {
    constexpr double MOST = 0.9;
    if (!view || !_marks.hole) return nullptr;
    const Rectangle& hole = *_marks.hole;
    Interactive* pressed = nullptr;  // the innermost object that was pressed: a row isn't told of clicks on its button
    for (Interactive* one = event.target; one && one != view.get(); one = one->parent()) {
        if (!one->handCursor) continue;
        if (!pressed) pressed = one;
        const Rectangle common = one->bounds(&stage()).intersection(hole);
        if (view->contains(*one) && common.width * common.height > MOST * hole.width * hole.height) return pressed;
    }
    return nullptr;
}

// The click follows the release of the mouse button: the pressed object handles it first, then the tutorial continues.
void FTEOverlayView::onPress(MouseEvent& event) {
    point();  // sliding objects have moved since the last frame
    auto aimed = aim(event);
    if (!aimed) return;
    if (!clickToContinue) return aimed->click.add(on<&FTEOverlayView::onDone>(this));
    _presenter->fteNextStep();  // the next step waits for this very click
    auto next = ViewController::instance().getView<FTEOverlayView>();
    if (next && next.get() != this) next->onPress(event);
}

void FTEOverlayView::onMove(MouseEvent& event) {
    if (onRollOver && aim(event)) onDone();
}

void FTEOverlayView::onDone() {
    _presenter->fteNextStep();
}
