#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/TextFormat.h"

// A text with looks of its own for parts of it.
struct StyledText {
    struct Run {
        int begin;  // in bytes
        int end;
        TextStyle style;
        std::string font;
        int link = -1;
    };
    struct Link {
        std::string target;
        TextStyle hover;
    };
    // What is set replaces what the text's format says, from one paragraph on to the next section.
    struct Section {
        int begin = 0;
        std::optional<Align> align = {};
        std::optional<double> leading = {};
        std::optional<double> leftMargin = {};
        std::optional<double> rightMargin = {};
        bool operator==(const Section&) const = default;
    };
    std::string text;
    std::vector<Run> runs;
    std::vector<Link> links;
    std::vector<Section> sections{{}};  // the first begins at 0
};

// Reads whatever it is given: what is not understood is left out, a bare "&" or "<" stays.
StyledText parseMarkup(const std::string& markup, const StyleSheet* styles);

// Text as markup that shows it as it is, and back.
std::string withEntities(std::string_view text);
std::string withoutEntities(const std::string& markup);

// Breaks as single line feeds, and nothing but proper UTF-8.
std::string cleanText(std::string text);
