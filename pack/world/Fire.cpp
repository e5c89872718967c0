/*
 * Paints fire, sparks, flashes and waves straight into sprites, pixel by pixel, without a solid
 * model. What stays the same through an animation, such as the puffs or tongues of a fire, is made
 * once; then a callback paints one frame for a given time. `animate` runs that callback and
 * appends the finished frames to a list, so one function can put several animations into the same
 * list. The order of calls within a callback matters: fire covers what is already in the sprite,
 * so sparks and flashes come after it.
 */
#include "pack/world/Fire.h"

#include <cmath>
#include <numbers>

#include "pack/core/Random.h"
#include "pack/solid/Glow.h"
#include "pack/solid/Renderer.h"

namespace {
using std::numbers::pi;

// The colour of glowing matter, from white hot (heat 1) to dark (0).
Vec glowing(double heat) {
    // Green and blue rise with higher powers than red, so cooling matter loses blue first and ends
    // deep red: heat 1 gives (1.9, 1.15, 0.75), heat 0.5 about (0.77, 0.18, 0.02). The lower bound
    // also keeps `pow` from a negative base.
    double h = std::clamp(heat, 0.0, 1.6);
    return Vec{std::pow(h, 1.3) * 1.9, std::pow(h, 2.7) * 1.15, std::pow(h, 5) * 0.75};
}

double clouds(Vec place) {
    return spotNoise(place) * 0.52 + spotNoise(place * 2.1f) * 0.28 + spotNoise(place * 4.3f) * 0.2;
}

struct Puff {
    double x, y;  // final position, in shares of the radius
    double size, delay;
};

// Spreads the puffs like the seeds of a sunflower: successive ones are about 137.5 degrees apart,
// and the square root fills the disc evenly. Outer puffs may start later, but the delay stays
// below 0.25, so `addFire` can divide by `1 - puff.delay`.
std::vector<Puff> makePuffs(const std::string& name, int count, double spread) {
    Random random(name);
    std::vector<Puff> puffs;
    for (int i = 0; i < count; ++i) {
        double angle = i * 2.399963 + random.real(-0.4, 0.4), way = spread * std::sqrt((i + 0.3) / count);
        puffs.push_back({std::cos(angle) * way, std::sin(angle) * way, random.real(0.17, 0.3),
                         random.real(0, 0.25) * way / spread});
    }
    return puffs;
}

// Balls of fire that burst, swell and turn into smoke. `time` runs from 0 to 1, `radius` is in pixels.
void addFire(Sprite& sprite, const std::vector<Puff>& puffs, double radius, double time, double smoke) {
    for (int y = 0; y < sprite.height(); ++y) {
        for (int x = 0; x < sprite.width(); ++x) {
            double px = (x + 0.5 - sprite.originX) / radius, py = (y + 0.5 - sprite.originY) / radius;
            if (px * px + py * py > 1.1) continue;
            // Two samples from distant parts of the noise shift the pixel independently in x and
            // y, which frays the round puffs. Time moves through the noise, so the folds churn.
            double bend = clouds(Vec{px * 2.6, py * 2.6 - time * 0.7, time * 1.6 + 9}) - 0.5;
            double turn = clouds(Vec{px * 2.6 + 40, py * 2.6, time * 1.6}) - 0.5;
            double qx = px + bend * 0.34, qy = py + turn * 0.34, density = 0, heat = 0;
            for (const Puff& puff : puffs) {
                // The puff's own clock: with a delay of 0.2, time 0.6 gives age 0.5. It stays
                // below 1 as long as `time` does, so the powers of `1 - age` never get a negative
                // base.
                double age = (time - puff.delay) / (1 - puff.delay);
                if (age <= 0) continue;
                double grown = 1 - std::pow(1 - age, 3), size = puff.size * (0.35 + 0.95 * grown);
                // The last two minus signs cancel: the centre of the puff rises, by 0.06 radii at
                // the end.
                double dx = qx - puff.x * grown, dy = qy - puff.y * grown - age * age * -0.06;
                double here = std::exp(-(dx * dx + dy * dy) / (size * size) * 1.6);
                density += here;
                // Heat dies with age but density does not, and so an old puff remains as dark
                // smoke.
                heat += here * std::pow(1 - age, 1.35);
            }
            if (density < 0.05) continue;
            double grain = clouds(Vec{qx * 6.5, qy * 6.5, time * 2.4});
            // Grain eats into the body, and more so with time. Density 0.6 and grain 0.5 give
            // about 0.45 at time 0.1, but 0 at time 0.9: the ball tears open.
            double body = std::clamp((density - 0.28) * 2.2 - (1 - grain) * (0.35 + time * 1.5), 0.0, 1.0);
            // Only the brightest parts are white, so that the folds stay visible.
            double even = heat / (0.55 + heat * 0.62);
            double hot = std::clamp(even * (0.35 + 1.25 * grain) - 0.1 - (1 - grain) * time * 0.8, 0.0, 1.5);
            // Smoke is lit from the upper left, as everything is.
            double shade = 0.5 + 1.3 * (clouds(Vec{(qx + 0.05) * 6.5, (qy + 0.05) * 6.5, time * 2.4}) - grain) -
                           px * 0.25 - py * 0.25;
            double alpha = body * smoke * std::pow(1 - time, 0.55);
            auto& pixel = sprite.at(x, y);
            // Smoke hides what is beneath it in proportion to `alpha`. The glow is added without
            // that factor and so shines even where the body is thin.
            pixel.light = pixel.light * float(1 - alpha) +
                          Vec{0.075, 0.062, 0.058} * float(std::max(0.15, shade) * alpha * 1.6) +
                          glowing(hot) * float(std::min(1.0, density * 1.6));
            pixel.alpha = float(pixel.alpha * (1 - alpha) + alpha);
        }
    }
}

// Splinters that fly apart and leave streaks of light.
void addSparks(Sprite& sprite, const std::string& name, int count, double radius, double time, Vec light,
               double width) {
    Random random(name);
    for (int i = 0; i < count; ++i) {
        // All three numbers are drawn before the lifetime is tested. A dead spark thus uses up as
        // many as a living one, and those after it keep their paths from frame to frame.
        double angle = random.real(0, 2 * pi), speed = random.real(0.45, 1), life = random.real(0.45, 0.95);
        if (time > life) continue;
        double way = (1 - std::pow(1 - time, 2.2)) * speed * radius,
               tail = std::max(0.0, way - radius * 0.16 * (1 - time));
        double strength = std::pow(1 - time / life, 0.8);
        double c = std::cos(angle), s = std::sin(angle);
        addLine(sprite, c * tail, s * tail, c * way, s * way, width * (0.6 + 0.6 * strength), light * float(strength),
                0.1, 1);
    }
}

// Appends `frames` pictures called `name^0`, `name^1` and so on. The list gets its full length
// before anything is painted and a frame fills only its own slot, so `draw` must not rely on
// another frame being done. It gets the middle of the frame's time span: for 10 frames 0.05 to
// 0.95, never 0 or 1.
template <class Draw>
void animate(Pack::Pictures& pictures, const std::string& name, int width, int height, int frames, Draw draw) {
    std::size_t first = pictures.size();
    pictures.resize(first + frames);
    sideBySide(frames, [&](int i) {
        Sprite sprite(width, height, width / 2.0, height / 2.0);
        draw(sprite, (i + 0.5) / frames, i);
        pictures[first + i] = {name + "^" + std::to_string(i), sprite.image()};
    });
}
}  // namespace

