#include <numbers>

#include "pack/base/Buildings.h"
#include "pack/base/MovingParts.h"
#include "pack/base/Parts.h"
#include "pack/base/Platforms.h"
#include "pack/base/Ruins.h"
#include "pack/core/Pack.h"
#include "pack/solid/Renderer.h"
#include "pack/tables/GameTables.h"

namespace {
constexpr double CORNER_AHEAD = std::numbers::pi / 4;  // every building stands with a corner towards the viewer

// The client centres this picture on the building's place and lays moving parts over it by fixed offsets, so its size
// must not change.
Image drawBuilding(const BuildingPlan& plan, Solid solid) {
    View view;
    view.heading = CORNER_AHEAD;
    view.scale = plan.scale();
    view.samples = plan.cells == 15 ? 2 : 3;
    int width = 200;
    if (plan.cells == 10) width = 250;
    if (plan.cells == 15) width = 400;
    if (plan.name == "Pylon") width = 304;
    int height = width;
    if (plan.name == "PointDefensePlatform") {
        width = TURRET_WIDTH;
        height = TURRET_HEIGHT;
    }
    // no shadow on the ground: pylons stand over empty space
    if (plan.name != "Pylon") view.shadow = width / 2.0;
    view.foundation = plan.half;
    int skyDirections = solid.whole ? 14 : 26;  // rays of skylight: wrecks take long to trace, and are dark anyway
    return render(Model(std::move(solid), skyDirections, 180), view).image(width, height, width / 2.0, height / 2.0);
}

bool isArmed(const BuildingPlan& plan) {
    return plan.name == "PointDefensePlatform" || plan.name == "Pylon";
}

struct Order {
    std::string name;
    const BuildingPlan& plan;
    int level;
};

// One picture for each level of the chosen buildings. `change` may alter a solid before it is drawn.
Pack::Pictures drawBuildings(const Style& style, const std::string& suffix,
                             const std::function<bool(const BuildingPlan&)>& chosen,
                             const std::function<void(Solid&, const Order&)>& change = nullptr) {
    std::vector<Order> orders;
    for (const BuildingPlan& plan : buildingPlans()) {
        if (!chosen(plan)) continue;
        if (!plan.levels) orders.push_back({plan.name + suffix, plan, 1});
        for (int level = 1; plan.levels && level <= 5; ++level) {
            orders.push_back({plan.name + suffix + std::to_string(level), plan, level});
        }
    }
    Pack::Pictures pictures(orders.size());
    sideBySide(int(orders.size()), [&](int i) {
        const Order& order = orders[i];
        Solid solid = order.plan.make(style, order.level);
        if (change) change(solid, order);
        pictures[i] = {order.name, drawBuilding(order.plan, std::move(solid))};
    });
    return pictures;
}

Pack::Pictures drawRuins(Harm how) {
    return drawBuildings(
        Style::ruined(), how == Harm::Damaged ? "Damaged" : "Destroyed", [](const BuildingPlan&) { return true; },
        [&](Solid& solid, const Order& order) { harm(solid, how, order.plan.half, order.level); });
}

// (x, y) is where the floor's middle lies in the picture: the client places floors by their upper left corner.
Image drawFloor(Solid solid, int width, int height, double x, double y) {
    View view;
    view.heading = CORNER_AHEAD;
    view.samples = 2;
    return render(Model(std::move(solid), 28, 260), view).image(width, height, x, y);
}

Pack::Pictures drawPlatforms(People people) {
    // The client subtracts these middles from a platform's position.
    Style style = Style::of(people).coarser(2.3);
    return {{"StarbaseArm", drawFloor(platformArm(style), 134, 100, 66.6, 32.8)},
            {"StarbasePlatformA", drawFloor(platform(style, Lights::LINES), 388, 330, 194, 97.5)},
            {"StarbasePlatformB", drawFloor(platform(style, Lights::RING), 388, 330, 194, 97.5)}};
}

// Pylons stand in open space, on floors of their own.
Pack::Pictures drawPylonBases(People people, const std::string& key) {
    constexpr int WIDTH = 160, HEIGHT = 180;
    Style style = Style::of(people).coarser(2.3);
    Pack::Pictures pictures;
    for (int level = 1; level <= 5; ++level) {
        std::string number = std::to_string(level);
        auto add = [&](const std::string& name, Solid solid) {
            pictures.push_back({name + number, drawFloor(std::move(solid), WIDTH, HEIGHT, WIDTH / 2.0, HEIGHT / 2.0)});
        };
        add("PylonBase" + key, pylonBase(style, level));
        Solid damaged = pylonBase(style, level);
        harm(damaged, Harm::Damaged, 45, level);
        add("PylonBase" + key + "Damaged", std::move(damaged));
        add("BarrierDestroyed", destroyedPylon(style, level));
    }
    return pictures;
}

// The client lays (712, 303) of these pictures on the middle of the scene. The middle of the hub is 43 pixels further
// down.
Image drawHubPart(const Solid& part) {
    return drawFloor(part, 1424, 1000, 712, 346);
}

Pack::Pictures drawHub(People people) {
    Style style = Style::of(people).coarser(2.3);
    return {{"StarbaseBaseA", drawHubPart(hub(style))}, {"Corner", drawHubPart(hubCorner(style))}};
}

Pack::Pictures drawHubExtensions(People people) {
    Style style = Style::of(people).coarser(2.3);
    Pack::Pictures pictures;
    for (int i = 0; i < 4; ++i)
        pictures.push_back({std::string("StarbaseBase") + char('B' + i), drawHubPart(hubExtension(style, i))});
    return pictures;
}

std::vector<Turret> turretsOf(const GameTables& tables) {
    std::vector<Turret> turrets;
    for (const Value& kind : tables.records("_Kind"))
        if (const Value::List& head = kind["turret"].list(); !head.empty())
            turrets.push_back({head.at(0).text(), head.at(1).number(), head.at(2).number()});
    return turrets;
}
}  // namespace

