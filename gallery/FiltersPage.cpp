/*
 * Builds four panels that show filters, masks and colour matrices on small pictures, and sets them
 * in two columns. Each panel has its own function, which makes the objects, sets their effects and
 * hands the panel back. mapPart() gives masks() and nested() something to cut or light. Nothing is
 * kept between calls but the shared ship and skin pictures, so effects are set on the Image that
 * shows a picture and not on the picture.
 */
#include "gallery/Kit.h"
#include "gallery/Pages.h"

using namespace kit;

namespace {

std::shared_ptr<Panel> glows() {
    auto panel = make<Panel>("GLOWS", 520, 330);
    std::uint32_t rarities[] = {0xE7E7E7, 0x6ADB4C, 0x5285F7, 0xAB58FF, 0xFA9D2F, 0xFAFA66};
    for (int i = 0; i < 6; ++i) {
        auto slot = panel->addChild(make<Image>(skin()), 18 + i * 82, 44);
        // The skin is 32 units square. Its cut corners take 9 units and its pale band ends at 12,
        // so a middle part from (10, 13) to (20, 17) leaves both out, and they are not distorted
        // at 70 by 70.
        slot->setGrid(Rectangle{10, 13, 10, 4});
        slot->setGridSize(70, 70);
        slot->setFilters({Filter::innerGlow(rarities[i])});
        // The ship lies beside the slot in the panel, not within it, so the slot's inner glow
        // leaves it alone. 64 units in a slot of 70 leave 3 on each side.
        panel->addChild(make<Image>(i % 2 ? redShip() : blueShip()), 21 + i * 82, 47);
    }
    caption(*panel, "Inner glows, the mark of rarity", 16, 118);

    panel->addChild(make<Image>(blueShip()), 24, 150)->setFilters({Filter::glow(0xFFFF00, 0.8, 5, 4, 3)});
    caption(*panel, "tight", 36, 222);
    panel->addChild(make<Image>(blueShip()), 124, 150)->setFilters({Filter::glow(LIGHT, 1, 16, 2, 2)});
    caption(*panel, "wide", 138, 222);
    panel->addChild(make<Image>(blueShip()), 224, 150)->setFilters({Filter::glow(0xFFFF00, 1, 5, 6)});
    Filter alone = Filter::glow(0xF9DA54, 1, 6, 6);
    alone.knockout = true;
    panel->addChild(make<Image>(blueShip()), 324, 150)->setFilters({alone});
    caption(*panel, "the glow alone", 320, 222);
    caption(*panel, "hard", 240, 222);
    // The list is also the order of work: with the two exchanged, the tint would fall on the glow
    // as well.
    panel->addChild(make<Image>(redShip()), 424, 150)
        ->setFilters({Filter::tint(0x80FF80), Filter::glow(0x80FF80, 1, 10)});
    caption(*panel, "tint, then glow", 416, 222);

    auto button = panel->addChild(make<Button>("BUILD NOW", 150, 34), 24, 262);
    button->setFilters({Filter::glow(0xFFFF00, 0.8, 5, 4, 3)});
    caption(*panel, "A filter takes a container with all that is in it.", 196, 270);
    return panel;
}

std::shared_ptr<Container> mapPart() {
    auto map = make<Container>();
    map->drawing().gradient({0, 0}, {130, 130}, {{0, 0x24587C}, {1, 0x0B1A2A}}).rectangle(0, 0, 130, 130);
    for (int i = 0; i < 14; ++i)
        map->drawing().fill(LIGHT, 0.15).rectangle(i * 10, 0, 1, 130).rectangle(0, i * 10, 130, 1);
    map->addChild(make<Image>(blueShip()), 10, 14);
    map->addChild(make<Image>(redShip()), 64, 60);
    map->addChild(capitals("SECTOR 7", 14), 30, 102);
    return map;
}

std::shared_ptr<Panel> masks() {
    auto panel = make<Panel>("MASKS", 510, 330);
    auto add = [&](int place, const std::shared_ptr<DisplayObject>& mask, const std::string& words) {
        double x = 20 + place * 162;
        auto map = panel->addChild(mapPart(), x, 48);
        if (mask) {
            // The mask becomes a child of the panel at the map's own place, so that its units from
            // 0 to 130 cover those of the map.
            mask->move(x, 48);
            panel->addChild(mask);
            map->setMask(mask);
        }
        caption(*panel, words, x - 2, 184, 140);
        return map;
    };
    add(0, nullptr, "a container");
    auto disc = make<Shape>();
    // Alpha stays whole up to 0.85 of the radius, about 55 of 65 units, and falls to nothing at
    // the rim.
    disc->radial({65, 65}, 65, {{0, 0}, {0.85, 0}, {1, 0, 0}}).circle(65, 65, 65);
    add(1, disc, "through a disc with a soft edge");
    auto large = make<Image>(blueShip());
    large->setWidth(130);
    large->setHeight(130);
    add(2, large, "through a picture");

    // A light across a frame, cut to the frame's shape.
    auto box = panel->addChild(make<Image>(skin()), 20, 228);
    // One image is seen and the other is the mask. Both need the same grid and size, or the light
    // would not end at the frame's edge.
    auto copy = panel->addChild(make<Image>(skin()), 20, 228);
    for (auto& image : {box, copy}) {
        image->setGrid(Rectangle{10, 13, 10, 4});
        image->setGridSize(200, 60);
    }
    auto shine = panel->addChild(make<Container>(), 20, 228);
    shine->drawing()
        .gradient({60, 0}, {140, 20}, {{0, 0xFFFFC0, 0}, {0.5, 0xFFFFC0, 0.8}, {1, 0xFFFFC0, 0}})
        .rectangle(0, 0, 200, 60);
    shine->setBlendMode(BlendMode::ADD);
    shine->setMask(copy);
    caption(*panel, "Light added within the shape of a frame", 236, 250);
    return panel;
}

std::shared_ptr<Panel> matrices() {
    auto panel = make<Panel>("COLOUR MATRICES", 520, 340);
    auto row = [&](double x, double y, const std::string& words) {
        auto made = panel->addChild(make<Container>(), x, y);
        made->drawing()
            .gradient({0, 0}, {0, 70}, {{0, 0xB07A26}, {1, 0x50300C}})
            .line(1, 0xF0B858)
            .roundRectangle(0.5, 0.5, 229, 69, 6);
        made->addChild(make<Image>(redShip()), 6, 3);
        made->addChild(capitals("BATTLESHIP", 18, 0xFFE3B1), 80, 10);
        made->addChild(text("Level 12", 12, 0xFFFFFF), 80, 36);
        caption(*panel, words, x - 2, y + 72);
        return made;
    };
    row(20, 40, "as it is");
    // A matrix has four rows, for red, green, blue and alpha, each of four factors and an offset.
    // The colour rows are nearly alike, which makes grey with a trace of colour: pure red gives
    // about 74, 48, 48. The last row halves alpha.
    row(270, 40, "grey, half clear: out of reach")
        ->setFilters({Filter::matrix({.29, .64, .06, 0, 0, .19, .74, .06, 0, 0, .19, .64, .16, 0, 0, 0, 0, 0, .5, 0})});
    row(20, 142, "multiplied")->setFilters({Filter::tint(0x80A0FF)});
    // Factor -1 and offset 255 turn a channel round: 176 becomes 79. The alpha row leaves alpha as
    // it is.
    row(270, 142, "turned round")->setFilters({Filter::matrix({-1, 0, 0,  0, 255, 0, -1, 0, 0, 255,
                                                               0,  0, -1, 0, 255, 0, 0,  0, 1, 0})});
    auto faded = row(20, 244, "children show through each other");
    faded->setAlpha(0.5);
    auto whole = row(270, 244, "cached: it fades as a whole");
    // Drawn into one picture first, the row fades once. Above, alpha works on the children one by
    // one, and the background shows through the ship.
    whole->setCached(true);
    whole->setAlpha(0.5);
    return panel;
}

std::shared_ptr<Panel> nested() {
    auto panel = make<Panel>("WITHIN EACH OTHER", 510, 340);
    auto window = panel->addChild(make<Container>(), 20, 48);
    for (int i = 0; i < 2; ++i) {
        auto map = window->addChild(mapPart(), i * 140, 0);
        auto disc = window->addChild(make<Shape>(), i * 140, 0);
        disc->fill(0).circle(65, 65, 62);
        map->setMask(disc);
        map->setFilters({Filter::glow(i ? 0xFF7D4F : LIGHT, 1, 8, 2, 2)});
    }
    window->setScrollRect(Rectangle{30, 10, 220, 110});
    caption(*panel, "masks with glows in a scroll window", 18, 162);

    auto turned = panel->addChild(make<Container>(), 330, 60);
    // Map and mask are both children of this container, so they turn together and still cover each
    // other.
    turned->setRotation(14);
    auto map = turned->addChild(mapPart(), 0, 0);
    auto star = turned->addChild(make<Shape>(), 0, 0);
    star->fill(0).polygon({{65, 0}, {130, 65}, {65, 130}, {0, 65}});
    map->setMask(star);
    caption(*panel, "turned as a whole", 330, 208);

    auto scaled = panel->addChild(make<Container>(), 20, 200);
    scaled->setScale(0.7);
    auto card = scaled->addChild(mapPart(), 0, 0);
    card->setFilters({Filter::innerGlow(0x73BDF0, 1, 25)});
    caption(*panel, "scaled to 0.7, glowing inwards", 120, 240);
    return panel;
}

}  // namespace

std::shared_ptr<Container> filtersPage() {
    auto page = make<Container>();
    page->addChild(glows(), 0, 0);
    page->addChild(masks(), 530, 0);
    page->addChild(matrices(), 0, 345);
    page->addChild(nested(), 530, 345);
    return page;
}