Pack::Pictures drawExplosion(const std::string& name, int size, int frames) {
    Pack::Pictures pictures;
    auto puffs = makePuffs(name, 19, 0.5);
    // Two pixels stay free at the border. `size` has to be more than 4, as `addFire` divides by
    // this radius.
    double radius = size / 2.0 - 2;
    animate(pictures, name, size, size, frames, [&](Sprite& sprite, double time, int) {
        addFire(sprite, puffs, radius, time, 0.85);
        addSparks(sprite, name + " sparks", size / 5, radius * 0.96, time, {2.2, 1.25, 0.5}, size > 200 ? 1.1 : 0.8);
        if (time < 0.35) {
            double flash = std::pow(1 - time / 0.35, 1.6);
            addFlash(sprite, 0, 0, radius * (0.16 + 0.2 * time), Vec{7, 5.2, 3.6} * float(flash));
            for (int i = 0; i < 8; ++i) {
                double angle = i * pi / 4 + 0.3, way = radius * (i % 2 ? 0.5 : 0.9) * (0.5 + time);
                addLine(sprite, 0, 0, std::cos(angle) * way, std::sin(angle) * way, radius * 0.014 + 0.5,
                        Vec{2.4, 1.7, 1} * float(flash), 1, 0);
            }
        }
    });
    return pictures;
}

