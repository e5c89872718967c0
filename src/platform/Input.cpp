#include "platform/Input.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Clock.h"
#include "platform/KeyCodes.h"
#include "platform/Stage.h"
#include "platform/TextField.h"

namespace {

constexpr double REACH = 5;  // so far the hand moves unmeant

double distance(Point one, Point other) {
    return std::hypot(one.x - other.x, one.y - other.y);
}

// What the player sees on it: made anew, it still says the same.
std::string labelOf(const DisplayObject* object) {
    if (!object || !object->visible()) return "";
    std::string all = object->name;
    if (auto text = dynamic_cast<const TextField*>(object)) all += text->text();
    if (auto container = dynamic_cast<const Container*>(object))
        for (const auto& child : container->children()) all += ' ' + labelOf(child.get());
    return all;
}

}  // namespace

Input::Path Input::pathOf(Interactive* object) {
    Path path;
    for (; object; object = object->parent()) path.push_back(shared(*object));
    return path;
}

Input::Path Input::over() const {
    Path path;
    for (const auto& object : _over)
        if (auto alive = object.lock()) path.push_back(std::move(alive));
    return path;
}

// The way is fixed before the first listener is called: what they change holds for the next event.
template <class E>
void Input::send(Path path, InputSignal<E> Interactive::*signal, E event, bool up) {
    if (path.empty()) return;
    event.target = path.front().get();
    for (const auto& object : path) {
        event.currentTarget = object.get();
        ((*object).*signal).dispatch(event);
        if (event.stopped() || !up) return;
    }
}

InputEvent Input::keysNow() const {
    InputEvent event;
    event.ctrl = ctrl;
    event.shift = shift;
    event.alt = alt;
    return event;
}

MouseEvent Input::mouseEvent(const InputEvent& keys) const {
    MouseEvent event{keys, pointer};
    event.buttonDown = _down;
    return event;
}

void Input::move(Point global) {
    constexpr double DRAG = 8;
    if (_droppedAt && distance(global, *_droppedAt) > DRAG) {  // no second click, but a hand that drags at once
        _droppedAt.reset();
        _rests = false;
        press(LEFT, 1);
        _pressed[LEFT].reset();
        _pressedPath.clear();
    }
    pointer = global;
    refresh();
    send(over(), &Interactive::mouseMove, mouseEvent());
    if (auto field = std::dynamic_pointer_cast<TextField>(_pressed[LEFT].lock())) field->drag(field->toLocal(global));
}

void Input::leave() {
    if (held()) return;
    pointer = {-1, -1};
    refresh();
}

void Input::lose() {
    if (held()) pointer = {-1, -1};
    release(LEFT);
    if (held()) release(RIGHT);
}

void Input::refresh() {
    // What is dragged out of the window is still followed by the stage.
    Interactive* outside = held() ? &_stage : nullptr;
    setOver(pathOf(_stage.extent().contains(pointer) ? _stage.find(pointer) : outside));
    _rests = _rests && distance(pointer, _pressedAt) <= REACH;
    if (_rests && !_clickedLabel.empty()) updateLabelAtClick();
}

// Only buttons pay, cancel or give away. What consists of several things, a row or a talk, leads on and costs nothing.
std::shared_ptr<Interactive> Input::buttonAtClick() const {
    Interactive* found = _stage.find(_pressedAt);
    auto* holder = dynamic_cast<Container*>(found);
    const bool several = holder && holder->mouseChildren;
    return found && found->handCursor && !several ? shared(*found) : nullptr;
}

void Input::updateLabelAtClick() {
    const auto button = buttonAtClick();
    if (button && button == _buttonAtClick.lock()) return;  // whatever it says by now
    _buttonAtClick = button;
    std::string says = labelOf(button.get());
    if (says == _labelAtClick) return;
    _labelAtClick = std::move(says);
    _labelChangedAt = _watched;
}

bool Input::hasLabelJustChanged() const {
    constexpr double SECOND = 1000;
    return _rests && !_clickedLabel.empty() && _labelAtClick != _clickedLabel && _watched - _labelChangedAt < SECOND;
}

void Input::setOver(Path path) {
    Path before = over();
    _over.assign(path.begin(), path.end());
    if ((path.empty() ? nullptr : path.front()) != (before.empty() ? nullptr : before.front())) {
        auto holds = [](const Path& path, const auto& object) { return std::ranges::find(path, object) != path.end(); };
        MouseEvent event = mouseEvent();
        event.related = path.empty() ? nullptr : path.front().get();
        send(before, &Interactive::mouseOut, event);
        for (const auto& object : before)
            if (!holds(path, object)) send({object}, &Interactive::rollOut, event, false);
        event.related = before.empty() ? nullptr : before.front().get();
        for (std::size_t i = path.size(); i--;)
            if (!holds(before, path[i])) send({path[i]}, &Interactive::rollOver, event, false);
        send(path, &Interactive::mouseOver, event);
    }
    showCursor();
}

