#include "pavrel/ViewController.h"

#include <algorithm>
#include <utility>

#include "Application.h"
#include "base/Error.h"
#include "base/Loop.h"
#include "controller/sound/SoundController.h"
#include "event/StateEvent.h"
#include "pavrel/View.h"
#include "platform/DebugConsole.h"
#include "platform/KeyCodes.h"
#include "platform/Library.h"
#include "platform/Stage.h"
#include "ui/Screens.h"

void ViewController::inject(Context& context) {
    _context = &context;
    context.get<SoundController>();  // buttons reach it
}

void ViewController::init() {
    nameScreens(*this);
    layer(ViewEnum::UI);
    stage().keyUp.add(on<&ViewController::keyUp>(this));
    stage().tabWindow = [this](const DisplayObject& input) { return windowOf(input); };
    debugConsole().addCommand("loc",
                              [](const std::string& argument) { Label::showUnlocalizedString = argument == "on"; });
}

// While all that they may still ask is there.
void ViewController::destroy() {
    stage().tabWindow = {};
    _waiting.clear();
    for (auto& view : std::exchange(_shown, {})) view->removeFromParent();
}

static bool disturbs(const View& view, const View& shown) {
    return view.waitsForWindows() && shown.type() == ViewEnum::MODAL && !shown.closing() &&
           application->STATE == StateEvent::GAME_STARBASE;
}

// What is made of the interface's pictures waits for them, and nobody asks who is on his way to another place.
bool ViewController::admits(const View& view) const {
    constexpr ViewEnum DRESSED[] = {ViewEnum::MODAL, ViewEnum::ALERT, ViewEnum::ERROR};
    if (std::ranges::count(DRESSED, view.type()) && !Library::bitmap("WindowBMD")) return false;
    return std::ranges::none_of(_shown, [&](auto& shown) {
        if (shown->type() == ViewEnum::LOADING && view.type() == ViewEnum::ALERT) return true;
        if (disturbs(view, *shown)) return true;
        return shown->type() == view.type() && (view.typeUnique() || shown->typeUnique());
    });
}

// One too many takes the place of the oldest of its class: a server may send ten messages a second that each open one.
void ViewController::makeRoom(const View& view) {
    constexpr int MOST = 8;
    auto alike = [&](auto& other) { return typeid(*other) == typeid(view) && !other->closing(); };
    if (std::ranges::count_if(_shown, alike) + std::ranges::count_if(_waiting, alike) < MOST) return;
    auto waits = std::ranges::find_if(_waiting, alike);
    if (waits != _waiting.end()) return void(_waiting.erase(waits));
    const auto oldest = *std::ranges::find_if(_shown, alike);
    oldest->giveWay();
}

void ViewController::notify(const std::shared_ptr<View>& view) {
    makeRoom(*view);
    if (admits(*view)) return show(view);
    _waiting.push_back(view);
    constexpr double PATIENCE = 2000;  // the pictures may never come: what the player must know does without
    if (view->type() != ViewEnum::ERROR) return;
    Loop::after(PATIENCE, whileAlive(view.get(), [this, waits = view.get()] {
                    auto kept = shared(*waits);
                    if (std::erase(_waiting, kept)) show(kept);
                }));
}

void ViewController::show(const std::shared_ptr<View>& view) {
    _shown.push_back(view);
    Container& own = layer(view->type());
    own.addChild(view);
    if (!view->screenshotBlocker()) own.setVisible(true);  // only panels are ever hidden
    try {
        view->open(*_context);
    } catch (...) {  // half a screen could not even be closed
        view->abandon();
        throw;
    }
}

void ViewController::destroyView(View& view) {
    auto kept = shared(view);
    std::erase(_waiting, kept);
    if (std::erase(_shown, kept)) showWaiting();
}

// One that closes as soon as it is shown lets the others in before this goes on.
void ViewController::showWaiting() {
    for (auto& next : std::vector(_waiting))
        if (admits(*next) && std::erase(_waiting, next)) guarded([&] { show(next); });
}

