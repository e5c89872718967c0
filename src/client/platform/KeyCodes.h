#pragma once
#include <map>
#include <string>

// The game's key codes. Letters and digits have their ASCII codes.
struct KeyboardKey {
    // clang-format off
    enum Code {
        INVALID, BACKSPACE = 8, TAB, ENTER = 13, COMMAND = 15, SHIFT, CONTROL, ALT, PAUSE, CAPS_LOCK, ESCAPE = 27,
        SPACE = 32, PAGE_UP, PAGE_DOWN, END, HOME, LEFT, UP, RIGHT, DOWN, INSERT = 45, DELETE,
        ZERO = 48, ONE, TWO, THREE, FOUR, FIVE, SIX, SEVEN, EIGHT, NINE,
        A = 65, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
        NUM0 = 96, NUM1, NUM2, NUM3, NUM4, NUM5, NUM6, NUM7, NUM8, NUM9,
        MULTIPLY, ADD, NUMENTER, SUBTRACT, DECIMAL, DIVIDE,
        F1, F2, F3, F4, F5, F6, F7, F8, F9, F11 = 122, F12, NUM_LOCK = 144, SCROLL_LOCK,
        COLON = 186, PLUS, COMMA, MINUS, PERIOD, SLASH, TILDE, LEFT_BRACKET = 219, BACKSLASH, RIGHT_BRACKET, QUOTE
    };
    // clang-format on
    static const std::map<std::string, Code>& staticTypeMap();  // code of each name; some keys have several names
    static std::string codeToString(int code);                  // one of its names; empty for a key without one
    static Code stringToCode(std::string name);
    static constexpr bool enters(int key) { return key == ENTER || key == NUMENTER; }
};

// Converts a key of SDL into the game's key code; 0 for a key without one. `thirdSign`: the right Alt key is held, with
// which some keys have a third sign.
int keyCodeOf(int scancode, int keycode, bool numLock, bool thirdSign = false);

// Whether this key press types "§". While text input is off, SDL only reports the key's own sign, not the one that
// Shift gives.
bool typesSection(int scancode, int keycode, int modifiers);

// Whether the keyboard is French. There "-" lies on the 6, and SDL reports only the digit.
bool minusIsSix();
