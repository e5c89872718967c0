#include "platform/Window.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <cmath>
#include <cstdlib>
#include <map>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Clock.h"
#include "base/Error.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "platform/Bitmap.h"
#include "platform/Input.h"
#include "platform/KeyCodes.h"
#include "platform/Painter.h"
#include "platform/Renderer.h"
#include "platform/Stage.h"
#include "platform/Tween.h"

namespace {

const Logger theLog("Window");
constexpr double FRAME = 1000.0 / 60;
constexpr double SLOW_FRAME = 1000.0 / 30;  // for drawing without a graphics card
constexpr double CARET_BLINK = 500;
Window* theWindow = nullptr;

bool isSoftware(const std::string& driver) {
    for (std::string_view name : {"llvmpipe", "softpipe", "swrast", "Software", "software"})
        if (driver.find(name) != std::string::npos) return true;
    return false;
}

SDL_SystemCursor shapeOf(Input::Cursor cursor) {
    switch (cursor) {
        case Input::Cursor::HAND:
            return SDL_SYSTEM_CURSOR_HAND;
        case Input::Cursor::TEXT:
            return SDL_SYSTEM_CURSOR_IBEAM;
        case Input::Cursor::ARROW:
            break;
    }
    return SDL_SYSTEM_CURSOR_ARROW;
}

// Without text input, SDL gives no letters for pressed keys, and it collects many events before the first one is
// handled. A click may lead into a text field, and Enter into the chat. So text input begins as soon as such an event
// is collected, or the first letters typed after it would be lost.
int collectLetters(void*, SDL_Event* event) {
    const SDL_Keycode key = event->type == SDL_KEYDOWN ? event->key.keysym.sym : SDLK_UNKNOWN;
    const bool clicks = event->type == SDL_MOUSEBUTTONDOWN || event->type == SDL_MOUSEBUTTONUP;
    if (clicks || key == SDLK_RETURN || key == SDLK_KP_ENTER) SDL_EventState(SDL_TEXTINPUT, SDL_ENABLE);
    return 0;
}

}  // namespace

struct Window::Impl {
    Settings settings;
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    std::unique_ptr<Renderer> renderer;
    std::unique_ptr<Painter> painter;
    std::map<Input::Cursor, SDL_Cursor*> cursors;
    Input::Cursor cursor = Input::Cursor::ARROW;
    std::string driver;
    bool reportsLoss = false;  // the driver reports a lost context

    double density = 1;        // pixels per unit
    double pointsPerUnit = 1;  // points are the desktop's own measure
    bool exposed = true;
    GLsync lastFrameFence = nullptr;
    int drawn = 0;
    unsigned next = 0;  // value of DisplayObject::_frame after the last frame that was drawn
    int drawCalls = 0;
    double frame = FRAME;
    double nextFrame = 0;
    double nextEvent = 0;  // time of the stage's next frame event
    bool typing = true;
    bool fullScreen = false;         // as last reported to the stage
    unsigned modifiers = KMOD_NONE;  // keys that were held at the event that is being handled
    std::map<int, int> keys;         // by scancode: the code reported at the press, and again at the release

    double pixelsPerPoint() const {
        int points = 0;
        int pixels = 0;
        SDL_GetWindowSize(window, &points, nullptr);
        SDL_GL_GetDrawableSize(window, &pixels, nullptr);
        return double(pixels) / points;
    }
    Point inUnits(int x, int y) const { return {x / pointsPerUnit, y / pointsPerUnit}; }
    void handle(const SDL_MouseButtonEvent& event);
    void handle(const SDL_KeyboardEvent& event);
    bool changed() const { return exposed || painter->again || stage()._stamp >= next; }
    bool framesWanted() const { return stage().frame.numListeners() || stage().frameEnd.numListeners(); }
};

Window* Window::current() {
    return theWindow;
}

