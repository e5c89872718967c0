#include "pavrel/ViewController.h"

#include <algorithm>
#include <utility>

#include "Place.h"
#include "base/Error.h"
#include "base/Loop.h"
#include "controller/sound/SoundController.h"
#include "pavrel/View.h"
#include "platform/DebugConsole.h"
#include "platform/KeyCodes.h"
#include "platform/Library.h"
#include "platform/Stage.h"
#include "ui/Screens.h"

void ViewController::inject(Context& context) {
    _context = &context;
    context.get<SoundController>();  // created now, as buttons use it without injection
}

void ViewController::init() {
    nameScreens(*this);
    layer(ViewEnum::UI);
    stage().keyUp.add(on<&ViewController::keyUp>(this));
    stage().tabWindow = [this](const DisplayObject& input) { return windowOf(input); };
    debugConsole().addCommand("loc",
                              [](const std::string& argument) { Label::showUnlocalizedString = argument == "on"; });
}

// Removes all screens now, while the services that they may call still exist.
void ViewController::destroy() {
    stage().tabWindow = {};
    _waiting.clear();
    for (auto& view : std::exchange(_shown, {})) view->removeFromParent();
}

static bool disturbs(const View& view, const View& shown) {
    return view.waitsForWindows() && shown.type() == ViewEnum::MODAL && !shown.closing() && isInStarbase();
}

// Whether a screen can be shown now. Windows wait for the interface's pictures, questions for the end of a transition,
// and screens with typeUnique() until their layer is empty. While such a screen is open, its layer takes no other.
bool ViewController::admits(const View& view) const {
    constexpr ViewEnum DRESSED[] = {ViewEnum::MODAL, ViewEnum::ALERT, ViewEnum::ERROR};
    if (std::ranges::count(DRESSED, view.type()) && !Library::bitmap("WindowBMD")) return false;
    return std::ranges::none_of(_shown, [&](auto& shown) {
        if (shown->type() == ViewEnum::LOADING && view.type() == ViewEnum::ALERT) return true;
        if (disturbs(view, *shown)) return true;
        return shown->type() == view.type() && (view.typeUnique() || shown->typeUnique());
    });
}

// Limits the number of screens of one class: drops the one that has waited longest, or else closes the oldest open one.
// Otherwise a server could open ten of them a second.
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
    constexpr auto PATIENCE = 2s;  // after this time an error is shown even without the interface's pictures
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
    if (!view->screenshotBlocker()) own.setVisible(true);  // only the layer of the panels is ever hidden
    try {
        view->open(*_context);
    } catch (...) {  // remove the half-built screen: the player couldn't close it
        view->abandon();
        throw;
    }
}

void ViewController::destroyView(View& view) {
    auto kept = shared(view);
    std::erase(_waiting, kept);
    if (std::erase(_shown, kept)) showWaiting();
}

// Over a copy: a screen may close as soon as it is shown, which shows the next ones within this loop.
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

void ViewController::showPanels(bool shown) {
    for (auto& view : _shown)
        if (view->screenshotBlocker()) view->setVisible(shown);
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

std::vector<std::shared_ptr<View>> ViewController::errors() const {
    std::vector<std::shared_ptr<View>> errors;
    for (const auto* views : {&_shown, &_waiting})
        for (auto& view : *views)
            if (view->type() == ViewEnum::ERROR && !view->closing()) errors.push_back(view);
    return errors;
}

// No window may be open or waiting. A window that is closing doesn't count, but a closing dialogue or transition does:
// a key that is pressed once too often is meant for it.
bool ViewController::mayWrite() const {
    auto leaves = [](const View& view) { return view.closing() && view.type() == ViewEnum::MODAL; };
    return std::ranges::none_of(_shown, [&](auto& view) { return hasFocus(*view) && !leaves(*view); }) &&
           std::ranges::none_of(_waiting, [](auto& view) { return isWindow(*view); });
}

// The topmost window that the player can use. Panels, notices and closing screens don't count.
std::shared_ptr<View> ViewController::top() const {
    std::shared_ptr<View> top;
    for (auto& view : _shown)
        if (view->type() != ViewEnum::UI && view->mouseEnabled && (!top || view->type() >= top->type())) top = view;
    return top;
}

// The container within which Tab moves the focus: the topmost window, or the panel that contains the focused field.
std::shared_ptr<Container> ViewController::windowOf(const DisplayObject& input) const {
    auto own = std::ranges::find_if(_shown, [&](auto& view) { return view->contains(input); });
    if (own == _shown.end()) return shared(*input.parent());  // a field of the debug console
    auto window = top();
    return window ? window : *own;
}

// Escape closes the topmost window. Screens that take no keys are closed last; the world then doesn't get the key.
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
        // a hidden field must not keep the focus
        if (line && panels.contains(*line) && !panels.visible()) stage().setFocus(nullptr);
    }
}
