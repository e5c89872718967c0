#include "platform/Input.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Clock.h"
#include "platform/KeyCodes.h"
#include "platform/Stage.h"
#include "platform/TextField.h"

namespace {

constexpr double REACH = 5;  // units by which the pointer may move without the player's intention

// An object's label: all names and texts in it. A button that is created anew still has the same label.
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

// `path` is fixed before the first listener is called: if listeners change the display tree, that affects the next
// event.
template <class E>
void Input::send(Path path, InputSignal<E> Interactive::*signal, E event) {
    if (path.empty()) return;
    event.target = path.front().get();
    for (const auto& object : path) {
        event.currentTarget = object.get();
        ((*object).*signal).dispatch(event);
        if (event.stopped()) return;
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
    // A press that was dropped as a second click begins a drag if the pointer moves on.
    if (_droppedAt && distance(global, *_droppedAt) > DRAG) {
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
    // While a button is held, the stage gets events from outside the window as well, so that drags continue.
    Interactive* outside = held() ? &_stage : nullptr;
    setOver(pathOf(_stage.extent().contains(pointer) ? _stage.find(pointer) : outside));
    _rests = _rests && distance(pointer, _pressedAt) <= REACH;
    if (_rests && !_clickedLabel.empty()) updateLabelAtClick();
}

// The button at the place of the last press; null for none. Containers with clickable children, such as rows of a list,
// don't count: a wrong click on them costs the player nothing.
std::shared_ptr<Interactive> Input::buttonAtClick() const {
    Interactive* found = _stage.find(_pressedAt);
    auto* holder = dynamic_cast<Container*>(found);
    const bool several = holder && holder->mouseChildren;
    return found && found->handCursor && !several ? shared(*found) : nullptr;
}

void Input::updateLabelAtClick() {
    const auto button = buttonAtClick();
    if (button && button == _buttonAtClick.lock()) return;  // even if its label has changed
    _buttonAtClick = button;
    std::string says = labelOf(button.get());
    if (says == _labelAtClick) return;
    _labelAtClick = std::move(says);
    _labelChangedAt = _watched;
}

bool Input::hasLabelJustChanged() const {
    constexpr double SECOND = millis(1s);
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
            if (!holds(path, object)) send({object}, &Interactive::rollOut, event);
        event.related = before.empty() ? nullptr : before.front().get();
        for (std::size_t i = path.size(); i--;)
            if (!holds(before, path[i])) send({path[i]}, &Interactive::rollOver, event);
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
    _cursor = field && field->_selectable ? Cursor::TEXT : Cursor::ARROW;
    if (link >= 0 || std::ranges::any_of(path, [](const auto& object) { return object->handCursor; }))
        _cursor = Cursor::HAND;
}

// The object under the pointer that accepts a second click: one with `repeats`, or a selectable text, in which the
// second click selects a word. Null for none.
std::shared_ptr<Interactive> Input::repeatingObject() const {
    for (const auto& object : over()) {
        auto text = dynamic_cast<const TextField*>(object.get());
        if (object->repeats || (text && text->_selectable && _link < 0)) return object;
    }
    return nullptr;
}

// The second click counts if it hits the same object as the first, or one that has replaced it.
bool Input::takesSecondClick() const {
    const auto now = repeatingObject(), before = _lastClick->repeating;
    return now && before && (now == before || !before->onDisplay());
}

void Input::press(Button button, int clicks) {
    refresh();
    // `clicks` alone doesn't tell: the desktop goes on counting when the pointer moves to another object.
    const bool again = clicks > 1 && _lastClick && distance(pointer, _lastClick->at) <= REACH;
    if (button == LEFT) {
        _strays = hasLabelJustChanged();
        if ((again && !takesSecondClick()) || (_strays && !_labelAtClick.empty())) {
            _droppedAt = pointer;
            return _lastClick.reset();  // the next click counts as a first one
        }
        _pressedAt = pointer;
        const bool goesOn = std::exchange(_rests, true) && !_clickedLabel.empty();
        const auto pressed = buttonAtClick();
        _buttonAtClick = pressed;
        _labelAtClick = labelOf(pressed.get());
        // A disabled button (`waits`) can be meant, too. But in a series of clicks at one place, the earlier button is
        // still meant if the click hits a disabled one, or nothing where a button has just gone (`misses`).
        auto* found = pressed ? nullptr : dynamic_cast<Container*>(_stage.find(_pressedAt));
        const bool waits = found && !found->mouseChildren, misses = _strays && _cursor != Cursor::HAND;
        if (!goesOn || !(waits || misses)) _clickedLabel = waits ? labelOf(found) : _labelAtClick;
        if (_strays) _labelChangedAt = -INFINITY;  // the next click there counts
        _down = true;
        _pressedPath = over();
        std::erase(_pressedPath, shared(_stage));  // the stage owns this object: holding it would keep both alive
    } else {
        _clickedLabel.clear();  // buttons that a right click brings can be clicked at once
    }
    _pressed[button] = _over.empty() ? std::weak_ptr<Interactive>() : _over.front();
    _pressedWith[button] = keysNow();
    // A press on an input field gives it the focus; any other press takes the focus away. This comes after the press
    // was sent, so that its listeners know whether the player was typing.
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

// Whether the pressed object has been replaced since the press, as when a list shows new rows. The click then still
// goes to the pressed object.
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
    if (field && (_rests || !field->_selectable)) {  // otherwise the player has selected text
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
    _clickedLabel.clear();  // buttons that the wheel moves under the pointer can be clicked at once
}

// The objects that get the keys: the one with the focus and its parents, or the stage alone.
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

// Moves the focus to the next input field of the window, or to the previous one, in the order of the display tree.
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
    if (!next->multiline) next->selectAll();  // not a long text: the next key would replace it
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

// Ends the selection of the last text: only one text at a time may look as if it got the keys.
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
