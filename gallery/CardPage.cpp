/*
 * Shows 2,000 moving ships in a GpuDisplay, beside a panel that names the driver and counts the
 * contexts created. The constructor fills the display and connects its events. From then on, each
 * frame of the stage calls fly, which gives every ship a new matrix, and each new context calls
 * created, which rewrites the text.
 */
#include "gallery/Kit.h"
#include "gallery/Pages.h"
#include "platform/GpuDisplay.h"
#include "platform/Stage.h"
#include "platform/Window.h"

using namespace kit;

namespace {

// Ships in a GpuDisplay, which lies beneath all windows. The game shows its world in the same way.
class World : public Container {
public:
    World() {
        auto panel = addChild(make<Panel>("BENEATH ALL WINDOWS", 420, 190), 0, 0);
        _words = panel->addChild(text("", 12, PLAIN, 390), 14, 36);
        auto lose = panel->addChild(make<Button>("LOSE THE CONTEXT", 190, 30, Button::RED), 16, 146);
        lose->onPress.add(on<&World::lose>(this));

        // All the ships share these two textures. Every third one, beginning with the first, is
        // red.
        auto texture = make<Texture>(blueShip());
        auto other = make<Texture>(redShip());
        for (int i = 0; i < COUNT; ++i) {
            auto ship = make<Image>(i % 3 ? texture : other);
            ship->setScale(0.5);
            _display->root()->addChild(ship);
            _ships.push_back(ship);
        }
        // Connected before start(), so that a context created during that call is counted, too.
        _display->contextCreated.add(on<&World::created>(this));
        _display->start();
        stage().frame.add(on<&World::fly>(this));
        fly();
    }

private:
    static constexpr int COUNT = 2000;

    void created() {
        ++_contexts;
        _words->setText(std::to_string(COUNT) + " ships, moved and turned 30 times a second.\nDriver: " +
                        _display->driver() + "\nContexts so far: " + std::to_string(_contexts));
    }
    void lose() { Window::current()->loseContext(); }
    void fly() {
        // A fixed step for each frame, not the real time: if frames are late, the spiral turns
        // more slowly.
        _time += 1 / Stage::FRAME_RATE;
        for (int i = 0; i < COUNT; ++i) {
            // The ships form a spiral that turns.
            double angle = i * 2.39996 + _time * 0.1;
            // The root spaces the ships evenly, as a circle's area grows with the square of its
            // radius. The last ship is at about 760.
            double radius = 17 * std::sqrt(double(i));
            double x = 740 + std::cos(angle) * radius;
            double y = 430 + std::sin(angle) * radius * 0.55;
            // Moves the point 32, 32 to the origin first, so that the ship is scaled and turned
            // around it. The rotation follows the tangent of the flattened circle: at angle 0 it
            // is atan2(0.55, 0), a quarter turn.
            _ships[std::size_t(i)]->setMatrix(Matrix()
                                                  .translate(-32, -32)
                                                  .scale(0.45, 0.45)
                                                  .rotate(std::atan2(std::cos(angle) * 0.55, -std::sin(angle)))
                                                  .translate(x, y));
        }
    }

    std::shared_ptr<GpuDisplay> _display = make<GpuDisplay>();
    std::shared_ptr<TextField> _words;
    std::vector<std::shared_ptr<Image>> _ships;
    double _time = 0;
    int _contexts = 0;
};

}  // namespace

std::shared_ptr<Container> cardPage() {
    return make<World>();
}
