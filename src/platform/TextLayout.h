#pragma once
#include "platform/GlyphFace.h"
#include "platform/Markup.h"
#include "platform/Painter.h"

using PangoLayout = struct _PangoLayout;
using PangoLayoutLine = struct _PangoLayoutLine;

// The letters of one text field and their places. Positions are bytes of the text.
class TextLayout {
public:
    struct Selection {
        int begin = 0;
        int end = 0;
        std::uint32_t background = 0;
        std::uint32_t text = 0;
        bool operator==(const Selection&) const = default;
    };

    TextLayout() = default;
    ~TextLayout();
    TextLayout(const TextLayout&) = delete;

    void setContent(StyledText content, const TextFormat& format);
    const StyledText& content() const { return _content; }
    void setWrap(bool wrap) { set(_wrap, wrap); }
    void setBox(double width);  // within the gutters
    void setSelection(const Selection& selection) { set(_selection, selection); }
    void setHovered(int link) { set(_hovered, link); }
    void setComposed(const std::string& text, int at);  // shown within the text, underlined

    double width() const;
    double height() const;
    int numLines() const;
    Rectangle ink() const;  // all that its lines can cover
    double fittingSize(double size, double width, double height) const;
    Rectangle character(int at) const;  // also behind the last one: of no width there
    int nearest(Point point) const;
    int link(Point point) const;  // -1: none

    // What all letters share while they are drawn.
    struct Look {
        std::uint32_t color;
        const std::vector<Filter>* recolor;  // matrices for the colours of the letters
        double room;                         // below it no line begins that would be cut in half
    };
    void paint(Painter& painter, const Matrix& matrix, const Paint& paint, const Look& look) const;

private:
    struct Letter {
        PangoFont* font;
        unsigned index;
        float x;
        float y;
        std::int64_t color;  // TextStyle::KEEP: the field's
    };
    struct Bar {  // underlines, the background of a selection
        Rectangle box;
        std::int64_t color;
        bool below;
    };
    // Paragraphs that share their margins and alignment: Pango knows one of each for a whole layout.
    struct Section {
        PangoLayout* layout = nullptr;
        int begin = 0;
        Align align = Align::LEFT;
        double leading = 0;
        double leftMargin = 0;
        double rightMargin = 0;
        double margins() const { return leftMargin + rightMargin; }
    };
    struct Line {
        std::size_t section = 0;
        int number = 0;  // within its section
        int begin = 0;   // its first byte
        std::size_t firstLetter = 0;
        std::size_t firstBar = 0;
        double top = 0;
        double width = 0;
        double height = 0;
    };
    struct Collector;
    struct ScaledGlyph {
        GlyphFace* face;
        GlyphFace::Glyph* glyph;
    };

    template <class T>
    void set(T& value, const T& to) {
        if (value == to) return;
        value = to;
        _laidOut = false;
    }
    void prepare(double size, double box) const;
    void setAttributes(const Section& section, int end, double size) const;
    void layOut() const;
    double indent(const Line& line) const;
    PangoLayoutLine* pangoLine(const Line& line) const;
    const Line& lineAt(double y) const;
    std::size_t linesWithin(double room) const;

    StyledText _content;
    TextFormat _format;
    bool _wrap = false;
    double _box = 0;
    Selection _selection;
    int _hovered = -1;
    std::string _composed;
    int _composedAt = 0;

    mutable bool _laidOut = false;
    mutable std::vector<Section> _sections;
    mutable std::vector<Line> _lines;
    mutable std::vector<Letter> _letters;
    mutable std::vector<Bar> _bars;
    mutable std::vector<ScaledGlyph> _glyphs;  // the letters at the scale of the device
    mutable Point _glyphScale;
    mutable Point _lastScale;
    mutable double _width = 0;
    mutable double _height = 0;
};
