/*
 * Computes overlaps and bounds of upright rectangles, and composes plane transformations. A matrix
 * product applies its right factor first, so scale() and rotate() put the new step on the left,
 * behind what the matrix already holds.
 */
#include "base/Geometry.h"

#include <limits>

Rectangle Rectangle::intersection(const Rectangle& other) const {
    double left = std::max(x, other.x);
    double top = std::max(y, other.y);
    double right = std::min(this->right(), other.right());
    double bottom = std::min(this->bottom(), other.bottom());
    // Spans of 0 to 10 and 10 to 20 give left = right = 10, which counts as no overlap.
    if (right <= left || bottom <= top) return {};
    return {left, top, right - left, bottom - top};
}

Rectangle Rectangle::united(const Rectangle& other) const {
    // Ignored only if both sizes are zero or less: a line of width 5 and height 0 still extends
    // the result.
    if (other.width <= 0 && other.height <= 0) return *this;
    if (width <= 0 && height <= 0) return other;
    double left = std::min(x, other.x);
    double top = std::min(y, other.y);
    return {left, top, std::max(right(), other.right()) - left, std::max(bottom(), other.bottom()) - top};
}

Matrix& Matrix::translate(double x, double y) {
    tx += x;
    ty += y;
    return *this;
}

Matrix& Matrix::scale(double x, double y) {
    // Scales the earlier shift as well: tx = 5 becomes 10 after scale(2, 1).
    return *this = Matrix{x, 0, 0, y, 0, 0} * *this;
}

Matrix& Matrix::rotate(double radians) {
    double c = std::cos(radians);
    double s = std::sin(radians);
    // A quarter turn takes (1, 0) to (0, 1), towards positive y.
    return *this = Matrix{c, s, -s, c, 0, 0} * *this;
}

Rectangle Matrix::operator*(const Rectangle& box) const {
    if (upright()) {
        // A negative factor swaps the sides: a = -2 maps 1 and 4 to -2 and -8, so the left edge is
        // the smaller value, -8, and the width is 6.
        double left = std::min(a * box.x, a * box.right()) + tx;
        double top = std::min(d * box.y, d * box.bottom()) + ty;
        return {left, top, std::abs(a) * box.width, std::abs(d) * box.height};
    }
    Point corners[] = {*this * Point{box.x, box.y}, *this * Point{box.right(), box.y},
                       *this * Point{box.x, box.bottom()}, *this * Point{box.right(), box.bottom()}};
    Point low = corners[0];
    Point high = corners[0];
    for (Point p : corners) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Matrix Matrix::inverse() const {
    double area = determinant();
    if (area == 0 || !std::isfinite(area)) {
        double nowhere = std::numeric_limits<double>::infinity();
        return {0, 0, 0, 0, nowhere, nowhere};
    }
    double k = 1 / area;
    // Undoes the shift too: a = 2, d = 1, tx = 6 gives a = 0.5 and tx = -3, so x = 10 goes back to
    // 2.
    return {d * k, -b * k, -c * k, a * k, (c * ty - d * tx) * k, (b * tx - a * ty) * k};
}
