/*
 * Computes shields, rings and symbols in code and returns them as named pictures. addBubble() and
 * addArc() hand addField() a function from a point around the sprite's origin to the light there.
 * Several calls on one Sprite build up one picture, which image() turns into the result. Bars and
 * small icons skip Sprite: fill() and drawn() write the pixels of an Image directly. A name that
 * ends in "^" and a number is one frame of an animation, so the phases are chosen to let the last
 * frame lead back to the first.
 */
#include "pack/world/Signs.h"

#include <cmath>
#include <numbers>

#include "pack/solid/Glow.h"
#include "pack/solid/Renderer.h"

namespace {
using std::numbers::pi;
// The cosine of 30 degrees, used together with 0.5, its sine: the battle is seen from 30 degrees
// above the ground. That is why circles on the ground appear half as high as wide in addArc() and
// selector().
constexpr double LIFTED = 0.8660254;
const Vec WHITE{1, 1, 1};

// Distance to the nearest edge in a grid of hexagonal cells of width 1.
double toCellEdge(double x, double y) {
    // The square root of 3. The centres of the cells form two grids of rectangles, 1 wide and HIGH
    // high, the second moved by half a rectangle both ways.
    constexpr double HIGH = 1.7320508;
    auto within = [&](double shift) {
        double px = x - shift, py = y - shift * HIGH;
        // The offset from the middle of the rectangle that contains the point, so it also works
        // for negative coordinates.
        return std::pair{px - std::floor(px) - 0.5, py - std::floor(py / HIGH) * HIGH - HIGH / 2};
    };
    auto [ax, ay] = within(0);
    auto [bx, by] = within(0.5);
    // The nearer of the two centres owns the point, which gives the hexagons without storing a
    // grid.
    bool first = ax * ax + ay * ay < bx * bx + by * by;
    double px = std::fabs(first ? ax : bx), py = std::fabs(first ? ay : by);
    // Gives 0.5 at a centre and 0 on an edge. For x = 0, y = HIGH / 2, the first grid gives the
    // offset (-0.5, 0) and the second (0, -HIGH / 2). The first is nearer, so the result is 0.5 -
    // 0.5 = 0.
    return 0.5 - std::max(px, px * 0.5 + py * HIGH / 2);
}

enum class Form { BALL, DOME };

// A protective bubble around the origin: a bright rim and faint cells. A dome stands on the ground.
void addBubble(Sprite& sprite, double radius, double high, Vec light, Form form, double pulse = 0) {
    // A ball shows both of its halves, while a dome loses the points below the ground.
    const bool ground = form == Form::DOME;
    addField(sprite, [&](double x, double y) {
        // The position is scaled to a ball of radius 1, and high squeezes only the vertical axis.
        // Pixels with square <= 0 miss the ball and must leave before the square root.
        double px = x / radius, py = y / (radius * high), square = 1 - px * px - py * py;
        if (square <= 0) return Vec{};
        // deep is 1 in the middle of the picture and 0 at the rim. The rim shines because its
        // light grows with the third power of 1 - deep.
        double deep = std::sqrt(square), sum = 0;
        for (double side : {1.0, -1.0}) {
            // The two points of the ball at this pixel: first the near one, then the far one.
            double up = -py * LIFTED + deep * side * 0.5, near = py * 0.5 + deep * side * LIFTED;
            if (ground && up < 0) continue;
            // The angle around the ball spans -11 to 11, thus 22 cells. It must be a whole number
            // of cells, or a seam would show where atan2() jumps from pi to -pi. The clamp keeps a
            // rounding error from making asin() return NaN.
            double line = toCellEdge(std::atan2(near, px) / pi * 11, std::asin(std::clamp(up, -1.0, 1.0)) * 7);
            // Only points closer than 1/13 to an edge get a line. The lines fade towards the
            // poles, where the cells are squeezed together.
            double cell = std::clamp(1 - line * 13, 0.0, 1.0) * (0.035 + 0.2 * pulse) * (1 - std::fabs(up) * 0.7);
            // A glow where the dome meets the ground, strongest at up = 0 and quickly lost above
            // it.
            double foot = ground ? std::exp(-up * 11) * 0.3 : 0;
            sum += (std::pow(1 - deep, 3) * (0.6 + 0.5 * pulse) + cell + foot + 0.003 + 0.035 * pulse) *
                   (side > 0 ? 1 : 0.22);
        }
        // Fades the light over the outermost pixels, so that the outline isn't jagged.
        return light * float(sum * std::min(1.0, square * radius / 3));
    });
}

// A ring in the plane of the battle, or an arc of it between two angles.
void addArc(Sprite& sprite, double radius, double width, Vec light, double from = 0, double to = 2 * pi) {
    addField(sprite, [&](double x, double y) {
        // Doubling y turns the flattened ring back into a circle, so way and angle are measured on
        // the ground and not on the screen.
        double way = std::hypot(x, y * 2), angle = std::atan2(y * 2, x);
        // Corrects for the perspective: the line is equally wide everywhere on the screen.
        double slope = way > 0 ? std::hypot(x, y * 4) / way : 1, away = (way - radius) / slope / width;
        // remainder() compares angles across the jump of atan2(). An arc around 7/4 pi meets
        // points with the angle -pi / 4: the difference of -2 pi becomes 0, so they count as its
        // middle.
        double middle = (from + to) / 2, half = (to - from) / 2,
               off = std::fabs(std::remainder(angle - middle, 2 * pi));
        // A full ring has half = pi and skips the soft ends, which would otherwise leave a dim
        // notch where both ends meet.
        double ends = half > 3.1 ? 1 : std::clamp((half - off) * radius / 2 + 0.5, 0.0, 1.0);
        return light * float(std::exp(-away * away) * ends);
    });
}

enum class Arrows { OUTWARD, INWARD };

// The mark under a selected ship: a fine ring, four bright arcs and four arrowheads. Those of enemies point inward.
Image selector(Vec light, Arrows arrows = Arrows::OUTWARD) {
    const bool hostile = arrows == Arrows::INWARD;
    Sprite sprite(164, 92, 82, 46);
    constexpr double RADIUS = 60;
    addArc(sprite, RADIUS, 5, light * 0.025f);
    addArc(sprite, RADIUS, 0.8, light * 0.4f);
    addArc(sprite, RADIUS * 0.9, 0.7, light * 0.1f);
    for (int i = 0; i < 4; ++i) {
        // The arcs are centred on the diagonals, at 45, 135, 225 and 315 degrees. This leaves gaps
        // on the axes, where the arrowheads go. Each arc is drawn twice: a narrow bright line and
        // a wide faint glow.
        double middle = i * pi / 2 + pi / 4, half = hostile ? 0.42 : 0.3;
        addArc(sprite, RADIUS, 1.2, light * 1.1f, middle - half, middle + half);
        addArc(sprite, RADIUS, 3.4, light * 0.07f, middle - half, middle + half);
        double angle = i * pi / 2, c = std::cos(angle), s = std::sin(angle);
        for (double side : {-1.0, 1.0}) {
            double tip = hostile ? RADIUS - 9 : RADIUS + 5, foot = hostile ? RADIUS - 1 : RADIUS + 13,
                   wide = 5.5 * side;
            addLine(sprite, c * tip, s * tip / 2, c * foot - s * wide, (s * foot + c * wide) / 2, 0.9, light * 1.1f);
        }
    }
    return sprite.image();
}

// Draws a tiny mark from text: one letter per pixel.
Image drawn(const std::vector<std::string>& rows, const std::map<char, int>& colors) {
    // The first row sets the width, so there must be at least one row, and no row may be shorter
    // than the first.
    Image image(int(rows[0].size()), int(rows.size()));
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            auto color = colors.find(rows[y][x]);
            // Characters without a colour, such as the spaces, leave their pixel untouched.
            if (color == colors.end()) continue;
            std::uint8_t* pixel = image.at(x, y);
            for (int i = 0; i < 3; ++i) pixel[i] = std::uint8_t(color->second >> (16 - 8 * i));
            pixel[3] = 255;
        }
    }
    return image;
}

