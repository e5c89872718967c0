#pragma once
#include <memory>
#include <string>
#include <unordered_map>

#include "platform/Renderer.h"

// Types of Pango, whose headers are included by .cpp files only.
using PangoContext = struct _PangoContext;
using PangoFont = struct _PangoFont;

// The glyphs of one font at one scale of the screen. Each glyph is drawn in four versions, shifted by quarters of a
// pixel, so that the distances between letters stay even.
class GlyphFace {
public:
    static constexpr int PHASES = 4;
    struct Glyph {
        Spot spots[PHASES];
        short left[PHASES]{};
        short top[PHASES]{};
        bool empty = false;  // nothing to draw, as for a space
    };

    static GlyphFace& of(PangoFont* font, Point scale);
    ~GlyphFace();
    GlyphFace(const GlyphFace&) = delete;

    Glyph& glyph(unsigned index) { return _glyphs[index]; }
    void draw(Renderer& renderer, unsigned index, int phase, Glyph& glyph);

private:
    GlyphFace(PangoFont* font, Point scale);

    PangoFont* _font;
    Point _scale;
    std::unordered_map<unsigned, Glyph> _glyphs;  // by index; texts keep pointers to these entries
};

// The Pango context of all texts. Layouts notice by themselves when fonts are added.
PangoContext* textContext();
struct FontFamily {
    std::string name;
    bool bold = false;  // all fonts of the family are bold
};
FontFamily fontFamily(const std::string& name);  // the family that is used for texts that ask for `name`
