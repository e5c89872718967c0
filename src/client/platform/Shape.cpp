/*
 * Builds vector shapes from chained calls and puts them on the screen. Each call that adds
 * geometry appends a step to the newest path, widens the shape's extent and marks the cached
 * picture as outdated. Painting takes one of two routes: shapes made of plain filled rectangles go
 * to the painter as boxes, while others are rasterised with Cairo, uploaded to a texture and
 * reused until the shape, its scale or the renderer's era changes. The hit test replays the same
 * steps through Cairo without snapping them to pixels, so that it doesn't depend on the scale.
 */
#include "platform/Shape.h"

#include <cairo.h>

#include <algorithm>
#include <numbers>
#include <utility>

#include "platform/Painter.h"

// One style with the steps drawn in it. If several kinds of fill are set, the bitmap wins over the
// gradient, and the gradient over the plain colour.
struct Shape::Path {
    struct Step {
        // The letter decides how trace() reads the values. 'O' needs all five: x, y, width, height
        // and radius. A new kind has to fit into them too, since add() copies without checking the
        // number.
        char kind;
        double values[5];
    };

    bool filled = false;
    std::uint32_t color = 0;
    // Applies to the plain colour only; bitmaps and gradients bring their own alpha.
    double alpha = 1;
    std::shared_ptr<Bitmap> bitmap;
    Matrix matrix;
    std::vector<Stop> stops;  // of a gradient: from `from` to `to`, or around `from` if it has a radius
    Point from;
    Point to;
    double radius = 0;

    double lineWidth = 0;
    std::uint32_t lineColor = 0;
    double lineAlpha = 1;

    std::vector<Step> steps;

    // A fill of alpha 0 isn't drawn, yet coversOwn() still counts it, so a transparent shape can
    // be hit.
    bool isVisible() const { return lineWidth > 0 || (filled && (alpha > 0 || bitmap || !stops.empty())); }
    void fill(cairo_t* cairo) const;
};

// The rasterised shape, made by the first paint() that can't use boxes. The spot goes back to the
// renderer in the destructor of the shape.
struct Shape::Picture {
    Spot spot;
    Rectangle area;  // in pixels, at the scale at which it was drawn
    // The scale of the last draw(). 0 matches no scale, because paint() returns before the
    // comparison if a scale isn't positive.
    double scaleX = 0;
    double scaleY = 0;
    double seenX = 0;  // the scale in the last frame
    double seenY = 0;
    bool changed = true;
};

