/*
 * Shows one of twelve pages at a time in a frame over a night sky. The constructor makes the
 * buttons and connects the signals; a press or an arrow key then ends in show(), which changes the
 * selected button, the page and _shown together. A page's number is its place in PAGES and also in
 * _buttons. layOut() draws the sky and fits the frame again when the stage is resized.
 */
#include "gallery/Gallery.h"

#include <random>

#include "gallery/Pages.h"
#include "platform/Stage.h"

namespace {

struct Entry {
    const char* name;
    std::shared_ptr<Container> (*make)();
};
constexpr Entry PAGES[] = {{"SHAPES", shapesPage},     {"PICTURES", picturesPage},   {"TEXT", textPage},
                           {"INPUT", inputPage},       {"FILTERS", filtersPage},     {"CONTAINERS", containersPage},
                           {"MOVEMENT", movementPage}, {"SOUND", soundPage},         {"THE CARD", cardPage},
                           {"THE KIT", kitPage},       {"PURCHASES", purchasesPage}, {"THE WORLD", worldPage}};

// A night sky with two clouds and some stars. Noise of less than one step of colour hides the edges between the steps.
std::shared_ptr<Bitmap> sky(int width, int height) {
    // The fixed seed gives the same sky again for the same size.
    std::minstd_rand random(7);
    std::uniform_real_distribution<double> part;
    Bitmap::Pixels pixels{width, height, {}};
    pixels.data.reserve(std::size_t(width) * std::size_t(height));
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            double u = double(x) / width;
            double v = double(y) / height;
            double blue = std::max(0.0, 1 - std::hypot(u - 0.8, (v - 0.2) * 0.7) * 1.8);
            double violet = std::max(0.0, 1 - std::hypot(u - 0.15, (v - 0.95) * 0.7) * 1.8);
            double noise = part(random);
            auto channel = [&](double ground, double one, double other) {
                // The cast cuts the fraction off, so noise turns 8.3 into 9 at about three pixels
                // in ten. The sums stay under 256 (red reaches at most 8 + 14 + 34 + 1), so no
                // channel spills into the next.
                return std::uint32_t(ground + blue * blue * one + violet * violet * other + noise);
            };
            pixels.data.push_back(0xFF000000 | channel(8, 14, 34) << 16 | channel(15, 44, 18) << 8 |
                                  channel(30, 72, 46));
        }
    }
    auto sky = make<Bitmap>(std::move(pixels));
    // One star for 3000 pixels, 341 at 1280 by 800. The grey added is at most 79, and 0xB0 + 79 is
    // just 255, so blue does not carry into green.
    for (int i = width * height / 3000; i--;)
        sky->setPixel(int(part(random) * width), int(part(random) * height),
                      0x6F93B0 + std::uint32_t(part(random) * 80) * 0x010101);
    return sky;
}

}  // namespace

Gallery::Gallery(int page) {
    stage().ground()->addChildAt(_sky, 0);  // beneath the objects of GpuDisplay
    _frame = addChild(make<Container>());
    _frame->addChild(kit::capitals("GALLERY", 28), 22, 14);
    for (const Entry& entry : PAGES) {
        auto button = _frame->addChild(make<kit::Button>(entry.name, 160, 34), 20, 76 + double(_buttons.size()) * 42);
        button->onPress.add(on<&Gallery::press>(this));
        _buttons.push_back(button);
    }
    auto full = _frame->addChild(make<kit::Button>("FULL SCREEN", 160, 34, kit::Button::GOLD), 20, 746);
    full->onPress.add(on<&Gallery::toggleFullScreen>(this));
    stage().resize.add(on<&Gallery::layOut>(this));
    stage().keyDown.add(on<&Gallery::key>(this));
    layOut();
    show(page);
}

Gallery::~Gallery() {
    // The sky hangs on the stage's ground and not in this object, so it has to be taken away by
    // hand.
    _sky->removeFromParent();
}

void Gallery::layOut() {
    double width = stage().width();
    double height = stage().height();
    _sky->setBitmap(sky(int(width), int(height)));
    // The frame is laid out for 1280 by 800 and only shrinks: a stage of 960 by 800 gives 0.75 and
    // the place (0, 100).
    double scale = std::min({1.0, width / 1280, height / 800});
    _frame->setScale(scale);
    _frame->move(std::round((width - 1280 * scale) / 2), std::round((height - 800 * scale) / 2));
}

void Gallery::show(int page) {
    constexpr int COUNT = std::size(PAGES);
    // Wraps at both ends: -1 becomes 11 and 12 becomes 0. The added COUNT is needed because a
    // remainder in C++ can be negative.
    page = (page % COUNT + COUNT) % COUNT;
    if (page == _shown) return;
    if (_shown >= 0) _buttons[std::size_t(_shown)]->setSelected(false);
    _shown = page;
    _buttons[std::size_t(page)]->setSelected(true);
    _frame->removeChild(_page);
    _page = _frame->addChild(PAGES[page].make(), 205, 50);
}

void Gallery::press(kit::Button& button) {
    for (std::size_t i = 0; i < _buttons.size(); ++i)
        if (_buttons[i].get() == &button) show(int(i));
}

void Gallery::key(KeyEvent& event) {
    constexpr int UP = 38;
    constexpr int DOWN = 40;
    // While an object has the focus, such as a text field, the arrows belong to it.
    if (stage().focus()) return;
    if (event.keyCode == UP) show(_shown - 1);
    if (event.keyCode == DOWN) show(_shown + 1);
}

void Gallery::toggleFullScreen() {
    stage().setFullScreen(!stage().fullScreen());
}
