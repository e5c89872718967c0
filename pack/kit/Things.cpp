/*
 * Draws pictures that show models: resources, crates, ships, portraits, emblems and the sky.
 * thingDrawings hands the functions out by name, and drawSkin calls the one that an order asks
 * for. They read what to show from the order's choices or words, render it to an image where a
 * model is needed, and paste that by its centre. Painting runs from back to front, so plates and
 * lights come before the pictures they carry, and cuts that fade an edge come last.
 */
#include <cmath>
#include <numbers>

#include "pack/icons/Workshop.h"
#include "pack/kit/Emblems.h"
#include "pack/kit/Glass.h"
#include "pack/kit/Signs.h"
#include "pack/portraits/Busts.h"
#include "pack/ships/Hulls.h"
#include "pack/sky/Nebula.h"
#include "pack/sky/Planet.h"

// Skins that show models: resources, faction cards, rewards.
namespace {

// Pressed pictures are slightly faded and disabled ones strongly. The light for OVER and SELECTED
// is drawn before the picture, so that it shines from behind, and its radius just reaches the
// nearer pair of edges.
void lay(Canvas& canvas, const Image& picture, ButtonState state) {
    Point center = canvas.whole().center();
    double alpha = state == ButtonState::DISABLED ? 0.35 : 1;
    if (state == ButtonState::DOWN) alpha = 0.75;
    if (state == ButtonState::OVER || state == ButtonState::SELECTED)
        canvas.light(center, std::min(canvas.width(), canvas.height()) * 0.5, {GLOW, 0.65});
    canvas.paste(picture, center, 1, alpha);
}

void item(Canvas& canvas, const PictureOrder& order) {
    // A word in the order takes precedence over its first choice. Without words there must be at
    // least one choice.
    const std::string& name = order.words.empty() ? order.choices[0] : order.word(0);
    lay(canvas, shot(thing(name), order.width, order.height, {0.9}), order.state);
}

// A resource's picture beside a field for its amount.
void amount(Canvas& canvas, const PictureOrder& order) {
    // The picture's square is as wide as the order is high. The field starts at half that width,
    // so the pane drawn afterwards overlaps its left end: at height 40 the field begins at 20 and
    // the pane ends at 40.
    double height = order.height;
    Cuts cuts{0, 0, 8, 0};
    canvas.box({height * 0.5, 6.5, order.width - height * 0.5 - 0.5, height - 13}, cuts)
        .fill({WELL, 0.75})
        .stroke(1, {0x28506C});
    pane(canvas, {0, 0, height, height}, {6, 0, 6, 0}, paint("icon"), ButtonState::UP);
    canvas.paste(shot(thing(order.choices[0]), int(height), int(height), {0.8}), {height / 2, height / 2});
}

void chestGlow(Canvas& canvas, const PictureOrder& order) {
    canvas.light({order.width / 2.0, order.height * 0.5}, order.width * 0.5, {0xFFD060, 0.9});
}

void sparkles(Canvas& canvas, const PictureOrder& order) {
    // Any choice other than "B" gives the first set. The places are fixed pixels and do not follow
    // the order's size.
    bool second = order.choices[0] == "B";
    // Both lists need the same length, since the loop picks between them as one array type.
    constexpr Point FIRST[] = {{14, 22}, {48, 14}, {56, 46}, {24, 60}},
                    OTHER[] = {{30, 10}, {8, 44}, {40, 36}, {60, 64}};
    int index = 0;
    for (Point place : second ? OTHER : FIRST) {
        // Large and small sparkles alternate, beginning with a large one.
        double size = index++ % 2 ? 4 : 6.5;
        canvas.light(place, size * 1.5, {0xFFE9A8, 0.7});
        // Two thin rhombs, one turned by a quarter, make a four-pointed star.
        for (double turn : {0.0, 0.25}) {
            canvas.at(place, 1, turn, [&] {
                canvas.shape({{-size, 0}, {0, -0.9}, {size, 0}, {0, 0.9}}).fill({WHITE});
            });
        }
    }
}

void loginCrate(Canvas& canvas, const PictureOrder& order) {
    // The first choice is the crate's number and has to parse as one, or stoi throws. The second
    // is its state; a word other than "Closed" or "Claim" leaves the crate empty.
    const std::string& state = order.choices[1];
    Lid lid = Lid::EMPTY;
    if (state == "Closed") lid = Lid::CLOSED;
    if (state == "Claim") lid = Lid::OPEN;
    Solid solid;
    crate(solid, std::stoi(order.choices[0]), lid);
    canvas.paste(shot(solid, order.width, order.height, {0.88}), canvas.whole().center());
}

void crateGlow(Canvas& canvas, const PictureOrder& order) {
    canvas.light(canvas.whole().center(), order.width * 0.5, {0xFFCF4F, 0.85});
}

void buff(Canvas& canvas, const PictureOrder& order) {
    pane(canvas, canvas.whole(), {5, 0, 5, 0}, paint("icon"), order.state);
    // The pane follows every state through its own argument, but the picture changes for DISABLED
    // alone.
    canvas.paste(shot(thing(order.word(0)), order.width, order.height, {0.76}), canvas.whole().center(), 1,
                 order.state == ButtonState::DISABLED ? 0.4 : 1);
}

// Names other than "VUR" and "SOV" fall through to Ziriraza without an error.
People peopleOf(const std::string& name) {
    if (name == "VUR") return People::Vur;
    return name == "SOV" ? People::Zavovovudiv : People::Ziriraza;
}

Image ship(People people, HullClass hull, int width, int height, double share, double heading) {
    return shot(makeHull(people, hull), width, height, {share, heading, 0.8});
}

void shipTab(Canvas& canvas, const PictureOrder& order) {
    // Built on the first call and kept. An unknown class code makes at() throw, while an unknown
    // people does not fail in peopleOf.
    static const std::map<std::string, HullClass> classes = {
        {"LF", HullClass::Fighter},   {"HF", HullClass::HeavyFighter}, {"CV", HullClass::Corvette},
        {"DD", HullClass::Destroyer}, {"BS", HullClass::Battleship},   {"DN", HullClass::Dreadnought},
        {"TS", HullClass::Transport}};
    pane(canvas, canvas.whole(), {5, 0, 5, 0}, paint("icon"), order.state);
    canvas.paste(ship(peopleOf(order.choices[0]), classes.at(order.choices[1]), order.width, order.height, 0.84, 0.5),
                 canvas.whole().center());
}

void emblem(Canvas& canvas, const PictureOrder& order) {
    canvas.light(canvas.whole().center(), order.height * 0.62, {emblemColor(order.choices[0]), 0.22});
    drawEmblem(canvas, order.choices[0], canvas.whole().center(), order.height * 0.82);
}

// A card of the faction screen: the people's emblem, its largest ship, and room for two buttons at the foot.
void factionCard(Canvas& canvas, const PictureOrder& order) {
    const std::string& people = order.choices[0];
    // The people's colour tints the plate, the glow and the border, so a card needs no colours of
    // its own.
    std::uint32_t light = emblemColor(people);
    double width = order.width, height = order.height;
    Cuts cuts{18, 0, 18, 0};
    canvas.box(canvas.whole().line(), cuts);
    canvas.fill(Gradient::down(
        0, height,
        {{0, {mix(0x12304A, light, 0.16), 0.96}}, {0.5, {mix(0x081422, light, 0.05), 0.96}}, {1, {0x050C16, 0.97}}}));
    // The wide light and the foot band would spill over the two cut corners, so they are drawn
    // within the card's outline. Heights are fixed: the ship's picture covers 147 to 357 and the
    // foot darkens from 352 on, which a card must exceed.
    canvas.within([&] {
        canvas.light({width / 2, 250}, width * 0.72, {light, 0.40});
        drawEmblem(canvas, people, {width / 2, 92}, 118);
        canvas.paste(ship(peopleOf(people), HullClass::Battleship, int(width), 210, 0.94, 0.5), {width / 2, 252});
        canvas.box({0, 352, width, height - 352});
        canvas.fill(Gradient::down(352, 400, {{0, {WELL, 0}}, {1, {WELL, 0.55}}}));
    });
    innerGlow(canvas, canvas.whole(), cuts, light, 0.35);
    // The outline is set anew, because the foot band has become the current path since.
    canvas.box(canvas.whole().line(), cuts).stroke(1, {mix(light, 0x1F4058, 0.45)});
    canvas.line({{0.8, 80}, {0.8, 18}, {18, 0.8}, {110, 0.8}}).neon(1.6, light);
    // The same bent line as at the upper left, mirrored through the card's middle.
    canvas
        .line({{width - 110, height - 0.8},
               {width - 18, height - 0.8},
               {width - 0.8, height - 18},
               {width - 0.8, height - 80}})
        .neon(1.6, light);
}

void raceBar(Canvas& canvas, const PictureOrder& order) {
    std::uint32_t light = emblemColor(order.choices[0]);
    Cuts cuts{0, 0, 12, 0};
    canvas.box(canvas.whole().line(), cuts);
    // The people's colour is stronger at the left, 0.32 against 0.08, and leads on from the solid
    // strip drawn last inside the border.
    canvas.fill(Gradient::across(0, order.width,
                                 {{0, {mix(0x0C1E2E, light, 0.32), 0.92}}, {1, {mix(0x07121F, light, 0.08), 0.92}}}));
    canvas.stroke(1, {mix(light, 0x0C1E2E, 0.45)});
    canvas.box({1, 1, 4, order.height - 2.0}).fill({light});
}

void face(Canvas& canvas, const PictureOrder& order) {
    // The lowest 12 percent fade out: at height 200 the fade is 24 high and begins at 176.
    double height = order.height, fade = height * 0.12;
    Framing framing{order.width, order.height, std::stod(order.word(1)), false, 0.5};
    canvas.paste(portrait({order.word(0), 0, ""}, framing), canvas.whole().center());
    canvas.box({0, height - fade, double(order.width), fade});
    // cut takes away by the gradient's alpha, nothing at the top of the band and everything at the
    // foot. It must follow the paste, or there would be nothing to fade.
    canvas.cut(Gradient::down(height - fade, height, {{0, {0, 0}}, {1, {0, 1}}}));
}

// The notice for resources that were won. The client writes the amounts beside the pictures.
void resourceToast(Canvas& canvas, const PictureOrder& order) {
    PictureOrder plain = order;
    // The copy gets another drawing name so that drawSkin finds the plain toast; with its own name
    // this function would call itself without end.
    plain.drawing = "toast";
    drawSkin(canvas, plain);
    constexpr std::pair<const char*, Point> PLACES[] = {
        {"Credits", {54, 118}}, {"Alloy", {204, 118}}, {"Energy", {54, 153}}, {"Synthetics", {204, 153}}};
    // Pictures are 32 high and the rows 35 apart, so three pixels stay free between them.
    for (auto [name, place] : PLACES) canvas.paste(shot(thing(name), 34, 32, {0.9}), place);
}

// A golden plate that rises behind the window of an offer.
void goldPlate(Canvas& canvas, const PictureOrder& order) {
    double width = order.width, height = order.height, middle = width / 2;
    // The right half mirrors the left. The points keep their order only while 60 is less than
    // middle - 70, that is for widths above 260.
    std::vector<Point> outline{{12, height},     {60, 42},          {middle - 70, 30}, {middle - 34, 4},
                               {middle + 34, 4}, {middle + 70, 30}, {width - 60, 42},  {width - 12, height}};
    canvas.shape(outline);
    canvas.fill(Gradient::down(0, height, {{0, {0xE8B85A}}, {0.45, {0xA06A1E}}, {1, {0x50300C}}}));
    canvas.within([&] {
        // The lines slant by the plate's full height, so the first ones start that far to the left
        // to cover the lower left corner as well.
        for (double x = -height; x < width + height; x += 16)
            canvas.line({{x, 0}, {x + height, height}}).stroke(5, {WHITE, 0.05});
    });
    canvas.shape(outline).neon(1.6, 0xF0B858);
    // At 64 high and centred on 36, the picture begins at 4, level with the plate's top edge.
    canvas.paste(shot(thing("Palladium"), 64, 64, {0.92}), {middle, 36});
}

// The sky behind the first screens.
void firmament(Canvas& canvas, const PictureOrder& order) {
    constexpr int TILE = 1024;
    sky::Gas first = sky::gas(0x080F20, 0x1A4A80, 0x7CC0E0, 0.62f, 0.08f);
    sky::Gas second = sky::gas(0x05060C, 0x4A2468, 0xC080D0, 0.34f, -0.05f);
    sky::Light light = sky::nebula("Firmament", TILE, first, second);
    // Stars are added to the light itself, so this has to come before it is turned into an image.
    sky::addStars(light, "Firmament", 1400, 10, 1);
    Image tile = light.opaque();
    Image whole(order.width, order.height);
    // The tile repeats across but not down, so it covers heights up to 1024. A width of 2560 takes
    // three tiles, the last running past the edge.
    for (int x = 0; x < order.width; x += TILE) whole.lay(tile, x, 0);
    canvas.paste(whole, canvas.whole().center());
    sky::World world{sky::World::SEA, 430, {0x0A2438, 0x123F58, 0x4A5A3C, 0x7A6A48, 0xA89070, 0xE0E0E0},
                     0x6BB8FF,        1,   0.5f,
                     0xFFC070,        {}};
    // The planet's centre lies 250 below the lower edge. Its picture reaches 512 up from there, so
    // at most its top 262 rows are seen.
    canvas.paste(sky::planet("Firmament", TILE, world).clear(), {order.width * 0.5, order.height + 250.0});
    canvas.box(canvas.whole());
    // The veil lies over sky and planet alike, and is thinnest in the middle.
    canvas.fill(
        Gradient::round(canvas.whole().center(), 200, order.width * 0.62, {{0, {NIGHT, 0.20}}, {1, {NIGHT, 0.50}}}));
    // The picture's edges fade to black, which larger windows show around it.
    double width = order.width, height = order.height, side = 100, end = 60;
    // The four cuts come last so that they fade everything painted before. Alpha is 1 at the outer
    // edge and 0 inward, and neighbouring bands overlap in the corners.
    canvas.box({0, 0, side, height}).cut(Gradient::across(0, side, {{0, {0, 1}}, {1, {0, 0}}}));
    canvas.box({width - side, 0, side, height}).cut(Gradient::across(width - side, width, {{0, {0, 0}}, {1, {0, 1}}}));
    canvas.box({0, 0, width, end}).cut(Gradient::down(0, end, {{0, {0, 1}}, {1, {0, 0}}}));
    canvas.box({0, height - end, width, end}).cut(Gradient::down(height - end, height, {{0, {0, 0}}, {1, {0, 1}}}));
}

}  // namespace

// The keys are what orders must name, and some differ from the functions, such as "crate" for
// loginCrate. drawSkin merges this family last, so a name another family already uses would hide
// the one here.
Drawings thingDrawings() {
    return {{"item", item},
            {"amount", amount},
            {"chestGlow", chestGlow},
            {"sparkles", sparkles},
            {"crate", loginCrate},
            {"crateGlow", crateGlow},
            {"buff", buff},
            {"ship", shipTab},
            {"emblem", emblem},
            {"factionCard", factionCard},
            {"raceBar", raceBar},
            {"face", face},
            {"goldPlate", goldPlate},
            {"firmament", firmament},
            {"resourceToast", resourceToast}};
}
