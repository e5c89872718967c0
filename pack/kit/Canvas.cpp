/*
 * Draws vector shapes with Cairo on a 32-bit surface and converts between that surface and Image.
 * The path methods go through begin(), which either drops the old path or adds to it; fills and
 * strokes then leave the path in place, so that calls can be chained. within(), at() and layer()
 * run a callback under a changed Cairo state and put the state back afterwards. Cairo stores
 * colours multiplied by their alpha and Image does not, so paste() and image() convert in opposite
 * directions.
 */
#include "pack/kit/Canvas.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numbers>

#include "pack/kit/Heading.h"

namespace {

constexpr double FULL_TURN = 2 * std::numbers::pi;

double channel(std::uint32_t color, int shift) {
    return (color >> shift & 255) / 255.0;
}

// The caller owns the new pattern; paint() takes it over and releases it.
cairo_pattern_t* patternOf(Shade shade) {
    return cairo_pattern_create_rgba(channel(shade.color, 16), channel(shade.color, 8), channel(shade.color, 0),
                                     shade.alpha);
}

cairo_pattern_t* patternOf(const Gradient& gradient) {
    Point from = gradient.from, to = gradient.to;
    cairo_pattern_t* pattern =
        gradient.outerRadius > 0
            ? cairo_pattern_create_radial(from.x, from.y, gradient.innerRadius, to.x, to.y, gradient.outerRadius)
            : cairo_pattern_create_linear(from.x, from.y, to.x, to.y);
    for (auto& [at, shade] : gradient.stops) {
        cairo_pattern_add_color_stop_rgba(pattern, at, channel(shade.color, 16), channel(shade.color, 8),
                                          channel(shade.color, 0), shade.alpha);
    }
    return pattern;
}

}  // namespace

// Rounds each channel by itself: black to white by 0.5 gives 127.5 + 0.5 = 128, so 0x808080. The
// share must stay within 0 to 1, or a channel would leave its eight bits.
std::uint32_t mix(std::uint32_t from, std::uint32_t to, double share) {
    std::uint32_t mixed = 0;
    for (int shift : {16, 8, 0}) {
        double value = (from >> shift & 255) * (1 - share) + (to >> shift & 255) * share;
        mixed |= std::uint32_t(value + 0.5) << shift;
    }
    return mixed;
}

Canvas::Canvas(int width, int height) : _width(width), _height(height) {
    _surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    _cairo = cairo_create(_surface);
    cairo_set_line_join(_cairo, CAIRO_LINE_JOIN_MITER);
}

Canvas::~Canvas() {
    cairo_destroy(_cairo);
    cairo_surface_destroy(_surface);
}

// The new subpath keeps an arc from being joined to the last point by a line. Clearing the flag
// makes plus() count for one path only.
void Canvas::begin() {
    if (!_more) cairo_new_path(_cairo);
    cairo_new_sub_path(_cairo);
    _more = false;
}

Canvas& Canvas::plus() {
    _more = true;
    return *this;
}

Canvas& Canvas::shape(const std::vector<Point>& points) {
    line(points);
    cairo_close_path(_cairo);
    return *this;
}

// After begin() there is no current point, so the first cairo_line_to acts as a move.
Canvas& Canvas::line(const std::vector<Point>& points) {
    begin();
    for (Point point : points) cairo_line_to(_cairo, point.x, point.y);
    return *this;
}

// Runs clockwise from the left end of the top edge. Where a cut is 0, its two points coincide and
// the corner is square.
Canvas& Canvas::box(Box box, Cuts cuts) {
    auto [x, y, width, height] = box;
    double right = box.right(), bottom = box.bottom();
    return shape({{x + cuts.topLeft, y},
                  {right - cuts.topRight, y},
                  {right, y + cuts.topRight},
                  {right, bottom - cuts.bottomRight},
                  {right - cuts.bottomRight, bottom},
                  {x + cuts.bottomLeft, bottom},
                  {x, bottom - cuts.bottomLeft},
                  {x, y + cuts.topLeft}});
}

// The scale applies only while the path is built. Restoring it before any stroke keeps the line
// equally wide all around. Neither half may be 0, because Cairo rejects such a scale and the
// context then stays in an error state.
Canvas& Canvas::oval(Point center, double halfWidth, double halfHeight) {
    begin();
    cairo_save(_cairo);
    cairo_translate(_cairo, center.x, center.y);
    cairo_scale(_cairo, halfWidth, halfHeight);
    cairo_arc(_cairo, 0, 0, 1, 0, FULL_TURN);
    cairo_close_path(_cairo);
    cairo_restore(_cairo);
    return *this;
}

Canvas& Canvas::arc(Point center, double radius, double from, double to) {
    begin();
    cairo_arc(_cairo, center.x, center.y, radius, from * FULL_TURN, to * FULL_TURN);
    return *this;
}

// Cairo's context holds its own reference to the source, so ours can go at once. A width of 0
// means a fill.
void Canvas::paint(cairo_pattern_t* pattern, double width) {
    cairo_set_source(_cairo, pattern);
    cairo_pattern_destroy(pattern);
    if (width > 0) {
        cairo_set_line_width(_cairo, width);
        cairo_stroke_preserve(_cairo);
    } else {
        cairo_fill_preserve(_cairo);
    }
}

Canvas& Canvas::fill(Shade shade) {
    paint(patternOf(shade), 0);
    return *this;
}

Canvas& Canvas::fill(const Gradient& gradient) {
    paint(patternOf(gradient), 0);
    return *this;
}

Canvas& Canvas::stroke(double width, Shade shade) {
    paint(patternOf(shade), width);
    return *this;
}

