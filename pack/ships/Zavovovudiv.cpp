/*
 * Builds seven hulls, from a fighter to a transport, in coordinates where x runs towards the bow,
 * y to the sides and z up. Small part builders add shapes to the Solid they are given, and each
 * hull function places those parts by fixed numbers, then sets `paint`. Materials link shape and
 * paint: the `mark` given to a material when it is made is what the painter later reads to choose
 * feathers, rings or neither. The table at the end hands out the hull functions by position.
 */
#include <cmath>
#include <numbers>

#include "pack/ships/Hulls.h"

// Zavovovudiv ships are grown, not built: crescent wings that reach forward, ringed shells, horns, light in the seams.
namespace {
using std::numbers::pi;

// Starts from what `plated` returns and overrides three fields, so plate settings go through
// `plated` while edges, metal and mark are set here.
Material grown(int rgb, double shine, double gloss, double plateSize, double plates, double edges, bool metal,
               int mark) {
    Material material = plated(rgb, shine, gloss, plateSize, plates);
    material.edges = float(edges);
    material.metal = metal;
    material.mark = mark;
    return material;
}

// The painter compares a mark with ==, so these are separate values, not bits to combine. A mark
// of 0 matches neither and leaves the colour alone.
constexpr int FEATHERED = 1, RINGED = 2;  // marks of materials for plumage()
const Material CHITIN = grown(0x534A78, 0.9, 30, 16, 0.35, 0.6, true, 0);
const Material FEATHERS = grown(0x2C2744, 0.8, 36, 12, 0.35, 0.6, true, FEATHERED);
const Material DARK = grown(0x19132A, 0.9, 50, 9, 0.15, 0.5, true, 0);
const Material HORN = grown(0xA07E58, 0.9, 30, 12, 0.35, 0.5, false, RINGED);
const Material FIRE = lamp(0xC96BFF, 2.3);
const Material SEAM = lamp(0xC96BFF, 1.35);

// A dark rim turned around the z axis with a glowing ball in it. The rim climbs to 0.12 r above z,
// then its last point drops back to z at a smaller radius, which makes an inner lip around the
// ball.
void eye(Solid& ship, double x, double y, double z, double size) {
    double r = size;
    ship.lathe({x, y, z - r * 0.5}, {0, 0, 1},
               {{0, r * 1.5}, {r * 0.5, r * 1.35}, {r * 0.62, r * 0.95}, {r * 0.5, r * 0.8}}, DARK, 16, 0.5);
    ship.ball({x, y, z - r * 0.1}, r * 0.85, FIRE, 12, 5, 0.45, 0);
}

// A pair of horns, one on each side, curved from `from` over `over` to `to`.
void claw(Solid& ship, Vec from, Vec over, Vec to, double thickness, const Material& material) {
    constexpr int COUNT = 10;
    std::vector<double> radii;
    std::vector<Vec> right, left;
    for (int i = 0; i < COUNT; ++i) {
        double t = double(i) / (COUNT - 1), rest = 1 - t;
        // A quadratic Bezier curve: `over` pulls the horn outwards but does not lie on it. For the
        // heavy fighter's (4, 4, 0), (12, 11, 0), (25, 5, -1) the curve passes (13.25, 7.75,
        // -0.25) at t = 0.5.
        Vec point = from * float(rest * rest) + over * float(2 * t * rest) + to * float(t * t);
        right.push_back(point);
        left.push_back({point.x, -point.y, point.z});
        // The factor 1 + 0.9 t offsets the taper near the root, so the horn keeps almost its full
        // thickness for the first fifth before it narrows. The floor of 0.04 keeps the tip from
        // shrinking to a zero radius.
        radii.push_back(thickness * std::max(std::pow(rest, 0.8) * (1 + 0.9 * t), 0.04));
    }
    ship.tube(right, radii, material, 10, 0.2, 0.55);
    ship.tube(left, radii, material, 10, 0.2, 0.55);
}

// A flying wing with tips that sweep forward. The seam along it glows, with eyes at the given shares of the way to the
// tip.
struct Crescent {
    // Callers fill these by position, so a new or moved field would silently reshape the ships.
    // `middle` and `tips` are x positions, `span` reaches from the centre line to one tip, and a
    // negative `droop` raises the tips.
    double span, middle, tips, chord, tipChord, thickness, droop, sweep = 2;
};
void crescent(Solid& ship, const Crescent& w, const Material& material, const std::vector<double>& eyes = {},
              double eyeSize = 2) {
    // With a sweep of 2 the wing leaves the body almost straight and bends forward late. The
    // fighter goes from x = -7 to 15 but is only at -1.5 halfway out.
    auto center = [&](double t) { return w.middle + (w.tips - w.middle) * std::pow(t, w.sweep); };
    auto chord = [&](double t) {
        // Both scaled terms fade to nothing at the tip, where the constant 0.3 keeps the last ring
        // from collapsing to a line. The fighter's root chord is 14.95 + 1 + 0.3 = 16.25. t must
        // not exceed 1, or the square root is undefined.
        return w.chord * 1.15 * std::sqrt(1 - t) * (1 - 0.2 * t) + w.tipChord * (1 - t) + 0.3;
    };
    auto thickness = [&](double t) { return w.thickness * std::pow(1 - t, 0.75) + 0.25; };
    auto height = [&](double t) { return -w.droop * std::pow(t, 1.6); };
    constexpr int ROWS = 16, SIDES = 16;
    std::vector<double> steps;
    // An exponent below 1 packs the rows closer towards the tip, where the outline curves most:
    // the first gap is about 0.087 and the last about 0.060. The first row stays at 0, so the two
    // wings meet on the centre line.
    for (int i = 0; i < ROWS; ++i) steps.push_back(std::pow(double(i) / (ROWS - 1), 0.9));

    bothSides([&](double s) {
        std::vector<Solid::Ring> rings;
        std::vector<Vec> light, rim;
        std::vector<double> rimRadii;
        for (int row = 0; row < ROWS; ++row) {
            double t = steps[row], y = s * w.span * t;
            Solid::Ring ring;
            for (int i = 0; i < SIDES; ++i) {
                double angle = i * 2 * pi / SIDES, rise = std::sin(angle);
                // The upper side swells to 1.25 and the underside only to 0.7, giving a domed back
                // and a flatter belly. The extra power of 0.25 applies to the size alone, so the
                // sign of `rise` survives.
                double bulge = rise * (rise > 0 ? 1.25 : 0.7) * std::pow(std::fabs(rise), 0.25);
                ring.push_back(
                    {center(t) + chord(t) * 0.5 * std::cos(angle), y, height(t) + thickness(t) * 0.5 * bulge});
            }
            rings.push_back(ring);
            // The seam skips the two rows at the root and the two at the tip. It lies at 0.62 of
            // the thickness because the skin there reaches about 0.60, so the light sits just
            // proud of it.
            if (row >= 2 && row < ROWS - 2) {
                light.push_back({center(t) - chord(t) * 0.12, y, height(t) + thickness(t) * 0.62});
            }
            // The horn rim follows the leading edge, just inside the half chord. Its points and
            // radii are pushed together, so the two lists stay the same length.
            if (row >= 1) {
                rim.push_back({center(t) + chord(t) * 0.47, y, height(t) + 0.1});
                rimRadii.push_back(w.thickness * 0.11 * (1 - t * 0.7));
            }
        }
        ship.stack(rings, material, 0.15);
        ship.tube(light, {std::max(0.05, w.thickness * 0.045)}, SEAM, 6, 0.2, 0.7);
        ship.tube(rim, rimRadii, HORN, 6, 0.2, 0.8);
        for (double t : eyes) {
            // The same offset of -0.12 chord as the seam puts the eyes on that line. They shrink
            // outwards: the corvette's size 2 at 0.45 becomes 2 * 0.83 = 1.66.
            eye(ship, center(t) - chord(t) * 0.12, s * w.span * t, height(t) + thickness(t) * 0.6,
                eyeSize * (1.1 - t * 0.6));
        }
    });
}

// An engine opening that faces aft, with x at the rear of its housing. The glow runs from just
// inside that end to 0.5 behind it, and the flame starts at 0.4 behind, within the glow.
void mouth(Solid& ship, double x, double y, double z, double width, double height) {
    double w = width, h = height;
    ship.oval({{x + w * 1.6, w * 0.9, z, h * 0.9, h * 0.9, y},
               {x + w * 0.3, w * 1.25, z, h * 1.35, h * 1.35, y},
               {x, w * 1.12, z, h * 1.2, h * 1.2, y}},
              FEATHERS, 14);
    ship.oval({{x + 0.2, w * 0.9, z, h * 0.85, h * 0.85, y}, {x - 0.5, w * 0.8, z, h * 0.75, h * 0.75, y}}, FIRE, 12);
    ship.flames.push_back({{x - 0.4, y, z}, std::max(w, h) * 3.36, (w + h) * 0.3, linear(0xC96BFF)});
}

double bellied(double t) {
    // Zero at both ends and fullest at about t = 0.33, so bodies are widest a third of the way
    // from the stern. t must stay within 0 to 1, since a negative sine has no real power of 0.75.
    return std::pow(std::sin(pi * std::pow(t, 0.62)), 0.75);
}

// The body, from stern to bow.
void shell(Solid& ship, double stern, double bow, double beam, double height, const Material& material,
           int count = 12) {
    std::vector<Solid::Oval> sections;
    for (int i = 0; i < count; ++i) {
        // The clamp affects only the size, while the sections still reach from stern to bow. It
        // leaves the stern blunt at about 0.38 of the beam and the bow at about 0.07. At least two
        // sections are needed, or the division is by zero.
        double t = double(i) / (count - 1), size = bellied(std::clamp(t, 0.02, 0.985));
        sections.push_back({stern + (bow - stern) * t, std::max(beam * size, 0.15), 0, std::max(height * size, 0.1),
                            std::max(height * size * 0.55, 0.1)});
    }
    ship.oval(sections, material, 20, 0.1);
}

// Plates over the back of a shell, each lapping over the next.
void scales(Solid& ship, double stern, double bow, double beam, double height, const Material& even,
            const Material& odd, int count) {
    struct Lip {
        double along, size;
    };
    // Each plate swells towards its rear edge, then tucks in to 0.97. The next one starts at size
    // 1 under the 1.12 lip, which gives the lapped look.
    static constexpr Lip LIPS[] = {{0, 1}, {0.35, 1.065}, {0.98, 1.12}, {1, 0.97}};
    for (int i = 0; i < count; ++i) {
        // Plates run from 0.62 of the length back to 0.06. With three of them the joints fall near
        // 0.43 and 0.25. Multiplying by 0.56 first keeps the division in floating point.
        double from = 0.62 - 0.56 * i / count, to = 0.62 - 0.56 * (i + 1) / count;
        std::vector<Solid::Oval> sections;
        for (auto [along, lip] : LIPS) {
            double t = from + (to - from) * along, size = bellied(t) * lip;
            // The underside factor of 0.4 stays below the shell's 0.55 even at the widest lip
            // (0.448), so given the same beam and height the plates show on the back and not under
            // the belly.
            sections.push_back({stern + (bow - stern) * t, beam * size, 0, height * size, height * size * 0.4});
        }
        ship.oval(sections, i % 2 ? even : odd, 20, 0.35);
    }
}

// Paints overlapping feathers on the wings and rings on the horns.
std::function<void(Spot&)> plumage(double width) {
    // The width is captured by value because the painter is called after this function has
    // returned.
    return [width = float(width)](Spot& spot) {
        int mark = spot.material.mark;
        if (mark == FEATHERED && spot.normal.z > 0.1f) {
            // Using the distance from the centre line mirrors the pattern on both wings, and the
            // share of x slants the rows. After the floor, u climbs from 0 to 1 across each
            // feather, also for negative x, and the first tenth is darkened as a gap.
            float u = (std::fabs(spot.place.y) + spot.place.x * 0.22f) / width;
            u -= std::floor(u);
            spot.color = spot.color * ((0.62f + 0.75f * u) * (u < 0.1f ? 0.45f : 1));
        }
        if (mark == RINGED) {
            // Rings repeat every width / 1.3 along x, about 2.6 for the heavy fighter's 3.4. This
            // applies to the wing rims too, as they share the horn material.
            float u = spot.place.x / width * 1.3f;
            u -= std::floor(u);
            spot.color = spot.color * (0.72f + 0.45f * u);
        }
    };
}

void fighter(Solid& ship) {
    crescent(ship, {19, -7, 15, 13, 1, 4, 3}, FEATHERS);
    shell(ship, -15, 13, 4.6, 4.6, CHITIN);
    scales(ship, -15, 13, 4.6, 4.6, CHITIN, FEATHERS, 3);
    eye(ship, 4.6, 0, 4.2, 1.5);
    mouth(ship, -14, 0, 0.4, 3, 1.7);
    ship.paint = {plumage(3)};
}

void heavyFighter(Solid& ship) {
    crescent(ship, {25, -9, 22, 16, 1, 5, 4}, FEATHERS);
    shell(ship, -19, 17, 6, 5.6, CHITIN);
    scales(ship, -19, 17, 6, 5.6, CHITIN, FEATHERS, 4);
    claw(ship, {4, 4, 0}, {12, 11, 0}, {25, 5, -1}, 1.9, HORN);
    eye(ship, 6, 0, 5, 1.8);
    bothSides([&](double s) { mouth(ship, -16, s * 5, 0.3, 3, 1.9); });
    ship.paint = {plumage(3.4)};
}

void corvette(Solid& ship) {
    crescent(ship, {32, -14, 31, 23, 1.4, 6.4, 5}, FEATHERS, {0.45}, 2);
    shell(ship, -31, 26, 8, 7.6, CHITIN, 14);
    scales(ship, -31, 26, 8, 7.6, CHITIN, FEATHERS, 5);
    claw(ship, {8, 5, -1}, {20, 15, -1}, {38, 6, -2}, 2.6, HORN);
    eye(ship, 9, 0, 6.9, 2.3);
    bothSides([&](double s) { mouth(ship, -26, s * 7.4, 0, 3.8, 2.4); });
    claw(ship, {-16, 2, 5}, {-30, 6, 14}, {-39, 9, 15}, 1.7, CHITIN);
    ship.paint = {plumage(4)};
}

void destroyer(Solid& ship) {
    crescent(ship, {44, -20, 39, 33, 2, 8, 7}, FEATHERS, {0.36, 0.6}, 2.4);
    shell(ship, -42, 34, 10, 10, CHITIN, 16);
    scales(ship, -42, 34, 10, 10, CHITIN, FEATHERS, 6);
    claw(ship, {6, 7, -1}, {24, 23, -1}, {49, 9, -3}, 3.4, HORN);
    eye(ship, 13, 0, 9, 2.8);
    eye(ship, 22, 0, 6.8, 1.8);
    bothSides([&](double s) { mouth(ship, -37, s * 10, -0.4, 4.8, 3); });
    mouth(ship, -42, 0, 1.4, 3.6, 2.6);
    claw(ship, {-22, 3, 7}, {-42, 9, 19}, {-54, 14, 20}, 2.2, CHITIN);
    ship.paint = {plumage(4.6)};
}

void battleship(Solid& ship) {
    crescent(ship, {60, -28, 46, 46, 2.4, 11, 10}, FEATHERS, {0.34, 0.55, 0.72}, 3);
    // A second, smaller wing with a negative droop, so its tips rise to z = 6 while the main pair
    // falls to -10.
    crescent(ship, {34, -30, 4, 30, 2, 9, -6, 1.6}, CHITIN, {0.6}, 3);
    shell(ship, -55, 44, 13.4, 13.4, CHITIN, 18);
    scales(ship, -55, 44, 13.4, 13.4, CHITIN, FEATHERS, 7);
    claw(ship, {6, 9, -1}, {32, 32, -1}, {62, 13, -4}, 4.6, HORN);
    eye(ship, 17, 0, 12.2, 3.6);
    eye(ship, 28, 0, 9.2, 2.4);
    bothSides([&](double s) {
        mouth(ship, -49, s * 13.6, -0.6, 6, 3.8);
        mouth(ship, -54, s * 4.8, 2, 3.8, 3);
    });
    claw(ship, {-30, 4, 9}, {-56, 12, 26}, {-70, 20, 27}, 3, CHITIN);
    ship.paint = {plumage(5.4)};
}

void dreadnought(Solid& ship) {
    crescent(ship, {80, -36, 56, 62, 3, 14, 13}, FEATHERS, {0.3, 0.46, 0.6, 0.72, 0.82}, 3.8);
    crescent(ship, {48, -40, 0, 44, 3, 12, -9, 1.6}, CHITIN, {0.45, 0.7}, 3.6);
    shell(ship, -72, 56, 17, 17.4, CHITIN, 20);
    scales(ship, -72, 56, 17, 17.4, CHITIN, FEATHERS, 9);
    claw(ship, {8, 12, -1}, {40, 44, -1}, {82, 17, -5}, 6.4, HORN);
    claw(ship, {22, 8, -1}, {52, 20, -1}, {84, 5, -4}, 3.6, HORN);
    eye(ship, 20, 0, 16, 4.6);
    eye(ship, 34, 0, 12.4, 3.2);
    eye(ship, 5, 0, 18.6, 3);
    bothSides([&](double s) {
        mouth(ship, -64, s * 18, -1, 7.6, 4.8);
        mouth(ship, -70, s * 6.6, 2, 5, 4);
    });
    claw(ship, {-40, 5, 13}, {-74, 15, 35}, {-92, 26, 37}, 4, CHITIN);
    claw(ship, {-48, 20, 2}, {-76, 34, 8}, {-96, 30, 8}, 3.2, CHITIN);
    ship.paint = {plumage(6.4)};
}

void transport(Solid& ship) {
    crescent(ship, {20, 22, 44, 15, 1.4, 5, 3}, FEATHERS);
    shell(ship, 10, 46, 7, 6.8, CHITIN);
    scales(ship, 10, 46, 7, 6.8, CHITIN, FEATHERS, 3);
    eye(ship, 33, 0, 5.6, 2);
    double radius = 11.6;
    for (double x : {8.0, -10.0, -27.0}) {
        // Sacks of cargo, with a seam of light around each.
        ship.ball({x, 0, -0.5}, radius, CHITIN, 22, 15, 0.74);
        ship.lathe({x, 0, -1.4}, {0, 0, 1}, {{-0.5, radius * 1.01}, {0.5, radius * 1.01}}, SEAM, 24, 0.5);
        ship.lathe({x, 0, radius * 0.5}, {0, 0, 1},
                   {{0, radius * 0.62}, {radius * 0.16, radius * 0.56}, {radius * 0.2, radius * 0.4}}, DARK, 18, 0.5);
        eye(ship, x, 0, radius * 0.72, 1.7);
        // Each sack is smaller than the one ahead. This must stay last in the loop, since the
        // seam, collar and eye above are sized from the same radius.
        radius -= 0.9;
    }
    claw(ship, {18, 5, 0}, {-4, 24, 2}, {-40, 12, 1}, 2.2, FEATHERS);
    mouth(ship, -39, 0, 0, 6.4, 3.4);
    // The stern pod overlaps the rear sack and reaches past the engine opening, closing the chain
    // of sacks.
    shell(ship, -42, -26, 8, 6.4, FEATHERS, 8);
    ship.paint = {plumage(4)};
}
}  // namespace

// The order must match the fields of HullBuilders; the functions share one signature, so a swap
// would compile and give the wrong ship.
const HullBuilders ZAVOVOVUDIV_HULLS{fighter, heavyFighter, corvette, destroyer, battleship, dreadnought, transport};