Pack::Pictures drawShockWave() {
    constexpr int SIZE = 300;
    Pack::Pictures pictures;
    animate(pictures, "ShockWave", SIZE, SIZE, 18, [&](Sprite& sprite, double time, int) {
        double radius = (1 - std::pow(1 - time, 2)) * (SIZE / 2 - 8), fade = std::pow(1 - time, 1.3);
        addField(sprite, [&](double x, double y) {
            double way = std::hypot(x, y), ahead = way - radius, angle = std::atan2(y, x);
            if (ahead > 9 || way < 1) return Vec{};
            double edge = ahead > 0 ? std::exp(-ahead * ahead / 5) : std::exp(ahead / (3.5 + radius * 0.05));
            // The noise is read along a circle and not by the angle itself, which would leave a
            // seam where `atan2` jumps from pi to -pi.
            double torn = 0.3 + 1.2 * spotNoise(Vec{std::cos(angle) * 4, std::sin(angle) * 4, time * 2});
            return Vec{0.55, 0.75, 1.1} * float(edge * fade * torn * 1.2);
        });
    });
    return pictures;
}

Pack::Pictures drawShipDamage() {
    // Tongues of fire that rise into smoke; the last frame leads back to the first.
    constexpr int SIZE = 72, FRAMES = 18;
    struct Tongue {
        double x, phase, size;
    };
    std::vector<Tongue> tongues;
    Random random("ship damage");
    for (int i = 0; i < 9; ++i) tongues.push_back({random.real(-0.18, 0.18), i / 9.0, random.real(0.16, 0.25)});
    Pack::Pictures pictures;
    animate(pictures, "EXPshipdamage", SIZE, SIZE, FRAMES, [&](Sprite& sprite, double, int frame) {
        double cycle = double(frame) / FRAMES;
        for (int y = 0; y < SIZE; ++y) {
            for (int x = 0; x < SIZE; ++x) {
                double px = (x + 0.5 - SIZE / 2.0) / SIZE * 2, py = (y + 0.5 - SIZE / 2.0) / SIZE * 2, alpha = 0;
                Vec light;
                for (const Tongue& tongue : tongues) {
                    // The tongues are evenly out of step, and one that has burnt out starts again:
                    // phase 8/9 at half the cycle gives 1.39, so age 0.39.
                    double age = std::fmod(cycle + tongue.phase, 1.0), grown = tongue.size * (0.5 + 1.3 * age);
                    double dx = px - tongue.x * (1 + age) - 0.14 * age, dy = py + age * 0.78 - 0.2;
                    double grain = clouds(Vec{dx * 5 + tongue.phase * 50, dy * 5, tongue.phase * 9});
                    double here = std::exp(-(dx * dx + dy * dy) / (grown * grown)) * (0.35 + grain * 1.1);
                    // The cover is 0 both at birth and at the end of a life, so the smoke does not
                    // jump when the age wraps round.
                    double body = std::clamp(here * 1.4 - 0.3, 0.0, 1.0) * std::sin(std::min(1.0, age * 3) * pi / 2) *
                                  (1 - age) * 0.75;
                    alpha += body * (1 - alpha);
                    light += glowing(std::clamp(here * 1.15 - 0.15, 0.0, 1.2) * std::pow(1 - age, 3.2)) * 0.8f;
                    light += Vec{0.05, 0.046, 0.045} * float(body * (0.7 + grain));
                }
                sprite.at(x, y) = {light, float(std::min(1.0, alpha))};
            }
        }
    });
    return pictures;
}

