#pragma once
#include <functional>
#include <string>
#include <vector>

#include "pack/sound/Wave.h"

namespace sound {

struct Line {
    std::string file;  // below sounds/vo/
    std::function<Stereo()> speak;
};
std::vector<Line> voices();
std::vector<Line> lessons();  // the training's texts, read aloud

}  // namespace sound
