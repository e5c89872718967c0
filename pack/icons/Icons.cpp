#include "pack/core/Pack.h"

void addIcons(Pack& pack) {
    pack.group("icons", "solid kit");
}
