#include "platform/Image.h"

#include <algorithm>

#include "platform/Filtered.h"
#include "platform/Painter.h"

namespace {

constexpr double RIM = 0.5;

}  // namespace

Image::Image(std::shared_ptr<Bitmap> bitmap) {
    setBitmap(std::move(bitmap));
}

Image::Image(const std::shared_ptr<Texture>& texture) {
    setTexture(texture);
}

Image::~Image() {
    attach(nullptr);
}

void Image::attach(std::shared_ptr<Bitmap> bitmap) {
    // Each bitmap has a list of the images that show it, in order to redraw them when it changes.
    if (_bitmap) {
        (_previous ? _previous->_next : _bitmap->_firstImage) = _next;
        if (_next) _next->_previous = _previous;
        _previous = _next = nullptr;
        if (_details && _bitmap->grid) _details->grid = {};
    }
    _bitmap = std::move(bitmap);
    if (!_bitmap) return;
    _next = _bitmap->_firstImage;
    if (_next) _next->_previous = this;
    _bitmap->_firstImage = this;
}

void Image::setBitmap(std::shared_ptr<Bitmap> bitmap) {
    const bool stretched = this->stretched();
    if (bitmap != _bitmap) attach(std::move(bitmap));
    _region = _bitmap ? _bitmap->rectangle() : Rectangle();
    _offset = {};
    _frameWidth = _region.width;
    _frameHeight = _region.height;
    _snaps = true;
    changed();
    if (_bitmap && _bitmap->grid) details().grid = _bitmap->grid;
    if (_details && _details->grid && _region.intersection(*_details->grid) != *_details->grid) _details->grid = {};
    // A stretched image keeps its size: a button does so when its skin changes.
    if (stretched && _details->grid) return setGridSize(_width, _height);
    _width = _frameWidth;
    _height = _frameHeight;
}

void Image::setTexture(const std::shared_ptr<Texture>& texture, bool resize) {
    if (!texture) return setBitmap(nullptr);
    if (texture->bitmap != _bitmap) attach(texture->bitmap);
    _region = texture->region;
    _offset = {-texture->trim.x, -texture->trim.y};
    _frameWidth = texture->width();
    _frameHeight = texture->height();
    _snaps = false;
    if (resize) {
        _width = _frameWidth;
        _height = _frameHeight;
    }
    changed();
}

Image::Details& Image::details() {
    if (!_details) _details = std::make_unique<Details>();
    changed();
    return *_details;
}

void Image::setGrid(const std::optional<Rectangle>& grid) {
    details().grid = grid;
    if (grid) return;
    _width = _frameWidth;
    _height = _frameHeight;
}

bool Image::stretched() const {
    return _details && _details->grid && (_width != _frameWidth || _height != _frameHeight);
}

void Image::setGridSize(double width, double height) {
    _width = std::max(width, _frameWidth);
    _height = std::max(height, _frameHeight);
    changed();
}

void Image::setCornerColors(std::uint32_t topLeft, std::uint32_t topRight, std::uint32_t bottomLeft,
                            std::uint32_t bottomRight) {
    Details& details = this->details();
    details.corners = {topLeft, topRight, bottomRight, bottomLeft};
    details.colored = true;
}

void Image::paint(Painter& painter, const Matrix& matrix, const Paint& paint) {
    if (_region.empty()) return;
    Bitmap& bitmap = *_bitmap;
    if (bitmap._uploaded != bitmap._version || !painter.renderer.valid(bitmap._spot)) [[unlikely]] {
        if (!bitmap.width()) return;
        bitmap.upload(painter.renderer);
    }
    if (stretched()) [[unlikely]]
        return paintGrid(painter, matrix, paint);
    Matrix place = matrix;
    Rectangle whole = _region;
    if (_snaps && matrix.upright()) {
        whole = fitToPixels(place);
    } else {
        if (_width != _frameWidth || _height != _frameHeight)
            place = matrix * Matrix{_width / _frameWidth, 0, 0, _height / _frameHeight, 0, 0};
        // Include half of the transparent rim, so that the picture's edges look smooth.
        whole = _region.grown(RIM);
    }
    constexpr double LARGE = 128 * 128;
    // Leave out the empty squares only of large upright pictures: the parts of a turned one would not meet exactly.
    if (_region.width * _region.height < LARGE || !place.upright() || _details ||
        bitmap.rectangle().intersection(_region) != _region)
        return drawPart(painter, place, paint, whole);
    for (const Rectangle& filled : filledParts(whole)) drawPart(painter, place, paint, filled);
}

namespace {

// The graphics card blends neighbouring pixels, so the edges of a stretched picture would fade into its transparent
// rim. This is the distance from the edge, in pixels of the picture, at which drawing must begin to prevent that.
double inset(double size, double shown) {
    return shown > size ? (shown - size) / (shown - 1) / 2 : 0;
}

}  // namespace

Rectangle Image::ink(const Matrix& matrix) const {
    return matrix * extent().grown(RIM);
}

