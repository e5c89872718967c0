/*
 * Draws small one-colour signs by name. drawSign finds the name in a constant table of functions,
 * moves and scales the canvas, and hands the function a Pen, which couples the canvas with the
 * colour. The functions draw in fixed coordinates with y growing downward, through the Pen's
 * shorthands or, for turned parts and holes, on its canvas directly. Holes are cut after the
 * shapes they belong to. drawRaisedSign calls drawSign twice, the shadow first.
 */
#include "pack/kit/Signs.h"

#include <cmath>
#include <map>
#include <numbers>
#include <stdexcept>
#include <string>

namespace {

// Signs are drawn around (0, 0) and reach from -10 to 10.
struct Pen {
    Canvas& canvas;
    Shade shade;

    void line(const std::vector<Point>& points, double width = 2.2) { canvas.line(points).stroke(width, shade); }
    void loop(const std::vector<Point>& points, double width = 2.2) { canvas.shape(points).stroke(width, shade); }
    void solid(const std::vector<Point>& points) { canvas.shape(points).fill(shade); }
    // Takes four edges, while the canvas wants a corner with a width and height: bar(-9.5, 0,
    // -3.8, 8) becomes a box 5.7 wide and 8 high.
    void bar(double left, double top, double right, double bottom) {
        canvas.box({left, top, right - left, bottom - top}).fill(shade);
    }
    void ring(Point center, double radius, double width = 2.2) { canvas.circle(center, radius).stroke(width, shade); }
    void arc(double radius, double from, double to, double width = 2.2) {
        canvas.arc({0, 0}, radius, from, to).stroke(width, shade);
    }
    void dot(Point center, double radius) { canvas.circle(center, radius).fill(shade); }
};

// Angles are fractions of a full turn. As y grows downward, 0 is right, 0.25 is down and -0.25 is
// up.
Point around(double turn, double radius) {
    double angle = turn * 2 * std::numbers::pi;
    return {std::cos(angle) * radius, std::sin(angle) * radius};
}

void chevron(Pen& pen, double turn) {
    pen.canvas.at({0, 0}, 1, turn, [&] { pen.line({{-3.5, -8}, {4.5, 0}, {-3.5, 8}}, 3.6); });
}

void gear(Pen& pen) {
    std::vector<Point> teeth;
    for (int i = 0; i < 8; ++i) {
        // These Points are not places: x holds an angle offset in turns and y a radius. The angles
        // must rise from point to point, or the outline would cross itself. Teeth stand 0.125
        // turns apart and one reaches 0.045 to either side, which leaves a gap of 0.035 at the
        // inner radius.
        for (auto [offset, radius] : {Point{-0.045, 6.6}, {-0.028, 9.6}, {0.028, 9.6}, {0.045, 6.6}})
            teeth.push_back(around(i / 8.0 + offset, radius));
    }
    pen.solid(teeth);
    // The hole has to come after the fill, which would otherwise cover it.
    pen.canvas.circle({0, 0}, 3.2).cut();
}

// The x shifts the whole arrow: the tip lies at x - 10 and the shaft ends at x + 7, so 0.6 puts
// them at -9.4 and 7.6.
void arrowBack(Pen& pen, double x) {
    pen.solid({{x - 10, -2}, {x - 2, -9}, {x - 2, 5}});
    pen.line({{x - 3, -2}, {x + 3, -2}, {x + 7, 2}, {x + 7, 8}}, 3.4);
}

// A side of 1 puts the point at the upper left and the grip at the lower right; -1 mirrors the x
// values, so that two calls give crossed swords.
void sword(Pen& pen, double side) {
    pen.solid({{-9 * side, -9}, {-5.6 * side, -8.2}, {4.6 * side, 2.6}, {2.6 * side, 4.6}, {-8.2 * side, -5.6}});
    pen.line({{7 * side, 0}, {0, 7}}, 2);
    pen.line({{4 * side, 4}, {8.6 * side, 8.6}}, 2.8);
}

// The place (x, y) is the middle of the figure, not its foot. The head ends at y - 1.6 * size and
// the shoulders begin at y - 0.6 * size, which keeps a gap of one size between them.
void person(Pen& pen, double x, double y, double size) {
    pen.dot({x, y - 4.2 * size}, 2.6 * size);
    pen.solid({{x - 4.4 * size, y + 5 * size},
               {x - 4.4 * size, y + 1.4 * size},
               {x - 2.4 * size, y - 0.6 * size},
               {x + 2.4 * size, y - 0.6 * size},
               {x + 4.4 * size, y + 1.4 * size},
               {x + 4.4 * size, y + 5 * size}});
}

// One corner at the upper right, repeated at quarter turns. With size 8 and arm 6 it runs from (2,
// -8) over (8, -8) to (8, -2).
void frameCorners(Pen& pen, double size, double arm) {
    for (int i = 0; i < 4; ++i) {
        pen.canvas.at({0, 0}, 1, i / 4.0, [&] {
            pen.line({{size - arm, -size}, {size, -size}, {size, arm - size}}, 2.4);
        });
    }
}

// The keys are views of string literals, which last as long as the program, so none of them can
// dangle. The lambdas capture nothing, as they must to become plain function pointers.
const std::map<std::string_view, void (*)(Pen&)> SIGNS = {
    {"cross",
     [](Pen& p) {
         p.line({{-7, -7}, {7, 7}}, 3.4);
         p.line({{7, -7}, {-7, 7}}, 3.4);
     }},
    {"plus",
     [](Pen& p) {
         p.line({{-8, 0}, {8, 0}}, 3.8);
         p.line({{0, -8}, {0, 8}}, 3.8);
     }},
    {"minus",
     [](Pen& p) {
         p.line({{-6, 0}, {6, 0}}, 3.6);
     }},
    {"tick",
     [](Pen& p) {
         p.line({{-8, 0}, {-2.6, 6}, {8.4, -7}}, 3.8);
     }},
    {"right", [](Pen& p) { chevron(p, 0); }},
    {"down", [](Pen& p) { chevron(p, 0.25); }},
    {"left", [](Pen& p) { chevron(p, 0.5); }},
    {"up", [](Pen& p) { chevron(p, 0.75); }},
    {"find",
     [](Pen& p) {
         p.ring({-2, -2}, 6, 2.6);
         p.line({{2.6, 2.6}, {9, 9}}, 3.6);
     }},
    {"bookmark",
     [](Pen& p) {
         p.solid({{-6, -9}, {6, -9}, {6, 9}, {0, 3.6}, {-6, 9}});
     }},
    {"mission",
     [](Pen& p) {
         p.solid({{-1.8, -9}, {9, -5.6}, {-1.8, -1.2}});
         p.line({{-3, -10}, {-3, 9}}, 2.4);
         p.line({{-8, 9}, {2, 9}}, 2.4);
     }},
    {"settings", gear},
    {"maximize", [](Pen& p) { frameCorners(p, 8, 6); }},
    {"minimize",
     [](Pen& p) {
         // The corner lies inside at (3, -3) and its arms run outward, the reverse of
         // frameCorners.
         for (int i = 0; i < 4; ++i) p.canvas.at({0, 0}, 1, i / 4.0, [&] { p.line({{3, -9}, {3, -3}, {9, -3}}, 2.4); });
     }},
    {"warfront",
     [](Pen& p) {
         sword(p, 1);
         sword(p, -1);
     }},
    {"swords",
     [](Pen& p) {
         sword(p, 1);
         sword(p, -1);
     }},
    {"mail",
     [](Pen& p) {
         p.loop({{-10, -6.5}, {10, -6.5}, {10, 6.5}, {-10, 6.5}}, 2);
         p.line({{-9.4, -5.8}, {0, 1.4}, {9.4, -5.8}}, 2);
     }},
    {"battleLog",
     [](Pen& p) {
         p.loop({{-7, -9}, {3.5, -9}, {7, -5.5}, {7, 9}, {-7, 9}}, 2);
         for (double y : {-3.6, 0.4, 4.4}) p.line({{-3.6, y}, {3.6, y}}, 1.8);
     }},
    {"leaderboard",
     [](Pen& p) {
         p.bar(-9.5, 0, -3.8, 8);
         p.bar(-2.8, -7, 2.8, 8);
         p.bar(3.8, 2.6, 9.5, 8);
     }},
    {"alliance",
     [](Pen& p) {
         person(p, -6, -0.6, 0.8);
         person(p, 6, -0.6, 0.8);
         person(p, 0, 3.6, 1.05);
     }},
    {"scan",
     [](Pen& p) {
         p.dot({0, 0}, 2.4);
         // The arcs from 0.6 to 0.9 bend over the dot and those from 0.1 to 0.4 under it, which
         // leaves the left and right open.
         p.arc(5.6, 0.6, 0.9);
         p.arc(9.2, 0.6, 0.9);
         p.arc(5.6, 0.1, 0.4);
         p.arc(9.2, 0.1, 0.4);
     }},
    {"chat",
     [](Pen& p) {
         p.solid({{-9, -7}, {9, -7}, {9, 4}, {-1, 4}, {-6, 9}, {-6, 4}, {-9, 4}});
         // The value 0.0 is written as a double because the loop's list needs one type throughout.
         for (double x : {-4.6, 0.0, 4.6}) p.canvas.circle({x, -1.6}, 1.3).cut();
     }},
    {"windowFull",
     [](Pen& p) {
         p.loop({{-8, -7}, {8, -7}, {8, 7}, {-8, 7}}, 2.4);
     }},
    {"windowHalf",
     [](Pen& p) {
         p.loop({{-8, -7}, {8, -7}, {8, 7}, {-8, 7}}, 1.8);
         p.bar(-8, 0, 8, 7);
     }},
    {"windowMin", [](Pen& p) { p.bar(-8, 4, 8, 7.4); }},
    {"forbidden",
     [](Pen& p) {
         p.ring({0, 0}, 8, 2.6);
         p.line({{-5.4, -5.4}, {5.4, 5.4}}, 2.6);
     }},
    {"edit",
     [](Pen& p) {
         p.solid({{-9, 9}, {-7.4, 3}, {-3, 7.4}});
         p.solid({{-6.2, 1.8}, {3.4, -7.8}, {7.8, -3.4}, {-1.8, 6.2}});
         p.solid({{4.4, -8.8}, {6, -10}, {10, -6}, {8.8, -4.4}});
     }},
    {"target",
     [](Pen& p) {
         p.ring({0, 0}, 6, 2.2);
         p.dot({0, 0}, 2);
         for (int i = 0; i < 4; ++i) p.canvas.at({0, 0}, 1, i / 4.0, [&] { p.line({{4.6, 0}, {10, 0}}, 2.2); });
     }},
    {"reply", [](Pen& p) { arrowBack(p, 0.6); }},
    {"replyAll",
     [](Pen& p) {
         // Moved to the right by 3, the full arrow leaves room for the second, open head. That one
         // has the same height, from -9 to 5.
         arrowBack(p, 3);
         p.line({{-3.4, -9}, {-10, -2}, {-3.4, 5}}, 2.4);
     }},
    {"trash",
     [](Pen& p) {
         p.solid({{-6.4, -4}, {6.4, -4}, {5.2, 9.4}, {-5.2, 9.4}});
         p.line({{-8.4, -6.4}, {8.4, -6.4}}, 2.2);
         p.line({{-2.8, -7}, {-2.8, -9.2}, {2.8, -9.2}, {2.8, -7}}, 1.8);
         for (double x : {-2.4, 2.4}) p.canvas.box({x - 0.8, -1.6, 1.6, 8.4}).cut();
     }},
    {"info",
     [](Pen& p) {
         p.dot({0, -6}, 2.1);
         p.bar(-1.9, -2, 1.9, 8);
     }},
    {"play",
     [](Pen& p) {
         p.solid({{-5.4, -8.4}, {8.6, 0}, {-5.4, 8.4}});
     }},
    {"pause",
     [](Pen& p) {
         p.bar(-6.6, -8, -2, 8);
         p.bar(2, -8, 6.6, 8);
     }},
    {"queue",
     [](Pen& p) {
         for (double y : {-6.0, 0.0, 6.0}) {
             p.dot({-7.4, y}, 1.7);
             p.line({{-3.6, y}, {8.6, y}}, 2.4);
         }
     }},
    {"wrench",
     [](Pen& p) {
         p.line({{-7.6, 7.6}, {3, -3}}, 4.6);
         p.dot({4.6, -4.6}, 5.2);
         // Turned by an eighth of a circle against the clock, the cut box opens the head toward
         // the upper right, in line with the handle.
         p.canvas.at({4.6, -4.6}, 1, -0.125, [&] { p.canvas.box({0, -2.1, 9, 4.2}).cut(); });
         p.canvas.circle({-7, 7}, 1.2).cut();
     }},
    {"exclamation",
     [](Pen& p) {
         p.solid({{-2.4, -9}, {2.4, -9}, {1.5, 3}, {-1.5, 3}});
         p.dot({0, 7}, 2.2);
     }},
    {"question",
     [](Pen& p) {
         // Drawn on the canvas because the Pen's arc is fixed to the origin. It runs from the left
         // over the top and past a full turn to 1.12, ending near (3.1, -1.1), where the next line
         // takes over.
         p.canvas.arc({0, -4}, 4.2, 0.5, 1.12).stroke(3.2, p.shade);
         p.line({{3.2, -1.2}, {0, 1.2}, {0, 4}}, 3.2);
         p.dot({0, 8}, 2.1);
     }},
    {"crate",
     [](Pen& p) {
         p.loop({{0, -9}, {8.6, -4.6}, {8.6, 4.8}, {0, 9.2}, {-8.6, 4.8}, {-8.6, -4.6}}, 2);
         p.line({{-8.6, -4.6}, {0, -0.2}, {8.6, -4.6}}, 2);
         p.line({{0, -0.2}, {0, 9.2}}, 2);
     }},
    {"shield",
     [](Pen& p) {
         p.loop({{0, -9.4}, {8, -6.4}, {8, 0}, {5, 6}, {0, 9.4}, {-5, 6}, {-8, 0}, {-8, -6.4}}, 2.4);
     }},
    {"plates",
     [](Pen& p) {
         // Steps of 5 with half-heights of 5 put the top of one plate at the middle of the plate
         // above it.
         for (double y : {-4.0, 1.0, 6.0}) p.loop({{0, y - 5}, {9, y}, {0, y + 5}, {-9, y}}, 1.8);
     }},
    {"star",
     [](Pen& p) {
         std::vector<Point> points;
         // Even steps lie on the outer radius and odd ones on the inner. The offset of -0.25 makes
         // the first point (0, -10), so the star stands upright.
         for (int i = 0; i < 10; ++i) points.push_back(around(i / 10.0 - 0.25, i % 2 ? 4.2 : 10));
         p.solid(points);
     }},
};

}  // namespace

void drawSign(Canvas& canvas, std::string_view name, Point center, double size, Shade shade) {
    // An unknown name throws here, before anything is drawn.
    auto sign = SIGNS.find(name);
    if (sign == SIGNS.end()) throw std::invalid_argument("No such sign: " + std::string(name));
    // The pen gets the colour without the alpha, which goes to the layer instead. Signs such as
    // the cross overlap their own strokes, and a half-clear pen would show the crossing darker.
    Pen pen{canvas, {shade.color}};
    // Signs are 20 units wide, so a size of 30 gives a scale of 1.5.
    canvas.layer(shade.alpha, [&] { canvas.at(center, size / 20, 0, [&] { sign->second(pen); }); });
}

void drawRaisedSign(Canvas& canvas, std::string_view name, Point center, double size, std::uint32_t color) {
    // The shadow goes first and one pixel lower, so the sign covers all but its lower rim.
    drawSign(canvas, name, {center.x, center.y + 1}, size, {0x02060C, 0.7});
    drawSign(canvas, name, center, size, {color});
}
