/*
 * Turns the pointer's movement into a value in steps and draws it. grab() notes the offset and
 * listens on the stage until drop(), so that the drag goes on outside the handle. drag() passes
 * the value to setValue(), which limits it and updates handle, track and text, and then calls the
 * listener.
 */
#include "ui/kit/Slider.h"

#include <algorithm>
#include <cmath>

#include "platform/Shape.h"
#include "platform/Stage.h"

Slider::Slider(const Rectangle& box, const std::string& key, double least, double most, Text text, Action changed)
    : _width(box.width), _least(least), _most(most), _text(std::move(text)), _changed(std::move(changed)) {
    constexpr double TEXT = 20;
    move(box.x, box.y);
    label(Look::H5.left(), {0, 0, box.width * 0.6, TEXT}, key);
    _label = label(Look::VALUE.right(), {box.width * 0.6, 0, box.width * 0.4, TEXT});
    image(PanelEnum::INPUT_BOX_BLUE, {0, TEXT + 5, box.width, 15});
    _track = addChild(make<Widget>(), 3, TEXT + 8);
    _handle = button(ButtonEnum::SLIDER, {0, TEXT - 2, 0, 0}, "", {});
    _handle->mouseDown.add(on<&Slider::grab>(this));
    setValue(least);
}

double Slider::partOf(double value) const {
    // Without a range, this avoids a division by zero.
    return _most > _least ? (value - _least) / (_most - _least) : 0;
}

void Slider::setValue(double value) {
    // clamp() needs ordered limits, so a maximum below the minimum counts as the minimum.
    _value = std::clamp(value, _least, std::max(_least, _most));
    _handle->setX(std::round(partOf(_value) * (_width - _handle->width())));
    _track->drawing().clear().fill(0x4FB4E8).rectangle(0, 0, _handle->x() + 4, 9);
    _label->setPlain(_text(_value));
}

void Slider::setEnabled(bool enabled) {
    _handle->setVisible(enabled);
}

void Slider::grab(MouseEvent& event) {
    // Example: with 180 units of travel, a value halfway and the pointer at 95, this is 95 - 90 =
    // 5; a drag to 140 then gives (140 - 5) / 180 = 0.75.
    _grabbedAt = toLocal(event.global).x - partOf(_value) * (_width - _handle->width());
    stage().mouseMove.add(on<&Slider::drag>(this));
    stage().mouseUp.add(on<&Slider::drop>(this));
}

void Slider::drag(MouseEvent& event) {
    constexpr double STEPS = 100;
    double part = (toLocal(event.global).x - _grabbedAt) / (_width - _handle->width());
    setValue(_least + (_most - _least) * std::round(part * STEPS) / STEPS);
    if (_changed) _changed();
}

void Slider::drop() {
    stage().mouseMove.remove(on<&Slider::drag>(this));
    stage().mouseUp.remove(on<&Slider::drop>(this));
}
