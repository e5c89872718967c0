#pragma once
#include <string>

// Measures of a typeface, as shares of the font size.
struct FontMeasures {
    double letters;  // factor by which the file's letters are scaled
    double ascent;   // above the base line; `descent` is below it
    double descent;
};

// Returns a font file under another family name, plain or bold, with the given measures. Copyright and licence stay in
// it.
std::string renamedFont(const std::string& file, const std::string& family, bool bold, const FontMeasures& measures);