// Fills a rectangle with a vertical gradient between two 0xRRGGBB colours. x1 and y1 are
// exclusive, and nothing is clipped here. It overwrites colour and alpha instead of blending, so
// later calls win.
void fill(Image& image, int x0, int y0, int x1, int y1, int top, int bottom, int alpha = 255) {
    for (int y = y0; y < y1; ++y) {
        for (int x = x0; x < x1; ++x) {
            std::uint8_t* pixel = image.at(x, y);
            for (int i = 0; i < 3; ++i) {
                int a = top >> (16 - 8 * i) & 255, b = bottom >> (16 - 8 * i) & 255;
                // The last row gets exactly the bottom colour. With y0 = 1, y1 = 6 and green going
                // from 240 to 154, row 3 gets 240 - 86 * 2 / 4 = 197. A single row takes the top
                // colour, as the division would be by zero.
                pixel[i] = std::uint8_t(y1 - y0 < 2 ? a : a + (b - a) * (y - y0) / (y1 - y0 - 1));
            }
            pixel[3] = std::uint8_t(alpha);
        }
    }
}
}  // namespace

Pack::Pictures drawShields() {
    Pack::Pictures pictures;
    constexpr int FRAMES = 10;
    for (int i = 0; i < FRAMES; ++i) {  // the client shows the first frame at rest, and plays all frames for a hit
        Sprite sprite(136, 136, 68, 68);
        // Rises from 0 in frame 0 to 1 in frame 5 and falls to 0.31 in frame 9, so a hit swells
        // and returns to the resting look.
        double pulse = std::sin(i * pi / FRAMES);
        addBubble(sprite, 64, 0.94, WHITE * float(0.4 + 0.6 * pulse), Form::BALL, pulse);
        pictures.push_back({"ShieldBubble^" + std::to_string(i), sprite.image()});
    }
    pictures.push_back({"Selector", selector(WHITE)});
    // Yellow is no people's colour: the Ziriraza's own marks are red.
    pictures.push_back({"EnemySelector", selector(linear(0xFFC41A) * 1.3f, Arrows::INWARD)});
    pictures.push_back({"BaseSelector", selector(WHITE)});
    for (int i = 0; i < 12; ++i) {  // rings that contract on the destination
        Sprite sprite(132, 76, 66, 38);
        for (int ring = 0; ring < 3; ++ring) {
            // The rings are a third of the way apart: frame 0 has the radii 56, 39.3 and 22.7. The
            // sine below makes a ring dark at both ends of its way, which hides its jump from the
            // centre back to the outside.
            double way = std::fmod(i / 12.0 + ring / 3.0, 1.0), radius = 50 * (1 - way) + 6;
            addArc(sprite, radius, 1.1, WHITE * float(1.1 * std::sin(way * pi)));
        }
        addArc(sprite, 56, 1, WHITE * 0.35f);
        addFlash(sprite, 0, 0, 4, WHITE * 2, 0.5);
        pictures.push_back({"Destinationicon^" + std::to_string(i), sprite.image()});
    }
    return pictures;
}

