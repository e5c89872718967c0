/*
 * Paints a swarm of rocks into one picture whose background stays uncovered. A generator seeded
 * with the name shapes each rock; `draw` renders it into a small square picture of its own by
 * marching rays through a noise field, and `asteroids` dims that picture and lays it on the large
 * one. One generator runs through the whole belt, so an extra draw anywhere shifts the numbers of
 * all later rocks.
 */
#include "pack/sky/Asteroids.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sky {

namespace {

const Vector SUN = Vector{-0.62f, 0.55f, 0.56f}.unit();

// A dented ball. The distance of its surface from the middle depends on the direction alone.
class Rock {
public:
    explicit Rock(Random& random) {
        auto number = [&](double low, double high) { return static_cast<float>(random.real(low, high)); };
        _shift = {number(-300, 300), number(-300, 300), number(-300, 300)};
        _stretch = {number(0.7, 1.35), number(0.7, 1.35), number(0.7, 1.35)};
        for (Dent& dent : _dents) {
            // The viewer looks along -z, so this range of z turns the dents towards the visible
            // side.
            dent.middle = Vector{number(-1, 1), number(-1, 1), number(-0.2, 1)}.unit();
            dent.size = number(0.18, 0.55);
        }
    }

    float surface(Vector direction) const {
        float radius = 0.42f + 0.50f * noise(direction * 1.3f + _shift) + 0.20f * noise(direction * 3.1f + _shift) +
                       0.07f * noise(direction * 8 + _shift);
        for (const Dent& dent : _dents) {
            float distance = (direction - dent.middle).length() / dent.size;
            if (distance < 1) radius -= (1 - distance * distance) * dent.size * 0.15f;
        }
        return radius;
    }

    // Distance to the surface: negative inside the rock.
    float outside(Vector point) const {
        // A large `_stretch` makes the rock thin along that axis. Measured in stretched space, the
        // result only approximates a distance.
        Vector shaped = point * _stretch;
        float distance = shaped.length();
        return distance - surface(shaped * (1 / std::max(distance, 1e-4f)));
    }

    Light draw(float across, Vector tint) const {
        // One unit of rock space is across / 2 pixels. For across = 60 the side is 90 + 2 = 92
        // pixels, or about 1.53 units each way from the middle.
        int side = static_cast<int>(std::ceil(across * 1.5f)) + 2;
        Light light(side, side);
        constexpr int SAMPLES = 3;
        constexpr float SHARE = 1.0f / (SAMPLES * SAMPLES);
        float scale = 2 / across;
        for (int y = 0; y < side * SAMPLES; ++y) {
            for (int x = 0; x < side * SAMPLES; ++x) {
                auto place = [&](int at) {
                    return ((static_cast<float>(at) + 0.5f) / SAMPLES - static_cast<float>(side) / 2) * scale;
                };
                Vector point{place(x), -place(y), 1.6f};
                float gap = outside(point);
                // Moves by about half the gap, since `outside` can overstate the distance and a
                // full step could jump through a thin part.
                for (int step = 0; step < 40 && gap > 0.004f && point.z > -0.8f; ++step) {
                    point.z -= gap * 0.55f;
                    gap = outside(point);
                }
                // Looser than the limit in the loop, so that rays which ran out of steps just
                // short of the surface still count as hits.
                if (gap > 0.012f) continue;
                constexpr float NEAR = 0.02f;
                Vector normal =
                    Vector{outside(point + Vector{NEAR, 0, 0}) - gap, outside(point + Vector{0, NEAR, 0}) - gap,
                           outside(point + Vector{0, 0, NEAR}) - gap}
                        .unit();
                float lit = std::max(normal.dot(SUN), 0.0f);
                for (int step = 1; step < 7 && lit > 0; ++step) {
                    // Six probes towards the sun, up to 0.42 units away. Each one inside the rock
                    // dims the light, down to 0.6^6, about 5 percent.
                    if (outside(point + SUN * (0.07f * static_cast<float>(step))) < 0) lit *= 0.6f;
                }
                float grain = 0.72f + 0.55f * noise(point * 9 + _shift);
                float edge = std::pow(1 - std::max(normal.z, 0.0f), 3.0f);
                Vector pixel = tint * (grain * (lit * 1.5f + 0.035f)) + Vector{0.05f, 0.09f, 0.16f} * (edge * 0.35f);
                std::size_t i = light.index(x / SAMPLES, y / SAMPLES);
                // Samples that miss add neither light nor cover, which smooths the outline and
                // keeps the colours premultiplied.
                light.pixels[i] = light.pixels[i] + pixel * SHARE;
                light.cover[i] += SHARE;
            }
        }
        return light;
    }

private:
    struct Dent {
        Vector middle;
        float size;
    };
    Vector _shift;
    Vector _stretch;
    Dent _dents[6];
};

}  // namespace

Light asteroids(std::string_view name, int width, int height, const Belt& belt) {
    Random random(name);
    Light light(width, height);
    double bow = random.real(0.6, 1.2);
    double lean = random.real(-0.25, 0.25);
    for (int i = 0; i < belt.count; ++i) {
        // Small rocks first, so that the large ones lie in front.
        double rank = double(i) / belt.count;
        // The power keeps large rocks rare: with sizes 6 to 60, the middle rank of 0.5 gives only
        // about 10.8 pixels.
        float across = belt.smallest + (belt.largest - belt.smallest) * static_cast<float>(std::pow(rank, 3.5));
        double along = std::clamp(0.5 + random.normal() * 0.21, 0.02, 0.98);
        double beside = random.normal() * 0.11 + std::sin(along * std::numbers::pi * bow) * 0.22 + (along - 0.5) * lean;
        Light rock = Rock(random).draw(across, colour(belt.colour));
        float dim =
            belt.brightness * (0.45f + 0.55f * static_cast<float>(rank)) * static_cast<float>(random.real(0.8, 1.1));
        // Only the colours are dimmed. The cover stays, so a dark rock still hides what lies
        // behind it.
        for (Vector& pixel : rock.pixels) pixel = pixel * dim;
        int x = static_cast<int>(along * width) - rock.width / 2;
        int y = static_cast<int>((0.36 + beside) * height) - rock.height / 2;
        // The picture must exceed the rock by at least 4 pixels in both directions, or the bounds
        // of `std::clamp` would cross.
        light.lay(rock, std::clamp(x, 2, width - rock.width - 2), std::clamp(y, 2, height - rock.height - 2));
    }
    return light;
}

}  // namespace sky
