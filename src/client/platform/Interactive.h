#pragma once
#include "platform/DisplayObject.h"
#include "platform/InputEvent.h"

// The base of objects that get mouse and keyboard events: containers and texts. Images and shapes count as part of
// their container.
class Interactive : public DisplayObject {
public:
    // A click is a press and a release on the same object. The release sends mouseUp first, then click or
    // releaseOutside.
    InputSignal<MouseEvent> mouseDown;
    InputSignal<MouseEvent> mouseUp;
    InputSignal<MouseEvent> click;
    InputSignal<MouseEvent> releaseOutside;  // pressed here, released elsewhere
    InputSignal<MouseEvent> mouseMove;
    InputSignal<MouseEvent> mouseWheel;
    InputSignal<MouseEvent> rightMouseDown;
    InputSignal<MouseEvent> rightMouseUp;
    InputSignal<MouseEvent> rightClick;
    // mouseOver and mouseOut also go to the object's parents.
    InputSignal<MouseEvent> mouseOver;
    InputSignal<MouseEvent> mouseOut;
    // rollOver and rollOut are sent only when the pointer enters or leaves the object as a whole, and not to parents.
    InputSignal<MouseEvent> rollOver;
    InputSignal<MouseEvent> rollOut;

    InputSignal<KeyEvent> keyDown;  // repeated while the key is held
    InputSignal<KeyEvent> keyUp;
    Signal<> focusIn;
    Signal<> focusOut;

    bool mouseEnabled = true;  // if false, the pointer reaches the objects beneath; children still take it
    bool handCursor = false;
    // If true, the second click of a double click counts, as on arrow buttons. If false, that click is dropped: it
    // would repeat the action, or hit a button that the first click has brought under the pointer.
    bool repeats = false;

    // Uses the area of another object, instead of this object's own, to decide whether the pointer hits this object.
    // `area` may have a parent or none, or be an ancestor. If it is an empty container, only the children of this
    // object are hit. Null: the object's own area again.
    void setHitArea(const std::shared_ptr<DisplayObject>& area);
    // Whether a press there would hit the object or its children if nothing lay above them.
    bool takes(Point global) { return find(toLocal(global)); }

protected:
    friend class Container;
    friend class Input;
    friend class Stage;

    // The topmost object that takes the pointer at this point of the own coordinates; null for none.
    virtual Interactive* find(Point own);
    Interactive* interactive() override { return this; }

    std::weak_ptr<DisplayObject> _hitArea;
    std::shared_ptr<DisplayObject> _ownHitArea;  // keeps a hit area without a parent alive
    bool _hasHitArea = false;
};
