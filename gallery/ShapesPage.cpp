/*
 * Builds a still page of four panels that show what the drawing calls can do: fills, outlines,
 * flattened rings, and drawings that belong to a container. Each panel comes from a function that
 * creates it, places shapes and captions at fixed coordinates and returns it; shapesPage only
 * arranges the results. A shape's style is set first and the outlines it applies to follow in the
 * same chain, in coordinates relative to the shape's own place. No state is kept and no events are
 * handled.
 */
#include <numbers>

#include "gallery/Kit.h"
#include "gallery/Pages.h"

using namespace kit;

namespace {

std::shared_ptr<Shape> shape(Container& parent, double x, double y) {
    return parent.addChild(make<Shape>(), x, y);
}

std::shared_ptr<Panel> fills() {
    auto panel = make<Panel>("FILLS", 340, 330);
    shape(*panel, 20, 46)->fill(0x2F7CA8).rectangle(0, 0, 90, 60);
    caption(*panel, "rectangle", 18, 110);
    shape(*panel, 125, 46)->fill(0x2F7CA8, 0.5).roundRectangle(0, 0, 90, 60, 14);
    caption(*panel, "round, half clear", 123, 110);
    shape(*panel, 230, 46)
        ->gradient({0, 0}, {90, 60}, {{0, 0x6BD7FF}, {0.5, 0x1F78AC}, {1, 0x0B1A2A}})
        .rectangle(0, 0, 90, 60);
    caption(*panel, "gradient", 228, 110);

    // Both circles belong to one fill and share the middle (35, 35), so what remains is a ring
    // from radius 20 to radius 35.
    shape(*panel, 20, 140)->fill(0x6BD7FF, 0.6).circle(35, 35, 35).circle(35, 35, 20);
    caption(*panel, "a hole where\nparts overlap", 18, 214);
    // The gradient's radius equals the circle's. Its last two stops have the same colour and
    // differ in opacity, so the disc fades out towards its rim instead of ending in a hard edge.
    shape(*panel, 125, 140)
        ->radial({35, 35}, 35, {{0, 0xFFE3B1}, {0.3, 0xF0B858}, {1, 0xF0B858, 0}})
        .circle(35, 35, 35);
    caption(*panel, "round gradient", 123, 214);
    shape(*panel, 230, 140)
        ->fill(0x3C9A4C)
        .moveTo(0, 70)
        .curveTo(10, 0, 45, 20)
        .curveTo(85, 45, 90, 0)
        .lineTo(90, 70)
        .close();
    caption(*panel, "curves", 228, 214);

    // Two lighter squares on the diagonal of a 12 by 12 tile become a chequered pattern once the
    // tile repeats. The area below is 36 high, which is exactly three tiles.
    auto tile = make<Bitmap>(12, 12, 0x123A56, 1);
    tile->fill({0, 0, 6, 6}, 0x1F5878);
    tile->fill({6, 6, 6, 6}, 0x1F5878);
    shape(*panel, 20, 262)->fill(tile).roundRectangle(0, 0, 195, 36, 8);
    caption(*panel, "a picture, repeated", 18, 300);
    // A line is centred on its path. From 0.5 to 89.5 with a width of 1 it covers 0 to 90 and
    // fills whole pixels; whole coordinates would spread it over two half pixels.
    shape(*panel, 230, 262)->fill(0xFF4040, 0).line(1, 0x3A789E).rectangle(0.5, 0.5, 89, 35);
    caption(*panel, "clear, yet caught", 228, 300);
    return panel;
}

std::shared_ptr<Panel> lines() {
    auto panel = make<Panel>("LINES", 340, 330);
    double y = 50;
    for (double width : {1.0, 2.0, 3.0, 5.0}) {
        shape(*panel, 20, y)->line(width, LIGHT).moveTo(0, 0.5).lineTo(130, 0.5);
        caption(*panel, std::to_string(int(width)) + " wide", 160, y - 9);
        y += 20;
    }
    auto star = shape(*panel, 270, 85);
    star->fill(0x50300C).line(1.5, 0xF0B858);
    // Ten points, 36 degrees apart, lie in turn on radius 42 and radius 17. The start at -90
    // degrees makes the first tip point upwards.
    for (int i = 0; i < 10; ++i) {
        double angle = (i * 36 - 90) * std::numbers::pi / 180;
        double radius = i % 2 ? 17 : 42;
        // The first point has to open the path. It is given as (0, -42) directly, which is what
        // the formula yields at -90 degrees. The edge from the tenth point back to it comes from
        // close().
        i ? star->lineTo(radius * std::cos(angle), radius * std::sin(angle)) : star->moveTo(0, -radius);
    }
    star->close();

    auto frame = shape(*panel, 20, 150);
    frame->fill(0x0D1F33)
        .line(1, 0x3A789E)
        .polygon({{0.5, 0.5}, {119.5, 0.5}, {119.5, 61.5}, {101.5, 79.5}, {0.5, 79.5}});
    caption(*panel, "filled with an outline", 18, 234);
    auto thin = shape(*panel, 170, 150);
    for (int i = 0; i < 15; ++i) thin->fill(0xACD1FF, 0.8).rectangle(i * 10, 0, 1, 80);
    caption(*panel, "equally thick at every scale", 168, 234);
    auto wave = shape(*panel, 20, 285);
    wave->line(2, 0x38F050).moveTo(0, 0);
    // Control points alternate between 24 above and 24 below the axis. A quadratic curve reaches
    // half of that, so the first arc runs from 0 to 30 and peaks at -12.
    for (int i = 0; i < 10; ++i) wave->curveTo(i * 30 + 15, i % 2 ? 24 : -24, i * 30 + 30, 0);
    return panel;
}

// Rings that are rotated and flattened, as for the ranges of ships and on the map.
std::shared_ptr<Panel> ranges() {
    auto panel = make<Panel>("RANGES", 340, 330);
    auto center = panel->addChild(make<Container>(), 170, 180);
    // The scale applies to whatever is inside, so rings and sector are computed as plain circles:
    // radius 150 appears 150 wide and 75 high on each side of the middle.
    center->setScaleY(0.5);
    for (int i = 0; i < 4; ++i) {
        double radius = 60 + i * 30;
        auto ring = shape(*center, 0, 0);
        // The inner circle cuts the hole. With radii 60, 90, 120 and 150, a width of 28 leaves a
        // gap of 2 between neighbours: the second ring covers 62 to 90.
        ring->fill(LIGHT, 0.06 + 0.03 * i).circle(0, 0, radius).circle(0, 0, radius - 28);
        ring->line(1, LIGHT, 0.5).circle(0, 0, radius);
    }
    auto sector = shape(*center, 0, 0);
    sector->fill(0xF0B858, 0.25).line(1.5, 0xF0B858).moveTo(0, 0);
    // Short straight pieces of 3 degrees stand in for the arc. Counting in whole degrees makes
    // sure that the end at 30 is reached.
    for (int i = -30; i <= 30; i += 3)
        sector->lineTo(150 * std::cos(i * std::numbers::pi / 180), 150 * std::sin(i * std::numbers::pi / 180));
    sector->close();
    // The ship goes into the panel and not into the flattened container, so it keeps its
    // proportions.
    panel->addChild(make<Image>(blueShip()), 138, 148);
    caption(*panel, "Circles in a container of half the height", 60, 298);
    return panel;
}

std::shared_ptr<Panel> frames() {
    auto panel = make<Panel>("DRAWN BENEATH THE CHILDREN", 1040, 340);
    for (int i = 0; i < 6; ++i) {
        auto card = panel->addChild(make<Container>(), 20 + i * 170, 46);
        std::uint32_t colors[] = {0xE7E7E7, 0x6ADB4C, 0x5285F7, 0xAB58FF, 0xFA9D2F, 0xFAFA66};
        const char* names[] = {"COMMON", "UNCOMMON", "RARE", "EPIC", "LEGENDARY", "ADVANCED"};
        card->drawing()
            .gradient({0, 0}, {0, 250}, {{0, 0x12304A}, {1, 0x07121F}})
            .line(1, colors[i])
            .polygon({{10.5, 0.5}, {149.5, 0.5}, {149.5, 235.5}, {135.5, 249.5}, {0.5, 249.5}, {0.5, 10.5}});
        card->drawing().fill(colors[i], 0.12).rectangle(1, 140, 148, 46);
        auto image = card->addChild(make<Image>(i % 2 ? redShip() : blueShip()), 27, 22);
        image->setScale(1.5);
        auto name = card->addChild(capitals(names[i], 17, colors[i]), 0, 150);
        // The width is known only once the text exists, hence the move afterwards. Rounding keeps
        // the letters on whole pixels.
        name->setX(std::round((150 - name->width()) / 2));
        auto level = card->addChild(text("Level " + std::to_string(i * 4 + 1), 12), 0, 200);
        level->setX(std::round((150 - level->width()) / 2));
        // Card i lights its first i + 1 bars. They are drawn after the image and the texts were
        // added, and still lie beneath them.
        for (int bar = 0; bar < 6; ++bar)
            card->drawing().fill(bar <= i ? LIGHT : 0x1B3A52).rectangle(22 + bar * 18, 226, 14, 4);
    }
    caption(*panel, "Every container has a drawing of its own, which lies below whatever is put into it.", 18, 306);
    return panel;
}

}  // namespace

std::shared_ptr<Container> shapesPage() {
    auto page = make<Container>();
    page->addChild(fills(), 0, 0);
    page->addChild(lines(), 350, 0);
    page->addChild(ranges(), 700, 0);
    page->addChild(frames(), 0, 345);
    return page;
}
