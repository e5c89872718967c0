#include "pack/core/Pack.h"

void addWorld(Pack& pack) {
    pack.group("world", "solid ships base world");
}
