#pragma once
#include "pack/core/Image.h"
#include "pack/sound/Wave.h"

namespace sound {

// A picture of a sound for contact sheets: above, a spectrogram (40 Hz to 16 kHz, logarithmic); below, the wave. It is
// three seconds wide, or more for longer sounds.
Image drawn(const Stereo& sound);

}  // namespace sound
