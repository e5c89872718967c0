#pragma once
#include "base/Clock.h"
#include "platform/Bitmap.h"
#include "platform/Stage.h"
#include "platform/Window.h"

class Context;

Window::Settings unseen(Point size, double density = 1);  // settings for an off-screen window
void stopPainting();                                      // saves most of the time; stage().picture() still works
void keepPictures(Context& context);                      // keeps this client's pictures for the next client

// An empty stage in an off-screen window, and a clock that only pass() advances.
struct Display {
    explicit Display(Point size = {200, 100}, double density = 1);
    ~Display() { stage().removeChildren(); }

    void pass(double milliseconds) {
        for (double at = 0; at < milliseconds; at += 20) {
            clock.advance(20);
            window.frame();
        }
    }
    // A picture of the object alone.
    static std::shared_ptr<Bitmap> picture(DisplayObject& object, int width = 40, int height = 40) {
        auto picture = make<Bitmap>(width, height);
        picture->draw(object);
        return picture;
    }

    ManualClock clock;
    Window window;
};
