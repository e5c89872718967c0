#include <stdexcept>

#include "pack/core/Pack.h"
#include "pack/icons/Workshop.h"
#include "pack/solid/Renderer.h"

Solid thing(const std::string& name) {
    static const Things all = [] {
        Things things = modules();
        things.merge(goods());
        return things;
    }();
    auto found = all.find(name);
    if (found == all.end()) throw std::invalid_argument("Nothing is called " + name);
    Solid solid;
    found->second(solid);
    return solid;
}

void addIcons(Pack& pack) {
    pack.group("icons", "icons solid kit");
    auto shoot = [&](const std::string& name, Solid solid, double scale) {
        pack.picture("assets/" + name + ".png", [=] {
            View view;
            view.heading = 0.62;
            view.scale = scale;
            view.margin = 6;
            view.glow = 0.7;
            return render(Model(solid, 36, 130), view).image();
        });
    };
    for (const auto& entry : goods()) shoot(entry.first, thing(entry.first), 2);
    for (int i = 0; i < 7; ++i)
        for (Lid lid : {Lid::CLOSED, Lid::OPEN, Lid::EMPTY}) {
            Solid s;
            crate(s, i, lid);
            shoot("Crate" + std::to_string(i) + std::to_string(int(lid)), s, 1.5);
        }
    for (int i = 0; i < 5; ++i) {
        Solid s;
        plaque(s, i, 5 + i % 2);
        shoot("Plaque" + std::to_string(i), s, 2);
    }
    for (const auto& entry : modules()) shoot(entry.first, thing(entry.first), 1.4);
}
