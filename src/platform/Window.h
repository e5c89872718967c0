#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/Signal.h"
#include "platform/Geometry.h"

class Bitmap;

// The desktop's side of the stage: one window with its graphics context. Without a display it throws, unless it is to
// be off-screen.
class Window {
public:
    enum class Gpu { AUTO, ON, OFF };
    struct Settings {
        std::string title = "Castovar";
        double width = 1280;
        double height = 800;
        double density = 0;  // pixels for each unit; 0: the screen's own
        bool offscreen = false;
        Gpu gpu = Gpu::AUTO;
    };
    explicit Window(const Settings& settings);
    ~Window();
    Window(const Window&) = delete;

    // Input goes to the stage. False once the player has closed the window.
    bool handleInput();
    // The frame event, tweens, and a picture if anything has changed.
    void frame();
    // Milliseconds until frame() has something to do; at most the given ones.
    double idle(double most) const;
    // Sleeps that long, until there is input or until something is posted to the Loop.
    void wait(double milliseconds);

    static Window* current();
    double density() const;
    const std::string& driver() const;
    int framesDrawn() const;

    void resize(double width, double height);
    // As when the card is taken away; everything comes back in the next frame. Also for the debug console.
    void loseContext();
    Signal<> onContextCreated;

    static std::string clipboard();
    static void setClipboard(const std::string& text);

private:
    struct Impl;
    std::unique_ptr<Impl> _impl;
};