Window::Window(const Settings& settings) : _impl(std::make_unique<Impl>()) {
    _impl->settings = settings;
    if (settings.offscreen)  // also if SDL_VIDEODRIVER names another driver
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_VIDEO_HIGHDPI_DISABLED, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // A second click within this time (in milliseconds) belongs to a double click, and most buttons ignore it. A later
    // click counts: the player may have seen by then what the first one has changed.
    SDL_SetHint(SDL_HINT_MOUSE_DOUBLE_CLICK_TIME, "400");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_APP_NAME, settings.title.c_str());  // volume mixers show it
    // The window's class, which some desktops show as the program's name. SDL reads it only now, and programs that the
    // client starts mustn't inherit it.
    constexpr const char* CLASS = "SDL_VIDEO_X11_WMCLASS";
    if (!settings.offscreen) setenv(CLASS, settings.title.c_str(), 1);
    const bool ready = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    unsetenv(CLASS);
    if (!ready)
        throw Error(3671, std::string("The display doesn't answer. --offscreen plays without one. ") + SDL_GetError());
    // Without a display, SDL would choose a driver that shows nothing.
    std::string_view driver = SDL_GetCurrentVideoDriver();
    if (!settings.offscreen && (driver == "offscreen" || driver == "dummy")) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw Error(3671, "The display doesn't answer. --offscreen plays without one.");
    }
    open();
    SDL_AddEventWatch(collectLetters, nullptr);
    theWindow = this;
    Loop::wake([] {
        SDL_Event event{};
        event.type = SDL_USEREVENT;
        SDL_PushEvent(&event);
    });
    stage().setSize(size().x, size().y);
}

Window::~Window() {
    Loop::wake({});
    SDL_DelEventWatch(collectLetters, nullptr);
    theWindow = nullptr;
    close();
    for (auto& [shape, cursor] : _impl->cursors) SDL_FreeCursor(cursor);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// The window's size in units. With `fits`, it isn't larger than the screen's free area.
Point Window::wantedSize(double pointsPerUnit) const {
    // Twice the window's frame, because the desktop centres the window without its frame.
    constexpr int SIDES = 24, ENDS = 80;
    const Settings& settings = _impl->settings;
    SDL_Rect room{};
    if (!settings.fits || settings.offscreen || SDL_GetDisplayUsableBounds(0, &room) != 0)
        return {settings.width, settings.height};
    return {std::min(settings.width, std::floor((room.w - SIDES) / pointsPerUnit)),
            std::min(settings.height, std::floor((room.h - ENDS) / pointsPerUnit))};
}

double Window::densityFor(Point pixels, double dotsPerInch) {
    constexpr double STEP = 0.25;
    const double room = std::min(pixels.x / 1280, pixels.y / 800);
    return std::clamp(std::floor(std::min(dotsPerInch / 96, room) / STEP) * STEP, 1.0, 3.0);
}

double Window::wantedDensity() const {
    const Settings& settings = _impl->settings;
    if (settings.density > 0) return settings.density;
    SDL_DisplayMode mode{};
    float dots = 0;
    if (settings.offscreen || SDL_GetDesktopDisplayMode(0, &mode) != 0 ||
        SDL_GetDisplayDPI(0, &dots, nullptr, nullptr) != 0)
        return 1;
    return densityFor({double(mode.w), double(mode.h)}, dots);
}

void Window::open() {
    Impl& impl = *_impl;
    const Settings& settings = impl.settings;
    const double density = wantedDensity();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_RESET_NOTIFICATION, SDL_GL_CONTEXT_RESET_LOSE_CONTEXT);
    struct Version {
        int profile;
        int major;
        int minor;
    };
    for (Version version : {Version{SDL_GL_CONTEXT_PROFILE_CORE, 3, 3}, Version{SDL_GL_CONTEXT_PROFILE_ES, 3, 0}}) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, version.profile);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, version.major);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, version.minor);
        const Point size = wantedSize(density);
        int width = int(std::lround(size.x * density));
        int height = int(std::lround(size.y * density));
        impl.window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                                       height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
        if (impl.window) impl.context = SDL_GL_CreateContext(impl.window);
        if (impl.context) break;
        if (impl.window) SDL_DestroyWindow(impl.window);
        impl.window = nullptr;
    }
    if (!impl.context) throw Error(3672, std::string("There is no graphics context: ") + SDL_GetError());

    const double pixelsPerPoint = impl.pixelsPerPoint();
    bool desktopScales = pixelsPerPoint > 1;
    impl.density = desktopScales && settings.density <= 0 ? pixelsPerPoint : density;
    impl.pointsPerUnit = impl.density / pixelsPerPoint;
    if (desktopScales) {
        const Point size = wantedSize(impl.pointsPerUnit);
        resize(size.x, size.y);
    }
    if (!settings.offscreen)
        SDL_SetWindowMinimumSize(impl.window, int(std::ceil(settings.smallest.x * impl.pointsPerUnit)),
                                 int(std::ceil(settings.smallest.y * impl.pointsPerUnit)));

    std::string_view driver = SDL_GetCurrentVideoDriver();
    // Wait for the screen's refresh under X11 only. Wayland never shows half a picture, and it would block the client
    // while the window is hidden.
    SDL_GL_SetSwapInterval(driver == "x11" ? 1 : 0);
    impl.reportsLoss = epoxy_is_desktop_gl() && epoxy_has_gl_extension("GL_KHR_robustness");
    impl.driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    bool software = isSoftware(impl.driver);
    if (software && !settings.offscreen) impl.frame = SLOW_FRAME;
    if (settings.gpu == Gpu::ON && software) impl.driver = "hardware, as asked for";
    if (settings.gpu == Gpu::OFF) impl.driver = "software, as asked for";
    if (settings.gpu == Gpu::AUTO && software) impl.driver += " (software)";
    impl.renderer = std::make_unique<Renderer>();
    impl.painter = std::make_unique<Painter>(*impl.renderer);
}

