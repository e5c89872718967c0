/*
 * Holds a root container that is in the stage's ground between start() and stop(). Whether the
 * root has a parent is the only sign of being started, so a second start() does nothing.
 */
#include "platform/GpuDisplay.h"

#include "base/Loop.h"
#include "platform/Stage.h"
#include "platform/Window.h"

GpuDisplay::GpuDisplay() : _root(make<Container>()) {}

GpuDisplay::~GpuDisplay() {
    stop();
}

void GpuDisplay::start() {
    if (_root->parent()) return;
    stage().ground()->addChild(_root);
    if (Window* window = Window::current()) window->contextCreated.add(on<&GpuDisplay::onContextCreated>(this));
    // Comes later through the loop, so listeners added right after start() still hear both events.
    Loop::later(whileAlive(this, [this] { created(); }));
}

void GpuDisplay::stop() {
    _root->removeFromParent();
}

void GpuDisplay::destroy() {
    stop();
    dropListeners();
    _root->removeChildren();
}

void GpuDisplay::created() {
    contextCreated.dispatch();
    rootCreated.dispatch();
}

void GpuDisplay::onContextCreated() {
    // A new context of the window is passed on only while started.
    if (_root->parent()) contextCreated.dispatch();
}

const std::string& GpuDisplay::driver() const {
    static const std::string none = "none (software)";
    Window* window = Window::current();
    return window ? window->driver() : none;
}
