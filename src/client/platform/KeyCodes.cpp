/*
 * Turns keys reported by SDL into numeric key codes, and converts between codes and their names.
 * keyCodeOf tries the sign that the key gives in the player's layout first where that matters,
 * then the key's place, and ends in two tables of places. minusIsSix and typesSection ask SDL
 * about the current keymap, so their answers can change with the layout. The two name functions
 * share one map, which staticTypeMap builds at its first call.
 */
#include "platform/KeyCodes.h"

#include <SDL_keyboard.h>

#include <cctype>

// Recognises a layout by two probes: the key in the place of Q gives 'a', and no key gives a minus
// without modifiers. Nothing is cached, so the answer follows the keymap that SDL holds at the
// call.
bool minusIsSix() {
    return SDL_GetKeyFromScancode(SDL_SCANCODE_Q) == 'a' && SDL_GetScancodeFromKey('-') == SDL_SCANCODE_UNKNOWN;
}

// Tells whether this press types a section sign. SDL's keycode ignores the modifiers, so with
// Shift the sign must be inferred from the layout: Shift+3 still arrives as '3' and counts only if
// the keymap has a sharp s.
bool typesSection(int scancode, int keycode, int modifiers) {
    constexpr int SECTION = 0xA7, SHARP_S = 0xDF, U_GRAVE = 0xF9;
    // Other modifiers make the press a shortcut or another sign. Caps Lock and Num Lock are not in
    // this mask and change nothing.
    if (modifiers & (KMOD_CTRL | KMOD_ALT | KMOD_GUI)) return false;
    if (!(modifiers & KMOD_SHIFT)) return keycode == SECTION;
    const bool german = SDL_GetScancodeFromKey(SHARP_S) != SDL_SCANCODE_UNKNOWN;
    const bool french = scancode == SDL_SCANCODE_SLASH && keycode == '!';
    const bool italian = scancode == SDL_SCANCODE_BACKSLASH && keycode == U_GRAVE;
    return french || italian || (german && scancode == SDL_SCANCODE_3);
}

// Several names may share a code, but each name has just one. The reference stays valid until the
// program ends.
const std::map<std::string, KeyboardKey::Code>& KeyboardKey::staticTypeMap() {
    static const std::map<std::string, Code> names = [] {
        // clang-format off
        std::map<std::string, Code> names{
            {"BACKSPACE", BACKSPACE}, {"TAB", TAB}, {"ENTER", ENTER}, {"RETURN", ENTER}, {"COMMAND", COMMAND},
            {"SHIFT", SHIFT}, {"CONTROL", CONTROL}, {"ALT", ALT}, {"OPTION", ALT}, {"ALTERNATE", ALT},
            {"PAUSE", PAUSE}, {"CAPS_LOCK", CAPS_LOCK}, {"ESCAPE", ESCAPE}, {"SPACE", SPACE}, {"SPACE_BAR", SPACE},
            {"PAGE_UP", PAGE_UP}, {"PAGE_DOWN", PAGE_DOWN}, {"END", END}, {"HOME", HOME}, {"INSERT", INSERT},
            {"DELETE", DELETE}, {"ASTERISK", MULTIPLY}, {"NUMENTER", NUMENTER}, {"NUMPAD_ENTER", NUMENTER},
            {"F11", F11}, {"F12", F12}, {"NUM_LOCK", NUM_LOCK}, {"SCROLL_LOCK", SCROLL_LOCK},
            {"COLON", COLON}, {"SEMICOLON", COLON}, {"PLUS", PLUS}, {"EQUAL", PLUS}, {"COMMA", COMMA},
            {"LESS_THAN", COMMA}, {"MINUS", MINUS}, {"UNDERSCORE", MINUS}, {"PERIOD", PERIOD},
            {"GREATER_THAN", PERIOD}, {"SLASH", SLASH}, {"FORWARD_SLASH", SLASH}, {"QUESTION_MARK", SLASH},
            {"TILDE", TILDE}, {"BACK_QUOTE", TILDE}, {"LEFT_BRACKET", LEFT_BRACKET}, {"LEFT_BRACE", LEFT_BRACKET},
            {"BACKSLASH", BACKSLASH}, {"PIPE", BACKSLASH}, {"RIGHT_BRACKET", RIGHT_BRACKET},
            {"RIGHT_BRACE", RIGHT_BRACKET}, {"QUOTE", QUOTE}};
        // clang-format on
        constexpr const char* DIGITS[] = {"ZERO", "ONE", "TWO",   "THREE", "FOUR",
                                          "FIVE", "SIX", "SEVEN", "EIGHT", "NINE"};
        // Relies on consecutive codes from ZERO and from NUM0. For 7, the names SEVEN, 7 and
        // NUMBER_7 get ZERO + 7, while NUM7 and NUMPAD_7 get NUM0 + 7.
        for (int i = 0; i < 10; ++i) {
            const std::string digit = std::to_string(i);
            names[DIGITS[i]] = names[digit] = names["NUMBER_" + digit] = Code(ZERO + i);
            names["NUM" + digit] = names["NUMPAD_" + digit] = Code(NUM0 + i);
        }
        for (int i = 1; i < 10; ++i) names["F" + std::to_string(i)] = Code(F1 + i - 1);
        // Works because the code of a letter is also the character code of its capital.
        for (int letter = A; letter <= Z; ++letter) names[std::string(1, char(letter))] = Code(letter);
        // The first element must spell out std::pair: the type of the whole list is deduced from
        // it.
        for (auto [name, code] : {std::pair{"LEFT", LEFT}, {"UP", UP}, {"RIGHT", RIGHT}, {"DOWN", DOWN}})
            names[name] = names[std::string(name) + "_ARROW"] = code;
        for (auto [name, code] : {std::pair{"MULTIPLY", MULTIPLY},
                                  {"ADD", ADD},
                                  {"SUBTRACT", SUBTRACT},
                                  {"DECIMAL", DECIMAL},
                                  {"DIVIDE", DIVIDE}})
            names[name] = names[std::string("NUM") + name] = names[std::string("NUMPAD_") + name] = code;
        return names;
    }();
    return names;
}

