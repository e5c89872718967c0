#include "pack/core/Pack.h"

void addBase(Pack& pack) {
    pack.group("base", "solid ships base");
}
