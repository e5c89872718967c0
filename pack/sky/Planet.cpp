/*
 * Paints a planet or a star on an uncovered background. `planet` hands a sun over to `sun`; for
 * other kinds it draws the far half of a ring, the disc with its air, and then the near half, each
 * over what is already there. For each pixel of the disc it builds a normal as seen by the viewer
 * and asks `Surface` for the light, which turns that normal into the planet's own tilted frame to
 * look up noise. Lengths are in radii of the planet, with y upwards wherever light is computed.
 */
#include "pack/sky/Planet.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace sky {

namespace {

const Vector LIGHT = Vector{-0.76f, 0.46f, 0.36f}.unit();  // x to the right, y up, z to the viewer

float clamp(float value, float low = 0, float high = 1) {
    return std::clamp(value, low, high);
}

float smooth(float low, float high, float value) {
    // With `low` above `high` the curve falls instead of rising: smooth(0.455, 0.44, x) is 1 up to
    // 0.44 and 0 from 0.455. The two must differ.
    float t = clamp((value - low) / (high - low));
    return t * t * (3 - 2 * t);
}

Vector mix(Vector a, Vector b, float share) {
    return a * (1 - share) + b * share;
}

// Craters of one size: negative inside, positive on the rim. Each unit cube of space holds at most one.
float craters(Vector point) {
    int cx = static_cast<int>(std::floor(point.x));
    int cy = static_cast<int>(std::floor(point.y));
    int cz = static_cast<int>(std::floor(point.z));
    float height = 0;
    // A crater's radius is at most 0.58 and it acts up to 1.6 radii, about 0.93, so the
    // neighbouring cubes are enough.
    for (int z = cz - 1; z <= cz + 1; ++z) {
        for (int y = cy - 1; y <= cy + 1; ++y) {
            for (int x = cx - 1; x <= cx + 1; ++x) {
                // The offset of 71 separates the size from the hashes that place the centre. Sizes
                // from 0.45 to 1 give radii from 0.25 to 0.58.
                float size = hash(x, y, z + 71);
                if (size < 0.45f) continue;
                Vector centre{static_cast<float>(x) + hash(x, y, z), static_cast<float>(y) + hash(x + 19, y, z),
                              static_cast<float>(z) + hash(x, y + 23, z)};
                float distance = (point - centre).length() / (0.25f + 0.6f * (size - 0.45f));
                if (distance > 1.6f) continue;
                float bowl = distance < 1 ? (distance * distance - 1) : 0;
                float rim = std::exp(-(distance - 1) * (distance - 1) * 18);
                // Cutting the bowl at -0.75 gives a flat floor within half the radius. Overlapping
                // craters add up.
                height += (std::max(bowl, -0.75f) + 0.45f * rim) * (0.4f + size * 0.6f);
            }
        }
    }
    return height;
}

// Computes the light of the solid, liquid or cloudy disc for one direction at a time. It keeps a
// reference to the `World`, which must outlive it. `ground` needs at least two colours, since
// `ramp` blends between neighbours.
class Surface {
public:
    Surface(Random& random, const World& world) : _world(world) {
        for (int rgb : world.ground) _ramp.push_back(colour(rgb));
        auto place = [&] { return static_cast<float>(random.real(-400, 400)); };
        _shift = {place(), place(), place()};
        _cloudShift = {place(), place(), place()};
        float tilt = static_cast<float>(random.real(0.15, 0.5));
        _cos = std::cos(tilt);
        _sin = std::sin(tilt);
        // Must follow `_cos` and `_sin`, which `turned` reads. It is the sun in the planet's
        // frame, for steps along the ground.
        _sun = turned(LIGHT);
    }

    // Rotates a direction by the tilt of the planet's axis.
    Vector turned(Vector v) const { return {v.x * _cos + v.y * _sin, -v.x * _sin + v.y * _cos, v.z}; }