bool Image::shows(Point own) const {
    if (!_bitmap || !extent().contains(own)) return false;
    if (stretched()) return true;
    const Point pixel{own.x * _frameWidth / _width - _offset.x, own.y * _frameHeight / _height - _offset.y};
    return Rectangle{0, 0, _region.width, _region.height}.contains(pixel) &&
           _bitmap->seen(int(_region.x + pixel.x), int(_region.y + pixel.y));
}

// Changes the matrix so that an upright picture covers whole pixels. Returns the part of the bitmap to be drawn.
Rectangle Image::fitToPixels(Matrix& matrix) const {
    Rectangle place = Painter::snapped(matrix * extent());
    auto fit = [](double size, double from, double shown, double& scale, double& shift) {
        double cut = std::min(inset(size, shown), size * 0.499);
        double mirrored = scale < 0 ? -1 : 1;
        scale = mirrored * shown / (size - 2 * cut);
        shift = (mirrored < 0 ? from + shown : from) - scale * cut;
        return cut;
    };
    double x = fit(_width, place.x, place.width, matrix.a, matrix.tx);
    double y = fit(_height, place.y, place.height, matrix.d, matrix.ty);
    return {_region.x + x, _region.y + y, _region.width - 2 * x, _region.height - 2 * y};
}

// Divides a large picture into parts without its empty squares: drawing pixels is the most expensive step.
std::vector<Rectangle> Image::filledParts(const Rectangle& whole) const {
    constexpr int SQUARE = Bitmap::SQUARE;
    const int columns = (_bitmap->width() + SQUARE - 1) / SQUARE;
    const int left = int(_region.left()) / SQUARE;
    const int right = (int(std::ceil(_region.right())) - 1) / SQUARE;
    const int top = int(_region.top()) / SQUARE;
    const int bottom = (int(std::ceil(_region.bottom())) - 1) / SQUARE;
    std::vector<Rectangle> parts;
    std::size_t above = 0;  // index of the first part that ends at the row above
    for (int row = top; row <= bottom; ++row) {
        const char* filled = &_bitmap->_filled[std::size_t(row) * std::size_t(columns)];
        double y = row == top ? whole.top() : row * SQUARE;
        double height = (row == bottom ? whole.bottom() : (row + 1) * SQUARE) - y;
        if (row > top && std::equal(filled + left, filled + right + 1, filled + left - columns)) {
            for (std::size_t i = above; i < parts.size(); ++i) parts[i].height += height;
            continue;
        }
        above = parts.size();
        for (int column = left; column <= right; ++column) {
            if (!filled[column]) continue;
            double x = column == left ? whole.left() : column * SQUARE;
            while (column < right && filled[column + 1]) ++column;
            double end = column == right ? whole.right() : (column + 1) * SQUARE;
            parts.push_back({x, y, end - x, height});
        }
    }
    return parts;
}

void Image::drawPart(Painter& painter, const Matrix& matrix, const Paint& paint, const Rectangle& from) {
    const Spot& spot = _bitmap->_spot;
    Renderer::Step step = painter.renderer.step(spot.texture);
    double x = from.x - _region.x + _offset.x;
    double y = from.y - _region.y + _offset.y;
    float left = float(spot.x + from.x);
    float top = float(spot.y + from.y);
    Vertex* corners = painter.write(
        matrix, x, y, x + from.width, y + from.height, spot.id(),
        {left * step.u, top * step.v, (left + float(from.width)) * step.u, (top + float(from.height)) * step.v},
        paint.factor(), paint.offset());
    if (_details && _details->colored)
        for (int i = 0; i < 4; ++i) corners[i].factor = (paint * Paint::of(_details->corners[i])).factor();
    painter.finish();
}

namespace {

// One column or row of a nine-slice picture: `from` and `fromEnd` in the bitmap, `to` and `toEnd` in the image.
struct Slice {
    double from;
    double fromEnd;
    double to;
    double toEnd;
    double stretch() const { return (toEnd - to) / (fromEnd - from); }

    // Aligns the slice to whole pixels, and keeps it from blending with its neighbours.
    void snap(double scale, double shift) {
        to = std::round(to * scale + shift);
        toEnd = std::round(toEnd * scale + shift);
        double cut = inset(fromEnd - from, std::abs(toEnd - to));
        from += cut;
        fromEnd -= cut;
    }
};

std::vector<Slice> slices(double size, double begin, double end, double shown) {
    double gap = shown - size;
    std::vector<Slice> all{{0, begin, 0, begin}, {begin, end, begin, end + gap}, {end, size, end + gap, shown}};
    std::erase_if(all, [](const Slice& slice) { return slice.fromEnd <= slice.from || slice.toEnd <= slice.to; });
    return all;
}

// For turned images: stretched cells don't blend with their neighbours, and the outer edges include the transparent
// rim, so that they look smooth.
void soften(std::vector<Slice>& slices, double size, double shown) {
    for (Slice& slice : slices) {
        if (slice.stretch() > 1) {
            slice.from += 0.5;
            slice.fromEnd -= 0.5;
            continue;
        }
        if (slice.from == 0) slice.from = slice.to = -RIM;
        if (slice.fromEnd == size) {
            slice.fromEnd = size + RIM;
            slice.toEnd = shown + RIM;
        }
    }
}

}  // namespace

