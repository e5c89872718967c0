/*
 * Changes premultiplied pixels in place, either by a colour matrix or by a glow in or around the
 * object. applyFilter chooses the path by the filter's kind. A glow takes the alpha of the pixels
 * as a plane, blurs it between two planes, rows first and then columns, and mixes its colour with
 * the pixels by the result. The factory functions only fill in fields; the work is done later, at
 * the scale that the caller passes.
 */
#include "platform/Filter.h"

#include <algorithm>
#include <cmath>

namespace {

using Plane = std::vector<std::uint8_t>;

// A box blur by running sums: whole pixels count fully, the two outermost by the remaining fraction of the width.
struct Box {
    // A size of 6 gives half = 2.5, so reach = 2: five whole pixels of weight 1/6 and two outer
    // ones of 1/12. Weights are in 65536ths, here 10922 and 5461. Sizes below 1 count as 1, which
    // leaves the plane unchanged.
    explicit Box(double size) {
        double half = (std::max(1.0, size) - 1) / 2;
        reach = int(half);
        full = std::uint32_t(65536 / std::max(1.0, size));
        edge = std::uint32_t(65536 * (half - reach) / std::max(1.0, size));
    }
    // `inside` is the sum of the 2 * reach + 1 whole pixels, `rims` that of the two beyond them.
    // The weights are rounded down and add up to at most 65536, so the mean can't exceed 255.
    std::uint8_t mean(std::uint32_t inside, std::uint32_t rims) const {
        return std::uint8_t((inside * full + rims * edge + 32768) >> 16);
    }
    int reach;
    std::uint32_t full;
    std::uint32_t edge;
};

// `outside` is the value assumed beyond the left and right edges. The planes must differ, since
// pixels of `in` are still read after their place in `out` is written.
void blurRows(const Plane& in, Plane& out, int width, int height, const Box& box, std::uint8_t outside) {
    for (int y = 0; y < height; ++y) {
        const std::uint8_t* row = &in[std::size_t(y) * width];
        std::uint8_t* to = &out[std::size_t(y) * width];
        auto at = [&](int x) { return std::uint32_t(x < 0 || x >= width ? outside : row[x]); };
        std::uint32_t sum = 0;
        for (int x = -box.reach; x <= box.reach; ++x) sum += at(x);
        for (int x = 0; x < width; ++x) {
            std::uint32_t next = at(x + box.reach + 1);
            to[x] = box.mean(sum, at(x - box.reach - 1) + next);
            // Moves the window on by one pixel, after its mean was taken. The difference may wrap
            // below zero, but the unsigned sum comes out right again.
            sum += next - at(x - box.reach);
        }
    }
}

// Works row by row with a sum for each column, so that memory is read in its order.
void blurColumns(const Plane& in, Plane& out, int width, int height, const Box& box, std::uint8_t outside) {
    // Stands in for every row above or below the picture, so that the inner loops need no check of
    // the edges.
    const Plane rim(width, outside);
    std::vector<std::uint32_t> sums(width);
    auto row = [&](int y) { return y < 0 || y >= height ? rim.data() : &in[std::size_t(y) * width]; };
    for (int y = -box.reach; y <= box.reach; ++y)
        for (int x = 0; x < width; ++x) sums[x] += row(y)[x];
    for (int y = 0; y < height; ++y) {
        const std::uint8_t* before = row(y - box.reach - 1);
        const std::uint8_t* first = row(y - box.reach);
        const std::uint8_t* next = row(y + box.reach + 1);
        std::uint8_t* to = &out[std::size_t(y) * width];
        for (int x = 0; x < width; ++x) {
            to[x] = box.mean(sums[x], std::uint32_t(before[x]) + next[x]);
            sums[x] += std::uint32_t(next[x]) - first[x];
        }
    }
}

std::uint32_t byteProduct(std::uint32_t product) {  // product / 255, rounded
    product += 128;
    return (product + (product >> 8)) >> 8;
}

// Works on premultiplied colours without dividing by alpha first: the factors of red, green and
// blue apply to them as they are.
void applyMatrix(const Filter& filter, std::vector<std::uint32_t>& pixels) {
    const auto& m = filter.values;
    float k[3][4];
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) k[row][column] = float(m[row * 5 + column]);
        // An offset has to be premultiplied too, so it becomes a factor of alpha: 51 adds 51 / 255
        // * 128 = 25.6 to a pixel of alpha 128.
        k[row][3] = float(m[row * 5 + 3] + m[row * 5 + 4] / 255);
    }
    float alphaFactor = float(m[18]);
    for (std::uint32_t& pixel : pixels) {
        if (!pixel) continue;
        float red = float(pixel & 255);
        float green = float(pixel >> 8 & 255);
        float blue = float(pixel >> 16 & 255);
        float alpha = float(pixel >> 24);
        // The new alpha is also the upper limit of the colours, because a premultiplied colour
        // must not exceed its alpha.
        float top = std::clamp(alpha * alphaFactor, 0.f, 255.f);
        auto channel = [&](const float* row) {
            float value = (row[0] * red + row[1] * green + row[2] * blue + row[3] * alpha) * alphaFactor;
            return std::uint32_t(std::clamp(value, 0.f, top) + .5f);
        };
        pixel = channel(k[0]) | channel(k[1]) << 8 | channel(k[2]) << 16 | std::uint32_t(top + .5f) << 24;
    }
}