    float height(Vector at, int octaves) const {
        if (_world.kind == World::ROCK) {
            float rough = layeredNoise(at * 2.4f + _shift, octaves - 1, 0.55f);
            // Three sizes of crater, the smaller ones shallower, over rough ground.
            float pits = craters(at * 2.1f + _shift) * 0.5f + craters(at * 4.7f + _shift) * 0.32f +
                         craters(at * 10.3f + _shift) * 0.17f;
            return rough * 0.55f + 0.22f + pits * 0.30f;
        }
        float bend = layeredNoise(at * 1.3f + _shift, 3, 0.5f) - 0.5f;
        float turn = layeredNoise(at * 1.3f - _shift, 3, 0.5f) - 0.5f;
        // Noise shifts the place where the next noise is read, which turns round blobs into
        // winding coasts. The negative `_shift` gives `turn` a different part of the noise from
        // `bend`.
        Vector bent = at * 2.1f + _shift + Vector{bend, turn, -bend} * 1.0f;
        float value = layeredNoise(bent, octaves, 0.56f);
        if (_world.kind == World::SEA || _world.kind == World::GAS) return value;
        // Worlds without seas have mountain chains.
        float ridge = 1 - std::abs(layeredNoise(bent * 1.7f, octaves - 2, 0.5f) * 2 - 1) * 2.2f;
        return value * 0.8f + 0.14f * std::max(ridge, 0.0f);
    }

    Vector ramp(float place) const {
        // Stopping just short of 1 keeps step + 1 inside the ramp. With five colours, a place of
        // 0.6 becomes 2.4: step 2, blended with about 35 percent of colour 3.
        place = clamp(place, 0, 0.9999f) * static_cast<float>(_ramp.size() - 1);
        int step = static_cast<int>(place);
        return mix(_ramp[step], _ramp[step + 1], smooth(0, 1, place - static_cast<float>(step)));
    }

    Vector bands(Vector at) const {
        // Eddies are stretched along the bands, and one great storm bends them.
        Vector eye = turned(Vector{0.12f, -0.30f, 0.94f}).unit();
        Vector off = at - eye;
        // The larger factor for y makes the storm a little over twice as wide as it is tall.
        float storm = std::exp(-(off.x * off.x * 22 + off.y * off.y * 120 + off.z * off.z * 22));
        float drift = layeredNoise(at * Vector{1.5f, 4, 1.5f} + _shift, 4, 0.5f) - 0.5f;
        Vector stream =
            at * Vector{2.2f, 9, 2.2f} + _cloudShift + Vector{drift * 5, drift * 1.5f, drift * 5} + off * (storm * 6);
        float eddies = layeredNoise(stream, 7, 0.6f) - 0.5f;
        float latitude = at.y + eddies * 0.075f + drift * 0.10f;
        // Two of the coordinates are fixed, so the colour depends on latitude alone; the eddies
        // and the drift added to it make the bands wavy.
        float wide = noise({latitude * 5.5f + _shift.x, 0.5f, 0.5f});
        float narrow = noise({latitude * 19 + _shift.y, 0.5f, 0.5f});
        return ramp(wide * 0.72f + narrow * 0.30f + eddies * 0.45f - 0.02f + storm * 0.35f);
    }

    float clouds(Vector at, int octaves) const {
        float bend = layeredNoise(at * Vector{1.2f, 2.2f, 1.2f} + _cloudShift, 4, 0.5f) - 0.5f;
        float value =
            layeredNoise(at * Vector{2.2f, 3.4f, 2.2f} + _cloudShift + Vector{bend, bend, bend} * 2.4f, octaves, 0.56f);
        // More clouds lower the threshold: with `_world.clouds` at 1 it is 0.46, and a value of
        // 0.55 gives a cover of about 0.5.
        return clamp((value - (0.62f - 0.16f * _world.clouds)) * 5.5f);
    }

