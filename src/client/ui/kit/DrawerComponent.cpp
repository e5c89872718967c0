/*
 * Shows a drawer for the length it has at the moment: slides, drags and jumps all end in lay(),
 * which places panel, tab and content anew. A press on the tab stops a running slide and connects
 * drag() and drop() to the stage, so that the pointer may leave the tab; the release disconnects
 * them. The frame is turned or mirrored towards the direction of opening, while the content is its
 * sibling and stays upright.
 */
#include "ui/kit/DrawerComponent.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/Image.h"
#include "platform/Stage.h"
#include "platform/Tween.h"

DrawerComponent::DrawerComponent(Direction direction, double width, double tabWidth)
    : _direction(direction), _width(width), _frame(addChild(make<Widget>())) {
    _panel = _frame->image(PanelEnum::CONTAINER_DOUBLE_NOTCHED_ARROWS, {0, 0, width, CLOSED});
    _tab = _frame->button(ButtonEnum::DROP_TAB, {(width - tabWidth) / 2 + 0.5, 0, tabWidth, CLOSED}, "", {});
    _tab->name = "Tab";
    _arrow = _tab->image("ArrowBMD", {});
    _arrow->setX((tabWidth - _arrow->width()) / 2);
    if (direction == UP) _frame->setScaleY(-1);
    if (direction == LEFT) _frame->setRotation(90);
    // Turning by -90 degrees about the origin puts the frame's width above it, from -width to 0,
    // so the frame is moved down by its width.
    if (direction == RIGHT) {
        _frame->setRotation(-90);
        _frame->setY(width);
    }
    _tab->mouseDown.add(on<&DrawerComponent::grab>(this));
    _content = addChild(make<Widget>());
    lay(CLOSED);
}

void DrawerComponent::setLength(double length) {
    // Lengths below CLOSED are raised to it. A closed drawer only remembers the new length for the
    // next time it opens.
    const double before = std::exchange(_most, std::max(CLOSED, std::round(length)));
    if (expanded() && _most != before) slide(_most);
}

void DrawerComponent::maximize() {
    Tween::stop(*this);
    lay(_most);
}

// The speed is constant, so a way from 18 to 318 takes 300 / 600 = 0.5 seconds, and the rest of an
// interrupted slide takes less.
void DrawerComponent::slide(double to) {
    constexpr double SPEED = 600;  // units per second
    Tween::stop(*this);
    Tween::number(
        *this, std::abs(to - _length) / SPEED, _length, to, [this](double length) { lay(length); }, {}, easeNone);
}

void DrawerComponent::lay(double length) {
    _length = length;
    bool open = expanded();
    _panel->setVisible(open);
    _panel->setGridSize(_width, length);
    _tab->setY(length - 1);
    _arrow->setScaleY(open ? 1 : -1);
    _arrow->setY(open ? 4 : 14);
    _content->setVisible(open);
    // The clip starts at the same coordinates to which the content is moved, so the content stays
    // in place while more or less of it is uncovered.
    const double x = _direction == LEFT ? -length : 0, y = _direction == UP ? -length : 0;
    const bool sideways = _direction == LEFT || _direction == RIGHT;
    _content->setScrollRect(Rectangle{x, y, sideways ? length : _width, sideways ? _width : length});
    _content->move(x, y);
}

double DrawerComponent::along(Point onStage) const {
    const Point own = toLocal(onStage);
    switch (_direction) {
        case LEFT:
            return -own.x;
        case RIGHT:
            return own.x;
        case UP:
            return -own.y;
        default:
            return own.y;
    }
}

void DrawerComponent::grab(MouseEvent& event) {
    Tween::stop(*this);
    _dragged = false;
    _grabbedAt = along(event.global);
    _grabbedLength = _length;
    stage().mouseMove.add(on<&DrawerComponent::drag>(this));
    stage().mouseUp.add(on<&DrawerComponent::drop>(this));
}

void DrawerComponent::drag(MouseEvent& event) {
    constexpr double SLACK = 5;
    if (!canDragExpand()) return;
    const double way = along(event.global) - _grabbedAt;
    // Once set, this stays set until the next press: a drag that returns to its start is still no
    // click.
    _dragged |= std::abs(way) > SLACK;
    if (_dragged) lay(std::clamp(_grabbedLength + way, CLOSED, _most));
}

void DrawerComponent::drop(MouseEvent& event) {
    stage().mouseMove.remove(on<&DrawerComponent::drag>(this));
    stage().mouseUp.remove(on<&DrawerComponent::drop>(this));
    // When dragging is allowed, a release anywhere counts as a click if the pointer has moved by
    // at most 5 units; otherwise it must be over the tab. After a drag the drawer keeps the length
    // it was dragged to.
    const bool free = canDragExpand(), clicked = free || (event.target && _tab->contains(*event.target));
    if (!_dragged && clicked) slide(free && expanded() ? CLOSED : _most);
}
