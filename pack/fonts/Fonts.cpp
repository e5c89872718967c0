#include "pack/core/Pack.h"

void addFonts(Pack& pack) {
    pack.group("fonts", "fonts");
}
