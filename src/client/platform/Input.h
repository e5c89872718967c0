#pragma once
#include <map>
#include <optional>

#include "platform/Container.h"

class Stage;
class TextField;

// Turns the mouse and keyboard input of the window into events of display objects. Remembers which objects are under
// the pointer, which one is pressed, and which one has the keyboard focus.
class Input {
public:
    explicit Input(Stage& stage) : _stage(stage) {}

    enum Button { LEFT, RIGHT };
    void move(Point global);
    void press(Button button, int clicks);
    void release(Button button);
    void wheel(double notches);
    void leave();    // the pointer has left the window
    void lose();     // another window has the focus now: pressed buttons are released
    void refresh();  // finds the objects under the pointer anew, as they may have moved
    void frame();    // once per frame: counts the time and blinks the caret

    // The client has slept for this time, in which the last frame stayed visible.
    void rest(double milliseconds);

    void keyDown(int keyCode);
    void keyUp(int keyCode);
    void type(const std::string& text);
    void compose(const std::string& text);

    void setFocus(const std::shared_ptr<Interactive>& object);
    const std::weak_ptr<Interactive>& focus() const { return _focus; }
    std::shared_ptr<TextField> field() const;  // the text field with the focus; null for none
    Rectangle caret() const;                   // in the stage's coordinates; empty without a text field

    enum class Cursor { ARROW, HAND, TEXT };
    Cursor cursor() const { return _cursor; }

    Point pointer{-1, -1};
    bool rests() const { return _rests; }  // whether the pointer is still at the place of the last left press
    bool strays() const { return _strays && _down; }
    bool ctrl = false;
    bool shift = false;
    bool alt = false;

private:
    using Path = std::vector<std::shared_ptr<Interactive>>;  // from an object up to the stage

    static Path pathOf(Interactive* object);
    InputEvent keysNow() const;  // Ctrl, Shift and Alt
    bool held() const { return _down || !_pressed[RIGHT].expired(); }
    Path over() const;
    std::shared_ptr<Interactive> repeatingObject() const;
    bool takesSecondClick() const;
    bool hasBeenRemade() const;
    std::shared_ptr<Interactive> buttonAtClick() const;
    void updateLabelAtClick();
    bool hasLabelJustChanged() const;
    Path keyPath() const;
    template <class E>
    void send(Path path, InputSignal<E> Interactive::*signal, E event);
    MouseEvent mouseEvent(const InputEvent& keys) const;
    MouseEvent mouseEvent() const { return mouseEvent(keysNow()); }
    void setOver(Path path);
    void nextField(bool back);
    void setMarked(const std::shared_ptr<TextField>& text);
    void showCursor();

    Stage& _stage;
    // The objects under the pointer, from the innermost to the stage. Weak, because the stage owns this Input.
    std::vector<std::weak_ptr<Interactive>> _over;
    std::weak_ptr<Interactive> _pressed[2];
    InputEvent _pressedWith[2];     // Ctrl, Shift and Alt at the press: they count to the end of the click
    std::map<int, KeyEvent> _keys;  // by key code: the press of each key that is down, for its release
    bool _down = false;             // the left button is down
    Path _pressedPath;              // objects under the pointer at the last left press, without the stage
    Point _pressedAt;               // position of the last left press
    bool _rests = false;            // the pointer is still at _pressedAt

    // The second click of a double click is dropped, except on objects that accept it.
    struct Click {
        Point at;
        std::shared_ptr<Interactive> repeating;  // the object there that accepts a second click; null for none
    };
    std::optional<Click> _lastClick;  // empty after a dropped click: the next one counts as a first click
    std::optional<Point> _droppedAt;  // position of a dropped press, which may still become a drag
    int _textClicks = 0;              // number of clicks in a row at the same place of a text

    // If another button appears where the player has just clicked, clicks on the new button are ignored for a second:
    // they were probably meant for the old one. Buttons with the same label count as the same.
    std::string _clickedLabel;                  // label of the button that the last click was meant for; empty: none
    std::weak_ptr<Interactive> _buttonAtClick;  // the button that is now at _pressedAt
    std::string _labelAtClick;                  // label of _buttonAtClick when that button appeared
    double _labelChangedAt = 0;                 // value of _watched when another label appeared
    bool _strays = false;  // the last left press came just after the button there had changed or gone

    // Milliseconds of visible frames. Stalls are capped, as the player sees no change during them.
    double _watched = 0;
    double _lastFrame = 0;

    std::weak_ptr<TextField> _hovered;
    int _link = -1;
    double _wheel = 0;
    std::weak_ptr<Interactive> _focus;
    std::weak_ptr<TextField> _marked;  // the text that may show a selection: the one with the focus, or a read-only one
    double _lastTyped = 0;
    Cursor _cursor = Cursor::ARROW;
};
