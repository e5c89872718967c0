#pragma once
#include <string>

#include "platform/Window.h"

// What the program was started with.
struct Options {
    std::string page;  // the settings file of DesktopPage
    bool offscreen = false;
    double width = 1280;
    double height = 800;
    bool fits = true;    // the size wasn't asked for: the screen may have room for less
    double density = 0;  // pixels for each unit; 0: as the screen asks for
    std::string shot;    // where a picture of the stage goes
    double after = 5;    // seconds from the start to the picture
    double run = 0;      // seconds until the program ends by itself; 0: it doesn't
    Window::Gpu gpu = Window::Gpu::AUTO;
    bool help = false;

    static Options read(int count, const char* const* words);  // throws an Error that names the wrong word
    static const char* const USAGE;
};
