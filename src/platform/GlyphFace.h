#pragma once
#include <memory>
#include <string>
#include <unordered_map>

#include "platform/Renderer.h"

// Of Pango, which .cpp files alone include.
using PangoContext = struct _PangoContext;
using PangoFont = struct _PangoFont;

// The letters of one font at one scale of the device. Each is drawn in four places between two pixels, so that lines of
// text keep their rhythm.
class GlyphFace {
public:
    static constexpr int PHASES = 4;
    struct Glyph {
        Spot spots[PHASES];
        short left[PHASES]{};
        short top[PHASES]{};
        bool empty = false;  // a blank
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
    std::unordered_map<unsigned, Glyph> _glyphs;  // whose addresses last
};

// Where texts are laid out. Layouts notice by themselves when fonts have come.
PangoContext* textContext();
struct FontFamily {
    std::string name;
    bool bold = false;  // there is nothing else under that name
};
FontFamily fontFamily(const std::string& name);  // what stands for it