Pack::Pictures drawHits() {
    // The client draws these at a sixth to a half of their size.
    Pack::Pictures pictures;
    constexpr int SIZE = 200;
    constexpr double RADIUS = SIZE / 2.0 - 4;
    animate(pictures, "Hit", SIZE, SIZE, 10, [&](Sprite& sprite, double time, int) {
        double fade = std::pow(1 - time, 1.5);
        addFlash(sprite, 0, 0, RADIUS * (0.12 + 0.1 * time), Vec{9, 6, 3} * float(fade));
        addSparks(sprite, "hit", 34, RADIUS, time, {3, 1.9, 0.8}, 2.4);
    });
    animate(pictures, "EXPlaserdamage", SIZE, SIZE, 10, [&](Sprite& sprite, double time, int) {
        double fade = std::pow(1 - time, 1.4);
        addFlash(sprite, 0, 0, RADIUS * (0.12 + 0.12 * time), Vec{4, 5.5, 9} * float(fade));
        for (int i = 0; i < 5; ++i) {
            double angle = i * 2 * pi / 5 + 0.4, way = RADIUS * (0.35 + 0.6 * time);
            // The last argument changes with every second of the 10 frames, as `int(time * 5)`
            // runs 0, 0, 1, 1 up to 4, 4.
            addBolt(sprite, 0, 0, std::cos(angle) * way, std::sin(angle) * way, 2, Vec{0.7, 1.2, 2} * float(fade), 0.2,
                    "laser " + std::to_string(i) + std::to_string(int(time * 5)));
        }
    });
    auto puffs = makePuffs("missile hit", 12, 0.46);
    animate(pictures, "Explosion_MissileHit", SIZE, SIZE, 16, [&](Sprite& sprite, double time, int) {
        addFire(sprite, puffs, RADIUS, time, 0.75);
        addSparks(sprite, "missile hit", 22, RADIUS, time, {2.2, 1.3, 0.5}, 2);
        if (time < 0.3) addFlash(sprite, 0, 0, RADIUS * 0.2, Vec{7, 5.2, 3.6} * float(1 - time / 0.3));
    });
    // White: the client tints it in the shield's colour.
    animate(pictures, "ShieldHit", SIZE, SIZE, 12, [&](Sprite& sprite, double time, int) {
        double reach = RADIUS * (0.25 + 0.75 * time), fade = std::pow(1 - time, 1.2);
        addField(sprite, [&](double x, double y) {
            double way = std::hypot(x, y);
            if (way > RADIUS) return Vec{};
            // Hexagonal cells light up as the wave passes.
            double u = x / 15, v = (x * 0.5 + y * 0.8660254) / 15, w = v - u;
            // u, v and w count cells along three axes 60 degrees apart. The distance to the
            // nearest whole number is 0.5 at most, on the border of a cell. The fourth power below
            // leaves little but these borders: 0.5 gives 1, while 0.25 gives 0.06.
            double cell =
                std::max({std::fabs(u - std::round(u)), std::fabs(v - std::round(v)), std::fabs(w - std::round(w))});
            double wave = std::exp(-std::pow((way - reach) / 17, 2)),
                   inner = std::exp(-way / (RADIUS * 0.3)) * (1 - time);
            double light = wave * (0.25 + 1.5 * std::pow(cell * 2, 4)) + inner * 1.3;
            return Vec{1, 1, 1} * float(light * fade * std::min(1.0, (RADIUS - way) / 12));
        });
    });
    animate(pictures, "Flare", 420, 140, 14, [&](Sprite& sprite, double time, int) {
        double strength = std::sin(std::min(1.0, time * 5) * pi / 2) * std::pow(1 - time, 1.5);
        addField(sprite, [&](double x, double y) {
            double streak = std::exp(-std::fabs(x) / (70 * strength + 8)) * std::exp(-y * y / 7);
            // `edge` is 1 up to 156 pixels from the middle and 0 from 206 on, so the glow ends
            // before the picture does, at 210.
            double wide = std::exp(-std::fabs(x) / 40) * std::exp(-y * y / 160),
                   edge = std::clamp((206 - std::fabs(x)) / 50, 0.0, 1.0);
            return (Vec{0.6, 0.95, 1.7} * float(streak * 1.6) + Vec{0.3, 0.4, 0.7} * float(wide)) *
                   float(strength * edge);
        });
        addFlash(sprite, 0, 0, 13, Vec{5, 6, 8} * float(strength));
    });
    return pictures;
}
