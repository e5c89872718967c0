/*
 * Keeps the root of the display tree, and passes questions about the pointer, the focus and the
 * screen on to Input and Window. The size comes from the window if there is one, and is a default
 * otherwise. The ground is a separate container beneath the stage's children: it is painted before
 * them and searched for a hit after them.
 */
#include "platform/Stage.h"

#include <cmath>

#include "base/PerClient.h"
#include "platform/Input.h"
#include "platform/Painter.h"
#include "platform/Window.h"

Stage& stage() {
    static PerClient<std::shared_ptr<Stage>> current;
    if (!*current) *current = make<Stage>();
    return **current;
}

Stage::Stage() : _ground(make<Container>()), _input(std::make_unique<Input>(*this)) {
    // The ground is not added as a child, so its parent is set by hand. The destructor clears it
    // again, as others may hold the ground for longer than the stage lives.
    _ground->_parent = this;
    if (Window* window = Window::current()) _size = window->size();
    changed();
}

Stage::~Stage() {
    _ground->_parent = nullptr;
}

void Stage::setSize(double width, double height) {
    if (_size == Point{width, height}) return;
    _size = {width, height};
    changed();
    resize.dispatch();
}

std::shared_ptr<Interactive> Stage::focus() const {
    return _input->focus().lock();
}

void Stage::setFocus(const std::shared_ptr<Interactive>& object) {
    _input->setFocus(object);
}

Point Stage::mousePosition() const {
    return _input->pointer;
}

bool Stage::pointerRests() const {
    return _input->rests();
}

bool Stage::clickStrays() const {
    return _input->strays();
}

bool Stage::fullScreen() const {
    Window* window = Window::current();
    return window && window->fullScreen();
}

void Stage::setFullScreen(bool full) {
    if (Window* window = Window::current()) window->setFullScreen(full);
}

Point Stage::fullScreenSize() const {
    Window* window = Window::current();
    return window ? window->screenSize() : _size;
}

double Stage::screenDpi() const {
    Window* window = Window::current();
    return window ? window->screenDpi() : 96;
}

std::shared_ptr<Bitmap> Stage::picture() {
    Window* window = Window::current();
    double density = window ? window->density() : 1;
    // At a density of 2, 1280 by 800 units give 2560 by 1600 pixels, and the matrix below enlarges
    // the drawing to match.
    int width = int(std::lround(_size.x * density));
    int height = int(std::lround(_size.y * density));
    auto picture = make<Bitmap>(width, height, 0x000000, 1);
    picture->draw(*this, {density, 0, 0, density, 0, 0});
    return picture;
}

void Stage::paint(Painter& painter, const Matrix& matrix, const Paint& paint) {
    painter.draw(*_ground, matrix, paint);
    Container::paint(painter, matrix, paint);
}

Interactive* Stage::find(Point own) {
    Interactive* found = Container::find(own);
    // A hit on the bare stage doesn't count yet, as the ground may have an object there. The stage
    // itself comes last, so the result is never null.
    if (found && found != this) return found;
    Interactive* beneath = _ground->find(_ground->inner().inverse() * own);
    return beneath ? beneath : this;
}
