#pragma once
#include <cstdint>
#include <map>
#include <string>

enum class Align { LEFT, CENTER, RIGHT, JUSTIFY };

// The format of a whole text. Its colour is set by TextField::setTextColor.
struct TextFormat {
    std::string font = "Open Sans";
    double size = 12;
    bool bold = false;
    bool italic = false;
    bool underline = false;
    Align align = Align::LEFT;
    double letterSpacing = 0;
    double leading = 0;  // additional space between lines; may be negative
    double leftMargin = 0;
    double rightMargin = 0;
    bool operator==(const TextFormat&) const = default;
};

// The style of a part of a text. KEEP, size 0 and -1 leave the surrounding style as it is. A StyleSheet has the styles
// by selector: "a:link", "a:hover", "p", ".name".
struct TextStyle {
    static constexpr std::int64_t KEEP = -1;
    std::int64_t color = KEEP;
    double size = 0;
    int bold = -1;
    int italic = -1;
    int underline = -1;
};
using StyleSheet = std::map<std::string, TextStyle>;
