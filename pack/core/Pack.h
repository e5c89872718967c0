#pragma once
#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "pack/core/Image.h"

// A picture with its name: a frame of a sprite sheet ("Idle^3"), or a cell of a contact sheet.
using Picture = std::pair<std::string, Image>;

// The list of everything that the pack holds, and how each thing is made.
//
// Every folder of pack/ adds its recipes through one function, which begins with group() and is called by main.cpp.
// Recipes run side by side on all cores, in the order in which they were added: add the slow ones first. They must not
// share anything that changes, and take chance from a Random with a name of their own.
class Pack {
public:
    using Files = std::map<std::string, std::string>;  // path below the pack's folder, bytes
    using Pictures = std::vector<Picture>;

    // Starts a group: all recipes added from here on belong to it. Its files are made again when one of the folders
    // (separated by blanks) has changed: "core ships solid". "core" is always among them. Groups with a ".library" file
    // also name "LibraryFile", its format.
    void group(const std::string& name, const std::string& folders);

    // One picture. The ending of the path chooses between .png and .jpg.
    void picture(const std::string& path, std::function<Image()> make);
    // A sprite sheet: "sprite/NAME.png" and its atlas "sprite/NAME.xml". Frames keep their size and origin; transparent
    // edges are left out of the sheet. Keep sheets within 2046 pixels a side: larger ones are drawn more slowly.
    void sheet(const std::string& name, std::function<Pictures()> make);
    // Any other file. `show` returns the pictures that represent it on contact sheets, if any.
    void file(const std::string& path, std::function<std::string()> make, std::function<Pictures()> show = nullptr);

    // Makes the files that are missing or out of date, of one group or (with an empty name) of all, and deletes files
    // that no recipe makes any more. Returns false if a recipe failed; the other files are made all the same.
    bool make(const std::string& folder, const std::string& onlyGroup);
    // The pictures of a group, or of the recipes whose path begins with `name`, with their names beneath them. If there
    // are several recipes, only some frames of long animations are shown.
    Image contactSheet(const std::string& name) const;
    void list() const;
    std::set<std::string> paths() const;

private:
    struct Recipe {
        std::string group;
        std::string stamp;  // a hash of the recipe's sources: when it changes, the files are made again
        std::vector<std::string> paths;
        std::function<Files()> make;
        std::function<Pictures()> show;
    };

    std::vector<Recipe> _recipes;
    std::string _group;
    std::string _stamp;
};

// Runs work(0) … work(count - 1) on all cores and returns when all have ended. If one throws, its exception is thrown
// again here.
void sideBySide(int count, const std::function<void(int)>& work);
