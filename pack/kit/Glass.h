#pragma once
#include <string>

#include "pack/kit/Skins.h"

// Colours and materials that all skins share: dark blue glass with cut corners and thin bright lines.

inline constexpr std::uint32_t WHITE = 0xFFFFFF;
inline constexpr std::uint32_t NIGHT = 0x02060C;
inline constexpr std::uint32_t WELL = 0x040A12;
inline constexpr std::uint32_t GLOW = 0x6BD7FF;    // luminous lines
inline constexpr std::uint32_t BRIGHT = 0x5FB4DE;  // lines around buttons
inline constexpr std::uint32_t FRAME = 0x3A789E;   // lines around windows and frames
inline constexpr std::uint32_t PANEL = 0x1F4058;   // lines around panels
inline constexpr std::uint32_t QUIET = 0x1B3A52;   // lines within panels
inline constexpr std::uint32_t TEXT = 0xD1E5F7;

struct Paint {
    std::uint32_t top;
    std::uint32_t bottom;
    std::uint32_t line;
    std::uint32_t sign;  // colour of the sign or text on it
};
const Paint& paint(const std::string& name);  // blue, gold, red, green, grey, icon; throws for others
std::uint32_t color(const std::string& hex);

// Draws the body of a button. In buttons lower than 26 pixels the middle of the gradient lies between the tenth and the
// twelfth row, which the client stretches.
void press(Canvas& canvas, Box box, Cuts cuts, const Paint& paint, ButtonState state);

// A pane of glass behind a picture or a text. Some can be pressed like buttons.
void pane(Canvas& canvas, Box box, Cuts cuts, const Paint& paint, ButtonState state);

// Light that falls inwards from the edge.
void innerGlow(Canvas& canvas, Box box, Cuts cuts, std::uint32_t color, double strength);

// The dark groove of bars, fields and amounts.
void well(Canvas& canvas, Box box, std::uint32_t line = 0x28506C);
