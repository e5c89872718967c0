#pragma once
#include <span>
#include <string>

// The fonts of all texts. A family that wasn't added is looked for among the system's fonts; if it isn't there either,
// the first font that was added replaces it.
struct Fonts {
    // Adds the bytes of a font file. `family` is the name by which texts ask for it. Throws if the bytes are no font.
    static void add(const std::string& family, std::span<const unsigned char> file);
    // Adds all fonts of a folder, each under its file's name without the last part: "Open Sans-Bold.ttf" is the bold
    // font of "Open Sans".
    static void addFolder(const std::string& path);
};
