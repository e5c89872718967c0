/*
 * Turns glyph outlines into small pictures with Cairo and uploads them to the renderer.
 * GlyphFace::of keeps one object for each pair of font and scale, and draw() fills in a single
 * phase of a glyph. All drawing goes through one shared surface, so each picture must be uploaded
 * before the next is drawn.
 */
#include "platform/GlyphFace.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>

GlyphFace& GlyphFace::of(PangoFont* font, Point scale) {
    struct Key {
        PangoFont* font;
        Point scale;
        bool operator==(const Key&) const = default;
    };
    struct Hash {
        std::size_t operator()(const Key& key) const {
            // The different factors matter: with equal hashes for x and y, a plain XOR would
            // cancel them out, and all even scales of a font would collide.
            return std::hash<void*>()(key.font) ^ std::hash<double>()(key.scale.x) * 31 ^
                   std::hash<double>()(key.scale.y) * 37;
        }
    };
    static std::unordered_map<Key, std::unique_ptr<GlyphFace>, Hash> faces;
    auto& face = faces[{font, scale}];
    // Not make_unique, which can't reach the private constructor.
    if (!face) face.reset(new GlyphFace(font, scale));
    return *face;
}

// The reference keeps the font alive, so its address, which is part of the key in of(), can't pass
// to another font.
GlyphFace::GlyphFace(PangoFont* font, Point scale)
    : _font(static_cast<PangoFont*>(g_object_ref(font))), _scale(scale) {}

GlyphFace::~GlyphFace() {
    g_object_unref(_font);
}

// Fills the glyph's outline itself, because Cairo places its own pictures of glyphs on whole pixels only.
void GlyphFace::draw(Renderer& renderer, unsigned index, int phase, Glyph& glyph) {
    // Glyphs larger than this many pixels are cut off at the right and at the bottom.
    constexpr int LARGEST = 512;
    static cairo_surface_t* const surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, LARGEST, LARGEST);
    double shift = double(phase) / PHASES;
    cairo_scaled_font_t* font = pango_cairo_font_get_scaled_font(PANGO_CAIRO_FONT(_font));
    cairo_matrix_t size;
    cairo_scaled_font_get_font_matrix(font, &size);
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_scaled_font_get_font_options(font, options);
    // Hinting affects only the picture here. The layout's widths come from textContext(), which
    // turns it off.
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_SLIGHT);
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    cairo_t* cairo = cairo_create(surface);
    cairo_scale(cairo, _scale.x, _scale.y);
    cairo_set_font_face(cairo, cairo_scaled_font_get_font_face(font));
    cairo_set_font_matrix(cairo, &size);
    cairo_set_font_options(cairo, options);
    cairo_font_options_destroy(options);
    cairo_glyph_t one{index, 0, 0};
    cairo_glyph_path(cairo, &one, 1);
    // The path is already scaled; from here on, its extents and its copy are in pixels.
    cairo_identity_matrix(cairo);
    double left, top, right, bottom;
    cairo_path_extents(cairo, &left, &top, &right, &bottom);
    cairo_path_t* path = cairo_copy_path(cairo);
    // Whole pixels around the shifted outline: from 0.5 to 6.3 with phase 3 (0.75) gives x = 1 and
    // width = 8 - 1 = 7.
    int x = int(std::floor(left + shift));
    int y = int(std::floor(top));
    int width = std::min(LARGEST, int(std::ceil(right + shift)) - x);
    int height = std::min(LARGEST, int(std::ceil(bottom)) - y);
    glyph.empty = right <= left;
    if (!glyph.empty) {
        cairo_new_path(cairo);
        // Erases what earlier glyphs left in this part of the surface.
        cairo_set_operator(cairo, CAIRO_OPERATOR_CLEAR);
        cairo_rectangle(cairo, 0, 0, width, height);
        cairo_fill(cairo);
        cairo_set_operator(cairo, CAIRO_OPERATOR_OVER);
        // Puts the picture's corner at the surface's origin but keeps the fraction: in the example
        // above, the outline starts at 0.5 + 0.75 - 1 = 0.25.
        cairo_translate(cairo, shift - x, -y);
        cairo_append_path(cairo, path);
        cairo_set_source_rgb(cairo, 1, 1, 1);
        cairo_fill(cairo);
        // Cairo must finish its drawing before the bytes are read directly.
        cairo_surface_flush(surface);
        renderer.upload(glyph.spots[phase],
                        reinterpret_cast<const std::uint32_t*>(cairo_image_surface_get_data(surface)),
                        cairo_image_surface_get_stride(surface) / 4, width, height);
        glyph.left[phase] = short(x);
        glyph.top[phase] = short(y);
    }
    cairo_path_destroy(path);
    cairo_destroy(cairo);
}