Pack::Pictures drawBaseShields() {
    struct Dome {
        const char* name;
        double radius;
    };
    Pack::Pictures pictures;
    for (auto [name, radius] :
         {Dome{"BuildingShieldSmall", 62}, Dome{"BuildingShieldMedium", 122}, Dome{"BuildingShieldLarge", 184}}) {
        // Leaves 4 pixels around the dome: the radius 62 gives a size of 132 with the origin at
        // 66.
        int size = int(radius) * 2 + 8;
        Sprite sprite(size, size, size / 2.0, size / 2.0);
        addBubble(sprite, radius, 0.92, WHITE * 1.3f, Form::DOME);
        pictures.push_back({name, sprite.image()});
    }
    return pictures;
}

Pack::Pictures drawSectorShields() {
    struct Bubble {
        const char* people;
        int color;
    };
    Pack::Pictures pictures;
    for (auto [people, color] :
         {Bubble{"VUR", 0x5AC8FF}, Bubble{"Zavovovudiv", 0xC070FF}, Bubble{"Ziriraza", 0xFF8A50}}) {
        for (int i = 0; i < 10; ++i) {
            // larger than the size that the client has for bases: their towers would stick out of such a shield
            Sprite sprite(348, 336, 174, 144);
            // One full wave in 10 frames, so the loop has no jump. The pulse stays between 0 and
            // 0.16, much calmer than a hit on a ship.
            addBubble(sprite, 168, 0.85, linear(color) * 1.1f, Form::BALL, 0.08 + 0.08 * std::sin(i * pi / 5));
            pictures.push_back({std::string("StarbaseShield") + people + "^" + std::to_string(i), sprite.image()});
        }
    }
    return pictures;
}

Pack::Pictures drawSigns() {
    Pack::Pictures pictures;
    for (int i = 0; i < 16; ++i) {  // crossed blades in a ring, for a battle that is being fought
        Sprite sprite(72, 72, 36, 36);
        // One full wave in 16 frames. It only moves the strength of the halo, between 0.06 and
        // 0.22; disc and ring stay steady.
        double beat = 0.5 + 0.5 * std::sin(i * pi / 8);
        Vec red = linear(0xFF4A30), pale = linear(0xFFE8D8);
        for (int y = 0; y < 72; ++y) {
            for (int x = 0; x < 72; ++x) {
                double way = std::hypot(x + 0.5 - 36, y + 0.5 - 36), inside = std::clamp(21.5 - way, 0.0, 1.0);
                double ring = std::exp(-std::pow((way - 21) / 1.1, 2)), halo = std::exp(-std::pow((way - 21) / 4.5, 2));
                // Only the disc covers what is behind it. Outside, alpha is 0 and the halo is
                // light alone.
                sprite.at(x, y).alpha = float(0.8 * inside);
                sprite.at(x, y).light = linear(0x3A0C0A) * float(inside * (1 - way / 40)) +
                                        red * float(ring * 1.3 + halo * (0.06 + 0.16 * beat));
            }
        }
        // The blades must come after the loop above, which assigns the light of each pixel and
        // would erase them. The sign of side mirrors the blade, its guard and its grip, and the
        // two blades cross at the origin.
        for (double side : {-1.0, 1.0}) {
            addLine(sprite, -9 * side, 9, 11 * side, -11, 1.1, pale * 1.5f);
            addLine(sprite, -11 * side, 4, -4 * side, 11, 1.1, linear(0xFFB040) * 1.4f);
            addLine(sprite, -9 * side, 9, -12.5 * side, 12.5, 1.4, linear(0xFFB040) * 1.2f);
        }
        pictures.push_back({"AttackIcon^" + std::to_string(i), sprite.image()});
    }
    struct Ring {
        const char* people;
        int color;
    };
    for (auto [people, color] : {Ring{"VUR", 0x6BD7FF}, Ring{"Zavovovudiv", 0xC96BFF}, Ring{"Ziriraza", 0xFF9A50}}) {
        pictures.push_back({std::string("Selector") + people, selector(linear(color) * 1.3f)});
    }
    return pictures;
}

