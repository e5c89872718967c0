#pragma once
#include <string>

// All as parts of a font's size.
struct FontMeasures {
    double letters;  // how large they are beside those of the file
    double ascent;   // of a line, above and below its letters' feet
    double descent;
};

// The same letters as another family, plain or bold. Copyright and licence stay in the file.
std::string renamedFont(const std::string& file, const std::string& family, bool bold, const FontMeasures& measures);
