/*
 * Builds a page of three panels that show tweens at work, each panel starting its movements in its
 * own constructor. The endless movements need no timer: the completion callback of one tween
 * starts the next, either through the same method with a flipped flag or through a partner method.
 * Those callbacks are wrapped in whileAlive together with the panel they call.
 */
#include "gallery/Kit.h"
#include "gallery/Pages.h"
#include "platform/Tween.h"

using namespace kit;

namespace {

class Eases : public Panel {
public:
    Eases() : Panel("EASES", 1040, 260) {
        const char* names[] = {"easeNone", "easeIn", "easeOut", "easeInOut"};
        for (int i = 0; i < 4; ++i) {
            addChild(text(names[i], 12), 16, 50 + i * 50);
            drawing().fill(0x1B3A52).rectangle(110, 58 + i * 50, 900, 1);
            _ships[i] = addChild(make<Image>(i % 2 ? redShip() : blueShip()), 110, 26 + i * 50);
        }
        run();
    }

private:
    // Flips the side to go to and sends all four ships there. The constructor's call makes the
    // first trip run from 110 to 940.
    void run() {
        constexpr Ease EASES[] = {easeNone, easeIn, easeOut, easeInOut};
        _there = !_there;
        for (int i = 0; i < 4; ++i) {
            Tween::Values values{.x = _there ? 940.0 : 110.0, .delay = 0.4, .ease = EASES[i]};
            // The four tweens share duration and delay, so one callback is enough to start the
            // next trip. With one on each ship, run() would be called four times a trip and flip
            // _there back again.
            if (i == 0) values.onComplete = whileAlive(this, [this] { run(); });
            Tween::to(*_ships[i], 2.5, values);
        }
    }

    std::shared_ptr<Image> _ships[4];
    bool _there = false;
};

class Pulses : public Panel {
public:
    Pulses() : Panel("ENDLESS", 510, 420) {
        addChild(make<Button>("CLAIM", 150, 34, Button::GREEN), 30, 60);
        _light = addChild(make<Shape>(), 30, 60);
        _light->fill(0xFFFFFF, 0.5).polygon({{7, 0}, {150, 0}, {150, 27}, {143, 34}, {0, 34}, {0, 7}});
        _light->setBlendMode(BlendMode::ADD);
        brighter();
        caption(*this, "Two movements that start each other", 28, 100);

        _ship = addChild(make<Container>(), 380, 90);
        // The image is 64 wide and high, so at -32 its middle lies on the container's origin and
        // grow() scales it about that point.
        _ship->addChild(make<Image>(blueShip()), -32, -32);
        grow();
        caption(*this, "The scale of a container", 320, 150);

        _number = addChild(capitals("0", 40, 0xFFE3B1), 28, 180);
        count();
        caption(*this, "A plain number", 28, 240);

        for (int i = 0; i < 12; ++i) {
            auto box = addChild(make<Shape>(), 30 + i * 38, 340);
            box->fill(LIGHT, 0.3 + 0.05 * i).rectangle(0, 0, 30, 30);
            // The values given are where the box starts; it ends where it was added, at y 340. The
            // last one waits 11 * 0.12 = 1.32 seconds.
            Tween::from(*box, 0.8, {.y = 240, .alpha = 0, .delay = i * 0.12});
        }
        caption(*this, "One after the other, from elsewhere to their places", 28, 380);
    }

private:
    void brighter() {
        Tween::to(*_light, 0.8, {.alpha = 1, .onComplete = whileAlive(this, [this] { darker(); })});
    }
    void darker() {
        Tween::to(*_light, 0.8, {.alpha = 0, .ease = easeIn, .onComplete = whileAlive(this, [this] { brighter(); })});
    }
    void grow() {
        _large = !_large;
        double scale = _large ? 1.7 : 1;
        Tween::to(
            *_ship, 0.9,
            {.scaleX = scale, .scaleY = scale, .ease = easeInOut, .onComplete = whileAlive(this, [this] { grow(); })});
    }
    void count() {
        Tween::number(*this, 4, 0, 12500, [this](double value) { _number->setText(std::to_string(int(value))); });
    }

    std::shared_ptr<Shape> _light;
    std::shared_ptr<Container> _ship;
    std::shared_ptr<TextField> _number;
    bool _large = false;
};

class Entrances : public Panel {
public:
    Entrances() : Panel("A WINDOW COMES AND GOES", 520, 420) {
        auto stageOf = addChild(make<Container>(), 1, 27);
        stageOf->setScrollRect(Rectangle{0, 0, 518, 340});
        // At -190 the 180 high window ends 10 above the clipped area, so it is hidden until
        // toggle() brings it down to 70.
        _window = stageOf->addChild(make<Panel>("WINDOW", 300, 180), 110, -190);
        _window->addChild(
            text("It slides in from above in half a second, and out again in a third of one.", 12, PLAIN, 270), 14, 40);
        auto toggle = addChild(make<Button>("OPEN", 130, 32), 195, 376);
        toggle->onPress.add(on<&Entrances::toggle>(this));
        // The local button hides the method's name, hence `this->`.
        this->toggle();
    }

private:
    void toggle() {
        _open = !_open;
        Tween::to(*_window, _open ? 0.5 : 0.3, {.y = _open ? 70.0 : -190.0});
    }

    std::shared_ptr<Panel> _window;
    bool _open = false;
};

}  // namespace

std::shared_ptr<Container> movementPage() {
    auto page = make<Container>();
    page->addChild(make<Eases>(), 0, 0);
    page->addChild(make<Pulses>(), 0, 275);
    page->addChild(make<Entrances>(), 520, 275);
    return page;
}