void applyGlow(const Filter& filter, std::vector<std::uint32_t>& pixels, int width, int height, double scale) {
    std::size_t count = pixels.size();
    Plane glow(count);
    Plane half(count);
    for (std::size_t i = 0; i < count; ++i) {
        std::uint32_t alpha = pixels[i] >> 24;
        // An inner glow starts from what surrounds the object, so it blurs the inverted alpha.
        // Beyond the picture everything counts as transparent, which is 255 when inverted.
        glow[i] = std::uint8_t(filter.inner ? 255 - alpha : alpha);
    }
    std::uint8_t outside = filter.inner ? 255 : 0;
    // Each pass ends in `glow` again, where the next one starts. With a quality of 0 the edge
    // stays sharp.
    for (int i = 0; i < filter.quality; ++i) {
        blurRows(glow, half, width, height, Box(filter.blurX * scale), outside);
        blurColumns(half, glow, width, height, Box(filter.blurY * scale), outside);
    }

    // The light for each blurred value. With strength 2 and alpha 1, 100 becomes 200, and
    // everything from 128 on becomes 255.
    std::uint32_t strength[256];
    for (int i = 0; i < 256; ++i)
        strength[i] = std::uint32_t(std::min(255.0, i * filter.strength) * std::clamp(filter.alpha, 0.0, 1.0) + .5);
    std::uint32_t red = filter.color >> 16 & 255;
    std::uint32_t green = filter.color >> 8 & 255;
    std::uint32_t blue = filter.color & 255;
    for (std::size_t i = 0; i < count; ++i) {
        std::uint32_t pixel = pixels[i];
        std::uint32_t alpha = pixel >> 24;
        std::uint32_t light = strength[glow[i]];
        // An outer glow lies beneath the object, which keeps its full colour. An inner one lies on
        // top and covers the object by as much as it shines.
        std::uint32_t own = filter.inner ? 255 - light : 255;
        if (filter.knockout) own = 0;
        // Limits the light to the object's area for an inner glow, and to what the object leaves
        // uncovered for an outer one.
        light = byteProduct(light * (filter.inner ? alpha : 255 - alpha));
        auto channel = [&](int shift, std::uint32_t color) {
            return std::min(255u, byteProduct((pixel >> shift & 255) * own) + byteProduct(color * light)) << shift;
        };
        // The filter's colour has red in its highest byte, the pixels in their lowest. Alpha is
        // mixed like a colour of 255.
        pixels[i] = channel(0, red) | channel(8, green) | channel(16, blue) | channel(24, 255);
    }
}

}  // namespace

Filter Filter::glow(std::uint32_t color, double alpha, double blur, double strength, int quality) {
    Filter filter;
    filter.color = color;
    filter.alpha = alpha;
    filter.blurX = filter.blurY = blur;
    filter.strength = strength;
    filter.quality = quality;
    return filter;
}

Filter Filter::innerGlow(std::uint32_t color, double alpha, double blur, double strength, int quality) {
    Filter filter = glow(color, alpha, blur, strength, quality);
    filter.inner = true;
    return filter;
}

// Sets only the diagonal, where each colour depends on itself. The factor of alpha keeps its
// default of 1.
Filter Filter::tint(std::uint32_t color) {
    Filter filter;
    filter.kind = MATRIX;
    filter.values[0] = (color >> 16 & 255) / 255.0;
    filter.values[6] = (color >> 8 & 255) / 255.0;
    filter.values[12] = (color & 255) / 255.0;
    return filter;
}

Filter Filter::matrix(const std::array<double, 20>& values) {
    Filter filter;
    filter.kind = MATRIX;
    filter.values = values;
    return filter;
}

// Both colours have red in the highest byte, unlike pixels. Alpha counts as 255, so offsets apply
// in full: tint(0xFF8000) turns 0xFFFFFF into 0xFF8000.
std::uint32_t Filter::apply(std::uint32_t color) const {
    std::uint32_t result = 0;
    for (int row = 0; row < 3; ++row) {
        const double* k = &values[row * 5];
        double value = k[0] * (color >> 16 & 255) + k[1] * (color >> 8 & 255) + k[2] * (color & 255) + k[3] * 255;
        result = result << 8 | std::uint32_t(std::clamp(value + k[4], 0.0, 255.0) + .5);
    }
    return result;
}

// Each pass spreads the glow by half the blur, rounded up to whole pixels. Blur 6 at scale 2 with
// quality 2 gives 6 * 2 + 1 = 13.
double Filter::margin(double scale) const {
    if (kind != GLOW || inner) return 0;
    return std::ceil(std::max(blurX, blurY) * scale / 2) * quality + 1;
}

// `pixels` must hold width * height entries, row after row. The size stays the same, so an outer
// glow is cut off unless the picture already has an empty border as wide as margin().
void applyFilter(const Filter& filter, std::vector<std::uint32_t>& pixels, int width, int height, double scale) {
    if (filter.kind == Filter::MATRIX)
        applyMatrix(filter, pixels);
    else
        applyGlow(filter, pixels, width, height, scale);
}
