#pragma once
#include <string>

#include "platform/Window.h"

// The program's command-line options.
struct Options {
    std::string page;  // the settings file of DesktopPage
    bool offscreen = false;
    double width = 1280;
    double height = 800;
    bool fits = true;    // no size was given: the window is made smaller if the screen needs that
    double density = 0;  // pixels per unit; 0: depends on the screen's resolution
    std::string shot;    // file for a picture of the stage; empty for none
    double after = 5;    // seconds from the start to the picture
    double run = 0;      // seconds until the program ends by itself; 0: it doesn't
    Window::Gpu gpu = Window::Gpu::AUTO;
    bool help = false;

    static Options read(int count, const char* const* words);  // throws an Error that names the wrong option
    static const char* const USAGE;
};
