/*
 * Runs the operations that change a value in place, and throws on those it doesn't know.
 */
#include "service/server/replicable/IReplicable.h"

#include "base/Error.h"
#include "base/Fields.h"
#include "enum/server/ReplicableOpEnum.h"

int IReplicable::decode(Fields& f) {
    for (;;) {
        int operation = 0;
        f.i8(operation);
        if (operation < 0) return operation;
        if (operation == ReplicableOpEnum::Copy) {
            fields(f);
            continue;
        }
        int ended = change(operation, f);
        // An operation of -3 ends three levels: the innermost returns -3, the next -2, the next
        // -1, and the one around them reads on.
        if (ended < -1) return ended + 1;
    }
}

int IReplicable::change(int operation, Fields&) {
    refuse("Replicable invalid operation " + std::to_string(operation));
}

// Changes made before the throw stay in place.
void IReplicable::refuse(const std::string& what) {
    constexpr int BAD_CHANGE = 2006;
    throw Error(BAD_CHANGE, what);
}
