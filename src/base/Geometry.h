#pragma once
#include <algorithm>
#include <cmath>

struct Point {
    double x = 0;
    double y = 0;
    bool operator==(const Point&) const = default;

    Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    Point operator*(double by) const { return {x * by, y * by}; }
};

inline double distance(Point from, Point to) {
    return std::hypot(to.x - from.x, to.y - from.y);
}

struct Rectangle {
    double x = 0;
    double y = 0;
    double width = 0;
    double height = 0;

    double left() const { return x; }
    double top() const { return y; }
    double right() const { return x + width; }
    double bottom() const { return y + height; }
    Point center() const { return {x + width / 2, y + height / 2}; }
    bool empty() const { return width <= 0 || height <= 0; }
    bool operator==(const Rectangle&) const = default;

    // The right and the bottom edge don't belong to the rectangle; rectangles that share an edge don't intersect.
    bool contains(Point p) const { return p.x >= x && p.x < right() && p.y >= y && p.y < bottom(); }
    bool intersects(const Rectangle& other) const { return !intersection(other).empty(); }
    Rectangle intersection(const Rectangle& other) const;  // empty if they don't intersect
    Rectangle united(const Rectangle& other) const;        // a rectangle without width and height adds nothing
    Rectangle grown(double by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }
};

// x' = a x + c y + tx, y' = b x + d y + ty
struct Matrix {
    double a = 1;
    double b = 0;
    double c = 0;
    double d = 1;
    double tx = 0;
    double ty = 0;
    bool operator==(const Matrix&) const = default;

    // These operations come after those that the matrix holds already:
    //     Matrix().translate(-8, -8).rotate(angle).translate(x, y)
    Matrix& translate(double x, double y);
    Matrix& scale(double x, double y);
    Matrix& rotate(double radians);

    Matrix operator*(const Matrix& first) const {
        return {a * first.a + c * first.b, b * first.a + d * first.b,        a * first.c + c * first.d,
                b * first.c + d * first.d, a * first.tx + c * first.ty + tx, b * first.tx + d * first.ty + ty};
    }
    Point operator*(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    Rectangle operator*(const Rectangle& box) const;  // the upright box around the result

    double determinant() const { return a * d - b * c; }
    Matrix inverse() const;  // maps all points to infinity if this matrix has none
    bool upright() const { return b == 0 && c == 0; }
    bool sameScale(const Matrix& other) const { return a == other.a && b == other.b && c == other.c && d == other.d; }
};
