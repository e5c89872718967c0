#include "pack/core/Pack.h"

void addShips(Pack& pack) {
    pack.group("ships", "solid ships");
}
