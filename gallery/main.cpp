#include <cstdlib>
#include <fstream>
#include <iostream>
#include <string>

#include "base/Clock.h"
#include "base/Error.h"
#include "base/Loop.h"
#include "gallery/Gallery.h"
#include "platform/Fonts.h"
#include "platform/Stage.h"
#include "platform/Window.h"

int main(int argc, char** argv) {
    takeErrors([](const std::string& text) { std::cerr << text << "\n"; });
    Window window(
        {.title = "Castovar gallery", .offscreen = !std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")});
    stage().addChild(make<Gallery>(argc > 1 ? std::atoi(argv[1]) : 0));
    while (window.handleInput()) {
        Loop::turn();
        window.frame();
        window.wait(window.idle(Loop::idle(1000)));
    }
}