void Input::showCursor() {
    Path path = over();
    auto field = path.empty() ? nullptr : std::dynamic_pointer_cast<TextField>(path.front());
    int link = field ? field->linkAt(field->toLocal(pointer)) : -1;
    if (link != _link || field != _hovered.lock()) {
        if (auto before = _hovered.lock(); before && _link >= 0) before->hover(-1);
        if (field && link >= 0) field->hover(link);
        _hovered = field;
        _link = link;
    }
    bool hand = link >= 0 || std::ranges::any_of(path, [](const auto& object) { return object->handCursor; });
    _cursor = hand ? Cursor::HAND : field && field->_selectable ? Cursor::TEXT : Cursor::ARROW;
}

// What lies under the pointer and takes a second click: a text selects its word.
std::shared_ptr<Interactive> Input::repeatingObject() const {
    for (const auto& object : over()) {
        auto text = dynamic_cast<const TextField*>(object.get());
        if (object->repeats || (text && text->_selectable && _link < 0)) return object;
    }
    return nullptr;
}

// The second click is meant for what the first has met, or for what was made anew in its place.
bool Input::takesSecondClick() const {
    const auto now = repeatingObject(), before = _lastClick->repeating;
    return now && before && (now == before || !before->onDisplay());
}

void Input::press(Button button, int clicks) {
    refresh();
    // The desktop counts on while the pointer goes from one thing to the next.
    const bool again = clicks > 1 && _lastClick && distance(pointer, _lastClick->at) <= REACH;
    if (button == LEFT) {
        _strays = hasLabelJustChanged();
        if ((again && !takesSecondClick()) || (_strays && !_labelAtClick.empty())) {
            _droppedAt = pointer;
            return _lastClick.reset();  // whoever goes on clicking means it
        }
        _pressedAt = pointer;
        const bool goesOn = std::exchange(_rests, true) && !_clickedLabel.empty();
        const auto pressed = buttonAtClick();
        _buttonAtClick = pressed;
        _labelAtClick = labelOf(pressed.get());
        // One that can't be pressed just now is meant as well, but an impatient hand still means the last one, also the
        // first time that it meets nothing any more.
        auto* found = pressed ? nullptr : dynamic_cast<Container*>(_stage.find(_pressedAt));
        const bool waits = found && !found->mouseChildren, misses = _strays && _cursor != Cursor::HAND;
        if (!goesOn || !(waits || misses)) _clickedLabel = waits ? labelOf(found) : _labelAtClick;
        if (_strays) _labelChangedAt = -INFINITY;  // whoever goes on clicking there means it
        _down = true;
        _pressedPath = over();
        std::erase(_pressedPath, shared(_stage));  // it owns this input
    } else {
        _clickedLabel.clear();  // what it brings is meant
    }
    _pressed[button] = _over.empty() ? std::weak_ptr<Interactive>() : _over.front();
    _pressedWith[button] = keysNow();
    // Only what is typed into takes the focus from the pointer, and whatever else is pressed takes it from there: once
    // it has heard of the press, so that it knows whether somebody was typing.
    auto field = std::dynamic_pointer_cast<TextField>(_pressed[button].lock());
    const auto before = _focus.lock();
    send(over(), button == LEFT ? &Interactive::mouseDown : &Interactive::rightMouseDown, mouseEvent());
    if (_focus.lock() != before) return;
    if (field && !(field->_selectable && field->onDisplay())) field = nullptr;
    if (field && button == RIGHT) return;
    setFocus(field && field->_input ? field : nullptr);
    setMarked(field);
    if (!field) return;
    _textClicks = again && _lastClick->repeating == field ? _textClicks + 1 : 1;
    field->press(field->toLocal(pointer), shift, _textClicks);
}

// A list may show new rows between press and release: the click is still meant for what was pressed.
bool Input::hasBeenRemade() const {
    auto stays = std::ranges::find_if(_pressedPath, [](const auto& object) { return object->onDisplay(); });
    if (stays == _pressedPath.begin() || distance(pointer, _pressedAt) > REACH) return false;
    return stays == _pressedPath.end() || std::ranges::count(over(), *stays) > 0;
}

void Input::release(Button button) {
    if (button == LEFT) {
        _droppedAt.reset();
        if (!_down) return;
    }
    refresh();
    Path path = over();
    auto pressed = std::exchange(_pressed[button], {}).lock();
    if (button == LEFT && hasBeenRemade()) {
        path = _pressedPath;
        path.push_back(shared(_stage));
    }
    bool click = pressed && !path.empty() && path.front() == pressed;
    const MouseEvent event = mouseEvent(_pressedWith[button]);
    if (button == RIGHT) {
        send(path, &Interactive::rightMouseUp, event);
        if (click) send(path, &Interactive::rightClick, event);
        return;
    }
    _down = false;
    _pressedPath.clear();
    _lastClick = Click{pointer, repeatingObject()};
    send(path, &Interactive::mouseUp, event);
    if (!click) {
        if (pressed) send(pathOf(pressed.get()), &Interactive::releaseOutside, event);
        return;
    }
    auto field = std::dynamic_pointer_cast<TextField>(pressed);
    if (field && (_rests || !field->_selectable)) {  // else the hand has marked
        int link = field->linkAt(field->toLocal(pointer));
        if (link >= 0) field->openLink(link);
    }
    send(path, &Interactive::click, event);
}