void Image::paintGrid(Painter& painter, const Matrix& matrix, const Paint& paint) {
    const Rectangle& grid = *_details->grid;
    std::vector<Slice> columns = slices(_region.width, grid.left(), grid.right(), _width);
    std::vector<Slice> rows = slices(_region.height, grid.top(), grid.bottom(), _height);
    Matrix place = matrix;
    if (matrix.upright()) {
        for (Slice& column : columns) column.snap(matrix.a, matrix.tx);
        for (Slice& row : rows) row.snap(matrix.d, matrix.ty);
        place = {};
    } else {
        soften(columns, _region.width, _width);
        soften(rows, _region.height, _height);
    }
    const Spot& spot = _bitmap->_spot;
    Renderer::Step step = painter.renderer.step(spot.texture);
    double x = spot.x + _region.x;
    double y = spot.y + _region.y;
    for (const Slice& row : rows) {
        for (const Slice& column : columns) {
            painter.write(place, column.to, row.to, column.toEnd, row.toEnd, spot.id(),
                          {float(x + column.from) * step.u, float(y + row.from) * step.v,
                           float(x + column.fromEnd) * step.u, float(y + row.fromEnd) * step.v},
                          paint.factor(), paint.offset());
            painter.finish();
        }
    }
}

// A bitmap of the image's own size with everything that the image shows.
std::shared_ptr<Bitmap> Image::content() const {
    auto content = make<Bitmap>(int(std::ceil(_width)), int(std::ceil(_height)));
    if (!_details || !_details->grid) {
        content->copy(*_bitmap, _region, _offset);
        return content;
    }
    const Rectangle& grid = *_details->grid;
    for (const Slice& row : slices(_region.height, grid.top(), grid.bottom(), _height)) {
        for (const Slice& column : slices(_region.width, grid.left(), grid.right(), _width)) {
            Matrix place{column.stretch(), 0, 0, row.stretch(), 0, 0};
            place.tx = column.to - column.from * place.a;
            place.ty = row.to - row.from * place.d;
            content->draw(*_bitmap, place, Rectangle{column.to, row.to, column.toEnd - column.to, row.toEnd - row.to});
        }
    }
    return content;
}

bool Image::paintFiltered(Painter& painter, const Matrix& matrix, const Paint& paint,
                          const std::vector<Filter>& filters) {
    if (!_bitmap || _region.empty() || !_bitmap->width()) return true;
    if (DisplayObject::paintFiltered(painter, matrix, paint, filters)) return true;
    // At about its own size, a picture is filtered once for all images that show it with these filters. A stretched
    // image is filtered on its own: otherwise its glow would be stretched, too.
    double scale = std::sqrt(std::abs(matrix.determinant())) / painter.density;
    bool stretched = std::abs(matrix.a * matrix.b + matrix.c * matrix.d) > 0.01 || scale < 0.5 || scale > 1.5;
    if (stretched || (_width != _frameWidth && !(_details && _details->grid))) return false;

    std::optional<Rectangle> grid = _details ? _details->grid : std::nullopt;
    auto& all = _bitmap->_filtered;
    auto found = std::ranges::find_if(all, [&](auto& one) {
        return one->width == _width && one->height == _height && one->region == _region && one->grid == grid &&
               one->filters == filters;
    });
    if (found == all.end()) {
        // Unused pictures are kept for the next window until there are too many: filters that change all the time would
        // leave many behind.
        constexpr std::size_t SPARE = 16;
        std::erase_if(all, [&](auto& one) {
            bool old = all.size() > SPARE && one.use_count() == 1;
            if (old) painter.renderer.release(one->spot);
            return old;
        });
        all.push_back(std::make_shared<Bitmap::Filtered>());
        found = all.end() - 1;
        **found = {.filters = filters, .region = _region, .grid = grid, .width = _width, .height = _height};
    }
    Bitmap::Filtered& filtered = **found;
    _extras->shared = *found;  // keeps the filtered picture as long as any image shows it
    if (filtered.version != _bitmap->_version || !painter.renderer.valid(filtered.spot)) {
        double margin = 0;
        for (const Filter& filter : filters) margin += filter.margin(1);
        auto content = this->content();
        auto room = make<Bitmap>(content->width() + 2 * int(margin), content->height() + 2 * int(margin));
        room->copy(*content, content->rectangle(), {margin, margin});
        for (const Filter& filter : filters) room->apply(filter);
        painter.renderer.upload(filtered.spot, room->pixels().data.data(), room->width(), room->width(),
                                room->height());
        filtered.version = _bitmap->_version;
        filtered.margin = margin;
    }
    const Spot& spot = filtered.spot;
    painter.picture(matrix, spot, {-filtered.margin, -filtered.margin, double(spot.width), double(spot.height)}, paint);
    return true;
}