Pack::Pictures drawBars() {
    // The client lays the coloured bar over its frame and stretches it from the left.
    constexpr int FRAME = 0x28506C, WELL = 0x040A12;
    // The two health pictures have the same size, and the green one leaves its outer pixels free
    // for the frame. The state bar has no such margin: it is 6 pixels smaller than its back in
    // both directions.
    Image healthBack(62, 7), health(62, 7), stateBack(66, 16), state(60, 10);
    fill(healthBack, 0, 0, 62, 7, FRAME, FRAME, 200);
    fill(healthBack, 1, 1, 61, 6, WELL, WELL, 230);
    fill(health, 1, 1, 61, 6, 0x8CF070, 0x2C9A20);
    fill(health, 1, 1, 61, 2, 0xD8FFC8, 0xD8FFC8);
    fill(stateBack, 0, 0, 66, 16, FRAME, FRAME, 220);
    fill(stateBack, 1, 1, 65, 15, WELL, 0x0A1826, 235);
    fill(state, 0, 0, 60, 10, 0x5CC4F0, 0x16608C);
    fill(state, 0, 0, 60, 1, 0xC8F0FF, 0xC8F0FF);
    Pack::Pictures pictures{
        {"HealthBar", healthBack}, {"HealthBarGreen", health}, {"StateBar", stateBack}, {"StateBarGreen", state}};

    struct Mark {
        const char* name;
        int color;
        std::vector<std::string> rows;
    };
    const Mark marks[] = {
        {"General_Attack",
         0xFF6A50,  // a broken blade
         {"              ", "          ##  ", "         ###  ", "        ###   ", "       ###    ", "      ##      ",
          "    #   #     ", "  ## ###      ", "  #####       ", "   ###        ", "  ## ##       ", " ##           ",
          "              ", "              "}},
        {"General_Defense",
         0x60B0FF,  // a cracked shield
         {"              ", "  ##### ####  ", "  ####  ####  ", "  ##### ####  ", "  #### #####  ", "  ####  ####  ",
          "  ##### ####  ", "   ###  ###   ", "    ## ###    ", "     # ##     ", "      #       ", "              ",
          "              ", "              "}},
        {"General_Slow",
         0xFFC040,  // engines held back
         {"              ", "     ##   ##  ", "    ##   ##   ", "   ##   ##    ", "  ##   ##     ", "   ##   ##    ",
          "    ##   ##   ", "     ##   ##  ", "              ", "              ", "              ", "              ",
          "              ", "              "}},
    };
    for (const Mark& mark : marks) {
        // the number of dots is the number of times that the effect was applied
        for (int count = 1; count <= 3; ++count) {
            // A copy, because the dots are written into the rows and the next count must start
            // without them.
            std::vector<std::string> rows = mark.rows;
            // The dots start in columns 2, 6 and 10 of row 12, which has to be blank in each mark.
            // A fourth would start at column 14, outside the icon.
            for (int i = 0; i < count; ++i) rows[12].replace(std::size_t(2 + i * 4), 2, "oo");
            Image icon(14, 14);
            fill(icon, 0, 0, 14, 14, 0x12202E, 0x081018, 225);
            icon.lay(drawn(rows, {{'#', mark.color}, {'o', 0xF0F8FF}}), 0, 0);
            pictures.push_back({mark.name + std::to_string(count), icon});
        }
    }
    Image tray(14, 14);
    fill(tray, 0, 0, 14, 14, 0x12202E, 0x081018, 160);
    pictures.push_back({"DebuffTray", tray});
    return pictures;
}