// Searches by value, so the alphabetically first of several names wins: ENTER rather than RETURN,
// EQUAL rather than PLUS. An unknown code gives an empty string.
std::string KeyboardKey::codeToString(int code) {
    for (const auto& [name, one] : staticTypeMap())
        if (one == code) return name;
    return "";
}

// Ignores case by raising its own copy of the name. The cast is needed because std::toupper is
// undefined for negative char values.
KeyboardKey::Code KeyboardKey::stringToCode(std::string name) {
    for (char& letter : name) letter = char(std::toupper(static_cast<unsigned char>(letter)));
    auto found = staticTypeMap().find(name);
    return found == staticTypeMap().end() ? INVALID : found->second;
}

// The order of the tests decides the result, since one key can match several of them. Returns 0
// for a key that none of them knows.
int keyCodeOf(int scancode, int keycode, bool numLock, bool thirdSign) {
    // With the right Alt key, these keys of German, Spanish and French keyboards give a backslash.
    constexpr int SHARP_S = 0xDF, ORDINAL = 0xBA;
    // Must precede the tests by place: the 8 key would otherwise return 56.
    if (thirdSign && (keycode == SHARP_S || keycode == ORDINAL || (scancode == SDL_SCANCODE_8 && minusIsSix())))
        return KeyboardKey::BACKSLASH;
    // A key with a Latin letter has that letter's code. A key with another letter has the code of the English letter in
    // its place.
    if (keycode >= 'a' && keycode <= 'z') return keycode - 'a' + 65;
    if (scancode >= SDL_SCANCODE_A && scancode <= SDL_SCANCODE_Z) return scancode - SDL_SCANCODE_A + 65;
    // Digits go by place, whatever sign the layout puts there: the third key gives 51. SDL numbers
    // 0 after 9, so 0 is left to the table below.
    if (scancode >= SDL_SCANCODE_1 && scancode <= SDL_SCANCODE_9) return scancode - SDL_SCANCODE_1 + 49;
    if (scancode >= SDL_SCANCODE_F1 && scancode <= SDL_SCANCODE_F12) return scancode - SDL_SCANCODE_F1 + 112;
    if (numLock && scancode >= SDL_SCANCODE_KP_1 && scancode <= SDL_SCANCODE_KP_9)
        return scancode - SDL_SCANCODE_KP_1 + 97;

    // These signs count wherever the player's keyboard has them. All other keys go by their place.
    if (keycode == '+') return KeyboardKey::PLUS;
    // On a German keyboard the minus lies in the place of the slash, which would give 191. The
    // keypad's minus has a keycode of its own and still reaches 109.
    if (keycode == '-') return KeyboardKey::MINUS;
    if (keycode == '\\') return KeyboardKey::BACKSLASH;

    // Without Num Lock the keypad moves the cursor: its 7 gives 36, the same as Home.
    static const std::map<int, int> keypadWithoutNumLock{
        {SDL_SCANCODE_KP_0, 45}, {SDL_SCANCODE_KP_1, 35}, {SDL_SCANCODE_KP_2, 40},     {SDL_SCANCODE_KP_3, 34},
        {SDL_SCANCODE_KP_4, 37}, {SDL_SCANCODE_KP_5, 12}, {SDL_SCANCODE_KP_6, 39},     {SDL_SCANCODE_KP_7, 36},
        {SDL_SCANCODE_KP_8, 38}, {SDL_SCANCODE_KP_9, 33}, {SDL_SCANCODE_KP_PERIOD, 46}};
    // Left and right Shift, Ctrl and Alt share a code, so the result can't tell the sides apart.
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
    // Has to come before the other table, which also holds the keypad's 0 and period, with their
    // codes for Num Lock.
    if (!numLock)
        if (auto found = keypadWithoutNumLock.find(scancode); found != keypadWithoutNumLock.end()) return found->second;
    auto found = others.find(scancode);
    return found == others.end() ? 0 : found->second;
}
