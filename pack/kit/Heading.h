#pragma once

// The face of headings and of letters in art: condensed, and clear in capitals of all languages.
struct Heading {
    static constexpr const char* FAMILY = "Roboto Condensed Medium";
    static constexpr const char* PLAIN = "RobotoCondensed-Medium";
    static constexpr const char* BOLD = "RobotoCondensed-Bold";
    // Windows are laid out for letters and lines of these measures, as parts of the size.
    static constexpr double SCALE = 0.91;  // of the face's own letters
    static constexpr double ASCENT = 0.884;
    static constexpr double DESCENT = 0.2;
};
