/*
 * Builds a page of four panels about bitmaps: ways to alter one image, nine-slice scaling, frames
 * cut from a sheet, and bitmaps that are drawn at run time. Each function makes its panel, adds
 * exhibits with captions and returns it, and picturesPage() places the four in two rows. The
 * sheet's bitmap is made on the first call and shared by later ones.
 */
#include "gallery/Kit.h"
#include "gallery/Pages.h"

using namespace kit;

namespace {

std::shared_ptr<Panel> colors() {
    auto panel = make<Panel>("COLOURS", 520, 330);
    // Places run along rows of five: 7 is column 2 of the second row, so x = 216 and y = 186. The
    // image is returned for the caller to alter.
    auto exhibit = [&](int place, const std::string& words) {
        double x = 16 + place % 5 * 100;
        double y = 44 + place / 5 * 142;
        caption(*panel, words, x - 2, y + 100, 92);
        auto ground = panel->addChild(make<Shape>(), x, y);
        ground->fill(0x24587C, 0.35).rectangle(0, 0, 88, 96);
        return panel->addChild(make<Image>(blueShip()), x + 12, y + 16);
    };
    exhibit(0, "as it is");
    exhibit(1, "tinted red")->setTint(0xFF5040);
    exhibit(2, "all violet")->setColorTransform(0.025, 0xC96BFF);
    exhibit(3, "alpha 0.4")->setAlpha(0.4);
    exhibit(4, "adding light")->setBlendMode(BlendMode::ADD);
    exhibit(5, "four colours")->setCornerColors(0xFF4040, 0xFFFF40, 0x4040FF, 0x40FF40);
    auto mirrored = exhibit(6, "mirrored");
    mirrored->setScaleX(-1);
    // A negative scale mirrors about the image's left edge, which throws it 64 to the left; this
    // brings it back.
    mirrored->setX(mirrored->x() + 64);
    auto turned = exhibit(7, "turned by 30°");
    // Puts the image's middle on the origin, turns it there by 0.52 radians (29.8 degrees) and
    // moves it to its place. Without the first step it would turn about its corner.
    turned->setMatrix(Matrix().translate(-32, -32).rotate(0.52).translate(turned->x() + 32, turned->y() + 32));
    auto wide = exhibit(8, "80 wide, 40 high");
    // Half the change in size keeps the image centred: (80 - 64) / 2 = 8 to the left, (64 - 40) /
    // 2 = 12 down.
    wide->move(wide->x() - 8, wide->y() + 12);
    wide->setWidth(80);
    wide->setHeight(40);
    auto grey = exhibit(9, "grey, half clear");
    // Each colour row is the same mix of .19, .64 and .06 with .1 added for its own channel, so a
    // trace of colour stays. The last row halves alpha.
    grey->setFilters({Filter::matrix({.29, .64, .06, 0, 0, .19, .74, .06, 0, 0, .19, .64, .16, 0, 0, 0, 0, 0, .5, 0})});
    return panel;
}

std::shared_ptr<Panel> slices() {
    auto panel = make<Panel>("NINE-SLICE", 510, 330);
    panel->addChild(make<Image>(skin()), 20, 46);
    caption(*panel, "32 by 32", 18, 82);
    struct {
        double x, y, width, height;
    } boxes[] = {{90, 46, 120, 32}, {230, 46, 260, 48}, {20, 116, 100, 160}, {140, 116, 350, 160}};
    for (auto& box : boxes) {
        auto image = panel->addChild(make<Image>(skin()), box.x, box.y);
        // Of the 32 pixels this leaves borders of 10 left, 12 right, 13 above and 15 below. In the
        // box of 260 by 48 the middle part grows to 238 by 20.
        image->setGrid(Rectangle{10, 13, 10, 4});
        image->setGridSize(box.width, box.height);
    }
    caption(*panel, "The corners keep their size, the rest is stretched. It costs nine quads and no memory.", 18, 290);
    return panel;
}

std::shared_ptr<Panel> sheet() {
    auto panel = make<Panel>("SHEETS AND FRAMES", 520, 340);
    // A sheet with a ship in four headings, cut close and 2 pixels apart.
    static const auto bitmap = [] {
        auto made = make<Bitmap>(268, 66);
        for (int i = 0; i < 4; ++i)
            made->draw(*blueShip(), Matrix().translate(-32, -32).rotate(i * 0.785).translate(i * 67 + 33, 33));
        return made;
    }();
    panel->addChild(make<Image>(bitmap), 20, 50);
    caption(*panel, "One sheet on the card …", 18, 122);
    auto texture = make<Texture>(bitmap);
    for (int i = 0; i < 4; ++i) {
        // The second rectangle is relative to the cut: it begins 8 before it and measures 65 + 16
        // = 81, which leaves an empty margin of 8 on each side.
        auto frame = make<Texture>(*texture, Rectangle{i * 67.0, 0, 65, 65}, Rectangle{-8, -8, 81, 81});
        auto ground = panel->addChild(make<Shape>(), 20 + i * 100, 150);
        ground->line(1, 0x3A789E).rectangle(0.5, 0.5, 80, 80);
        panel->addChild(make<Image>(frame), 20 + i * 100, 150);
    }
    caption(*panel, "… and frames of it, which are larger than what was cut out", 18, 236);
    return panel;
}

std::shared_ptr<Panel> drawing() {
    auto panel = make<Panel>("DRAWN BY THE PROGRAM", 510, 340);
    auto content = make<Container>();
    content->drawing().gradient({0, 0}, {200, 120}, {{0, 0x12304A}, {1, 0x3A1A4A}}).rectangle(0, 0, 200, 120);
    content->addChild(make<Image>(redShip()), 20, 28)->setFilters({Filter::glow(0xFF7D4F, 0.8, 12)});
    content->addChild(capitals("POSTCARD", 20), 92, 44);
    auto card = make<Bitmap>(200, 120);
    card->draw(*content);
    panel->addChild(make<Image>(card), 20, 46);
    caption(*panel, "a container, drawn into a bitmap", 18, 170);

    auto small = make<Bitmap>(200, 120, 0x0B1A2A, 1);
    // At 0.24 the card measures 48 by 28.8 and fits a cell of 50 by 30. Copy 6 lands at 101, 31.
    for (int i = 0; i < 16; ++i)
        small->draw(*card, Matrix().scale(0.24, 0.24).translate(1 + i % 4 * 50, 1 + i / 4 * 30));
    panel->addChild(make<Image>(small), 270, 46);
    caption(*panel, "… and that one into another", 268, 170);

    auto plot = make<Bitmap>(450, 100, 0x040A12, 1);
    for (int x = 0; x < 450; ++x) {
        // The waves add up to 42 at most, so the height stays between 8 and 92. That keeps 99 - y
        // inside the bitmap and the division by height away from zero.
        int height = int(50 + 30 * std::sin(x * 0.05) + 12 * std::sin(x * 0.17));
        for (int y = 0; y < height; ++y) plot->setPixel(x, 99 - y, 0x1F78AC, 0.25 + 0.75 * y / height);
    }
    panel->addChild(make<Image>(plot), 20, 200);
    caption(*panel, "pixel by pixel", 18, 304);
    return panel;
}

}  // namespace

std::shared_ptr<Container> picturesPage() {
    auto page = make<Container>();
    page->addChild(colors(), 0, 0);
    page->addChild(slices(), 530, 0);
    page->addChild(sheet(), 0, 345);
    page->addChild(drawing(), 530, 345);
    return page;
}