namespace {

void setColor(cairo_t* cairo, std::uint32_t color, double alpha) {
    cairo_set_source_rgba(cairo, (color >> 16 & 255) / 255.0, (color >> 8 & 255) / 255.0, (color & 255) / 255.0, alpha);
}

// Traces a unit circle under a stretched matrix. The old matrix returns before anything is
// stroked, so the line keeps an even width. Empty sizes must leave early: scaling by 0 would put
// the Cairo context into an error state for good.
void traceEllipse(cairo_t* cairo, double x, double y, double width, double height) {
    if (width <= 0 || height <= 0) return;
    cairo_matrix_t before;
    cairo_get_matrix(cairo, &before);
    cairo_translate(cairo, x + width / 2, y + height / 2);
    cairo_scale(cairo, width / 2, height / 2);
    // Without a new sub-path, Cairo would join the arc to the previous point with a straight line.
    cairo_new_sub_path(cairo);
    cairo_arc(cairo, 0, 0, 1, 0, 2 * std::numbers::pi);
    cairo_close_path(cairo);
    cairo_set_matrix(cairo, &before);
}

void traceRoundRectangle(cairo_t* cairo, double x, double y, double width, double height, double radius) {
    // Keeps opposite corners from overlapping: a box of 100 by 20 with radius 15 gets radius 10.
    // Cairo adds the straight edges itself, as each arc begins with a line from the end of the one
    // before.
    radius = std::min({radius, width / 2, height / 2});
    constexpr double QUARTER = std::numbers::pi / 2;
    cairo_new_sub_path(cairo);
    cairo_arc(cairo, x + width - radius, y + radius, radius, -QUARTER, 0);
    cairo_arc(cairo, x + width - radius, y + height - radius, radius, 0, QUARTER);
    cairo_arc(cairo, x + radius, y + height - radius, radius, QUARTER, 2 * QUARTER);
    cairo_arc(cairo, x + radius, y + radius, radius, 2 * QUARTER, 3 * QUARTER);
    cairo_close_path(cairo);
}

// Aligns edges and lines to whole pixels. The scales are pixels per unit (0: no alignment), `line` is the line's width.
struct Snap {
    double x(double value) const { return at(value, scaleX); }
    double y(double value) const { return at(value, scaleY); }
    double at(double value, double scale) const {
        if (scale <= 0) return value;
        // Half the line's width in whole pixels, at least one pixel in total. At scale 1, a line
        // of width 1 at 10 moves to 10.5 and fills exactly pixel 10; with width 2 it stays at 10
        // and covers 9 to 11. Without a line, 10.3 becomes 10.
        double half = line > 0 ? std::max(1.0, std::round(line * scale)) / 2 : 0;
        return (std::floor(value * scale - half + 0.5) + half) / scale;
    }
    double scaleX = 0;
    double scaleY = 0;
    double line = 0;
};

template <class Steps>
void trace(cairo_t* cairo, const Steps& steps, const Snap& snap) {
    // Drops the path that cairo_fill_preserve() or an earlier hit test has left behind.
    cairo_new_path(cairo);
    for (const auto& [kind, v] : steps) {
        switch (kind) {
            case 'M':
                cairo_move_to(cairo, snap.x(v[0]), snap.y(v[1]));
                break;
            case 'L':
                cairo_line_to(cairo, snap.x(v[0]), snap.y(v[1]));
                break;
            // Cairo knows only cubic curves. The same curve results if both control points lie two
            // thirds of the way from an end to the quadratic one: 0, 3, 6 becomes 0, 2, 4, 6.
            case 'Q': {
                double x = 0;
                double y = 0;
                cairo_get_current_point(cairo, &x, &y);
                cairo_curve_to(cairo, x + (v[0] - x) * 2 / 3, y + (v[1] - y) * 2 / 3, v[2] + (v[0] - v[2]) * 2 / 3,
                               v[3] + (v[1] - v[3]) * 2 / 3, v[2], v[3]);
                break;
            }
            case 'Z':
                cairo_close_path(cairo);
                break;
            case 'R': {
                double left = snap.x(v[0]);
                double top = snap.y(v[1]);
                // Both edges are snapped, rather than one edge and the width, so rectangles that
                // touch still share an edge after rounding.
                cairo_rectangle(cairo, left, top, snap.x(v[0] + v[2]) - left, snap.y(v[1] + v[3]) - top);
                break;
            }
            case 'O': {
                double left = snap.x(v[0]);
                double top = snap.y(v[1]);
                traceRoundRectangle(cairo, left, top, snap.x(v[0] + v[2]) - left, snap.y(v[1] + v[3]) - top, v[4]);
                break;
            }
            case 'E':
                traceEllipse(cairo, v[0], v[1], v[2], v[3]);
                break;
        }
    }
}

}  // namespace

// Fills the current path of the context and keeps it, since draw() may stroke it afterwards. An
// empty bitmap fills nothing, but the line is still drawn.
void Shape::Path::fill(cairo_t* cairo) const {
    cairo_surface_t* surface = nullptr;
    if (bitmap) {
        if (!bitmap->width()) return;
        auto pixels = const_cast<std::uint32_t*>(bitmap->pixels().data.data());  // it is only read
        surface = cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels), CAIRO_FORMAT_ARGB32,
                                                      bitmap->width(), bitmap->height(), bitmap->width() * 4);
        cairo_set_source_surface(cairo, surface, 0, 0);
        cairo_pattern_t* pattern = cairo_get_source(cairo);
        cairo_pattern_set_extend(pattern, CAIRO_EXTEND_REPEAT);
        // Cairo wants the way from the shape to the bitmap, the inverse of `matrix`. If the bitmap
        // is drawn at twice its size, position 10 has to look up pixel 5.
        Matrix back = matrix.inverse();
        cairo_matrix_t own{back.a, back.b, back.c, back.d, back.tx, back.ty};
        cairo_pattern_set_matrix(pattern, &own);
    } else if (!stops.empty()) {
        cairo_pattern_t* pattern = radius > 0 ? cairo_pattern_create_radial(from.x, from.y, 0, from.x, from.y, radius)
                                              : cairo_pattern_create_linear(from.x, from.y, to.x, to.y);
        for (const auto& [at, stopColor, stopAlpha] : stops)
            cairo_pattern_add_color_stop_rgba(pattern, at, (stopColor >> 16 & 255) / 255.0,
                                              (stopColor >> 8 & 255) / 255.0, (stopColor & 255) / 255.0, stopAlpha);
        cairo_set_source(cairo, pattern);
        // The context holds its own reference, so this one can go.
        cairo_pattern_destroy(pattern);
    } else {
        setColor(cairo, color, alpha);
    }
    cairo_fill_preserve(cairo);
    if (!surface) return;
    setColor(cairo, 0, 0);  // removes Cairo's reference to the surface before the pixels can go
    cairo_surface_finish(surface);
    cairo_surface_destroy(surface);
}

