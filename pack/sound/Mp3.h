#pragma once
#include <string>

#include "pack/sound/Wave.h"

namespace sound {

// Packs a sound. Players find out from the file where the sound itself begins and ends, to the sample. What goes round
// is packed as if it had been playing for ever, so that its end runs into its beginning.
enum class Ending { STOPS, GOES_ROUND };
std::string mp3(const Stereo& sound, int channels, Ending ending = Ending::STOPS);

}  // namespace sound
