/*
 * Combines, cuts, shrinks and packs pictures whose pixels lie row by row, four bytes each. lay()
 * and cut() clip to the edges first, because at() checks nothing. Since colours are stored without
 * being multiplied by alpha, lay() and scaled() weigh them by alpha and divide again, and skip
 * pixels whose alpha would make the divisor 0. png() and jpeg() return the packed bytes and throw
 * std::runtime_error when the library reports a failure.
 */
#include "pack/core/Image.h"

#include <gdk-pixbuf/gdk-pixbuf.h>
#include <png.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <stdexcept>

namespace {
bool isOpaque(const std::vector<std::uint8_t>& pixels) {
    for (std::size_t i = 3; i < pixels.size(); i += 4) {
        if (pixels[i] != 255) return false;
    }
    return true;
}

std::vector<std::uint8_t> withoutAlpha(const std::vector<std::uint8_t>& pixels) {
    std::vector<std::uint8_t> plain(pixels.size() / 4 * 3);
    // Byte 5 of the result is the blue of pixel 1: 5 / 3 * 4 + 5 % 3 = 6 in the source.
    for (std::size_t i = 0; i < plain.size(); ++i) plain[i] = pixels[i / 3 * 4 + i % 3];
    return plain;
}
}  // namespace

void Image::lay(const Image& top, int x, int y) {
    // For x = -3 the first column taken from `top` is 3, which lands on column 0 here.
    int left = std::max(0, -x), right = std::min(top._width, _width - x);
    for (int row = std::max(0, -y); row < std::min(top._height, _height - y); ++row) {
        for (int column = left; column < right; ++column) {
            const std::uint8_t* from = top.at(column, row);
            std::uint8_t* to = at(x + column, y + row);
            if (from[3] == 0) continue;
            // What still shows of the lower pixel: alpha 128 over an opaque one leaves 127, so the
            // sum is 255 again.
            int under = to[3] * (255 - from[3]) / 255;
            int alpha = from[3] + under;
            for (int i = 0; i < 3; ++i) to[i] = std::uint8_t((from[i] * from[3] + to[i] * under + alpha / 2) / alpha);
            to[3] = std::uint8_t(alpha);
        }
    }
}

Image Image::cut(int x, int y, int width, int height) const {
    Image part(width, height);
    int left = std::max(0, -x), right = std::min(width, _width - x);
    // A negative width would become a huge size_t in memcpy().
    if (right <= left) return part;
    for (int row = std::max(0, -y); row < std::min(height, _height - y); ++row) {
        std::memcpy(part.at(left, row), at(x + left, y + row), std::size_t(right - left) * 4);
    }
    return part;
}

Image Image::scaled(int width, int height) const {
    Image small(width, height);
    double stepX = double(_width) / width, stepY = double(_height) / height;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            double top = y * stepY, bottom = top + stepY, left = x * stepX, right = left + stepX;
            double sum[4] = {}, area = 0;
            for (int row = int(top); row < std::min(_height, int(std::ceil(bottom))); ++row) {
                double high = std::min(bottom, row + 1.0) - std::max(top, double(row));
                for (int column = int(left); column < std::min(_width, int(std::ceil(right))); ++column) {
                    // From 10 columns to 4, a step is 2.5: pixel 1 covers 2.5 to 5, which is half
                    // of column 2 and all of columns 3 and 4.
                    double part = high * (std::min(right, column + 1.0) - std::max(left, double(column)));
                    const std::uint8_t* from = at(column, row);
                    // Without the factor from[3], the hidden colour of transparent pixels would
                    // tint the edges.
                    for (int i = 0; i < 3; ++i) sum[i] += part * from[i] * from[3];
                    sum[3] += part * from[3];
                    area += part;
                }
            }
            std::uint8_t* to = small.at(x, y);
            if (sum[3] <= 0) continue;
            for (int i = 0; i < 3; ++i) to[i] = std::uint8_t(sum[i] / sum[3] + 0.5);
            to[3] = std::uint8_t(sum[3] / area + 0.5);
        }
    }
    return small;
}

Image::Area Image::trim() const {
    int left = _width, top = _height, right = 0, bottom = 0;
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            if (at(x, y)[3] == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = y + 1;
        }
    }
    // Any pixel found makes `right` at least 1.
    if (right == 0) return {};
    return {left, top, right - left, bottom - top};
}

std::string Image::png() const {
    bool opaque = isOpaque(_pixels);
    std::vector<std::uint8_t> plain = opaque ? withoutAlpha(_pixels) : std::vector<std::uint8_t>();
    png_image head{};
    head.version = PNG_IMAGE_VERSION;
    head.width = _width;
    head.height = _height;
    head.format = opaque ? PNG_FORMAT_RGB : PNG_FORMAT_RGBA;
    // An upper bound; the call below sets the real length.
    png_alloc_size_t length = PNG_IMAGE_PNG_SIZE_MAX(head);
    std::string bytes(length, '\0');
    const std::uint8_t* data = opaque ? plain.data() : _pixels.data();
    if (!png_image_write_to_memory(&head, bytes.data(), &length, 0, data, 0, nullptr)) {
        throw std::runtime_error(std::string("A picture could not be packed: ") + head.message);
    }
    bytes.resize(length);
    return bytes;
}

std::string Image::jpeg(int quality) const {
    std::vector<std::uint8_t> plain = withoutAlpha(_pixels);
    // The pixbuf borrows the bytes of `plain` without copying or freeing them, so `plain` must
    // live until the save is done.
    GdkPixbuf* picture = gdk_pixbuf_new_from_data(plain.data(), GDK_COLORSPACE_RGB, false, 8, _width, _height,
                                                  _width * 3, nullptr, nullptr);
    char* data = nullptr;
    gsize length = 0;
    std::string level = std::to_string(quality);
    bool done = gdk_pixbuf_save_to_buffer(picture, &data, &length, "jpeg", nullptr, "quality", level.c_str(), nullptr);
    g_object_unref(picture);
    if (!done) throw std::runtime_error("A picture could not be packed");
    std::string bytes(data, length);
    g_free(data);
    return bytes;
}