Shape::Shape() = default;

Shape::~Shape() {
    if (Renderer* renderer = Renderer::current(); renderer && _picture) renderer->release(_picture->spot);
}

Shape::Path& Shape::beginPath() {
    _paths.emplace_back();
    return _paths.back();
}

// Starts a new path, to which the following steps belong. The picture needn't be marked as changed
// here: a path without steps draws nothing, and add() marks it with the first step.
Shape& Shape::fill(std::uint32_t color, double alpha) {
    Path& path = beginPath();
    path.filled = true;
    path.color = color;
    path.alpha = alpha;
    return *this;
}

Shape& Shape::fill(std::shared_ptr<Bitmap> bitmap, const Matrix& matrix) {
    Path& path = beginPath();
    path.filled = true;
    path.bitmap = std::move(bitmap);
    path.matrix = matrix;
    _onlyBoxes = false;
    return *this;
}

Shape& Shape::gradient(Point from, Point to, std::vector<Stop> stops) {
    Path& path = beginPath();
    path.filled = true;
    path.stops = std::move(stops);
    path.from = from;
    path.to = to;
    _onlyBoxes = false;
    return *this;
}

Shape& Shape::radial(Point center, double radius, std::vector<Stop> stops) {
    gradient(center, center, std::move(stops));
    // A radius above 0 is what makes Path::fill() choose the radial pattern.
    _paths.back().radius = radius;
    return *this;
}

// Joins a path that has no steps yet, so a fill followed by a line styles the same geometry. After
// steps it begins a path without a fill. The width must be known before the steps, because add()
// widens the extent by half of it.
Shape& Shape::line(double width, std::uint32_t color, double alpha) {
    Path& path = !_paths.empty() && _paths.back().steps.empty() ? _paths.back() : beginPath();
    path.lineWidth = width;
    path.lineColor = color;
    path.lineAlpha = alpha;
    _onlyBoxes = false;
    return *this;
}

Shape& Shape::add(char kind, std::initializer_list<double> values, const Rectangle& box) {
    if (_paths.empty()) fill(0);
    Path& path = _paths.back();
    path.steps.push_back({kind, {}});
    std::ranges::copy(values, path.steps.back().values);
    // A second part of a path may be a hole in the first.
    if (kind != 'R' || path.steps.size() > 1) _onlyBoxes = false;
    // Rectangle::united() would ignore a point, which counts here.
    Rectangle grown = box.grown(path.lineWidth / 2);
    // The first box replaces the extent instead of being united with it; otherwise each shape
    // would reach to the origin. Points (10, 10) and (20, 5) without a line give x 10, y 5, width
    // 10, height 5.
    if (!std::exchange(_hasExtent, true)) {
        _extent = grown;
    } else {
        double left = std::min(_extent.left(), grown.left());
        double top = std::min(_extent.top(), grown.top());
        _extent = {left, top, std::max(_extent.right(), grown.right()) - left,
                   std::max(_extent.bottom(), grown.bottom()) - top};
    }
    if (_picture) _picture->changed = true;
    changed();
    return *this;
}

Shape& Shape::rectangle(double x, double y, double width, double height) {
    return add('R', {x, y, width, height}, {x, y, width, height});
}

Shape& Shape::roundRectangle(double x, double y, double width, double height, double radius) {
    return add('O', {x, y, width, height, radius}, {x, y, width, height});
}

