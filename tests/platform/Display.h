#pragma once
#include "base/Clock.h"
#include "platform/Bitmap.h"
#include "platform/Stage.h"
#include "platform/Window.h"

class Context;

Window::Settings unseen(Point size, double density = 1);  // a window off the screen
void stopPainting();                  // it takes most of the time, and stage().picture() works all the same
void keepPictures(Context& context);  // that this client loads: the next one needn't unpack them

// An empty stage in a window that nobody sees, and a clock that stands.
struct Display {
    explicit Display(Point size = {200, 100}, double density = 1);
    ~Display() { stage().removeChildren(); }

    void pass(double milliseconds) {
        for (double at = 0; at < milliseconds; at += 20) {
            clock.advance(20);
            window.frame();
        }
    }
    // 0xAARRGGBB of an object, as it is drawn alone.
    static std::shared_ptr<Bitmap> picture(DisplayObject& object, int width = 40, int height = 40) {
        auto picture = make<Bitmap>(width, height);
        picture->draw(object);
        return picture;
    }

    ManualClock clock;
    Window window;
};
