#pragma once
#include "platform/DisplayObject.h"
#include "platform/InputEvent.h"

// What the pointer and the keyboard can reach: containers and texts. Images and shapes belong to their container.
class Interactive : public DisplayObject {
public:
    // In the order in which they come. A click is a press and a release on the same object.
    InputSignal<MouseEvent> mouseDown;
    InputSignal<MouseEvent> mouseUp;
    InputSignal<MouseEvent> click;
    InputSignal<MouseEvent> releaseOutside;  // pressed here, released elsewhere
    InputSignal<MouseEvent> mouseMove;
    InputSignal<MouseEvent> mouseWheel;
    InputSignal<MouseEvent> rightMouseDown;
    InputSignal<MouseEvent> rightMouseUp;
    InputSignal<MouseEvent> rightClick;
    // These two come from children as well …
    InputSignal<MouseEvent> mouseOver;
    InputSignal<MouseEvent> mouseOut;
    // … these only when the pointer enters or leaves the object as a whole. They do not go up.
    InputSignal<MouseEvent> rollOver;
    InputSignal<MouseEvent> rollOut;

    InputSignal<KeyEvent> keyDown;  // repeated while the key is held
    InputSignal<KeyEvent> keyUp;
    Signal<> focusIn;
    Signal<> focusOut;

    bool mouseEnabled = true;  // else the pointer reaches what lies beneath
    bool handCursor = false;
    // Whoever clicks twice means it, as with arrows. Elsewhere the second click of a double click is none: it would act
    // once more, or on what the first has brought under the pointer.
    bool repeats = false;

    // Another object's picture takes the pointer for this one: a free one, an ancestor, or an empty one, so that only
    // the children are hit. None: the object's own picture again.
    void setHitArea(const std::shared_ptr<DisplayObject>& area);
    bool takes(Point global) { return find(toLocal(global)); }  // the pointer, if nothing lay above

protected:
    friend class Container;
    friend class Input;
    friend class Stage;

    // The topmost object under a point of its own coordinates that takes the pointer.
    virtual Interactive* find(Point own);
    Interactive* interactive() override { return this; }

    std::weak_ptr<DisplayObject> _hitArea;
    std::shared_ptr<DisplayObject> _ownHitArea;  // one that nobody else holds
    bool _hasHitArea = false;
};
