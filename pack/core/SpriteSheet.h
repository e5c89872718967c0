#pragma once
#include <string>
#include <vector>

#include "pack/core/Pack.h"

// Frames laid out in one image, with the atlas that tells where each of them lies.
struct SpriteSheet {
    explicit SpriteSheet(const std::vector<Picture>& frames);
    Image image;
    std::string atlas;
};
