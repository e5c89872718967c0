/*
 * Holds pictures as premultiplied pixels in memory, reads them from compressed files and edits
 * them in place. Edits reach the data through pixels(), which decodes a large file again if its
 * pixels were freed, and end in changed(), which raises the version and tells the images that show
 * the bitmap. upload() hands the pixels to the graphics card, scans them anew if the version
 * differs, and frees them if the file is still there. Once pixels() has dropped the file, the
 * pixels stay in memory.
 */
#include "platform/Bitmap.h"

#include <cairo.h>
#include <gdk-pixbuf/gdk-pixbuf.h>

#include <algorithm>

#include "base/Error.h"
#include "platform/Filtered.h"
#include "platform/Image.h"
#include "platform/Painter.h"
#include "platform/Renderer.h"

namespace {

// The top byte of the colour is ignored, and 127 is added to round to the nearest value. 0xFF8000
// with alpha 0.5 gives a = 128, red 128, green 64 and blue 0, thus 0x80804000.
std::uint32_t premultiplied(std::uint32_t color, double alpha) {
    std::uint32_t a = std::uint32_t(std::clamp(alpha, 0.0, 1.0) * 255 + 0.5);
    auto channel = [&](int shift) { return ((color >> shift & 255) * a + 127) / 255 << shift; };
    return a << 24 | channel(16) | channel(8) | channel(0);
}

// Lets Cairo draw into the pixels as long as this object exists.
struct Canvas {
    // The surface borrows the memory of the vector: the pixels must outlive it and must not be
    // resized meanwhile.
    explicit Canvas(const Bitmap::Pixels& pixels)
        : surface(cairo_image_surface_create_for_data(
              reinterpret_cast<unsigned char*>(const_cast<std::uint32_t*>(pixels.data.data())), CAIRO_FORMAT_ARGB32,
              pixels.width, pixels.height, pixels.width * 4)) {}
    ~Canvas() {
        cairo_surface_finish(surface);
        cairo_surface_destroy(surface);
    }
    // A copy would destroy the same surface twice.
    Canvas(const Canvas&) = delete;
    cairo_surface_t* const surface;
};

// Whether a PNG or JPEG file lacks its end: the loaders accept such files. A complete file has an end mark after its
// last data.
bool isCut(std::string_view file) {
    constexpr std::string_view MARKS[][3] = {{"\x89PNG", "IDAT", "IEND"}, {"\xFF\xD8", "\xFF\xDA", "\xFF\xD9"}};
    for (auto& [kind, data, end] : MARKS) {
        if (!file.starts_with(kind)) continue;
        const std::size_t over = file.rfind(end);
        // An end mark alone proves nothing: a JPEG may contain a small preview with its own. It
        // must come after the last data mark. If there is no data mark, rfind() gives npos, and
        // the file counts as cut too.
        return over == file.npos || over < file.rfind(data);
    }
    return false;
}

// The part of the area that lies inside the picture, in whole pixels.
Rectangle inside(const Rectangle& area, int width, int height) {
    // Position and size are rounded down separately: x = 1.5 with a width of 2.5 becomes the
    // columns 1 and 2.
    return Rectangle{std::floor(area.x), std::floor(area.y), std::floor(area.width), std::floor(area.height)}
        .intersection({0, 0, double(width), double(height)});
}

}  // namespace

Bitmap::Bitmap(int width, int height, std::uint32_t color, double alpha) {
    constexpr int LARGEST = 32767;
    if (width < 0 || height < 0 || width > LARGEST || height > LARGEST) throw Error(2015, "Invalid size of a bitmap");
    _pixels.width = width;
    _pixels.height = height;
    _pixels.data.assign(std::size_t(width) * std::size_t(height), premultiplied(color, alpha));
}

Bitmap::~Bitmap() {
    dispose();
}

