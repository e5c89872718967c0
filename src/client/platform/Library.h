#pragma once
#include "base/LibraryFile.h"
#include "platform/Bitmap.h"
#include "platform/Container.h"

// The pictures, symbols, fonts and texts of all library files that were added, by name. The functions return null for
// an unknown name.
struct Library {
    // Adds a file. Its fonts can be used at once. Worker threads unpack its pictures; bitmap() unpacks a picture itself
    // if that is requested earlier.
    static void add(std::shared_ptr<const LibraryFile> file);

    static std::shared_ptr<Bitmap> bitmap(const std::string& name);     // shared by all callers: don't draw into it
    static std::shared_ptr<Container> symbol(const std::string& name);  // a new object each time
    static const std::string* text(const std::string& name);
};
