#pragma once
#include <string>
#include <vector>

#include "base/Object.h"

// The look, sound and name of a thing, merged from the records of four tables.
struct AssetVO : Object {
    struct Box {
        double x = 0, y = 0, width = 0, height = 0;
    };

    std::string type;
    std::string key;

    std::string spriteSheetsString;
    std::vector<std::string> sprites;
    std::vector<std::string> spriteXML;
    std::string spriteName;
    Box bbox;
    double radius = 1;
    double scale = 1;
    double shieldScale = 1;
    // Bits of `usedBy`: the places that draw the thing. SKY marks the background.
    static constexpr int BATTLE = 1, SECTOR = 2, STARBASE = 4, SKY = 8;
    int usedBy = 0;

    // Paths below "assets/".
    std::string iconImage;
    std::string smallImage;
    std::string mediumImage;
    std::string largeImage;
    std::string profileImage;
    std::string visibleName;
    std::string descriptionText;

    std::string audio;
    int loops = 0;
    double volume = 0;
    double sort = 0;
};
