#include "tests/platform/Display.h"

#include <SDL.h>

#include <map>

#include "base/Context.h"
#include "event/LoadEvent.h"
#include "service/loading/LoadItem.h"

// Memory that fontconfig, SDL, D-Bus and the graphics driver keep until the program ends doesn't count as a leak.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libSDL2\nleak:libdbus\nleak:libgallium\n";
}
extern "C" const char* __lsan_default_options() {
    return "print_suppressions=0";  // the list after each run would look like a list of errors
}

Window::Settings unseen(Point size, double density) {
    // Keep the driver loaded from one test to the next: the leak check couldn't name the library of its leaks
    // otherwise.
    static const bool loaded = [] {
        // This replaces a driver that SDL_VIDEODRIVER names.
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
        return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GL_LoadLibrary(nullptr) == 0;
    }();
    (void)loaded;
    return {.width = size.x, .height = size.y, .density = density, .offscreen = true};
}

// Hides the window, as if the player had minimised the game.
void stopPainting() {
    SDL_HideWindow(SDL_GL_GetCurrentWindow());
}

void keepPictures(Context& context) {
    struct Album : Object {
        std::map<std::string, std::shared_ptr<Bitmap>> pictures;  // by URL
        void onLoad(LoadEvent& event) {
            if (auto bitmap = event.loadItem->asset.bitmap) pictures[event.loadItem->url] = bitmap;
        }
    };
    static const auto album = make<Album>();
    context.events.add<LoadEvent>(LoadEvent::COMPLETE, on<&Album::onLoad>(album.get()));
}

Display::Display(Point size, double density) : window(unseen(size, density)) {
    stage().removeChildren();
}
