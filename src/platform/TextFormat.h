#pragma once
#include <cstdint>
#include <map>
#include <string>

enum class Align { LEFT, CENTER, RIGHT, JUSTIFY };

// The colour is the field's: TextField::setTextColor.
struct TextFormat {
    std::string font = "Open Sans";
    double size = 12;
    bool bold = false;
    bool italic = false;
    bool underline = false;
    Align align = Align::LEFT;
    double letterSpacing = 0;
    double leading = 0;  // between lines; negative draws them together
    double leftMargin = 0;
    double rightMargin = 0;
    bool operator==(const TextFormat&) const = default;
};

// Looks for markup: "a:link", "a:hover", "p", ".name". Only what a style sets counts.
struct TextStyle {
    static constexpr std::int64_t KEEP = -1;
    std::int64_t color = KEEP;
    double size = 0;
    int bold = -1;
    int italic = -1;
    int underline = -1;
};
using StyleSheet = std::map<std::string, TextStyle>;