void addBase(Pack& pack) {
    pack.group("base", "solid ships base");
    struct Builder {
        People people;
        const char *shortName, *name;
    };
    static constexpr Builder BUILDERS[] = {{People::Vur, "VUR", "VUR"},
                                           {People::Zavovovudiv, "SOV", "Zavovovudiv"},
                                           {People::Ziriraza, "ROZ", "Ziriraza"},
                                           {People::Castovar, "CAS", "Castovar"},
                                           {People::Vur, "NON", ""}};  // for bases without an owner
    pack.sheet("Base/Damaged", [] { return drawRuins(Harm::Damaged); });
    pack.sheet("Base/Destroyed", [] { return drawRuins(Harm::Destroyed); });
    for (const auto& [people, shortName, name] : BUILDERS) {
        pack.sheet(std::string("Buildings_") + shortName, [=] {
            return drawBuildings(Style::of(people), "", [](const BuildingPlan& plan) { return !isArmed(plan); });
        });
        pack.sheet(std::string("BaseWeaponsA_") + shortName,
                   [=] { return drawBuildings(Style::of(people), "", isArmed); });
        if (people == People::Castovar || !*name) continue;
        std::string key = name;
        pack.sheet("Base/Starbase" + key + "B", [=] { return drawHubExtensions(people); });
        pack.sheet("Base/Starbase" + key + "A", [=] { return drawHub(people); });
        pack.sheet("Base/Pylons" + key, [=] { return drawPylonBases(people, key); });
        pack.sheet("Base/Platforms" + key, [=] { return drawPlatforms(people); });
    }
    pack.sheet("Base/Animations", drawAnimations);
    pack.sheet("Base/Construction", drawConstruction);
    pack.sheet("Base/Grid", drawGrid);
    pack.sheet("Effects/Forcefield", drawForcefield);
    pack.group("turrets", "solid ships base tables");
    const std::vector<Turret> turrets = turretsOf(GameTables::game());
    const auto half = turrets.begin() + std::ptrdiff_t(turrets.size() / 2);
    pack.sheet("Base/TurretsA", [some = std::vector(turrets.begin(), half)] { return drawTurrets(some); });
    pack.sheet("Base/TurretsB", [others = std::vector(half, turrets.end())] { return drawTurrets(others); });
}