Bitmap::Pixels Bitmap::decode(std::string_view file) {
    GdkPixbufLoader* loader = gdk_pixbuf_loader_new();
    // A few bytes can claim any size. Refuse pictures that no screen could show before memory is taken for them.
    auto measured = +[](GdkPixbufLoader* loader, int width, int height, void*) {
        constexpr int LONGEST = 16384;
        constexpr std::int64_t MOST = 4096 * 4096;
        // Both limits apply: 16384 by 1024 pixels are just accepted, 16384 by 1025 are not.
        if (width > LONGEST || height > LONGEST || std::int64_t(width) * height > MOST)
            gdk_pixbuf_loader_set_size(loader, 0, 0);
    };
    g_signal_connect(loader, "size-prepared", G_CALLBACK(measured), nullptr);
    // Clear the memory: a damaged file may fill only a part of it.
    auto begun = +[](GdkPixbufLoader* loader, void*) { gdk_pixbuf_fill(gdk_pixbuf_loader_get_pixbuf(loader), 0); };
    g_signal_connect(loader, "area-prepared", G_CALLBACK(begun), nullptr);
    GError* error = nullptr;
    bool complete = gdk_pixbuf_loader_write(loader, reinterpret_cast<const guchar*>(file.data()), file.size(), &error);
    // Closing decodes what is left and may fail by itself. It gets the error's place only if
    // writing succeeded, because GLib forbids overwriting an error that is already set.
    complete &= bool(gdk_pixbuf_loader_close(loader, complete ? &error : nullptr));
    // The picture belongs to the loader, which is therefore released only after the last pixel is
    // copied.
    GdkPixbuf* picture = gdk_pixbuf_loader_get_pixbuf(loader);
    if (!complete || !picture || isCut(file)) {
        std::string why = error ? error->message : "it has been cut";
        g_clear_error(&error);
        g_object_unref(loader);
        throw Error(2124, "A picture cannot be read: " + why);
    }

    Pixels pixels;
    pixels.width = gdk_pixbuf_get_width(picture);
    pixels.height = gdk_pixbuf_get_height(picture);
    pixels.data.resize(std::size_t(pixels.width) * std::size_t(pixels.height));
    int channels = gdk_pixbuf_get_n_channels(picture);
    std::uint32_t* to = pixels.data.data();
    for (int y = 0; y < pixels.height; ++y) {
        // Rows may be padded, so each one starts at a multiple of the row stride, not of width
        // times channels.
        const guchar* from = gdk_pixbuf_read_pixels(picture) + std::size_t(y) * gdk_pixbuf_get_rowstride(picture);
        for (int x = 0; x < pixels.width; ++x, from += channels) {
            std::uint32_t alpha = channels == 4 ? from[3] : 255;
            auto channel = [&](int i) { return (from[i] * alpha + 127) / 255; };
            *to++ = alpha << 24 | channel(0) << 16 | channel(1) << 8 | channel(2);
        }
    }
    g_object_unref(loader);
    constexpr std::size_t LARGE = 512 * 512;
    // From 512 by 512 pixels on, which take 1 MB, the file is kept so that upload() can free the
    // pixels.
    if (pixels.data.size() >= LARGE) pixels.file = file;
    return pixels;
}

Bitmap::Pixels& Bitmap::pixels() const {
    if (_pixels.file.empty()) return _pixels;
    // Decoding comes before the file is dropped: if it throws, the file is still there for the
    // next call.
    if (_pixels.data.empty()) _pixels.data = decode(_pixels.file).data;
    std::string().swap(_pixels.file);  // without the file, upload() keeps the pixels: they will be needed again
    return _pixels;
}

void Bitmap::upload(Renderer& renderer) {
    // Unlike pixels(), this keeps the file, so that the pixels can be freed again below.
    if (_pixels.data.empty()) _pixels.data = decode(_pixels.file).data;
    renderer.upload(_spot, _pixels.data.data(), width(), width(), height());
    // Must run before the pixels are freed, as it reads them. Uploading the same version again
    // needs no new scan.
    if (_uploaded != _version) findFilled();
    _uploaded = _version;
    // Swapping with an empty vector gives the memory back, while clear() would keep it reserved.
    if (!_pixels.file.empty()) std::vector<std::uint32_t>().swap(_pixels.data);
}

std::string Bitmap::png() const {
    Canvas canvas(pixels());
    std::string file;
    // Cairo delivers the file in several pieces, in order.
    auto write = [](void* to, const unsigned char* bytes, unsigned count) {
        static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(bytes), count);
        return CAIRO_STATUS_SUCCESS;
    };
    cairo_status_t status = cairo_surface_write_to_png_stream(canvas.surface, write, &file);
    if (status != CAIRO_STATUS_SUCCESS) throw Error(2015, cairo_status_to_string(status));
    return file;
}

std::uint32_t Bitmap::pixel(int x, int y) const {
    if (x < 0 || y < 0 || x >= width() || y >= height()) return 0;
    std::uint32_t pixel = pixels().data[std::size_t(y) * width() + x];
    std::uint32_t alpha = pixel >> 24;
    if (!alpha) return 0;
    auto channel = [&](int shift) {
        // Undoes premultiplied(): 0x80804000 becomes 0x80FF8000 again. The limit of 255 keeps a
        // channel that is larger than its alpha from spilling into the next one.
        return std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
    };
    return alpha << 24 | channel(16) | channel(8) | channel(0);
}

static bool isSeen(std::uint32_t pixel) {
    constexpr std::uint32_t FAINT = 32;
    return pixel >> 24 >= FAINT;
}

bool Bitmap::seen(int x, int y) const {
    if (x < 0 || y < 0 || x >= width() || y >= height()) return false;
    const std::size_t at = std::size_t(y) * std::size_t(width()) + std::size_t(x);
    // Calling pixels() here would decode the whole file and keep its pixels for good. Once there
    // are pixels they take precedence, because edits don't update _seen.
    if (_pixels.data.empty() && !_seen.empty()) return _seen[at];
    return isSeen(pixels().data[at]);
}

void Bitmap::setPixel(int x, int y, std::uint32_t color, double alpha) {
    if (x < 0 || y < 0 || x >= width() || y >= height()) return;
    pixels().data[std::size_t(y) * width() + x] = premultiplied(color, alpha);
    changed();
}