void Input::wheel(double notches) {
    // Touch pads report parts of a notch.
    if (notches * _wheel < 0) _wheel = 0;
    _wheel += notches;
    double whole = std::trunc(_wheel);
    if (whole == 0) return;
    _wheel -= whole;
    MouseEvent event = mouseEvent();
    event.delta = whole * MouseEvent::NOTCH;
    refresh();
    send(over(), &Interactive::mouseWheel, event);
    _clickedLabel.clear();  // what it brings is meant
}

// From whoever has the focus; the stage hears the keys in any case.
Input::Path Input::keyPath() const {
    auto focus = _focus.lock();
    return pathOf(focus && focus->onDisplay() ? focus.get() : &_stage);
}

void Input::keyDown(int keyCode) {
    KeyEvent event{keysNow(), keyCode};
    event.repeated = _keys[keyCode].keyCode == keyCode;
    _keys[keyCode] = event;
    _lastTyped = Clock::exact();
    const auto field = this->field(), text = field ? field : _marked.lock();
    if (field && keyCode == KeyboardKey::TAB)
        nextField(shift);
    else if (text && text->onDisplay())
        text->key(event);
    send(keyPath(), &Interactive::keyDown, event);
}

// The inputs of a window, in the order in which they lie in it.
void Input::nextField(bool back) {
    if (!_stage.tabChildren) return;
    const std::shared_ptr<Container> window = _stage.tabWindow ? _stage.tabWindow(*field()) : nullptr;
    std::vector<std::shared_ptr<TextField>> fields;
    auto collect = [&](auto& self, const Container& container) -> void {
        for (const auto& child : container.children()) {
            if (!child->visible()) continue;
            if (auto inner = dynamic_cast<Container*>(child.get())) self(self, *inner);
            auto field = std::dynamic_pointer_cast<TextField>(child);
            if (field && field->input() && field->mouseEnabled) fields.push_back(field);
        }
    };
    collect(collect, window ? *window : _stage);
    if (fields.empty()) return;
    auto here = std::ranges::find(fields, field());
    std::size_t step = back ? fields.size() - 1 : 1;
    auto next =
        here == fields.end() ? fields.front() : fields[(std::size_t(here - fields.begin()) + step) % fields.size()];
    if (next == field()) return;
    setFocus(next);
    if (!next->multiline) next->selectAll();  // a letter isn't written anew
}

void Input::keyUp(int keyCode) {
    KeyEvent event = std::exchange(_keys[keyCode], {});
    event.keyCode = keyCode;
    event.repeated = false;
    send(keyPath(), &Interactive::keyUp, event);
}

void Input::type(const std::string& text) {
    _lastTyped = Clock::exact();
    _stage.textInput.dispatch(text);
    if (auto field = this->field()) {
        field->compose("");
        field->type(text);
    }
}

void Input::compose(const std::string& text) {
    if (auto field = this->field()) field->compose(text);
}

void Input::setFocus(const std::shared_ptr<Interactive>& object) {
    auto before = _focus.lock();
    if (before == object) return;
    _focus = object;
    if (auto field = std::dynamic_pointer_cast<TextField>(before)) {
        field->compose("");
        field->showCaret(false);
    }
    setMarked(std::dynamic_pointer_cast<TextField>(object));
    if (before) before->focusOut.dispatch();
    if (object && _focus.lock() == object) object->focusIn.dispatch();
    _lastTyped = Clock::exact();
}

// Only one text looks as if it took the keys.
void Input::setMarked(const std::shared_ptr<TextField>& text) {
    const auto before = _marked.lock();
    if (before == text) return;
    _marked = text;
    if (before) before->setSelection(before->caret(), before->caret());
}

std::shared_ptr<TextField> Input::field() const {
    auto field = std::dynamic_pointer_cast<TextField>(_focus.lock());
    return field && field->onDisplay() ? field : nullptr;
}

Rectangle Input::caret() const {
    auto field = this->field();
    return field ? field->toStage() * field->caretBox() : Rectangle();
}

void Input::rest(double milliseconds) {
    _watched += milliseconds;
    _lastFrame += milliseconds;
}

void Input::frame() {
    constexpr double LONGEST = 50;
    const double now = Clock::exact();
    _watched += std::min(now - std::exchange(_lastFrame, now), LONGEST);
    auto field = this->field();
    if (field && field->input()) field->showCaret(int((Clock::exact() - _lastTyped) / 500) % 2 == 0);
}
