/*
 * Adds light to the pixels of a sprite and leaves their alpha alone. The shapes reach their pixels
 * through within(), which clips to the picture, and sum onto what is there, so overlapping lights
 * grow brighter. addBolt() gets there by way of addLine().
 */
#include "pack/solid/Glow.h"

#include <cmath>
#include <string>

#include "base/Geometry.h"
#include "pack/core/Random.h"

namespace {
// Calls work(x, y, pixel) for the pixels within the given bounds. x and y count from the sprite's origin.
template <class Work>
void within(Sprite& sprite, double left, double top, double right, double bottom, Work work) {
    // A shape wholly outside the picture gives an end before the start, and the loops do nothing.
    int x0 = std::max(0, int(std::floor(left + sprite.originX)));
    int y0 = std::max(0, int(std::floor(top + sprite.originY)));
    int x1 = std::min(sprite.width() - 1, int(std::ceil(right + sprite.originX)));
    int y1 = std::min(sprite.height() - 1, int(std::ceil(bottom + sprite.originY)));
    for (int y = y0; y <= y1; ++y) {
        for (int x = x0; x <= x1; ++x) work(x + 0.5 - sprite.originX, y + 0.5 - sprite.originY, sprite.at(x, y));
    }
}
}  // namespace

// A bell curve: 1 in the middle, 0.37 at one radius and about 0.001 at 2.6 radii, where it is cut.
// `radius` and `flat` are divisors, so both must be above 0.
void addDot(Sprite& sprite, double x, double y, double radius, Vec light, double flat) {
    double reach = radius * 2.6;
    within(sprite, x - reach, y - reach * flat, x + reach, y + reach * flat, [&](double px, double py, auto& pixel) {
        double dx = (px - x) / radius, dy = (py - y) / (radius * flat);
        pixel.light += light * float(std::exp(-dx * dx - dy * dy));
    });
}

void addFlash(Sprite& sprite, double x, double y, double radius, Vec light, double flat) {
    double reach = radius * 5;
    within(sprite, x - reach, y - reach * flat, x + reach, y + reach * flat, [&](double px, double py, auto& pixel) {
        double dx = (px - x) / radius, dy = (py - y) / (radius * flat), way = std::sqrt(dx * dx + dy * dy);
        // The rectangle's corners lie beyond 5 radii. There `edge` is negative, and its square
        // would grow again.
        if (way >= 5) return;
        double edge = 1 - way / 5, fall = 1 / (1 + way * way * 1.6);
        pixel.light += light * float(fall * fall * edge * edge);
    });
}

// Fades with the distance to the nearest point of the segment. Clamping `along` rounds the ends,
// and the minimum of 1e-9 turns a line without length into a dot instead of dividing by zero.
void addLine(Sprite& sprite, double x0, double y0, double x1, double y1, double width, Vec light, double from,
             double to) {
    double reach = width * 2.6, dx = x1 - x0, dy = y1 - y0, square = std::max(dx * dx + dy * dy, 1e-9);
    within(sprite, std::min(x0, x1) - reach, std::min(y0, y1) - reach, std::max(x0, x1) + reach,
           std::max(y0, y1) + reach, [&](double px, double py, auto& pixel) {
               double along = std::clamp(((px - x0) * dx + (py - y0) * dy) / square, 0.0, 1.0);
               double away = std::hypot(px - x0 - along * dx, py - y0 - along * dy) / width;
               pixel.light += light * float(std::exp(-away * away) * (from + (to - from) * along));
           });
}

void addBolt(Sprite& sprite, double x0, double y0, double x1, double y1, double width, Vec light, double wild,
             const std::string& name) {
    Random random(name);
    std::vector<Point> points{{x0, y0}, {x1, y1}};
    double bend = std::hypot(x1 - x0, y1 - y0) * wild;
    // Splits each segment at a displaced middle: 2 points become 3, 5, 9 and 17. The displacement
    // shrinks to 0.52 each round, so later rounds add only finer kinks.
    while (points.size() < 17) {
        std::vector<Point> finer;
        for (std::size_t i = 0; i + 1 < points.size(); ++i) {
            const Point &a = points[i], &b = points[i + 1];
            finer.push_back(a);
            finer.push_back({(a.x + b.x) / 2 + random.normal() * bend, (a.y + b.y) / 2 + random.normal() * bend});
        }
        finer.push_back(points.back());
        points = finer;
        bend *= 0.52;
    }
    for (std::size_t i = 0; i + 1 < points.size(); ++i) {
        const Point &a = points[i], &b = points[i + 1];
        addLine(sprite, a.x, a.y, b.x, b.y, width, light);
        addLine(sprite, a.x, a.y, b.x, b.y, width * 3.5, light * 0.16f);
        // Forks leave at segments 3, 8 and 13 and fade to a tenth.
        if (i % 5 == 3) {
            Point end = a + (b - a) * 2 + Point{random.normal() * bend * 9, random.normal() * bend * 9};
            addLine(sprite, a.x, a.y, end.x, end.y, width * 0.7, light * 0.7f, 1, 0.1);
        }
    }
}

// The huge bounds are clipped to the picture by within().
void addField(Sprite& sprite, const std::function<Vec(double x, double y)>& light) {
    within(sprite, -1e6, -1e6, 1e6, 1e6, [&](double x, double y, auto& pixel) { pixel.light += light(x, y); });
}
