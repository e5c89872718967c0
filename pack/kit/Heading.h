#pragma once

// The typeface of headings and of letters in pictures: condensed, with capitals that are clear in all languages.
struct Heading {
    static constexpr const char* FAMILY = "Roboto Condensed Medium";
    static constexpr const char* PLAIN = "RobotoCondensed-Medium";
    static constexpr const char* BOLD = "RobotoCondensed-Bold";
    // The windows are laid out for a typeface of these measures, as shares of the font size.
    static constexpr double SCALE = 0.91;  // by which the letters of the file are scaled
    static constexpr double ASCENT = 0.884;
    static constexpr double DESCENT = 0.2;
};
