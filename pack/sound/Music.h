/*
 * Describes pieces of music, each paired with a function that produces its sound when called.
 */
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "pack/sound/Wave.h"

namespace sound {

struct Piece {
    std::string file;  // "BGM_Main_Theme_V001A"
    bool goesRound;
    std::function<Stereo()> play;
};
std::vector<Piece> music();

}  // namespace sound
