/*
 * Converts colours to linear light, blurs, stacks sprites and writes the result as bytes. lay()
 * works on linear, premultiplied light, where adding is correct; the film curve of developed()
 * comes last, in image(), because it is not linear and blending after it would shift the
 * brightness.
 */
#include "pack/solid/Sprite.h"

#include <algorithm>
#include <array>
#include <cmath>

// Undoes the sRGB curve for each channel. The byte 0x80 is 0.502 of full scale but becomes only
// about 0.216 in linear light.
Vec linear(int rgb) {
    auto channel = [&](int shift) {
        double value = (rgb >> shift & 255) / 255.0;
        return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
    };
    return {channel(16), channel(8), channel(0)};
}

float developed(float light) {
    float l = std::max(light, 0.0f) * 0.92f;
    // The fraction tends to 2.51 / 2.43, slightly above 1, so it is clamped. Light 1 gives 0.80
    // here and 0.91 after the sRGB step below, which leaves room for brighter light; full white is
    // reached near 7.15.
    l = std::clamp(l * (2.51f * l + 0.085f) / (l * (2.43f * l + 0.59f) + 0.14f), 0.0f, 1.0f);
    return l <= 0.0031308f ? l * 12.92f : 1.055f * std::pow(l, 1 / 2.4f) - 0.055f;
}

// Blurs in two passes, along rows and then along columns, which costs far less than one square
// kernel. `deviation` is in pixels and must be above 0, as the weights divide by its square.
void soften(std::vector<float>& values, int width, int height, int channels, double deviation) {
    int reach = int(std::ceil(deviation * 2.6));
    std::vector<float> weights(reach + 1);
    double sum = 0;
    for (int i = 0; i <= reach; ++i) {
        weights[i] = float(std::exp(-i * i / (2 * deviation * deviation)));
        // The weights cover one half of the bell, so all but the middle one count twice in the
        // sum.
        sum += (i ? 2 : 1) * weights[i];
    }
    for (float& weight : weights) weight /= float(sum);

    int row = width * channels;
    std::vector<float> across(values.size());
    for (int y = 0; y < height; ++y) {
        const float* from = &values[std::size_t(y) * row];
        float* to = &across[std::size_t(y) * row];
        for (int step = -reach; step <= reach; ++step) {
            float weight = weights[std::abs(step)];
            // The limits keep i + shift inside the row. Nothing is added from beyond the border,
            // so values fade towards the edges.
            int shift = step * channels, end = std::min(row, row - shift);
            for (int i = std::max(0, -shift); i < end; ++i) to[i] += weight * from[i + shift];
        }
    }
    std::fill(values.begin(), values.end(), 0.0f);
    for (int y = 0; y < height; ++y) {
        float* to = &values[std::size_t(y) * row];
        for (int other = std::max(0, y - reach); other <= std::min(height - 1, y + reach); ++other) {
            float weight = weights[std::abs(other - y)];
            const float* from = &across[std::size_t(other) * row];
            for (int i = 0; i < row; ++i) to[i] += weight * from[i];
        }
    }
}

void Sprite::lay(const Sprite& top, double x, double y, double strength) {
    int left = int(std::lround(x - top.originX)), head = int(std::lround(y - top.originY));
    for (int row = std::max(0, -head); row < std::min(top._height, _height - head); ++row) {
        for (int column = std::max(0, -left); column < std::min(top._width, _width - left); ++column) {
            const Pixel& from = top.at(column, row);
            Pixel& to = at(left + column, head + row);
            float alpha = from.alpha * float(strength);
            // `from.light` is already multiplied by its alpha, so only `strength` scales it. A
            // pixel with light but alpha 0 simply adds its glow.
            to.light = to.light * (1 - alpha) + from.light * float(strength);
            to.alpha = to.alpha * (1 - alpha) + alpha;
        }
    }
}

Image Sprite::image() const {
    return image(_width, _height, originX, originY);
}

Image Sprite::image(int width, int height, double x, double y) const {
    // The curve is steep for dark values: a table over the square root has finer steps there.
    static const std::array<float, 4096> curve = [] {
        std::array<float, 4096> table;
        // The table ends at light 8, where developed() has already reached 1, so clamping brighter
        // light to the last entry loses nothing.
        for (int i = 0; i < 4096; ++i) table[i] = developed(float(i / 4095.0 * i / 4095.0 * 8)) * 255;
        return table;
    }();
    auto color = [](float light) {
        return curve[std::min(4095, int(std::sqrt(std::max(light, 0.0f) / 8) * 4095 + 0.5f))];
    };

    Image image(width, height);
    int left = int(std::lround(x - originX)), top = int(std::lround(y - originY));
    for (int row = std::max(0, -top); row < std::min(_height, height - top); ++row) {
        for (int column = std::max(0, -left); column < std::min(_width, width - left); ++column) {
            const Pixel& from = at(column, row);
            float colors[3] = {color(from.light.x), color(from.light.y), color(from.light.z)};
            // Glow has no alpha of its own: it covers as much as it shines.
            float alpha = std::max({std::clamp(from.alpha, 0.0f, 1.0f) * 255, colors[0], colors[1], colors[2]});
            if (alpha < 1.5f) continue;
            // Dividing by alpha below undoes the premultiplication. Alpha is at least as large as
            // each colour, so the quotient stays within 255: colour 60 at alpha 120 is stored as
            // 128.
            std::uint8_t* to = image.at(left + column, top + row);
            // Clear the last bit: it is only noise, and costs a sixth of the file's size.
            for (int i = 0; i < 3; ++i) to[i] = std::uint8_t(std::min(255.0f, colors[i] / alpha * 255 + 1)) & 0xfe;
            to[3] = std::uint8_t(alpha + 0.5f);
        }
    }
    return image;
}
