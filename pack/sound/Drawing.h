#pragma once
#include "pack/core/Image.h"
#include "pack/sound/Wave.h"

namespace sound {

// What a sound looks like: above, how loud each pitch is (40 Hz to 16 kHz, an octave is always as high); below, the
// wave. Time runs to the right, three seconds or the whole sound, whichever is longer.
Image drawn(const Stereo& sound);

}  // namespace sound
