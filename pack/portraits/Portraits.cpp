/*
 * Draws the portraits and registers them with the pack. addPortraits takes each named picture,
 * picks a framing by its kind and a bust by its name, and gives the pack a callback that works
 * from captured copies. portrait builds the bust, renders it and, if asked, lays it over a lit
 * backdrop. One name gets noise and a sign instead of a bust, and a name that fits neither a
 * player nor the cast gets no picture.
 */
#include <map>
#include <optional>

#include "pack/core/Pack.h"
#include "pack/core/Random.h"
#include "pack/icons/Workshop.h"
#include "pack/kit/Canvas.h"
#include "pack/kit/Emblems.h"
#include "pack/kit/Signs.h"
#include "pack/portraits/Busts.h"
#include "pack/solid/Renderer.h"

namespace {

constexpr double QUARTER_TURN = 1.5707963267948966;

}  // namespace

// Shows the bust slightly from the side and tilted back, with the race's light on one shoulder.
Image portrait(const Bust& who, const Framing& framing) {
    constexpr double TILT = 0.36;
    // These belong to this TILT and to the heading below: a change to either moves the head off
    // its place and calls for new values. Negative y lies above the origin.
    constexpr double HEAD_X = 5.8,
                     HEAD_Y = -38.8;  // where the middle of the head comes to lie, in units from the origin
    double c = std::cos(TILT), s = std::sin(TILT);
    Solid tilted;
    // The last three vectors are where the model's axes go. Forward becomes {c, 0, s}, so the face
    // lifts by 0.36 radians, about 21 degrees, around the neck.
    tilted.join(bust(who), {{}, {c, 0, s}, {0, 1, 0}, {-s, 0, c}});
    View view;
    view.heading = QUARTER_TURN + 0.42;
    view.scale = framing.width / framing.units;
    view.margin = 6;
    view.samples = view.scale < 1 ? 4 : 3;
    view.key = {1.15, 1.08, 0.98};
    view.fill = linear(lightOf(who.race)) * rimOf(who.race) + Vec{0.12, 0.12, 0.12};
    view.glow = 0.6;
    // The pixel of the model's origin, chosen so that the head lands in the middle. An Icon has a
    // scale of 1, so x = 30 - 5.8 = 24.2 and y = 28.2 + 38.8 = 67: the neck lies below the 60
    // pixels shown.
    double x = framing.width / 2.0 - HEAD_X * view.scale, y = framing.height * framing.head - HEAD_Y * view.scale;
    bool large = framing.width > 150;
    Image figure =
        render(Model(tilted, large ? 36 : 24, large ? 220 : 120), view).image(framing.width, framing.height, x, y);
    if (!framing.backdrop) {  // without a backdrop the cut edges at the sides fade out
        // At a width of 300 the ramp is 37 pixels, with alpha 0 at the edge and 36/37 of its value
        // at the last step. Below a width of 8 the ramp is 0 and the loop does not run, so nothing
        // is divided by zero.
        int fade = framing.width / 8;
        for (int y = 0; y < framing.height; ++y)
            for (int x = 0; x < fade; ++x)
                for (std::uint8_t* pixel : {figure.at(x, y), figure.at(framing.width - 1 - x, y)})
                    pixel[3] = std::uint8_t(pixel[3] * x / fade);
        return figure;
    }

    Canvas canvas(framing.width, framing.height);
    std::uint32_t light = std::uint32_t(framing.light ? framing.light : lightOf(who.race));
    canvas.box(canvas.whole()).fill({mix(0x07121F, light, 0.06)});
    canvas.fill(Gradient::round({framing.width * 0.42, framing.height * 0.36}, 0, framing.width * 0.8,
                                {{0, {mix(0x1C5276, light, 0.35), 0.95}}, {1, {mix(0x07121F, light, 0.04), 1}}}));
    Image picture = canvas.image();
    picture.lay(figure, 0, 0);
    return picture;
}

