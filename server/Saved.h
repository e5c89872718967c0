#pragma once
#include "base/Fields.h"

// Reads or writes a list of the server's own records in the state file. A record's fields() gets the file's version,
// and leaves out the fields that are newer. So older files can still be read:
//     void Work::fields(Fields& f, int version) {
//         paid.fields(f);
//         if (version >= 4) f.str(formerName);
//     }
// Records that messages contain, too, ask for f.version() instead.
template <class Record>
void saved(Fields& f, std::vector<std::shared_ptr<Record>>& records, int version) {
    f.list(records, [&](std::shared_ptr<Record>& record) {
        if (f.reads()) record = make<Record>();
        record->fields(f, version);
    });
}