Canvas& Canvas::neon(double width, std::uint32_t color, double alpha) {
    stroke(width + 6, {color, 0.07 * alpha});
    stroke(width + 3.4, {color, 0.12 * alpha});
    stroke(width + 1.4, {color, 0.25 * alpha});
    return stroke(width, {mix(color, 0xFFFFFF, 0.35), alpha});
}

Canvas& Canvas::cut(double share) {
    return cut(Gradient::down(0, 1, {{0, {0, share}}}));
}

// Only the gradient's alpha counts: 0.25 leaves 75 % of what was there. The operator belongs to
// the context, so it must be set back or later drawing would erase too.
Canvas& Canvas::cut(const Gradient& gradient) {
    cairo_set_operator(_cairo, CAIRO_OPERATOR_DEST_OUT);
    fill(gradient);
    cairo_set_operator(_cairo, CAIRO_OPERATOR_OVER);
    return *this;
}

// Becomes the current path itself, so an outline needed afterwards must be set again.
void Canvas::light(Point center, double radius, Shade shade) {
    auto [color, alpha] = shade;
    circle(center, radius);
    fill(Gradient::round(center, 0, radius,
                         {{0, shade}, {0.35, {color, alpha * 0.55}}, {0.7, {color, alpha * 0.14}}, {1, {color, 0}}}));
}

void Canvas::write(const std::string& text, Point middle, double size, Shade shade, double tracking) {
    cairo_select_font_face(_cairo, Heading::FAMILY, CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(_cairo, size * Heading::SCALE);
    auto advance = [&](char letter) {
        char single[] = {letter, 0};
        cairo_text_extents_t extents;
        cairo_text_extents(_cairo, single, &extents);
        return extents.x_advance + tracking;
    };
    // There is one gap fewer than letters: three letters with a tracking of 2 add -2 + 3 * 2 = 4.
    double width = -tracking;
    for (char letter : text) width += advance(letter);
    cairo_new_path(_cairo);
    double x = middle.x - width / 2;
    for (char letter : text) {
        char single[] = {letter, 0};
        cairo_move_to(_cairo, x, middle.y);
        cairo_text_path(_cairo, single);
        x += advance(letter);
    }
    fill(shade);
}

// Clipping uses up the path and the callback may set others. The copy is put back at the end, so
// that a stroke can follow in the chain.
Canvas& Canvas::within(const std::function<void()>& draw) {
    cairo_path_t* path = cairo_copy_path(_cairo);
    cairo_save(_cairo);
    cairo_clip(_cairo);
    draw();
    cairo_restore(_cairo);
    cairo_new_path(_cairo);
    cairo_append_path(_cairo, path);
    cairo_path_destroy(path);
    return *this;
}

// Points are scaled first, then turned, then moved: with origin (50, 20), scale 2 and turn 0.25,
// (1, 0) lands on (50, 22). Line widths scale too.
void Canvas::at(Point origin, double scale, double turn, const std::function<void()>& draw) {
    cairo_save(_cairo);
    cairo_translate(_cairo, origin.x, origin.y);
    cairo_rotate(_cairo, turn * FULL_TURN);
    cairo_scale(_cairo, scale, scale);
    draw();
    cairo_restore(_cairo);
}

// The alpha applies to the finished sheet, so shapes that overlap on it do not show through each
// other.
void Canvas::layer(double alpha, const std::function<void()>& draw) {
    cairo_push_group(_cairo);
    draw();
    cairo_pop_group_to_source(_cairo);
    cairo_paint_with_alpha(_cairo, alpha);
}

void Canvas::paste(const Image& image, Point center, double scale, double alpha) {
    int width = image.width(), height = image.height();
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    unsigned char* pixels = cairo_image_surface_get_data(surface);
    int stride = cairo_image_surface_get_stride(surface);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const std::uint8_t* from = image.at(x, y);
            std::uint32_t opaque = from[3], pixel = opaque << 24;
            // Multiplies by alpha, with rounding: 200 at alpha 128 becomes 100. Red lands in bits
            // 16 to 23, green and blue below.
            for (int i = 0; i < 3; ++i) pixel |= (from[i] * opaque + 127) / 255 << 8 * (2 - i);
            std::memcpy(pixels + y * stride + x * 4, &pixel, 4);
        }
    }
    // Cairo must be told that the pixels were written directly.
    cairo_surface_mark_dirty(surface);
    cairo_save(_cairo);
    cairo_translate(_cairo, center.x, center.y);
    cairo_scale(_cairo, scale, scale);
    cairo_set_source_surface(_cairo, surface, -width / 2.0, -height / 2.0);
    cairo_pattern_set_filter(cairo_get_source(_cairo), CAIRO_FILTER_GOOD);
    cairo_paint_with_alpha(_cairo, alpha);
    cairo_restore(_cairo);
    cairo_surface_destroy(surface);
}

Image Canvas::image() const {
    // Finishes pending drawing before the pixels are read directly.
    cairo_surface_flush(_surface);
    const unsigned char* pixels = cairo_image_surface_get_data(_surface);
    int stride = cairo_image_surface_get_stride(_surface);
    Image image(_width, _height);
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            std::uint32_t pixel;
            std::memcpy(&pixel, pixels + y * stride + x * 4, 4);
            std::uint32_t opaque = pixel >> 24;
            std::uint8_t* to = image.at(x, y);
            // Avoids a division by zero; the pixel stays as Image created it.
            if (opaque == 0) continue;
            for (int i = 0; i < 3; ++i) {
                std::uint32_t part = pixel >> 8 * (2 - i) & 255;
                // Undoes the multiplication: 100 at alpha 128 gives 199, so a paste and a read can
                // lose a little, more so at low alpha.
                to[i] = std::uint8_t(std::min(255u, (part * 255 + opaque / 2) / opaque));
            }
            to[3] = std::uint8_t(opaque);
        }
    }
    return image;
}
