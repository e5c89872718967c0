#pragma once
#include "base/Fields.h"

// The server's own records, as the state keeps them. Each states by itself since which version of the state it has a
// field, so that older states can still be read:
//     void Work::fields(Fields& f, int version) {
//         paid.fields(f);
//         if (version >= 4) f.str(formerName);
//     }
template <class Record>
void saved(Fields& f, std::vector<std::shared_ptr<Record>>& records, int version) {
    f.list(records, [&](std::shared_ptr<Record>& record) {
        if (f.reads()) record = make<Record>();
        record->fields(f, version);
    });
}
