#include "tests/platform/Display.h"

#include <SDL.h>

// What fontconfig and SDL keep for each thread until the program ends is none of our leaks.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libSDL2\n";
}
extern "C" const char* __lsan_default_options() {
    return "print_suppressions=0";  // a list after each passed run would look like one of faults
}

Window::Settings unseen(Point size, double density) {
    // The driver stays loaded from one test to the next: what it leaves behind could not be told by its name else.
    static const bool loaded = [] {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GL_LoadLibrary(nullptr) == 0;
    }();
    (void)loaded;
    return {.width = size.x, .height = size.y, .density = density, .offscreen = true};
}

// As when a player has minimised the game.
void stopPainting() {
    SDL_HideWindow(SDL_GL_GetCurrentWindow());
}

Display::Display(Point size, double density) : window(unseen(size, density)) {
    stage().removeChildren();
}
