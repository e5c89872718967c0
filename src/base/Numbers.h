#pragma once
#include <cmath>
#include <string>
#include <string_view>

// The game's rules for converting numbers. The whole client uses these functions, so that all clients compute the same.

// Cuts towards zero and wraps at 32 bits. Infinity and not-a-number give 0.
int toInt(double value);

// Rounds halves up: 2.5 gives 3, -2.5 gives -2.
inline double roundHalfUp(double value) {
    return std::floor(value + 0.5);
}

// The shortest text that reads back as the same number, with an exponent from 1e21 on and below 1e-6.
std::string numberText(double value);

// A text with a fixed number of decimals. Rounds halves away from zero.
std::string fixedText(double value, int decimals);

// Reads the whole text as a number, ignoring blanks around it. An empty text gives 0, a text that isn't a number gives
// not-a-number.
double textNumber(std::string_view text);
