#include "tests/platform/Display.h"

#include <SDL.h>

// What fontconfig and SDL keep for each thread until the program ends is none of our leaks.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libSDL2\n";
}

namespace {

Window::Settings settings() {
    // The driver stays loaded from one test to the next: what it leaves behind could not be told by its name else.
    static const bool loaded = [] {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GL_LoadLibrary(nullptr) == 0;
    }();
    (void)loaded;
    return {.width = 200, .height = 100, .density = 1, .offscreen = true};
}

}  // namespace

Display::Display() : window(settings()) {
    stage().removeChildren();
}
