#include "pack/core/Pack.h"
#include "pack/icons/Workshop.h"

void addIcons(Pack& pack) {
    pack.group("icons", "icons solid kit");
}
