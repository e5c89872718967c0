#pragma once
#include <string>

#include "pack/sound/Wave.h"

namespace sound {

// Encodes a sound as MP3. The file says where the sound begins and ends, to the sample. A loop (GOES_ROUND) is encoded
// as if it had been playing before, so that its end runs into its beginning.
enum class Ending { STOPS, GOES_ROUND };
std::string mp3(const Stereo& sound, int channels, Ending ending = Ending::STOPS);

}  // namespace sound