void Window::close() {
    Impl& impl = *_impl;
    impl.painter = nullptr;
    impl.renderer = nullptr;
    if (impl.context) SDL_GL_DeleteContext(impl.context);
    if (impl.window) SDL_DestroyWindow(impl.window);
    impl.context = nullptr;
    impl.window = nullptr;
}

void Window::loseContext() {
    Impl& impl = *_impl;
    theLog.info("The graphics context was lost, and is made again");
    SDL_GL_DeleteContext(impl.context);
    impl.lastFrameFence = nullptr;
    impl.context = SDL_GL_CreateContext(impl.window);
    if (!impl.context) throw Error(3672, std::string("There is no graphics context any more: ") + SDL_GetError());
    impl.renderer->contextLost();
    impl.exposed = true;
    contextCreated.dispatch();
}

void Window::Impl::handle(const SDL_MouseButtonEvent& event) {
    if (event.button != SDL_BUTTON_LEFT && event.button != SDL_BUTTON_RIGHT) return;
    const Input::Button button = event.button == SDL_BUTTON_LEFT ? Input::LEFT : Input::RIGHT;
    const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
    Input& input = *stage()._input;
    input.pointer = inUnits(event.x, event.y);
    SDL_CaptureMouse(SDL_bool(isDown));  // to get the release outside the window as well
    isDown ? input.press(button, event.clicks) : input.release(button);
}

void Window::Impl::handle(const SDL_KeyboardEvent& event) {
    Input& input = *stage()._input;
    const SDL_Keysym& key = event.keysym;
    const bool isDown = event.type == SDL_KEYDOWN;
    int& code = keys[key.scancode];
    if (isDown) code = keyCodeOf(key.scancode, key.sym, modifiers & KMOD_NUM, modifiers & (KMOD_RALT | KMOD_MODE));
    if (code) isDown ? input.keyDown(code) : input.keyUp(code);
    // With text input the sign comes as text.
    if (isDown && !event.repeat && !SDL_IsTextInputActive() && typesSection(key.scancode, key.sym, modifiers))
        input.type("§");
}

bool Window::handleInput() {
    Impl& impl = *_impl;
    Input& input = *stage()._input;
    bool open = true;
    bool moved = false;
    Point pointer;
    auto settle = [&] {  // of many small movements only the last counts
        if (std::exchange(moved, false)) guarded([&] { input.move(pointer); });
    };

    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        if (event.type == SDL_MOUSEMOTION) {
            pointer = impl.inUnits(event.motion.x, event.motion.y);
            moved = true;
            continue;
        }
        settle();
        // Take the modifier keys from the event: SDL_GetModState() already tells the state after all events.
        if (event.type == SDL_KEYDOWN || event.type == SDL_KEYUP) impl.modifiers = event.key.keysym.mod;
        input.ctrl = impl.modifiers & KMOD_CTRL;
        input.shift = impl.modifiers & KMOD_SHIFT;
        input.alt = impl.modifiers & KMOD_ALT;
        guarded([&] {
            switch (event.type) {
                case SDL_QUIT:
                    open = false;
                    break;
                case SDL_MOUSEBUTTONDOWN:
                case SDL_MOUSEBUTTONUP:
                    impl.handle(event.button);
                    break;
                case SDL_MOUSEWHEEL:
                    input.wheel(event.wheel.preciseY);
                    break;
                case SDL_KEYDOWN:
                case SDL_KEYUP:
                    impl.handle(event.key);
                    break;
                case SDL_TEXTINPUT:
                    input.type(event.text.text);
                    break;
                case SDL_TEXTEDITING:
                    input.compose(event.edit.text);
                    break;
                case SDL_WINDOWEVENT:
                    impl.exposed = true;
                    if (event.window.event == SDL_WINDOWEVENT_LEAVE) input.leave();
                    if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) input.lose();
                    reportSize();
                    break;
            }
        });
        startTextInput();
    }
    settle();
    stopTextInput();
    impl.modifiers = SDL_GetModState();  // keys may have changed while another window had them
    return open;
}