    // The light that the surface sends towards the viewer.
    Vector at(Vector normal) const {
        Vector at = turned(normal);
        float toSun = normal.dot(LIGHT);
        // The air scatters some light beyond the line between day and night.
        float dusk = 0.02f + 0.10f * _world.airStrength;
        // A soft form of max(toSun, 0). With `airStrength` 1, `dusk` is 0.12, so the line between
        // day and night still gets 0.06 before the power. The root exceeds -toSun, which keeps the
        // base of the power positive.
        float day = std::pow(0.5f * (toSun + std::sqrt(toSun * toSun + dusk * dusk)), 1.15f) * 1.12f;
        Vector air = colour(_world.air);
        // Returns before the ground, so water, snow, city lights and the cloud layer don't apply
        // to gas.
        if (_world.kind == World::GAS) return bands(at) * (day * 1.12f);

        float high = height(at, 8);
        // Heights from 0.30 to 0.72 fill the whole ramp.
        float place = clamp((high - 0.30f) / 0.42f);
        float water = _world.kind == World::SEA ? smooth(0.455f, 0.44f, place) : 0;
        Vector ground = ramp(place);
        float relief = _world.kind == World::ROCK ? 9.0f : 14.0f;
        float slope = 0;
        // Skips a second costly height where the relief couldn't be seen.
        if (day > 0.003f && water < 1)
            slope = clamp((high - height(at + _sun * 0.02f, 8)) * relief, -0.6f, 0.9f) * (1 - water);
        ground = ground * (1 + slope);
        // Snow lies on the poles.
        if (_world.kind == World::SEA || _world.kind == World::ICE) {
            // `at.y` follows the tilted axis, and high ground turns white further from the pole.
            float cold = smooth(0.80f, 0.90f, std::abs(at.y) + (high - 0.5f) * 0.5f);
            ground = mix(ground, Vector{0.80f, 0.86f, 0.92f} * (1 + 0.5f * slope), cold);
        }
        Vector light = ground * (day * 1.12f);
        if (water > 0) {
            // Halfway between the sun and the viewer: the sea glints where its normal points this
            // way.
            Vector half = (LIGHT + Vector{0, 0, 1}).unit();
            float shine = std::pow(clamp(normal.dot(half)), 90.0f) * day * 0.35f * water;
            light = light + Vector{shine, shine, shine};
        }
        if (_world.kind == World::LAVA) {
            // Only noise within about 0.07 of 0.5 gives a crack, which makes the lines narrow.
            float crack = 1 - std::abs(layeredNoise(at * 4.2f + _cloudShift, 6, 0.55f) * 2 - 1) * 7.5f;
            float heat = std::pow(clamp(crack), 2.2f) * smooth(0.62f, 0.35f, place) + smooth(0.12f, 0.0f, place) * 0.4f;
            // Doesn't depend on `day`, so the lava glows at night too.
            light = light + Vector{1.9f, 0.42f, 0.07f} * (heat * (0.55f + 0.45f * normal.z));
        }
        if (_world.cities != 0) light = light + lights(at, place, toSun) * normal.z;
        if (_world.clouds > 0 && day > 0.003f) {
            float cover = std::pow(clouds(at, 7), 1.2f) * 0.92f;
            // Looks for a cloud a little way towards the sun. Its shadow counts only where the
            // cover overhead is thin, and the clouds are blended last so that they lie over the
            // ground.
            float shadow = clouds(at + _sun * 0.035f, 5);
            light = light * (1 - 0.45f * shadow * (1 - cover));
            Vector white = Vector{0.95f, 0.97f, 1} * (day * 0.64f) + air * 0.02f;
            light = mix(light, white, cover);
        }
        return light;
    }

private:
    Vector lights(Vector at, float place, float toSun) const {
        // Keeps lights off low ground and water. By this angle `night` has already fallen to 0, so
        // leaving early makes no visible edge.
        if (place < 0.42f || toSun > 0.02f) return {};
        float scale = _world.radius * 0.9f;
        // Cells of about one pixel in the middle of the disc, so that each spark is a point. It
        // stays fixed to the ground because `at` is in the planet's frame.
        float spark = hash(static_cast<int>(std::floor(at.x * scale)), static_cast<int>(std::floor(at.y * scale)),
                           static_cast<int>(std::floor(at.z * scale)));
        float net = clamp(layeredNoise(at * 8 + _shift, 5, 0.62f) - 0.535f) * 12;
        // Reaches full strength once `toSun` is below about -0.28.
        float night = clamp(-toSun * 3.4f + 0.05f);
        return colour(_world.cities) * (night * (clamp(spark - 0.70f) * 3.3f + 0.05f) * net * 1.1f);
    }

