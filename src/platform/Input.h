#pragma once
#include <map>
#include <optional>

#include "platform/Container.h"

class Stage;
class TextField;

// Turns what the player does into the events of the objects: who is under the pointer, who has been pressed, who hears
// the keys.
class Input {
public:
    explicit Input(Stage& stage) : _stage(stage) {}

    enum Button { LEFT, RIGHT };
    void move(Point global);
    void press(Button button, int clicks);
    void release(Button button);
    void wheel(double notches);
    void leave();    // the pointer has left the window
    void lose();     // another window has pointer and keys: what is held is let go
    void refresh();  // what lies under it may have moved
    void frame();    // the player sees another one

    // He goes on seeing this one.
    void rest(double milliseconds);

    void keyDown(int keyCode);
    void keyUp(int keyCode);
    void type(const std::string& text);
    void compose(const std::string& text);

    void setFocus(const std::shared_ptr<Interactive>& object);
    const std::weak_ptr<Interactive>& focus() const { return _focus; }
    std::shared_ptr<TextField> field() const;  // the text that is being typed
    Rectangle caret() const;                   // on the stage

    enum class Cursor { ARROW, HAND, TEXT };
    Cursor cursor() const { return _cursor; }

    Point pointer{-1, -1};
    bool rests() const { return _rests; }  // where it last pressed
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
    void send(Path path, InputSignal<E> Interactive::*signal, E event, bool up = true);
    MouseEvent mouseEvent(const InputEvent& keys) const;
    MouseEvent mouseEvent() const { return mouseEvent(keysNow()); }
    void setOver(Path path);
    void nextField(bool back);
    void setMarked(const std::shared_ptr<TextField>& text);
    void showCursor();

    Stage& _stage;
    std::vector<std::weak_ptr<Interactive>> _over;  // what was under the pointer last; the stage owns this input
    std::weak_ptr<Interactive> _pressed[2];
    InputEvent _pressedWith[2];     // the keys that were held then count to the end of the click …
    std::map<int, KeyEvent> _keys;  // … and as well of each key that is down
    bool _down = false;             // the left button,
    Path _pressedPath;              // what lay there then, below the stage,
    Point _pressedAt;               // and where:
    bool _rests = false;            // the pointer is still there

    // The second click of a double click is dropped, but on what repeats.
    struct Click {
        Point at;
        std::shared_ptr<Interactive> repeating;  // what takes a second click there, if anything does
    };
    std::optional<Click> _lastClick;  // the last one, to which the next may be the second; none after a dropped one
    std::optional<Point> _droppedAt;  // where one was that may still become a drag
    int _textClicks = 0;              // in a row, on the same place of a text

    // Another click in the place of the last one does nothing for a second after another button has come there, unless
    // it says the same.
    std::string _clickedLabel;                  // what the button said that was meant by the last one; empty: none
    std::weak_ptr<Interactive> _buttonAtClick;  // the button in that place,
    std::string _labelAtClick;                  // what it said when it came,
    double _labelChangedAt = 0;                 // and when that was
    bool _strays = false;                       // the last press came when that button had just gone

    // For how long the player has watched: while the client stands still he sees nothing come.
    double _watched = 0;
    double _lastFrame = 0;

    std::weak_ptr<TextField> _hovered;
    int _link = -1;
    double _wheel = 0;
    std::weak_ptr<Interactive> _focus;
    std::weak_ptr<TextField> _marked;  // of which a part may be selected: that with the focus, or one that is only read
    double _lastTyped = 0;
    Cursor _cursor = Cursor::ARROW;
};