void Window::frame() {
    startTextInput();
    stopTextInput();
    Impl& impl = *_impl;
    double now = Clock::exact();
    if (now < impl.nextFrame) return;
    impl.nextFrame = std::max(impl.nextFrame + impl.frame, now);

    Stage& stage = ::stage();
    if (now >= impl.nextEvent && impl.framesWanted()) {
        impl.nextEvent = std::max(impl.nextEvent + 1000 / Stage::FRAME_RATE, now);
        guarded([&] { stage.frame.dispatch(); });
        guarded([&] { stage.frameEnd.dispatch(); });
    }
    Tween::advance();
    stage._input->frame();
    if (!impl.changed()) return;
    guarded([&] { stage._input->refresh(); });
    // After an error, draw again only when something has changed.
    if (!guarded([&] { draw(); })) impl.next = ++DisplayObject::_frame;
    showInputState();
}

void Window::draw() {
    Impl& impl = *_impl;
    if (SDL_GetWindowFlags(impl.window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED)) {
        impl.painter->again = impl.exposed = false;
        impl.next = ++DisplayObject::_frame;
        return;
    }
    if (!impl.context || (impl.reportsLoss && glGetGraphicsResetStatus() != GL_NO_ERROR)) loseContext();
    impl.exposed = false;
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(impl.window, &width, &height);
    impl.renderer->drawCalls = 0;
    impl.painter->collect(stage(), {impl.density, 0, 0, impl.density, 0, 0}, width, height);
    impl.painter->show(0x000000);
    impl.drawCalls = impl.renderer->drawCalls;
    SDL_GL_SwapWindow(impl.window);
    waitForLastFrame();
    ++impl.drawn;
    impl.next = DisplayObject::_frame;
}

// Waits until the graphics card has finished the last frame. Without a screen that sets the pace, frames would pile up
// in the driver's memory.
void Window::waitForLastFrame() {
    constexpr GLuint64 LONGEST = 1'000'000'000;  // nanoseconds: a lost context never answers
    GLsync last = std::exchange(_impl->lastFrameFence, glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0));
    if (!last) return;
    glClientWaitSync(last, GL_SYNC_FLUSH_COMMANDS_BIT, LONGEST);
    glDeleteSync(last);
}

// Input methods take keys while text input is on: it is on only while a text field has the focus, or they would swallow
// the game's keys.
void Window::startTextInput() {
    if (::stage()._input->field() && !std::exchange(_impl->typing, true)) SDL_StartTextInput();
}

// Ends text input unless a text field has the focus, and drops letters that wait to be handled.
void Window::stopTextInput() {
    if (::stage()._input->field()) return;
    if (std::exchange(_impl->typing, false))
        SDL_StopTextInput();
    else
        SDL_EventState(SDL_TEXTINPUT, SDL_DISABLE);
}

// Tells the desktop which cursor to show, and where the player types.
void Window::showInputState() {
    Impl& impl = *_impl;
    Stage& stage = ::stage();
    Input& input = *stage._input;
    if (impl.cursor != input.cursor() && !impl.settings.offscreen) {
        impl.cursor = input.cursor();
        SDL_Cursor*& cursor = impl.cursors[impl.cursor];
        if (!cursor) cursor = SDL_CreateSystemCursor(shapeOf(impl.cursor));
        SDL_SetCursor(cursor);
    }
    if (input.field()) {
        Rectangle caret = input.caret();
        double k = impl.pointsPerUnit;
        SDL_Rect place{int(caret.x * k), int(caret.y * k), int(std::ceil(caret.width * k)), int(caret.height * k)};
        SDL_SetTextInputRect(&place);
    }
}

double Window::idle(double most) const {
    const Impl& impl = *_impl;
    double now = Clock::exact();
    auto until = [&](double time) { most = std::min(most, std::max(0.0, time - now)); };
    if (impl.changed() || Tween::any()) until(impl.nextFrame);
    if (impl.framesWanted()) until(std::max(impl.nextFrame, impl.nextEvent));
    if (::stage()._input->field()) until(now + CARET_BLINK / 4);
    return most;
}

