#include "pack/core/Pack.h"

void addPortraits(Pack& pack) {
    pack.group("portraits", "solid kit");
}
