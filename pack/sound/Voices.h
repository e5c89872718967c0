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
std::vector<Line> lessons();  // in the words of the training

}  // namespace sound