Shape& Shape::circle(double x, double y, double radius) {
    return ellipse(x - radius, y - radius, 2 * radius, 2 * radius);
}

Shape& Shape::ellipse(double x, double y, double width, double height) {
    return add('E', {x, y, width, height}, {x, y, width, height});
}

Shape& Shape::polygon(const std::vector<Point>& points) {
    for (std::size_t i = 0; i < points.size(); ++i)
        i ? lineTo(points[i].x, points[i].y) : moveTo(points[i].x, points[i].y);
    return close();
}

Shape& Shape::moveTo(double x, double y) {
    _pen = {x, y};
    return add('M', {x, y}, {x, y, 0, 0});
}

Shape& Shape::lineTo(double x, double y) {
    _pen = {x, y};
    return add('L', {x, y}, {x, y, 0, 0});
}

Shape& Shape::curveTo(double controlX, double controlY, double x, double y) {
    // The curve turns where its slope is 0, not at its control point.
    auto turn = [](double from, double control, double to) {
        // The slope is 0 at (from - control) / bend. From 0 over 10 back to 0 that is -10 / -20 =
        // 0.5, where the curve reaches 5, so the extent grows to 5 and not to 10. A turn outside
        // the curve is clamped to one of its ends.
        double bend = from - 2 * control + to;
        double at = bend == 0 ? 0 : std::clamp((from - control) / bend, 0.0, 1.0);
        return (1 - at) * (1 - at) * from + 2 * at * (1 - at) * control + at * at * to;
    };
    double turnX = turn(_pen.x, controlX, x);
    double turnY = turn(_pen.y, controlY, y);
    double left = std::min(turnX, x);
    double top = std::min(turnY, y);
    _pen = {x, y};
    return add('Q', {controlX, controlY, x, y}, {left, top, std::max(turnX, x) - left, std::max(turnY, y) - top});
}

Shape& Shape::close() {
    return add('Z', {}, {_pen.x, _pen.y, 0, 0});
}

Shape& Shape::clear() {
    _paths.clear();
    _extent = {};
    _hasExtent = false;
    _onlyBoxes = true;
    // The picture keeps its spot, which a later draw() fills again.
    if (_picture) _picture->changed = true;
    changed();
    return *this;
}

// Tests a point in the shape's own units; the extent rejects distant points cheaply. Lines don't
// count, only fills.
bool Shape::coversOwn(Point own) const {
    if (!_extent.contains(own)) return false;
    // Cairo ignores the surface's size in cairo_in_fill(), so one pixel is enough. All shapes
    // share this context, so calls mustn't overlap.
    static cairo_t* const cairo = [] {
        cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, 1, 1);
        cairo_t* made = cairo_create(surface);
        cairo_surface_destroy(surface);
        // The same rule as in draw(), so that holes aren't hit.
        cairo_set_fill_rule(made, CAIRO_FILL_RULE_EVEN_ODD);
        return made;
    }();
    return std::ranges::any_of(_paths, [own](const Path& path) {
        if (!path.filled) return false;
        trace(cairo, path.steps, {});
        return bool(cairo_in_fill(cairo, own.x, own.y));
    });
}

