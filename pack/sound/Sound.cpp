#include "pack/core/Pack.h"

void addSound(Pack& pack) {
    pack.group("sound", "sound");
}
