#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "base/Geometry.h"
#include "pack/core/Image.h"

typedef struct _cairo cairo_t;
typedef struct _cairo_pattern cairo_pattern_t;
typedef struct _cairo_surface cairo_surface_t;

struct Shade {
    std::uint32_t color;  // 0xRRGGBB
    double alpha = 1;
};
std::uint32_t mix(std::uint32_t from, std::uint32_t to, double share);

struct Box {
    double x;
    double y;
    double width;
    double height;
    double right() const { return x + width; }
    double bottom() const { return y + height; }
    Point center() const { return {x + width / 2, y + height / 2}; }
    Box inset(double by) const { return {x + by, y + by, width - 2 * by, height - 2 * by}; }
    Box line() const { return inset(0.5); }  // the path of a one-pixel line along the inner edge
};

// How many pixels of each corner are cut off at 45 degrees.
struct Cuts {
    double topLeft = 0;
    double topRight = 0;
    double bottomRight = 0;
    double bottomLeft = 0;
};

struct Stop {
    double at;
    Shade shade;
};

class Gradient {
public:
    static Gradient down(double from, double to, std::vector<Stop> stops) {
        return Gradient({0, from}, {0, to}, 0, 0, std::move(stops));
    }
    static Gradient across(double from, double to, std::vector<Stop> stops) {
        return Gradient({from, 0}, {to, 0}, 0, 0, std::move(stops));
    }
    static Gradient round(Point center, double inner, double outer, std::vector<Stop> stops) {
        return Gradient(center, center, inner, outer, std::move(stops));
    }

    const Point from;
    const Point to;
    const double innerRadius;
    const double outerRadius;  // 0 for a straight gradient
    const std::vector<Stop> stops;

private:
    explicit Gradient(Point from, Point to, double inner, double outer, std::vector<Stop> stops)
        : from(from), to(to), innerRadius(inner), outerRadius(outer), stops(std::move(stops)) {}
};

// Draws one picture. Each path replaces the one before it, unless plus() stands between them. A path can be filled and
// stroked several times:
//
//     canvas.box(frame, {7, 0, 7, 0}).fill(glass).stroke(1, {0x5FB4DE});
class Canvas {
public:
    Canvas(int width, int height);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    int width() const { return _width; }
    int height() const { return _height; }
    Box whole() const { return {0, 0, double(_width), double(_height)}; }

    Canvas& box(Box box, Cuts cuts = {});
    Canvas& shape(const std::vector<Point>& points);
    Canvas& line(const std::vector<Point>& points);  // like a shape, but open
    Canvas& circle(Point center, double radius) { return oval(center, radius, radius); }
    Canvas& oval(Point center, double halfWidth, double halfHeight);
    Canvas& arc(Point center, double radius, double from, double to);  // in turns, clockwise from the right
    Canvas& plus();

    Canvas& fill(Shade shade);
    Canvas& fill(const Gradient& gradient);
    Canvas& stroke(double width, Shade shade);
    Canvas& neon(double width, std::uint32_t color, double alpha = 1);  // a luminous line
    Canvas& cut(double share = 1);                                      // erases the inside of the path, by this share
    Canvas& cut(const Gradient& gradient);

    // A round light that fades out towards its edge.
    void light(Point center, double radius, Shade shade);
    // One line of ASCII text. `middle` is the middle of its base line, `tracking` the extra space between letters in
    // pixels.
    void write(const std::string& text, Point middle, double size, Shade shade, double tracking = 0);

    // Clips what `draw` draws to the path.
    Canvas& within(const std::function<void()>& draw);
    // Runs `draw` with its origin at a point, scaled, and turned by `turn` (1 is a full turn).
    void at(Point origin, double scale, double turn, const std::function<void()>& draw);

    // Draws on a separate sheet, which is then laid on the picture with this alpha.
    void layer(double alpha, const std::function<void()>& draw);

    // Draws a picture, scaled, around a point.
    void paste(const Image& image, Point center, double scale = 1, double alpha = 1);
    Image image() const;

private:
    void begin();
    void paint(cairo_pattern_t* pattern, double width);

    int _width;
    int _height;
    cairo_surface_t* _surface;
    cairo_t* _cairo;
    bool _more = false;
};
