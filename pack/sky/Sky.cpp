/*
 * Registers the background pictures of four realms with the pack: skies with their atlases,
 * planets with two moons each, and sheets of stars, fog and asteroids. addSky() walks the table
 * from realms() and hands the pack a lambda for each picture, atlas or sheet, which calls the
 * drawing functions. Most of these draw into a Light, adjust its pixels and turn it into an Image.
 * The path built in addSky() also goes to them as the name; for planets it is the seed, so a
 * changed path gives another surface.
 */
#include <array>
#include <string>

#include "pack/core/Pack.h"
#include "pack/sky/Asteroids.h"
#include "pack/sky/Nebula.h"
#include "pack/sky/Planet.h"

using namespace sky;

namespace {

// Side of a sky in pixels. The atlas beside each sky states this size too, so both have to take it
// from here.
constexpr int NEBULA = 2048;
constexpr int STAR_HEIGHT = 1048;  // height at which the client draws the far stars
// Side of planet pictures, fog and near stars. Far stars and asteroids are two tiles wide, 2048.
constexpr int TILE = 1024;
constexpr int MOON = 256;

// One folder of backgrounds. Positions in the two vectors become file names: gas[0] is BG1,
// planets[0] is Planet0. Append new entries at the end, as an insertion would shift the names, and
// with them the planets' seeds, of those that follow.
struct Realm {
    std::string folder;
    std::vector<std::pair<Gas, Gas>> gas;  // the two veils of each sky
    std::vector<World> planets;            // the first planet is also used where a battle names none
    int rock;
    Gas fog;
};

// The helpers fill World by position, so their values must keep the order of its members. The
// empty braces at the end give a Ring with inner 0, which means no ring.
World sea(float radius, std::vector<int> ground, int air, float clouds, int cities) {
    return {World::SEA, radius, std::move(ground), air, 1, clouds, cities, {}};
}

// For ground without a ring, where the caller picks the kind. Left out, `cities` is 0 and there
// are no lights at night.
World land(World::Kind kind, float radius, std::vector<int> ground, int air, float strength, float clouds,
           int cities = 0) {
    return {kind, radius, std::move(ground), air, strength, clouds, cities, {}};
}

// Clouds and cities are off here. The widest ring in the table, 2.12 radii of 225, reaches 477,
// less than half a TILE, 512.
World giant(float radius, std::vector<int> bands, int air, Ring ring = {}) {
    return {World::GAS, radius, std::move(bands), air, 0.8f, 0, 0, ring};
}

// The two colours travel in `ground`, from cool to hot. Air, clouds and cities are all 0.
World star(int cool, int hot) {
    return {World::SUN, 120, {cool, hot}, 0, 0, 0, 0, {}};
}

// Builds the whole table anew on each call and returns it by value. Each realm has four skies and
// six planets, with the giant as Planet2 and the star as Planet5.
std::vector<Realm> realms() {
    // Colours of city lights, one for each realm in the order of the table. VIOLET also tints the
    // air of two planets.
    constexpr int GOLD = 0xFFC070;
    constexpr int VIOLET = 0xC96BFF;
    constexpr int EMBER = 0xFF8A4A;
    constexpr int GREEN = 0x58F070;
    const std::vector<int> earth{0x0A2438, 0x123F58, 0x4A5A3C, 0x7A6A48, 0xA89070, 0xE0E0E0};
    const std::vector<int> ice{0x24405A, 0x5A86A4, 0x9CC4DC, 0xD8ECF4, 0xFFFFFF};
    const std::vector<int> grey{0x2A2622, 0x4A443E, 0x6E665C, 0x9A9080};
    const std::vector<int> ash{0x1A0C08, 0x2A1A14, 0x3A2A24, 0x5A463C, 0x7A6456};
    const std::vector<int> sand{0x3A1C12, 0x6A3420, 0x9A5A34, 0xC08A58, 0xE0C098};
    return {
        {"VUR",
         {{gas(0x080F20, 0x1A4A80, 0x7CC0E0, 0.50f, 0.05f), gas(0x05060C, 0x4A2468, 0xC080D0, 0.30f, -0.10f)},
          {gas(0x070D1C, 0x1C5A74, 0x8CD8D8, 0.42f, 0.0f), gas(0x05060C, 0x2A3A90, 0x90A8F0, 0.34f, 0.0f)},
          {gas(0x080C1A, 0x28407C, 0x94B4F0, 0.46f, 0.02f), gas(0x08060A, 0x6A3A2A, 0xF0B080, 0.26f, -0.12f)},
          {gas(0x06101C, 0x14507A, 0x70D0F0, 0.40f, 0.12f), gas(0x04080E, 0x1A3A60, 0x80B0E0, 0.30f, 0.05f)}},
         {sea(320, earth, 0x6BB8FF, 0.5f, GOLD),
          sea(300, {0x081E3A, 0x0E3A5E, 0x2E5A40, 0x5A7048, 0x9A9878, 0xF0F0F0}, 0x6BB8FF, 0.7f, GOLD),
          giant(225, {0x1E3450, 0x3E6A90, 0x7AA4C0, 0xC8DCE4, 0x9AB4C8}, 0x9AD0FF, {1.35f, 2.1f, 0xB8C4CC, 0.28f}),
          land(World::ICE, 270, ice, 0xA0E0FF, 1, 0.3f, GOLD), land(World::DRY, 240, sand, 0xFFC8A0, 0.7f, 0.15f, GOLD),
          star(0x2A6AE0, 0xD8ECFF)},
         0x6A665E,
         gas(0x05080E, 0x2A5A8A, 0x90C8E8, 0.34f, -0.05f)},
        {"SOV",
         {{gas(0x0A0A1A, 0x34225C, 0x9870C0, 0.50f, 0.06f), gas(0x06060E, 0x1A3460, 0x70A0D8, 0.30f, -0.08f)},
          {gas(0x0C0818, 0x4A1E5A, 0xD080C8, 0.42f, 0.02f), gas(0x06060E, 0x2A2070, 0x8880E0, 0.36f, 0.0f)},
          {gas(0x08081A, 0x2A2A6C, 0x8C90E0, 0.46f, 0.04f), gas(0x0A0508, 0x601E48, 0xE070A0, 0.28f, -0.10f)},
          {gas(0x0A0816, 0x3C2468, 0xB890E8, 0.40f, 0.12f), gas(0x04080C, 0x145058, 0x70D0C8, 0.22f, -0.08f)}},
         {land(World::DRY, 300, {0x120818, 0x3A1A52, 0x6A3A8A, 0xB070C8, 0xE0C0E8}, VIOLET, 0.9f, 0.35f, VIOLET),
          land(World::DRY, 290, {0x140A22, 0x32205A, 0x5A3C86, 0x9A78B8, 0xD8C8E8}, VIOLET, 0.9f, 0.4f, VIOLET),
          giant(225, {0x2A1840, 0x583A80, 0x9A70B8, 0xD8B8E0, 0x7A5098}, 0xD0A0FF, {1.4f, 2.12f, 0xB098C0, 0.34f}),
          sea(300, {0x180C34, 0x2A1A5A, 0x3A4A5C, 0x6A6080, 0xA898B0, 0xF0E8F8}, 0xA890FF, 0.6f, VIOLET),
          land(World::ICE, 260, {0x2A2850, 0x6A68A0, 0xA8A8D8, 0xDCD8F4, 0xFFFFFF}, 0xC0B0FF, 1, 0.25f),
          star(0x8A2ACC, 0xF8D8FF)},
         0x605668,
         gas(0x06050C, 0x4A2C78, 0xB890E0, 0.34f, -0.05f)},
        {"ROZ",
         {{gas(0x0F0B12, 0x4A2A22, 0xB07850, 0.52f, 0.06f), gas(0x08060A, 0x5A1E1A, 0xE07050, 0.28f, -0.08f)},
          {gas(0x100A0E, 0x5A2A1C, 0xD88A50, 0.44f, 0.02f), gas(0x06070C, 0x26364A, 0x88A0B8, 0.30f, -0.02f)},
          {gas(0x0E0A10, 0x4A3420, 0xC8A060, 0.46f, 0.04f), gas(0x08050A, 0x501C34, 0xC86080, 0.26f, -0.10f)},
          {gas(0x100A0C, 0x5C2418, 0xE88050, 0.38f, 0.12f), gas(0x080608, 0x40301C, 0xC0A070, 0.30f, 0.0f)}},
         {land(World::DRY, 300, sand, 0xFFB48A, 0.8f, 0.12f, EMBER), land(World::LAVA, 270, ash, 0xFF6A30, 0.7f, 0.1f),
          giant(225, {0x3A2014, 0x8A5028, 0xC89058, 0xE8C8A0, 0x9A5A38}, 0xFFB080, {1.35f, 2.1f, 0xC8A888, 0.3f}),
          land(World::DRY, 310, {0x2A1410, 0x5A2A1A, 0x8A4A2C, 0xA87048, 0xC8A888}, 0xFFA070, 0.8f, 0.3f, EMBER),
          land(World::ROCK, 230, grey, 0xC8A890, 0.15f, 0), star(0xD04410, 0xFFE0A0)},
         0x74604E,
         gas(0x0A0708, 0x6A3A26, 0xD89868, 0.32f, -0.05f)},
        {"CAS",
         {{gas(0x080F10, 0x24463E, 0x88B8A4, 0.44f, 0.05f), gas(0x05080A, 0x2A3A44, 0x90B0B0, 0.30f, -0.05f)},
          {gas(0x08100C, 0x2C4A22, 0xA8C870, 0.38f, 0.02f), gas(0x04080A, 0x14404C, 0x60B8C0, 0.32f, -0.02f)},
          {gas(0x080E10, 0x264650, 0x88BCBC, 0.42f, 0.06f), gas(0x080806, 0x4A4020, 0xC8B070, 0.24f, -0.10f)},
          {gas(0x060E0C, 0x1E4838, 0x70C898, 0.34f, 0.12f), gas(0x060806, 0x24341C, 0x98B878, 0.30f, 0.0f)}},
         {land(World::ROCK, 260, {0x1A201C, 0x343E36, 0x58645A, 0x8A9488}, 0x90C0A0, 0.2f, 0),
          sea(300, {0x0A2420, 0x124038, 0x3A4A34, 0x5A5E48, 0x8A8A74, 0xD0D8D0}, 0x80E0B0, 0.8f, GREEN),
          giant(225, {0x1A2C22, 0x3A5C44, 0x78987A, 0xC0D0B4, 0x587A5C}, 0xA0F0C0, {1.32f, 2.1f, 0xA8B0A0, 0.26f}),
          land(World::DRY, 280, {0x14180E, 0x303A20, 0x5A6238, 0x8C8E60, 0xC4C4A0}, 0xB0E090, 0.8f, 0.2f, GREEN),
          land(World::ICE, 260, {0x1E3E3C, 0x4E807C, 0x90BCB4, 0xD0E8E0, 0xFFFFFF}, 0xA0FFE0, 1, 0.35f),
          star(0xB08A18, 0xFFF0C0)},
         0x5E665A,
         gas(0x050A08, 0x2A5A44, 0x98D0B0, 0.30f, -0.05f)},
    };
}

// An atlas with one entry: the client finds the whole picture under this name.
std::string wholeSheet(const std::string& label, int width, int height) {
    std::string size = "width=\"" + std::to_string(width) + "\" height=\"" + std::to_string(height) + "\"";
    return "<TextureAtlas>\n<SubTexture name=\"" + label + "\" x=\"0\" y=\"0\" " + size + "/>\n</TextureAtlas>\n";
}

// Darkens the sky, so that ships and names stand out.
void dim(Light& light, float strength) {
    // `strength` is the share of light that stays: 0.48 keeps a little under half, and 1 would
    // change nothing.
    for (Vector& pixel : light.pixels) pixel = pixel * strength;
}

Image world(const std::string& name, const World& world) {
    Light light = planet(name, TILE, world);
    dim(light, 0.48f);
    return light.clear();
}

// Works in a fixed order: veils, blur, dimming, base tint, stars. The tint comes after dim(), so
// its 45 percent of the first veil's deep colour is not reduced again.
Image backdrop(const std::string& name, const Gas& first, const Gas& second) {
    Light light = nebula(name, NEBULA, first, second);
    light.blur(0.9f);
    dim(light, 0.72f);
    for (Vector& pixel : light.pixels) pixel = pixel + first.deep * 0.45f;  // space is never quite black
    // Stars come last, since the blur would smear them and dim() would take 28 percent of their
    // light.
    addStars(light, name + " stars", 2200, 0, 0.5f);
    return light.opaque();
}

// The far layer gets 1700 stars on 2048 by 1048 pixels, the near one 420 on 1024 by 1024, so the
// far stars lie about twice as dense.
Image stars(const std::string& name, int width, int height, int count, int bright) {
    Light light(width, height);
    addStars(light, name, count, bright, 0.7f);
    return light.clear();
}

Image fog(const std::string& name, const Gas& gas) {
    Light light = nebula(name, TILE, gas, gas);
    light.blur(2);
    // Subtract the background: fog is drawn over everything else, so only its wisps may show.
    for (Vector& pixel : light.pixels) {
        pixel = pixel - gas.deep * gas.strength;
        // Where the cloud is thinner than the background the difference is negative: 0.02 less
        // 0.05 gives -0.03, which becomes 0. Each channel is cut by itself.
        pixel = {std::max(pixel.x, 0.0f), std::max(pixel.y, 0.0f), std::max(pixel.z, 0.0f)};
    }
    // Dimming has to follow the subtraction: the background taken away is at full strength and
    // would swallow wisps already cut to 22 percent.
    dim(light, 0.22f);
    return light.clear();
}

// `index` must be 0 or 1, as the array is read without a check. The table is static, so it is
// built on the first call and shared by later ones. Unlike planets, moons are not dimmed.
Image moon(const std::string& name, int index) {
    static const std::array<World, 2> moons{
        land(World::ROCK, 92, {0x2A2622, 0x4A443E, 0x6E665C, 0x9A9080}, 0x8899AA, 0.1f, 0),
        land(World::DRY, 100, {0x2E2A2C, 0x504844, 0x80705E, 0xA8947A, 0xD0C4B0}, 0x9AA8B8, 0.3f, 0)};
    return planet(name, MOON, moons[index]).clear();
}

}  // namespace