void Bitmap::fill(const Rectangle& area, std::uint32_t color, double alpha) {
    Rectangle part = inside(area, width(), height());
    for (int y = int(part.y); y < int(part.bottom()); ++y)
        std::fill_n(&pixels().data[std::size_t(y) * width() + int(part.x)], int(part.width),
                    premultiplied(color, alpha));
    changed();
}

void Bitmap::copy(const Bitmap& source, const Rectangle& area, Point to) {
    // Leave out what lies outside either picture.
    Point shift{std::floor(to.x) - std::floor(area.x), std::floor(to.y) - std::floor(area.y)};
    // The area is cut in the source, moved, then cut in the target. With an area from x = -2, 10
    // wide, copied to x = 0, the shift is 2: the source columns 0 to 7 land in 2 to 9.
    Rectangle part = inside(area, source.width(), source.height());
    part.x += shift.x;
    part.y += shift.y;
    part = inside(part, width(), height());
    if (part.empty()) return;
    // Within one bitmap the rows may overlap, so it is read from a copy.
    const Pixels kept = &source == this ? source.pixels() : Pixels();
    const Pixels& from = &source == this ? kept : source.pixels();
    for (int y = int(part.y); y < int(part.bottom()); ++y) {
        const std::uint32_t* row = &from.data[std::size_t(y - int(shift.y)) * from.width + int(part.x - shift.x)];
        std::copy_n(row, int(part.width), &pixels().data[std::size_t(y) * width() + int(part.x)]);
    }
    changed();
}

void Bitmap::draw(const Bitmap& source, const Matrix& matrix, const std::optional<Rectangle>& clip) {
    // Cairo can't work with a matrix that has no inverse: its context would stay in an error
    // state.
    if (!width() || !height() || !source.width() || !source.height() || matrix.determinant() == 0) return;
    const Pixels kept = &source == this ? source.pixels() : Pixels();
    Canvas from(&source == this ? kept : source.pixels());
    Canvas to(pixels());
    cairo_t* cairo = cairo_create(to.surface);
    // Set before the matrix, so the clip is measured in pixels of this bitmap, not of the source.
    if (clip) {
        cairo_rectangle(cairo, clip->x, clip->y, clip->width, clip->height);
        cairo_clip(cairo);
    }
    cairo_matrix_t how{matrix.a, matrix.b, matrix.c, matrix.d, matrix.tx, matrix.ty};
    cairo_transform(cairo, &how);
    cairo_set_source_surface(cairo, from.surface, 0, 0);
    // Continue the edge pixels beyond the picture: otherwise stretched parts would fade where they meet.
    cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_PAD);
    // The rectangle sets the limit: the continued edge pixels would otherwise cover everything
    // around the picture.
    cairo_rectangle(cairo, 0, 0, source.width(), source.height());
    cairo_fill(cairo);
    cairo_destroy(cairo);
    changed();
}

void Bitmap::draw(DisplayObject& object, const Matrix& matrix) {
    // The matrix is already applied in the picture, which has this bitmap's size, so it is drawn
    // without another one.
    draw(*make<Bitmap>(Painter::picture(object, matrix, width(), height())));
}

void Bitmap::apply(const Filter& filter) {
    // Filters expect red in the lowest byte.
    auto swap = [this] {
        for (std::uint32_t& pixel : pixels().data) pixel = Renderer::swapped(pixel);
    };
    swap();
    applyFilter(filter, pixels().data, width(), height(), 1);
    swap();
    changed();
}

void Bitmap::dispose() {
    _pixels = {};
    if (Renderer* renderer = Renderer::current()) {
        renderer->release(_spot);
        // The places must be released before the list that knows them is cleared.
        for (auto& filtered : _filtered) renderer->release(filtered->spot);
    }
    _filtered.clear();
    changed();
}

void Bitmap::findFilled() {
    if (!_pixels.file.empty()) {
        _seen.resize(_pixels.data.size());
        std::transform(_pixels.data.begin(), _pixels.data.end(), _seen.begin(), isSeen);
    }
    int columns = (width() + SQUARE - 1) / SQUARE;
    int rows = (height() + SQUARE - 1) / SQUARE;
    _filled.assign(std::size_t(columns) * std::size_t(rows), 0);
    for (int y = 0; y < height(); ++y) {
        const std::uint32_t* line = &_pixels.data[std::size_t(y) * width()];
        for (int column = 0; column < columns; ++column) {
            // Looks one pixel beyond both sides: column 1 holds the pixels 16 to 31, but 15 to 32
            // are tested.
            int end = std::min((column + 1) * SQUARE + 1, width());
            std::uint32_t any = 0;
            for (int x = std::max(column * SQUARE - 1, 0); x < end; ++x) any |= line[x];
            if (!any) continue;
            for (int row : {(y - 1) / SQUARE, y / SQUARE, (y + 1) / SQUARE})
                if (row < rows) _filled[std::size_t(row) * columns + column] = 1;
        }
    }
}

void Bitmap::changed() {
    ++_version;
    // The next image is read after the call, so changed() of an image must not take it off this
    // list.
    for (Image* image = _firstImage; image; image = image->_next) image->changed();
}
