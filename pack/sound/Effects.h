/*
 * Lists sound effects, each pairing a file name with a function rendering it.
 */
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "pack/sound/Wave.h"

namespace sound {

struct Effect {
    std::string file;  // "AFX_UI_Wrong"
    std::function<Stereo()> make;
    bool goesRound = false;
};
std::vector<Effect> effects();

}  // namespace sound