void Shape::paint(Painter& painter, const Matrix& matrix, const Paint& paint) {
    if (std::ranges::none_of(_paths, &Path::isVisible)) return;
    if (_onlyBoxes) {
        for (const Path& path : _paths) {
            if (path.steps.empty() || path.alpha <= 0) continue;
            // One step is enough here: add() clears _onlyBoxes as soon as a path gets a second
            // one.
            const double* v = path.steps[0].values;
            painter.box(matrix, {v[0], v[1], v[2], v[3]}, paint * Paint::of(path.color, path.alpha));
        }
        return;
    }

    // The lengths of the transformed axes, so a rotation doesn't change the scale and needs no new
    // picture.
    double scaleX = std::hypot(matrix.a, matrix.b);
    double scaleY = std::hypot(matrix.c, matrix.d);
    constexpr double LARGEST = 4096;  // pixels; larger shapes are stretched
    // An extent 1000 wide at scale 5 is drawn at 4.096 and stretched for the rest. The lower bound
    // of 1 prevents a division by 0 for a vertical line.
    scaleX = std::min(scaleX, LARGEST / std::max(1.0, _extent.width));
    scaleY = std::min(scaleY, LARGEST / std::max(1.0, _extent.height));
    if (scaleX <= 0 || scaleY <= 0) return;
    if (!_picture) _picture = std::make_unique<Picture>();
    Picture& picture = *_picture;
    bool sharp = picture.scaleX == scaleX && picture.scaleY == scaleY;
    // While the scale changes from frame to frame, the old picture is stretched instead of being
    // drawn again each time. Going from 1 to 1.5, the first frame stretches it; the next one at
    // 1.5 finds the scale unchanged and redraws. With painter.sharp set, a wrong scale is redrawn
    // at once, and the seen scale stays untouched.
    bool moving = !painter.sharp && (picture.seenX != scaleX || picture.seenY != scaleY);
    if (!painter.sharp) {
        picture.seenX = scaleX;
        picture.seenY = scaleY;
    }
    if (picture.changed || !painter.renderer.valid(picture.spot) || (!sharp && !moving)) {
        draw(painter, scaleX, scaleY);
        sharp = true;
    }
    // Tells the painter that a stretched picture was used, as only another paint() can replace it.
    if (!sharp) painter.again = true;
    if (picture.area.empty()) return;

    Matrix place = matrix * Matrix{1 / picture.scaleX, 0, 0, 1 / picture.scaleY, 0, 0};
    // At the exact scale and without rotation or mirroring, the offset is rounded, so that the
    // picture's pixels meet those of the target and snapped edges stay crisp. A scale cut by
    // LARGEST fails the comparison and keeps the stretching matrix.
    if (sharp && matrix.upright() && matrix.a == scaleX && matrix.d == scaleY)
        place = {1, 0, 0, 1, std::round(matrix.tx), std::round(matrix.ty)};
    painter.picture(place, picture.spot, picture.area, paint);
}

// Rasterises all paths at the given scales, which must be positive, and uploads the result.
// _picture must exist.
void Shape::draw(Painter& painter, double scaleX, double scaleY) {
    Picture& picture = *_picture;
    picture.changed = false;
    picture.scaleX = scaleX;
    picture.scaleY = scaleY;
    // Snapping can move an edge by half a pixel, hence the margin. An extent from 0 to 10 at scale
    // 1 gives left -1 and width 12. Whole numbers keep the pixel grid of Snap aligned with the
    // surface.
    double left = std::floor(_extent.left() * scaleX - 0.5);
    double top = std::floor(_extent.top() * scaleY - 0.5);
    int width = int(std::ceil(_extent.right() * scaleX + 0.5) - left);
    int height = int(std::ceil(_extent.bottom() * scaleY + 0.5) - top);
    picture.area = {left, top, double(width), double(height)};

    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    cairo_t* cairo = cairo_create(surface);
    cairo_set_fill_rule(cairo, CAIRO_FILL_RULE_EVEN_ODD);
    cairo_set_miter_limit(cairo, 1.5);  // right angles are pointed; sharper tips would reach out of the extent
    // Comes before the scaling because left and top are in pixels.
    cairo_translate(cairo, -left, -top);
    cairo_scale(cairo, scaleX, scaleY);
    for (const Path& path : _paths) {
        trace(cairo, path.steps, {scaleX, scaleY, path.lineWidth});
        if (path.filled) path.fill(cairo);
        if (path.lineWidth <= 0) continue;
        double scale = std::sqrt(scaleX * scaleY);
        // Rounds as Snap does, but with one width for both directions, hence the geometric mean of
        // the scales. Width 1.3 at scale 2 gives 2.6, so 3 pixels or 1.5 units.
        cairo_set_line_width(cairo, std::max(1.0, std::round(path.lineWidth * scale)) / scale);
        setColor(cairo, path.lineColor, path.lineAlpha);
        cairo_stroke(cairo);
    }
    cairo_destroy(cairo);
    // Cairo requires a flush before its pixels are read directly. They belong to the surface,
    // which therefore has to outlive the upload.
    cairo_surface_flush(surface);
    painter.renderer.upload(picture.spot, reinterpret_cast<const std::uint32_t*>(cairo_image_surface_get_data(surface)),
                            cairo_image_surface_get_stride(surface) / 4, width, height);
    cairo_surface_destroy(surface);
}
