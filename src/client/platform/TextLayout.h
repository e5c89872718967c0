#pragma once
#include "platform/GlyphFace.h"
#include "platform/Markup.h"
#include "platform/Painter.h"

using PangoLayout = struct _PangoLayout;
using PangoLayoutLine = struct _PangoLayoutLine;

// Lays out the text of one text field, and draws it. Positions in the text are bytes.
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
    void setBox(double width);  // width for the text, without the field's gutters
    void setSelection(const Selection& selection) { set(_selection, selection); }
    void setHovered(int link) { set(_hovered, link); }
    void setComposed(const std::string& text, int at);  // unfinished text of an input method, shown underlined at `at`

    double width() const;
    double height() const;
    int numLines() const;
    Rectangle ink() const;  // the area that the letters can cover
    double fittingSize(double size, double width, double height) const;
    Rectangle character(int at) const;  // at the end of the text: a box without width
    int nearest(Point point) const;
    int link(Point point) const;  // -1: none

    // Properties of all letters for paint().
    struct Look {
        std::uint32_t color;
        const std::vector<Filter>* recolor;  // MATRIX filters for the colours of the letters; null: none
        double room;  // height for the lines; a line is left out if over a quarter of it lies below, except the first

        Paint paintOf(std::int64_t ownColor, Paint paint) const;  // of a letter or bar
    };
    void paint(Painter& painter, const Matrix& matrix, const Paint& paint, const Look& look) const;

private:
    struct Letter {
        PangoFont* font;
        unsigned index;
        float x;
        float y;
        std::int64_t color;  // TextStyle::KEEP: that of the text field
    };
    struct Bar {  // an underline, or the background of a selection
        Rectangle box;
        std::int64_t color;
        bool below;
    };
    // Consecutive paragraphs with the same margins and alignment; long texts are divided further. Each section has a
    // Pango layout of its own, because a layout has only one alignment and one width for all of its paragraphs.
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
    bool stretchGlyphs(Painter& painter, Point scale) const;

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
    mutable std::vector<ScaledGlyph> _glyphs;  // for each of _letters, at the scale _glyphScale
    mutable Point _glyphScale;
    mutable Point _lastScale;
    mutable double _width = 0;
    mutable double _height = 0;
};
