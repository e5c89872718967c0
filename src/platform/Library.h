#pragma once
#include "platform/Bitmap.h"
#include "platform/Container.h"
#include "platform/LibraryFile.h"

// The pictures, symbols, fonts and texts of all library files that have been loaded, by name. An unknown name gives
// none.
struct Library {
    // Its fonts can be used at once; its pictures are unpacked by workers, and sooner when somebody asks for them.
    static void add(std::shared_ptr<const LibraryFile> file);

    static std::shared_ptr<Bitmap> bitmap(const std::string& name);  // the same for all who ask: not to be drawn into
    static std::shared_ptr<Container> symbol(
        const std::string& name);  // a new one; it plays if it has several pictures
    static const std::string* text(const std::string& name);
};
