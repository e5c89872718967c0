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

}  // namespace sound
