#pragma once
#include <span>
#include <string>

// The letters that texts are drawn with. Families that nobody has brought are looked for on the machine; for one that
// is not there either, the first that was brought stands in.
struct Fonts {
    // The bytes of a font file, under the name by which texts ask for it. Throws when they are no font.
    static void add(const std::string& family, std::span<const unsigned char> file);
    // All fonts of a folder, each under its file's name: "Open Sans-Bold.ttf" is the bold one of "Open Sans".
    static void addFolder(const std::string& path);
};
