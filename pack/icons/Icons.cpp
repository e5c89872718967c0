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
    for (const Things& things : {modules(), goods()}) {
        for (const auto& entry : things) {
            std::string name = entry.first;
            pack.picture("assets/" + name + ".png", [=] {
                Model model(thing(name), 36, 130);
                View view;
                view.heading = 0.62;
                view.scale = 1.6;
                view.margin = 6;
                view.glow = 0.7;
                return render(model, view).image();
            });
        }
    }
}
