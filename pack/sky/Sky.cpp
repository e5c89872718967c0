#include "pack/core/Pack.h"

void addSky(Pack& pack) {
    pack.group("sky", "sky");
}
