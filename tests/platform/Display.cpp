#include "tests/platform/Display.h"

#include <SDL.h>

#include <map>

#include "base/Context.h"
#include "event/LoadEvent.h"
#include "service/loading/LoadItem.h"

// What fontconfig, SDL and D-Bus keep until the program ends is none of our leaks.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libSDL2\nleak:libdbus\n";
}
extern "C" const char* __lsan_default_options() {
    return "print_suppressions=0";  // a list after each passed run would look like one of faults
}

Window::Settings unseen(Point size, double density) {
    // The driver stays loaded from one test to the next: what it leaves behind could not be told by its name else.
    static const bool loaded = [] {
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);  // of SDL_VIDEODRIVER
        return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GL_LoadLibrary(nullptr) == 0;
    }();
    (void)loaded;
    return {.width = size.x, .height = size.y, .density = density, .offscreen = true};
}

// As when a player has minimised the game.
void stopPainting() {
    SDL_HideWindow(SDL_GL_GetCurrentWindow());
}

void keepPictures(Context& context) {
    struct Album : Object {
        std::map<std::string, std::shared_ptr<Bitmap>> pictures;  // by address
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