void addSky(Pack& pack) {
    pack.group("sky", "sky");
    // The table is a temporary that ends with this loop. The lambdas therefore capture by value
    // and keep no reference into it.
    for (const Realm& realm : realms()) {
        const std::string folder = "bg/" + realm.folder + "/";
        for (std::size_t i = 0; i < realm.gas.size(); ++i) {
            const std::string name = folder + "BG" + std::to_string(i + 1);
            auto [first, second] = realm.gas[i];
            pack.picture("sprite/" + name + ".jpg", [=] { return backdrop(name, first, second); });
            // Every sky has the label BG; only the path tells them apart.
            pack.file("sprite/" + name + ".xml", [] { return wholeSheet("BG", NEBULA, NEBULA); });
        }
        for (std::size_t i = 0; i < realm.planets.size(); ++i) {
            const std::string label = "Planet" + std::to_string(i);
            const std::string name = folder + label;
            // The capture copies just one world. Naming `realm` inside the lambda would copy the
            // whole realm, since [=] copies what a reference refers to.
            pack.sheet(name, [=, world = realm.planets[i]] {
                // The captured `world` hides the function of that name, hence the leading colons.
                // Moons take the planet's name with a number added, so their names differ from
                // planet to planet.
                return Pack::Pictures{
                    {label, ::world(name, world)}, {"Moon1", moon(name + " 1", 0)}, {"Moon2", moon(name + " 2", 1)}};
            });
        }
        pack.sheet(folder + "StarfieldFog", [=, gas = realm.fog] {
            return Pack::Pictures{{"StarBG", stars(folder + "far", 2 * TILE, STAR_HEIGHT, 1700, 6)},
                                  {"StarFG", stars(folder + "near", TILE, TILE, 420, 4)},
                                  {"Fog", fog(folder + "fog", gas)}};
        });
        pack.sheet(folder + "Asteroids", [=, rock = realm.rock] {
            return Pack::Pictures{
                {"AsteroidFG", asteroids(folder + "near", 2 * TILE, TILE, {26, 7, 42, 0.6f, rock}).clear()},
                {"AsteroidBG", asteroids(folder + "far", 2 * TILE, TILE, {60, 3, 17, 0.4f, rock}).clear()}};
        });
    }
}
