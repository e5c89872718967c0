#pragma once

// The face of headings and of letters in art: condensed, and clear in capitals of all languages.
struct Heading {
    static constexpr const char* FAMILY = "Roboto Condensed Medium";
    static constexpr const char* PLAIN = "RobotoCondensed-Medium";
    static constexpr const char* BOLD = "RobotoCondensed-Bold";
    static constexpr double SCALE = 0.91;  // windows are laid out for smaller letters at the same size
};
