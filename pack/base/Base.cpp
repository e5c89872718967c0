#include <cmath>

#include "pack/base/Buildings.h"
#include "pack/core/Pack.h"
#include "pack/solid/Renderer.h"

namespace {
constexpr double cornerAhead = 3.141592653589793 / 4;  // buildings stand with a corner towards the viewer

// The client centres buildings and lays moving parts over them, so the size of the picture is part of the bargain.
int canvasOf(const BuildingPlan& plan) {
    if (plan.name == "Pylon") return 304;
    return plan.cells == 15 ? 400 : plan.cells == 10 ? 250 : 200;
}

Image drawBuilding(const BuildingPlan& plan, const Style& style, int level) {
    View view;
    view.heading = cornerAhead;
    view.scale = plan.scale();
    view.shadow = true;
    Model model(plan.make(style, level), 30, 220);
    int size = canvasOf(plan);
    return render(model, view).image(size, size, size / 2.0, size / 2.0);
}

Pack::Pictures drawBuildings(People people) {
    Pack::Pictures pictures;
    Style style = Style::of(people);
    for (const BuildingPlan& plan : buildingPlans()) {
        if (plan.cells == 5 && plan.name != "ShieldGenerator") continue;
        for (int level = 1; level <= (plan.levels ? 5 : 1); ++level) {
            pictures.push_back(
                {plan.name + (plan.levels ? std::to_string(level) : ""), drawBuilding(plan, style, level)});
        }
    }
    return pictures;
}
}  // namespace

void addBase(Pack& pack) {
    pack.group("base", "solid ships base");
    static const char* const shorts[] = {"VUR", "SOV", "ROZ", "CAS"};
    for (People people : peoples) {
        pack.sheet(std::string("Buildings_") + shorts[int(people)], [=] { return drawBuildings(people); });
    }
}
