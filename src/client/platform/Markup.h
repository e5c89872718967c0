#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/TextFormat.h"

// A text whose parts may have styles of their own.
struct StyledText {
    struct Run {
        int begin;  // begin and end are bytes of the text
        int end;
        TextStyle style;
        std::string font;
        int link = -1;
    };
    struct Link {
        std::string target;
        TextStyle hover;
    };
    // Format of the paragraphs from `begin` to the next section. Values that are set replace those of the TextFormat.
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

// Accepts any text: unknown tags are left out, and a bare "&" or "<" stays as it is.
StyledText parseMarkup(const std::string& markup, const StyleSheet* styles);
