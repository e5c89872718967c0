/*
 * Measures and draws one line of small text with Cairo. Both functions choose the font in the same
 * way, so a layout can reserve the width before it draws. Cairo renders only coverage, which
 * becomes the alpha of a small Image that is laid over the target.
 */
#include "pack/core/Caption.h"

#include <cairo.h>

#include <cmath>

namespace {
void chooseFont(cairo_t* context) {
    cairo_select_font_face(context, "Open Sans", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(context, 9);
}
}  // namespace

int captionWidth(const std::string& text) {
    // A surface for each call, so that threads can measure side by side: Cairo locks the fonts that they share.
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, 1, 1);
    cairo_t* context = cairo_create(surface);
    chooseFont(context);
    cairo_text_extents_t extents;
    cairo_text_extents(context, text.c_str(), &extents);
    cairo_destroy(context);
    cairo_surface_destroy(surface);
    // The extra pixel keeps the width above 0 for empty text; an advance of 20.3 gives 22.
    return int(std::ceil(extents.x_advance)) + 1;
}

void writeCaption(Image& image, const std::string& text, int x, int y) {
    Image line(captionWidth(text), 12);
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, line.width(), line.height());
    cairo_t* context = cairo_create(surface);
    chooseFont(context);
    // The baseline: 9 rows lie above it, 3 remain for letters that reach below.
    cairo_move_to(context, 0, 9);
    cairo_show_text(context, text.c_str());
    cairo_surface_flush(surface);
    const unsigned char* mask = cairo_image_surface_get_data(surface);
    // Cairo may pad rows, so the stride can exceed the width.
    int stride = cairo_image_surface_get_stride(surface);
    for (int row = 0; row < line.height(); ++row) {
        for (int column = 0; column < line.width(); ++column) {
            std::uint8_t* pixel = line.at(column, row);
            pixel[0] = 150, pixel[1] = 175, pixel[2] = 200, pixel[3] = mask[row * stride + column];
        }
    }
    cairo_destroy(context);
    cairo_surface_destroy(surface);
    image.lay(line, x, y);
}