namespace {

// The speakers of the story and the corporations' agents, by the names of their pictures.
const std::map<std::string, Bust>& cast() {
    // No pair of race and variant occurs twice here, and the entries made from player races use 4
    // to 7, while captain gives 0 to 3. A new entry needs a free pair to look like nobody else.
    static const std::map<std::string, Bust> all = {
        {"NPC_Zido", {"Zido", 0, ""}},
        {"NPC_Reruda", {"Reruda", 0, ""}},
        {"NPC_CastovarCommander", {"Castovar", 0, ""}},
        {"NPC_TheCustodian", {"Castovar", 4, ""}},
        {"NPC_CommodoreHarrow", {"Thanerian", 7, ""}},
        {"NPC_DoctorVane", {"Oberan", 6, ""}},
        {"NPC_EnvoyMarrick", {"Terran", 7, ""}},
        {"NPC_CantorYsmira", {"Veil", 4, ""}},
        {"NPC_JudgeOrrund", {"Malus", 5, ""}},
        {"NPC_RemembrancerTeth", {"Sototh", 6, ""}},
        {"NPC_ForgemotherKadra", {"Regula", 5, ""}},
        {"NPC_SkarnQuickhand", {"Lacerta", 4, ""}},
        {"NPC_LegateBrusk", {"AresMagna", 6, ""}},
        {"Agent_Starwind1", {"Oberan", 4, ""}},
        {"Agent_Starwind2", {"Terran", 6, ""}},
        {"Agent_Starwind3", {"Sototh", 4, ""}},
        {"Agent_Solaris1", {"Malus", 6, ""}},
        {"Agent_Solaris2", {"Regula", 4, ""}},
        {"Agent_Solaris3", {"Thanerian", 5, ""}},
        {"Agent_BlueComet1", {"Terran", 4, ""}},
        {"Agent_BlueComet2", {"Lacerta", 6, ""}},
        {"Agent_BlueComet3", {"Oberan", 7, ""}},
        {"Agent_WhiteDwarf1", {"Veil", 6, ""}},
        {"Agent_WhiteDwarf2", {"Sototh", 5, ""}},
        {"Agent_WhiteDwarf3", {"Malus", 4, ""}},
        {"Agent_AcmeUniversal1", {"AresMagna", 5, ""}},
        {"Agent_AcmeUniversal2", {"Lacerta", 7, ""}},
        {"Agent_AcmeUniversal3", {"Regula", 7, ""}},
    };
    return all;
}

// The portrait of a player by its name, "Terran_Female2": two men and two women of each race.
std::optional<Bust> captain(const std::string& name) {
    if (name == "Castovar") return Bust{name, 0, ""};
    std::size_t cut = name.find('_');
    if (cut == std::string::npos || !isRace(name.substr(0, cut))) return std::nullopt;
    // "Terran_Female2" gives '2' - '1' = 1, plus 2 for a woman, so variant 3; the men get 0 and 1.
    // The name must end in 1 or 2 to stay in this range.
    int number = name.back() - '1';
    return Bust{name.substr(0, cut), number + (name.find("Female") == std::string::npos ? 0 : 2), ""};
}

// Pelgo, who is never seen: his channel shows noise and his sign.
Image nobody(int side) {
    Canvas canvas(side, side);
    Random random("Pelgo");
    canvas.box(canvas.whole()).fill({0x0A1826});
    for (int y = 0; y < side; y += 2) {
        for (int x = 0; x < side; x += 3) {
            // Squaring keeps the noise faint with few bright grains: 0.5 gives an opacity of about
            // 0.09, 1 would give 0.35.
            double grain = random.real();
            canvas.box({double(x), double(y), 3, 1}).fill({0x6FA8C8, grain * grain * 0.35});
        }
    }
    drawSign(canvas, "wrench", canvas.whole().center(), side * 0.55, {0xF0B858, 0.85});
    for (double y : {0.22, 0.61}) canvas.box({0, side * y, double(side), side * 0.05}).fill({0xD1E5F7, 0.12});
    return canvas.image();
}

// "MD" and unknown kinds take the last line.
Framing framingOf(const std::string& kind) {
    if (kind == "Icon") return {60, 60, 60, true};
    if (kind == "SM") return {80, 80, 64, true};
    if (kind == "LG") return {300, 300, 96, false, 0.48};
    if (kind == "Profile") return {178, 178, 76, true};
    return {121, 121, 70, true};
}

}  // namespace

void addPortraits(Pack& pack) {
    pack.group("portraits", "solid kit portraits icons");
    for (const auto& [file, name, kind] : namedPictures()) {
        Framing framing = framingOf(kind);
        if (name == "NPC_Pelgo") {
            pack.picture("assets/" + file, [=] { return nobody(framing.width); });
            continue;
        }
        std::optional<Bust> who = captain(name);
        if (auto found = cast().find(name); found != cast().end()) who = found->second;
        if (!who) continue;
        if (name.starts_with("Agent_")) {
            // Cuts "Agent_" and one final digit: "Agent_Starwind1" has 15 characters, so 8 are
            // taken from position 6, "Starwind".
            framing.light = int(emblemColor(name.substr(6, name.size() - 7)));
            if (kind == "MD") framing.width = framing.height = 100;
        }
        pack.picture("assets/" + file, [=] { return portrait(*who, framing); });
    }
    // The adjutant's moods, by the names that the tutorial uses.
    for (std::string mood : {"new", "Smile", "Flirty", "Surprised"}) {
        Framing framing{264, 241, 88, false, 0.56};
        pack.picture("assets/ZIDO_" + mood + ".png", [=] { return portrait({"Zido", 0, mood}, framing); });
    }
}
