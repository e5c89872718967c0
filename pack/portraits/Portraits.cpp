#include "pack/core/Pack.h"
#include "pack/kit/Canvas.h"
#include "pack/portraits/Busts.h"
#include "pack/solid/Renderer.h"

namespace {

constexpr double QUARTER_TURN = 1.5707963267948966;

}  // namespace

// Seen a little from the side and tilted back, with the light of the race on one shoulder.
Image portrait(const Bust& who, const Framing& framing) {
    constexpr double TILT = 0.36;
    constexpr double headX = 5.8, headY = -38.8;  // where the head's middle comes to lie, in units from the origin
    double c = std::cos(TILT), s = std::sin(TILT);
    Solid tilted;
    tilted.join(bust(who), {{}, {c, 0, s}, {0, 1, 0}, {-s, 0, c}});
    View view;
    view.heading = QUARTER_TURN + 0.42;
    view.scale = framing.width / framing.units;
    view.margin = 6;
    view.samples = view.scale < 1 ? 4 : 3;
    view.key = {1.15, 1.08, 0.98};
    view.fill = linear(lightOf(who.race)) * rimOf(who.race) + Vec{0.12, 0.12, 0.12};
    view.glow = 0.6;
    double x = framing.width / 2.0 - headX * view.scale, y = framing.height * framing.head - headY * view.scale;
    Image figure = render(Model(tilted, 36, 220), view).image(framing.width, framing.height, x, y);
    if (!framing.backdrop) return figure;

    Canvas canvas(framing.width, framing.height);
    std::uint32_t light = std::uint32_t(lightOf(who.race));
    canvas.box(canvas.whole()).fill({mix(0x07121F, light, 0.06)});
    canvas.fill(Gradient::round({framing.width * 0.42, framing.height * 0.36}, 0, framing.width * 0.8,
                                {{0, {mix(0x1C5276, light, 0.35), 0.95}}, {1, {mix(0x07121F, light, 0.04), 1}}}));
    Image picture = canvas.image();
    picture.lay(figure, 0, 0);
    return picture;
}

void addPortraits(Pack& pack) {
    pack.group("portraits", "solid kit portraits");
    for (std::string race : {"Terran", "Oberan", "Thanerian", "Malus", "Veil", "Sototh", "AresMagna", "Lacerta",
                             "Regula", "Castovar", "Reruda", "Zido"}) {
        pack.picture("assets/" + race + "L.png", [=] { return portrait({race, 0, ""}, {300, 300, 90, false}); });
        pack.picture("assets/" + race + "M.png", [=] { return portrait({race, 1, ""}, {121, 121, 70, true}); });
        pack.picture("assets/" + race + "I.png", [=] { return portrait({race, 2, ""}, {53, 53, 60, true}); });
    }
}
