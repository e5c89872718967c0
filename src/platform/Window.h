#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/Signal.h"
#include "platform/Geometry.h"

// The desktop's side of the stage: one window with its graphics context, input and clipboard.
class Window {
public:
    enum class Gpu { AUTO, ON, OFF };
    struct Settings {
        std::string title = "Castovar";
        double width = 1280;
        double height = 800;
        bool fits = false;         // on a smaller screen it is smaller: its edges can be reached
        Point smallest{807, 504};  // the player can't make it smaller: the interface would have no room
        double density = 0;        // pixels for each unit; 0: as the screen asks for
        bool offscreen = false;
        Gpu gpu = Gpu::AUTO;  // what the driver is said to be: see GpuDisplay
    };
    // Throws without a display, unless it is to be off-screen, and without a graphics context.
    explicit Window(const Settings& settings);
    ~Window();
    Window(const Window&) = delete;
    static Window* current();

    // For the main loop, in this order. Input goes to the stage; false once the player has closed the window.
    bool handleInput();
    // The frame event, tweens, and a picture if anything has changed; nothing while the last one is young.
    void frame();
    // Milliseconds until frame() has something to do; at most the given ones.
    double idle(double most) const;
    // Sleeps that long, or until there is input or something is posted to the Loop.
    void wait(double milliseconds);

    Point size() const;  // in units
    void resize(double width, double height);
    double density() const;
    Point screenSize() const;
    double screenDpi() const;
    bool fullScreen() const;
    void setFullScreen(bool full);

    const std::string& driver() const;
    // As when the card is taken away. Everything is there again in the next frame.
    void loseContext();
    Signal<> contextCreated;
    int framesDrawn() const;
    int drawCalls() const;  // of the last frame

    static std::string clipboard();
    static void setClipboard(const std::string& text);

private:
    struct Impl;
    void open();
    void close();
    Point wantedSize(double pointsPerUnit) const;
    void draw();
    void waitForLastFrame();
    void showInputState();
    void reportSize();

    std::unique_ptr<Impl> _impl;
};
