/*
 * Turns an SDL key press into one of the game's key codes through a chain of tests, of which the
 * first that fits decides. Third signs come first, then letters, digits, function keys and keypad
 * digits by arithmetic, then signs by what the key types, and last two tables by its place. The
 * layout is asked of SDL at each call, so nothing is remembered between calls.
 */
#include "platform/KeyCodes.h"

#include <SDL_keyboard.h>

#include <map>

// True when the key in the place of Q types "a" and no key has "-" as its own sign; a layout with
// a separate "-" key fails the second test.
bool minusIsSix() {
    return SDL_GetKeyFromScancode(SDL_SCANCODE_Q) == 'a' && SDL_GetScancodeFromKey('-') == SDL_SCANCODE_UNKNOWN;
}

int keyCodeOf(int scancode, int keycode, bool numLock, bool thirdSign) {
    // The backslash of German, Spanish and French keyboards.
    constexpr int SHARP_S = 0xDF, ORDINAL = 0xBA;
    // Must precede the digits: the 8 would otherwise leave as 56.
    if (thirdSign && (keycode == SHARP_S || keycode == ORDINAL || (scancode == SDL_SCANCODE_8 && minusIsSix())))
        return KeyboardKey::BACKSLASH;
    // Letters are where the player's keyboard has them; where it has other letters, where an English one has these.
    if (keycode >= 'a' && keycode <= 'z') return keycode - 'a' + 65;
    if (scancode >= SDL_SCANCODE_A && scancode <= SDL_SCANCODE_Z) return scancode - SDL_SCANCODE_A + 65;
    // SDL puts 0 after 9, so 6 gives 49 + 5 = 54, while 0 is left to the table below, as is the
    // keypad's 0.
    if (scancode >= SDL_SCANCODE_1 && scancode <= SDL_SCANCODE_9) return scancode - SDL_SCANCODE_1 + 49;
    if (scancode >= SDL_SCANCODE_F1 && scancode <= SDL_SCANCODE_F12) return scancode - SDL_SCANCODE_F1 + 112;
    // Without Num Lock these keys fall through to the first table: keypad 1 is 97 with it and 35,
    // End, without.
    if (numLock && scancode >= SDL_SCANCODE_KP_1 && scancode <= SDL_SCANCODE_KP_9)
        return scancode - SDL_SCANCODE_KP_1 + 97;

    // Signs that the player looks for, wherever his keyboard has them. The other keys go by their place.
    if (keycode == '+') return KeyboardKey::PLUS;
    // On a German keyboard this key lies where the slash is on an English one, and its place would
    // give 191.
    if (keycode == '-') return KeyboardKey::MINUS;
    if (keycode == '\\') return KeyboardKey::BACKSLASH;

    static const std::map<int, int> keypadWithoutNumLock{
        {SDL_SCANCODE_KP_0, 45}, {SDL_SCANCODE_KP_1, 35}, {SDL_SCANCODE_KP_2, 40},     {SDL_SCANCODE_KP_3, 34},
        {SDL_SCANCODE_KP_4, 37}, {SDL_SCANCODE_KP_5, 12}, {SDL_SCANCODE_KP_6, 39},     {SDL_SCANCODE_KP_7, 36},
        {SDL_SCANCODE_KP_8, 38}, {SDL_SCANCODE_KP_9, 33}, {SDL_SCANCODE_KP_PERIOD, 46}};
    static const std::map<int, int> others{
        {SDL_SCANCODE_BACKSPACE, 8},      {SDL_SCANCODE_TAB, 9},          {SDL_SCANCODE_RETURN, 13},
        {SDL_SCANCODE_LGUI, 15},          {SDL_SCANCODE_RGUI, 15},        {SDL_SCANCODE_LSHIFT, 16},
        {SDL_SCANCODE_RSHIFT, 16},        {SDL_SCANCODE_LCTRL, 17},       {SDL_SCANCODE_RCTRL, 17},
        {SDL_SCANCODE_LALT, 18},          {SDL_SCANCODE_RALT, 18},        {SDL_SCANCODE_PAUSE, 19},
        {SDL_SCANCODE_CAPSLOCK, 20},      {SDL_SCANCODE_ESCAPE, 27},      {SDL_SCANCODE_SPACE, 32},
        {SDL_SCANCODE_PAGEUP, 33},        {SDL_SCANCODE_PAGEDOWN, 34},    {SDL_SCANCODE_END, 35},
        {SDL_SCANCODE_HOME, 36},          {SDL_SCANCODE_LEFT, 37},        {SDL_SCANCODE_UP, 38},
        {SDL_SCANCODE_RIGHT, 39},         {SDL_SCANCODE_DOWN, 40},        {SDL_SCANCODE_INSERT, 45},
        {SDL_SCANCODE_DELETE, 46},        {SDL_SCANCODE_0, 48},           {SDL_SCANCODE_KP_0, 96},
        {SDL_SCANCODE_KP_MULTIPLY, 106},  {SDL_SCANCODE_KP_PLUS, 107},    {SDL_SCANCODE_KP_ENTER, 108},
        {SDL_SCANCODE_KP_MINUS, 109},     {SDL_SCANCODE_KP_PERIOD, 110},  {SDL_SCANCODE_KP_DIVIDE, 111},
        {SDL_SCANCODE_NUMLOCKCLEAR, 144}, {SDL_SCANCODE_SCROLLLOCK, 145}, {SDL_SCANCODE_SEMICOLON, 186},
        {SDL_SCANCODE_EQUALS, 187},       {SDL_SCANCODE_COMMA, 188},      {SDL_SCANCODE_MINUS, 189},
        {SDL_SCANCODE_PERIOD, 190},       {SDL_SCANCODE_SLASH, 191},      {SDL_SCANCODE_GRAVE, 192},
        {SDL_SCANCODE_LEFTBRACKET, 219},  {SDL_SCANCODE_BACKSLASH, 220},  {SDL_SCANCODE_RIGHTBRACKET, 221},
        {SDL_SCANCODE_APOSTROPHE, 222}};
    // Asked first, because the keypad's 0 and period stand in both tables: the period is 46 here,
    // but 110 with Num Lock.
    if (!numLock)
        if (auto found = keypadWithoutNumLock.find(scancode); found != keypadWithoutNumLock.end()) return found->second;
    auto found = others.find(scancode);
    return found == others.end() ? 0 : found->second;
}