void Window::wait(double milliseconds) {
    if (milliseconds <= 0) return;
    const double begin = Clock::exact();
    // Off-screen there is no input, and SDL would look for it a thousand times a second.
    if (_impl->settings.offscreen)
        Loop::wait(milliseconds);
    else
        SDL_WaitEventTimeout(nullptr, std::max(1, int(milliseconds)));
    ::stage()._input->rest(Clock::exact() - begin);
}

Point Window::size() const {
    int width = 0;
    int height = 0;
    SDL_GetWindowSize(_impl->window, &width, &height);
    return _impl->inUnits(width, height);
}

void Window::resize(double width, double height) {
    Impl& impl = *_impl;
    impl.settings.width = width;
    impl.settings.height = height;
    if (!impl.settings.offscreen) {
        SDL_SetWindowSize(impl.window, int(std::lround(width * impl.pointsPerUnit)),
                          int(std::lround(height * impl.pointsPerUnit)));
        return;
    }
    // An off-screen window can't change its size: replace it by another, which is hidden if this one was.
    const bool hidden = SDL_GetWindowFlags(impl.window) & SDL_WINDOW_HIDDEN;
    close();
    open();
    if (hidden) SDL_HideWindow(impl.window);
    stage().setSize(size().x, size().y);
    contextCreated.dispatch();
}

double Window::density() const {
    return _impl->density;
}

Point Window::screenSize() const {
    SDL_DisplayMode mode{};
    if (_impl->settings.offscreen ||
        SDL_GetDesktopDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(_impl->window)), &mode) != 0)
        return size();
    return _impl->inUnits(mode.w, mode.h);
}

double Window::screenDpi() const {
    float dots = 96;
    if (!_impl->settings.offscreen) SDL_GetDisplayDPI(0, &dots, nullptr, nullptr);
    return dots;
}

bool Window::fullScreen() const {
    SDL_Window* window = _impl->window;
    if (_impl->settings.offscreen) return SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
    // Compare the window with the screen: the desktop can make it full-screen, too, without telling SDL.
    SDL_Rect screen{};
    SDL_Rect own{};
    SDL_GetWindowPosition(window, &own.x, &own.y);
    SDL_GetWindowSize(window, &own.w, &own.h);
    SDL_Rect seen{};
    return SDL_GetDisplayBounds(std::max(0, SDL_GetWindowDisplayIndex(window)), &screen) == 0 &&
           SDL_IntersectRect(&own, &screen, &seen) && SDL_RectEquals(&seen, &screen);
}

void Window::setFullScreen(bool full) {
    if (full == fullScreen()) return;
    auto set = [&](bool on) { SDL_SetWindowFullscreen(_impl->window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0); };
    // SDL does nothing if it believes that the window is in this state already: switch to the other state first.
    if (full == bool(SDL_GetWindowFlags(_impl->window) & SDL_WINDOW_FULLSCREEN)) set(!full);
    set(full);
    reportSize();
}

void Window::setIcon(const Bitmap& picture) {
    const int width = picture.width();
    const int height = picture.height();
    std::vector<std::uint32_t> pixels;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) pixels.push_back(picture.pixel(x, y));
    SDL_Surface* icon =
        SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, 4 * width, SDL_PIXELFORMAT_ARGB8888);
    if (icon) SDL_SetWindowIcon(_impl->window, icon);
    SDL_FreeSurface(icon);
}

// On another display the desktop may give each of its points more pixels, or fewer. A unit keeps its size in points, or
// in pixels if the settings fix the density.
void Window::followDisplay() {
    constexpr double ROUNDING = 0.01;  // sizes are whole pixels: their ratio varies a little with the window's size
    Impl& impl = *_impl;
    const double pixelsPerPoint = impl.pixelsPerPoint();
    const double before = impl.density / impl.pointsPerUnit;
    if (std::abs(pixelsPerPoint / before - 1) < ROUNDING) return;
    if (impl.settings.density > 0)
        impl.pointsPerUnit = impl.density / pixelsPerPoint;
    else
        impl.density = impl.pointsPerUnit * pixelsPerPoint;
}

void Window::reportSize() {
    followDisplay();
    stage().setSize(size().x, size().y);
    bool full = fullScreen();
    if (std::exchange(_impl->fullScreen, full) != full) stage().fullScreenChange.dispatch();
}

const std::string& Window::driver() const {
    return _impl->driver;
}

int Window::framesDrawn() const {
    return _impl->drawn;
}

int Window::drawCalls() const {
    return _impl->drawCalls;
}

std::string Window::clipboard() {
    if (!theWindow) return "";
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Window::setClipboard(const std::string& text) {
    if (theWindow) SDL_SetClipboardText(text.c_str());
}