    const World& _world;
    std::vector<Vector> _ramp;
    Vector _shift;
    Vector _cloudShift;
    Vector _sun;
    float _cos;
    float _sin;
};

// A star: grains of boiling gas, dark spots, and a glow that fades into space.
Light sun(std::string_view name, int side, const World& world) {
    Random random(name);
    Vector shift{static_cast<float>(random.real(-400, 400)), static_cast<float>(random.real(-400, 400)), 0};
    Vector cool = colour(world.ground.front());
    Vector hot = colour(world.ground.back());
    Light light(side, side);
    float middle = static_cast<float>(side) / 2;
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            float px = (static_cast<float>(x) + 0.5f - middle) / world.radius;
            float py = (static_cast<float>(y) + 0.5f - middle) / world.radius;
            float distance = std::sqrt(px * px + py * py);
            // Share of the pixel that the disc covers: the distance to the edge in pixels plus one
            // half, so 0.5 right on the edge.
            float inside = clamp((1 - distance) * world.radius + 0.5f);
            float reach = middle / world.radius;
            // Streamers rise from parts of the edge.
            Vector around{px / std::max(distance, 0.01f), py / std::max(distance, 0.01f), distance * 0.3f};
            float streams = layeredNoise(around * 2.6f + shift, 5, 0.6f);
            float beyond = std::max(distance - 1, 0.0f);
            float glow = std::exp(-beyond * 9) * 1.4f + std::exp(-beyond * (2.2f + 5 * streams)) * 0.5f * streams;
            // Fades the glow out before the nearest sides of the picture. With side 400 and radius
            // 100, `reach` is 2: full strength up to 1.4, nothing at 2.
            glow *= smooth(reach, reach * 0.7f, distance);
            std::size_t i = light.index(x, y);
            Vector pixel = (cool + hot * 0.3f) * (glow * (1 - inside));
            if (inside > 0) {
                float height = std::sqrt(std::max(1 - distance * distance, 0.0f));
                Vector at = Vector{px, py, height};
                float bend = layeredNoise(at * 3 + shift, 3, 0.5f);
                float grains = layeredNoise(at * 11 + shift + Vector{bend, bend, bend} * 4, 6, 0.62f);
                float spots = smooth(0.30f, 0.42f, layeredNoise(at * 2.7f - shift, 5, 0.55f));
                float heat = clamp((grains - 0.25f) * 1.9f) * (0.25f + 0.75f * spots);
                // `height` falls to 0 at the edge, so the hot colour fades there and the cool one
                // remains.
                pixel = pixel + (cool * 3 + hot * (height * height * 1.5f)) * (inside * (0.2f + 1.2f * heat));
            }
            light.pixels[i] = pixel;
            // The glow gets no cover, so it adds light to whatever the picture is laid on.
            light.cover[i] = inside;
        }
    }
    return light;
}

// The values also serve as the sign of the depth in `addRing`.
enum Half { BEHIND = -1, IN_FRONT = 1 };

// Adds the half of the ring that lies behind the planet or in front of it.
void addRing(Light& light, const World& world, Random& random, Half half) {
    const Ring& ring = world.ring;
    Vector tint = colour(ring.colour);
    // The only draw. Both halves must get a generator in the same state, or their grooves wouldn't
    // meet.
    int seed = random.below(1000);
    float cosine = std::cos(-0.32f);
    float sine = std::sin(-0.32f);
    float middle = static_cast<float>(light.width) / 2;
    for (int y = 0; y < light.height; ++y) {
        for (int x = 0; x < light.width; ++x) {
            float px = (static_cast<float>(x) + 0.5f - middle) / world.radius;
            float py = (static_cast<float>(y) + 0.5f - middle) / world.radius;
            float u = px * cosine - py * sine;
            // Dividing by `ring.height` undoes the flattening of the tilted ring, so that it can
            // be measured as a circle. Here y grows downwards, so v > 0 is the lower half, in
            // front.
            float v = (px * sine + py * cosine) / ring.height;
            float distance = std::sqrt(u * u + v * v);
            if (distance < ring.inner || distance > ring.outer || (v > 0) != (half == IN_FRONT)) continue;
            float place = (distance - ring.inner) / (ring.outer - ring.inner);
            auto grooves = [&](float count, int kind) {
                float at = place * count;
                int groove = static_cast<int>(at);
                // Holds each groove's value for the first 30 percent of its width, then blends
                // into the next.
                float between = smooth(0.3f, 1, at - static_cast<float>(groove));
                return hash(groove, kind, seed) * (1 - between) + hash(groove + 1, kind, seed) * between;
            };
            float dense = grooves(24, 0) * 0.45f + grooves(70, 1) * 0.3f + grooves(170, 2) * 0.15f + 0.15f;
            // Soft inner and outer edges, and an empty gap around 0.62 of the width.
            dense *= clamp(place * 9) * clamp((1 - place) * 6) * smooth(0.012f, 0.03f, std::abs(place - 0.62f));
            // The planet's shadow on the ring.
            float depth = std::sqrt(std::max(distance * distance - px * px - py * py, 0.0f)) * float(half);
            Vector point{px, -py, depth};
            float along = point.dot(LIGHT);
            float beside = std::sqrt(std::max(point.dot(point) - along * along, 0.0f));
            // The shadow is a cylinder of radius 1 behind the planet. A point with `along` below 0
            // and `beside` 0.5 keeps 7 percent of its light.
            float lit = along < 0 ? 0.07f + 0.93f * smooth(0.97f, 1.03f, beside) : 1;
            std::size_t i = light.index(x, y);
            float alpha = clamp(dense * 0.85f);
            // The shadow darkens the colour but not `alpha`, so a dark part of the ring still
            // hides what is behind it.
            light.pixels[i] = light.pixels[i] * (1 - alpha) + tint * (dense * lit * 1.1f);
            light.cover[i] = light.cover[i] * (1 - alpha) + alpha;
        }
    }
}

}  // namespace

