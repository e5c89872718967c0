#pragma once
#include <span>
#include <string>

// The fonts of all texts. A family that wasn't added is looked for among the system's fonts; if it isn't there either,
// the first font that was added replaces it.
struct Fonts {
    // Adds the bytes of a font file. `family` is the name by which texts ask for it. Throws if the bytes are no font.
    static void add(const std::string& family, std::span<const unsigned char> file);
    // Adds all fonts of a folder. The family is the file's name up to the last "-": "Open Sans-Bold.ttf" is the bold
    // font of "Open Sans". Files that are no fonts are logged and left out.
    static void addFolder(const std::string& path);
};
