/*
 * Passes a list of pairs to Fields, slot before module in each.
 */
#include "service/server/ModuleSlot.h"

#include "base/Fields.h"

void moduleSlots(Fields& f, std::vector<ModuleSlot>& slots) {
    f.list(slots, [&](ModuleSlot& entry) {
        f.str(entry.slot);
        f.str(entry.module);
    });
}