Light planet(std::string_view name, int side, const World& world) {
    if (world.kind == World::SUN) return sun(name, side, world);
    Random random(name);
    Surface surface(random, world);
    Light light(side, side);
    // A generator of its own, so that the ring's draw doesn't disturb the surface.
    Random ringed(std::string(name) + " ring");
    // Must be copied before the first ring is drawn, because that advances `ringed`.
    Random sameRing = ringed;
    if (world.ring.inner > 0) addRing(light, world, ringed, BEHIND);

    Vector air = colour(world.air);
    float middle = static_cast<float>(side) / 2;
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            float px = (static_cast<float>(x) + 0.5f - middle) / world.radius;
            float py = -(static_cast<float>(y) + 0.5f - middle) / world.radius;
            float distance = std::sqrt(px * px + py * py);
            // At 1.27 the two halo terms sum to about 0.0086, less than the 0.009 subtracted
            // below, so the glow has already ended here.
            if (distance > 1.27f) continue;
            std::size_t i = light.index(x, y);
            float inside = clamp((1 - distance) * world.radius + 0.5f);
            if (inside < 1) {
                // The air glows beyond the planet's edge, and fades before the picture ends.
                float lit = smooth(-0.45f, 0.75f, (px * LIGHT.x + py * LIGHT.y) / distance);
                float beyond = std::max(distance - 1, 0.0f);
                float glow = std::exp(-beyond * 26) * 0.55f + std::exp(-beyond * 8) * 0.07f - 0.009f;
                light.pixels[i] =
                    light.pixels[i] + air * (std::max(glow, 0.0f) * lit * 0.9f * world.airStrength * (1 - inside));
            }
            if (inside == 0) continue;
            // Pixels on the edge can have their middle just outside the disc. Pulling them in
            // keeps the root for `normal.z` above zero.
            float shrink = distance > 0.999f ? 0.999f / distance : 1;
            Vector normal{px * shrink, py * shrink, 0};
            normal.z = std::sqrt(1 - normal.x * normal.x - normal.y * normal.y);
            float toSun = normal.dot(LIGHT);
            float edge = 1 - normal.z;
            Vector pixel = surface.at(normal) +
                           air * (std::pow(edge, 2.6f) * clamp(toSun * 1.1f + 0.28f) * 1.5f * world.airStrength);
            pixel = pixel * (1 - 0.35f * std::pow(edge, 6.0f));
            // Blends by the covered share of the pixel, so the far half of the ring and the outer
            // glow show through the soft edge.
            light.pixels[i] = light.pixels[i] * (1 - inside) + pixel * inside;
            light.cover[i] = light.cover[i] * (1 - inside) + inside;
        }
    }
    if (world.ring.inner > 0) addRing(light, world, sameRing, IN_FRONT);
    return light;
}

}  // namespace sky
