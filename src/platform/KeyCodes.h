#pragma once

// The game's codes of keys. Those of letters and digits are these themselves.
struct KeyboardKey {
    enum Code {
        BACKSPACE = 8,
        TAB,
        ENTER = 13,
        ESCAPE = 27,
        END = 35,
        HOME,
        LEFT,
        UP,
        RIGHT,
        DOWN,
        DELETE = 46,
        ADD = 107,
        NUMENTER,
        SUBTRACT,
        F1 = 112,
        F12 = 123,
        PLUS = 187,
        MINUS = 189,
        BACKSLASH = 220
    };
    static constexpr bool enters(int key) { return key == ENTER || key == NUMENTER; }
};

// The code of a key by what SDL says of it; 0: a key without one. Some keys have a third sign, for the right Alt key.
int keyCodeOf(int scancode, int keycode, bool numLock, bool thirdSign = false);

// On a French keyboard "-" lies on the 6, and SDL tells of the digit alone.
bool minusIsSix();
