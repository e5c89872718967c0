#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/Geometry.h"
#include "base/Signal.h"

class Bitmap;

// The stage's window on the desktop, with its graphics context, input and clipboard.
class Window {
public:
    enum class Gpu { AUTO, ON, OFF };
    struct Settings {
        std::string title = "Castovar";
        double width = 1280;
        double height = 800;
        bool fits = false;         // make the window smaller if the screen has no room for it
        Point smallest{807, 504};  // minimum for the player's resizing: below it the interface has no room
        double density = 0;        // pixels per unit; 0: depends on the screen's resolution
        bool offscreen = false;
        Gpu gpu = Gpu::AUTO;  // ON and OFF change the name that driver() returns: see GpuDisplay
    };
    // Throws if there is no display and `offscreen` isn't set, or if there is no graphics context.
    explicit Window(const Settings& settings);
    ~Window();
    Window(const Window&) = delete;
    static Window* current();

    // The main loop calls handleInput(), frame(), idle() and wait(), in this order. handleInput() passes input to the
    // stage, and returns false if the player has closed the window.
    bool handleInput();
    // Sends the stage's frame event if that is due, advances the tweens, and draws the stage if anything has changed.
    // Does nothing until the next frame is due: there are 60 a second, or 30 without a graphics card.
    void frame();
    // Milliseconds until frame() has something to do, but not more than `most`.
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
    void setIcon(const Bitmap& picture);  // for the desktop's lists of windows

    const std::string& driver() const;
    // Replaces the graphics context by a new one, after a loss or as a test of that. The next frame uploads all
    // pictures again.
    void loseContext();
    Signal<> contextCreated;
    int framesDrawn() const;
    int drawCalls() const;  // of the last frame

    // Pixels per unit on a screen of this size, where the desktop doesn't scale windows: the interface grows with the
    // screen's dots per inch, as long as the whole of it has room.
    static double densityFor(Point pixels, double dotsPerInch);

    static std::string clipboard();
    static void setClipboard(const std::string& text);

private:
    struct Impl;
    void open();
    void close();
    double wantedDensity() const;
    Point wantedSize(double pointsPerUnit) const;
    void draw();
    void waitForLastFrame();
    void showInputState();
    void startTextInput();
    void stopTextInput();
    void followDisplay();
    void reportSize();

    std::unique_ptr<Impl> _impl;
};
