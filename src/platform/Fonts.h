#pragma once
#include <span>
#include <string>
#include <string_view>

// The letters that texts are drawn with. Families that nobody has brought are looked for on the machine; where there is
// none of that name, the first family that was brought stands in.
struct Fonts {
    static void add(const std::string& family, std::span<const unsigned char> file);  // throws when it is no font
    static void addFile(const std::string& family, const std::string& path);
    static void addFolder(const std::string& path);  // each under its file's name, "Open Sans-Bold.ttf" as bold
};
