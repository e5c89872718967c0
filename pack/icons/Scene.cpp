/*
 * Paints a space picture layer by layer on one canvas. The constructor lays down a nebula with
 * stars, and later calls draw over what is already there, so callers go from far to near and
 * darken the edges last. Sky and planet colours come from a fixed table for the scene's people,
 * while random shapes are seeded from the scene's name, so the same name and calls repeat the same
 * picture.
 */
#include "pack/icons/Scene.h"

#include <cmath>

#include "pack/core/Random.h"
#include "pack/icons/Workshop.h"
#include "pack/sky/Nebula.h"
#include "pack/sky/Planet.h"

namespace {
using sky::gas;
using sky::World;

struct Realm {
    sky::Gas first;
    sky::Gas second;
    World::Kind planets[2];
    std::vector<std::vector<int>> grounds;  // colours of each kind of planet
    int air;
    int cities;
};

// The enum's value is the index, so the rows must stay in the enum's order and a new people needs
// its own row.
const Realm& realmOf(People people) {
    static const Realm REALMS[] = {
        {gas(0x080F20, 0x1A4A80, 0x7CC0E0, 0.62f, 0.08f),
         gas(0x05060C, 0x4A2468, 0xC080D0, 0.36f, -0.08f),
         {World::SEA, World::ICE},
         {{0x0A2438, 0x123F58, 0x4A5A3C, 0x7A6A48, 0xA89070, 0xE0E0E0},
          {0x24405A, 0x5A86A4, 0x9CC4DC, 0xD8ECF4, 0xFFFFFF}},
         0x6BB8FF,
         0xFFC070},
        {gas(0x0A0A1A, 0x34225C, 0x9870C0, 0.64f, 0.08f),
         gas(0x06060E, 0x1A3460, 0x70A0D8, 0.34f, -0.06f),
         {World::DRY, World::ICE},
         {{0x140A22, 0x32205A, 0x5A3C86, 0x9A78B8, 0xD8C8E8}, {0x2A2850, 0x6A68A0, 0xA8A8D8, 0xDCD8F4, 0xFFFFFF}},
         0xC96BFF,
         0xC96BFF},
        {gas(0x0F0B12, 0x4A2A22, 0xB07850, 0.66f, 0.08f),
         gas(0x08060A, 0x5A1E1A, 0xE07050, 0.34f, -0.06f),
         {World::DRY, World::LAVA},
         {{0x3A1C12, 0x6A3420, 0x9A5A34, 0xC08A58, 0xE0C098}, {0x1A0C08, 0x2A1A14, 0x3A2A24, 0x5A463C, 0x7A6456}},
         0xFFB48A,
         0xFF8A4A},
        {gas(0x080F10, 0x24463E, 0x88B8A4, 0.56f, 0.06f),
         gas(0x05080A, 0x2A3A44, 0x90B0B0, 0.34f, -0.05f),
         {World::DRY, World::ICE},
         {{0x0A2420, 0x124038, 0x3A4A34, 0x5A5E48, 0x8A8A74, 0xD0D8D0},
          {0x1E3E3C, 0x4E807C, 0x90BCB4, 0xD0E8E0, 0xFFFFFF}},
         0x80E0B0,
         0x58F070}};
    return REALMS[int(people)];
}

}  // namespace

Scene::Scene(const std::string& name, int width, int height, People people)
    : canvas(width, height), _people(people), _name(name) {
    const Realm& realm = realmOf(people);
    // The sky is made as a square and then cut to size: 1920 by 1080 comes out of 2048, 600 by 315
    // out of 1024. A picture with a side longer than its square would not be covered.
    int side = width > 1024 ? 2048 : 1024;
    sky::Light light = sky::nebula(name, side, realm.first, realm.second);
    sky::addStars(light, name, side > 1024 ? 3000 : 900, side / 100, 1);
    Image tile = light.opaque();
    canvas.paste(tile.cut(0, 0, width, height), canvas.whole().center());
}

void Scene::planet(Point center, double radius, int kind) {
    const Realm& realm = realmOf(_people);
    const auto& ground = realm.grounds[std::size_t(kind) % realm.grounds.size()];
    // The type of world alternates with `kind`, which must not be negative, since -1 % 2 is -1.
    sky::World world{realm.planets[kind % 2], float(radius), ground, realm.air, 1, 0.5f, realm.cities, {}};
    int side = int(radius * 2.6);
    canvas.paste(sky::planet(_name, side, world).clear(), center);
}

void Scene::moon(Point center, double radius) {
    sky::World world{
        sky::World::ROCK, float(radius), {0x2A2622, 0x4A443E, 0x6E665C, 0x9A9080}, 0xA0B0C0, 0.1f, 0, 0, {}};
    canvas.paste(sky::planet(_name + " moon", int(radius * 2.6), world).clear(), center);
}

void Scene::ship(People people, HullClass hull, Point center, double length, double heading) {
    solid(makeHull(people, hull), center, length, heading);
}

void Scene::solid(const Solid& solid, Point center, double width, double heading) {
    // shot() fits the larger side of the outline into 1/1.7 of the square, so that side becomes
    // `width` pixels long and the rest is room for the glow. A width of 200 gives a square of 340
    // with 70 free on either side.
    int side = int(width * 1.7);
    canvas.paste(shot(solid, side, side, {1 / 1.7, heading, 0.9}), center);
}

void Scene::beam(Point from, Point to, std::uint32_t color, double width) {
    // Strokes go from wide and faint to narrow and white along the one path that line() sets.
    // Width 3 gives 21, 12, 6 and 2.4 pixels.
    canvas.line({from, to}).stroke(width * 7, {color, 0.07}).stroke(width * 4, {color, 0.16});
    canvas.stroke(width * 2, {color, 0.5}).stroke(width * 0.8, {0xFFFFFF, 0.95});
}

void Scene::blast(Point center, double radius, std::uint32_t color) {
    canvas.light(center, radius * 2, {color, 0.35});
    // Each blast restarts from the same seed, so all blasts of a scene share one pattern, scaled
    // by their radius.
    Random random(_name + " blast");
    for (int i = 0; i < 26; ++i) {
        double angle = random.real(0, 6.2832), reach = radius * random.real(0.5, 1.5), wide = radius * 0.03;
        Point out{std::cos(angle), std::sin(angle)}, aside{-out.y, out.x};
        canvas.shape({center + aside * wide, center + out * reach, center - aside * wide});
        canvas.fill({mix(color, 0xFFFFFF, 0.5), 0.35});
    }
    for (int i = 0; i < 9; ++i) {
        double angle = random.real(0, 6.2832), off = radius * random.real(0.1, 0.5);
        canvas.light(center + Point{std::cos(angle), std::sin(angle)} * off, radius * random.real(0.3, 0.7),
                     {mix(color, 0xFF5020, 0.4), 0.7});
    }
    canvas.light(center, radius * 0.75, {0xFFF4D8, 1});
}

void Scene::vignette(double strength) {
    // Half the diagonal, so full strength is reached just in the corners. For 450 by 250 that is
    // 257 pixels, and darkening starts 116 from the centre.
    double reach = std::hypot(canvas.width(), canvas.height()) / 2;
    canvas.box(canvas.whole());
    canvas.fill(
        Gradient::round(canvas.whole().center(), reach * 0.45, reach, {{0, {0x02060C, 0}}, {1, {0x02060C, strength}}}));
}
