/*
 * Builds the root container with its sky and game layers, connects it to the GPU display and
 * shakes it. The layers exist from construction, but they are attached to the GPU's root only when
 * rootCreated arrives after init(). shake() stores the state of a shake, and update() must then be
 * called repeatedly to move the root and finally bring it back to its origin.
 */
#include "game/entity/WorldDisplay.h"

#include <cmath>

#include "Application.h"
#include "platform/DebugConsole.h"
#include "platform/DeviceMetrics.h"
#include "platform/GpuDisplay.h"
#include "platform/Machine.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "platform/Window.h"
#include "util/TimeLog.h"

// Members are initialised in the order of their declaration, so _root has to be declared before
// the two layers that are added to it.
WorldDisplay::WorldDisplay()
    : _root(make<Container>()), _sky(_root->addChild(make<Container>())), _game(_root->addChild(make<Container>())) {
    // The layers ignore the pointer, which leaves its events to the root and its hit area.
    for (auto& layer : {_sky, _game}) layer->mouseEnabled = layer->mouseChildren = false;
    fit();
    stage().resize.add(on<&WorldDisplay::fit>(this));
}

// Makes the whole stage take the pointer for the world, also while the world shakes. Windows in front of it come first.
void WorldDisplay::fit() {
    auto all = make<Shape>();
    // The margin equals the largest displacement, so a shaken root still covers the edges of the
    // stage.
    const Rectangle area = stage().extent().grown(MOST_SHAKE);
    all->fill(0, 0).rectangle(area.x, area.y, area.width, area.height);
    _root->setHitArea(all);
}

WorldDisplay::~WorldDisplay() = default;

void WorldDisplay::init() {
    _gpu = make<GpuDisplay>();
    // Connected before start(), so that the notice can't be missed.
    _gpu->rootCreated.add(on<&WorldDisplay::onRootCreated>(this));
    _gpu->start();
    debugConsole().addCommand("forceContextLoss", [](auto&) { Window::current()->loseContext(); });
}

void WorldDisplay::onRootCreated() {
    application->GPU_ENABLED = _gpu->driver().find("software") == std::string::npos;
    _gpu->root()->addChild(_root);
    std::string version = Machine::version();  // "LNX 1,0,0,0"
    // Without a space, find() gives npos, and npos + 1 is 0, so the whole text is kept. The log
    // shows the first two numbers: "1,0,0,0" becomes "1.0".
    version = version.substr(version.find(' ') + 1);
    std::size_t comma = version.find(',');
    TimeLog::addLog("[SPECS] CPU:" + Machine::processor() + " -- OS:" + Machine::system() +
                    " -- CLIENT:" + version.substr(0, comma) + "." +
                    version.substr(comma + 1, version.find(',', comma + 1) - comma - 1) +
                    " -- RESOLUTION:" + std::to_string(DeviceMetrics::MAX_WIDTH_PIXELS) + "x" +
                    std::to_string(DeviceMetrics::MAX_HEIGHT_PIXELS) +
                    " -- GPU:" + (application->GPU_ENABLED ? "true" : "false"));
}

void WorldDisplay::destroy() {
    dropListeners();
    _gpu->destroy();
    _root->removeFromParent();
}

void WorldDisplay::shake(double amplitude, int seconds, int speed, int direction) {
    // Only what is left of the running shake counts: 8 pixels at half time are 4, and 7 more are
    // limited to 10. The new shake replaces the duration, speed and direction, and starts its time
    // and wave at 0.
    double sum = std::min(_shake.now() + std::max(0.0, amplitude), MOST_SHAKE);
    _shake = {.amplitude = sum, .seconds = seconds, .speed = speed, .direction = direction};
}

void WorldDisplay::update(double seconds) {
    if (!_shake.seconds) return;
    constexpr int SIDEWAYS = 1, UP_AND_DOWN = 2;
    _shake.wave += _shake.speed / 10;
    // The direction is a set of bits, so 3 moves both ways. The divisor 1.5 makes the vertical
    // swing slower than the horizontal one.
    _root->move(_shake.direction & SIDEWAYS ? std::cos(_shake.wave) * _shake.now() : 0,
                _shake.direction & UP_AND_DOWN ? std::sin(_shake.wave / 1.5) * _shake.now() : 0);
    _shake.time += seconds;
    if (_shake.time >= _shake.seconds) {
        // Clearing the state also ends isShaking(); the root must return to 0 or it would keep its
        // last displacement.
        _shake = {};
        _root->move(0, 0);
    }
}