void ViewController::destroyAllViews() {
    _waiting.clear();
    auto all = _shown;
    for (auto view = all.rbegin(); view != all.rend(); ++view) (*view)->destroy();
}

void ViewController::closeWindows() {
    for (auto& view : std::vector(_shown))
        if (view->type() == ViewEnum::MODAL) view->destroy();
}

std::shared_ptr<View> ViewController::getView(std::type_index type) const {
    for (const auto* views : {&_shown, &_waiting})
        for (auto& view : *views)
            if (View& one = *view; typeid(one) == type && !one.closing()) return view;
    return nullptr;
}

void ViewController::removeFromQueue(std::type_index type) {
    std::erase_if(_waiting, [&](auto& view) { return std::type_index(typeid(*view)) == type; });
}

std::shared_ptr<View> ViewController::getView(const std::string& name) const {
    auto screen = _screens.find(name);
    return screen == _screens.end() ? nullptr : getView(screen->second.type);
}

std::shared_ptr<View> ViewController::createView(const std::string& name) const {
    auto screen = _screens.find(name);
    return screen == _screens.end() ? nullptr : screen->second.make();
}

static bool isWindow(const View& view) {
    return view.type() != ViewEnum::UI && view.type() != ViewEnum::HOVER;
}

static bool hasFocus(const View& view) {
    return isWindow(view) && view.takesKeys();
}

bool ViewController::modalHasFocus() const {
    return std::ranges::any_of(_shown, [](auto& view) { return hasFocus(*view); });
}

bool ViewController::showsError() const {
    return std::ranges::any_of(_shown, [](auto& view) { return view->type() == ViewEnum::ERROR && !view->closing(); });
}

// A key too many was meant for the talk or the darkness that is going.
bool ViewController::mayWrite() const {
    auto leaves = [](const View& view) { return view.closing() && view.type() == ViewEnum::MODAL; };
    return std::ranges::none_of(_shown, [&](auto& view) { return hasFocus(*view) && !leaves(*view); }) &&
           std::ranges::none_of(_waiting, [](auto& view) { return isWindow(*view); });
}

// Of those that the player can touch: no panel, no notice and nothing that is going already stands before his window.
std::shared_ptr<View> ViewController::top() const {
    std::shared_ptr<View> top;
    for (auto& view : _shown)
        if (view->type() != ViewEnum::UI && view->mouseEnabled && (!top || view->type() >= top->type())) top = view;
    return top;
}

// Where the Tab key goes round: in the window on top, else in the panel in which somebody types.
std::shared_ptr<Container> ViewController::windowOf(const DisplayObject& input) const {
    auto own = std::ranges::find_if(_shown, [&](auto& view) { return view->contains(input); });
    if (own == _shown.end()) return shared(*input.parent());  // the console
    auto window = top();
    return window ? window : *own;
}

// What only shows something closes last, and then the world doesn't hear the key.
void ViewController::escape(KeyEvent& event) {
    if (auto window = top()) return window->onEscapePressed();
    auto shows = std::ranges::find_if(_shown, [](auto& view) { return !view->takesKeys() && !view->closing(); });
    if (shows == _shown.end() || event.target != &stage()) return;
    const auto view = *shows;
    view->onEscapePressed();
    if (view->closing()) event.stopAtOnce();
}

void ViewController::keyUp(KeyEvent& event) {
    if (event.keyCode == KeyboardKey::ESCAPE) escape(event);
    const bool panelled = std::ranges::any_of(_shown, [](auto& view) { return view->screenshotBlocker(); });
    if (event.keyCode == KeyboardKey::BACKSLASH && event.ctrl && panelled) {
        Container& panels = layer(ViewEnum::UI);
        panels.setVisible(!panels.visible());
        const auto line = stage().focus();
        if (line && panels.contains(*line) && !panels.visible()) stage().setFocus(nullptr);  // nobody writes unseen
    }
}
