#pragma once
#include <cmath>
#include <string>
#include <string_view>

// The game's number rules. Every conversion in the client goes through these, so that all clients agree.

// Cuts toward zero and wraps at 32 bits; what is no number, or infinite, gives 0.
int toInt(double value);

// Halves go up: 2.5 gives 3, -2.5 gives -2.
inline double roundHalfUp(double value) {
    return std::floor(value + 0.5);
}

// The shortest text that reads back as the same number; with an exponent from 1e21 on and below 1e-6.
std::string numberText(double value);

// A fixed count of decimals, halves away from zero.
std::string fixedText(double value, int decimals);

// The number that a whole text says, blanks around it aside: 0 for an empty one, not-a-number for any other text.
double textNumber(std::string_view text);
