#pragma once
#include <string>
#include <vector>

#include "pack/core/Pack.h"

// Frames packed into one image, with the XML atlas that says where each of them lies.
struct SpriteSheet {
    explicit SpriteSheet(const std::vector<Picture>& frames);
    Image image;
    std::string atlas;
};
