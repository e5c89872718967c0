/*
 * Keeps a list of records in step with the messages read for it. `fields` transfers the entire
 * list, its length first, while `change` reads a single operation and notes the records it touches
 * in the delta lists. Those lists share the record objects with `records` and grow until
 * `resetDeltas` is called, so it has to run before the next message is read.
 */
#pragma once
#include <vector>

#include "base/Fields.h"
#include "enum/server/ReplicableOpEnum.h"
#include "service/server/replicable/IReplicable.h"

// A short list of records, identified by their position.
template <class Record>
class ReplicableVector : public IReplicable {
public:
    using Records = std::vector<std::shared_ptr<Record>>;

    Records records;

    // Changes by the last message. A record that was changed twice is listed twice; one that was overwritten as a whole
    // isn't listed.
    Records added;
    Records modified;
    Records removed;

    void resetDeltas() override {
        added.clear();
        modified.clear();
        removed.clear();
    }

    void fields(Fields& f) override {
        int length = int(records.size());
        f.u8(length);
        // When reading, `length` now comes from the message and the old records make way; when
        // writing, they stay.
        if (f.reads()) records.clear();
        for (int i = 0; i < length; ++i) {
            if (f.reads()) records.push_back(make<Record>());
            records[std::size_t(i)]->fields(f);
        }
    }

    int change(int operation, Fields& f) override {
        switch (operation) {
            case ReplicableOpEnum::Modifychild: {
                // `at` throws for a position past the end, before anything is noted as modified.
                auto record = records.at(place(f));
                modified.push_back(record);
                return record->decode(f);
            }
            case ReplicableOpEnum::Pushback:
                added.push_back(make<Record>());
                added.back()->fields(f);
                records.push_back(added.back());
                return 0;
            case ReplicableOpEnum::Set:
                records.at(place(f))->fields(f);
                return 0;
            case ReplicableOpEnum::Erase: {
                std::size_t gone = place(f);
                // The position has been read by now, so ignoring an unknown one still leaves `f`
                // behind it.
                if (gone >= records.size()) return 0;
                // Noted first, as `erase` drops the list's own reference.
                removed.push_back(records.at(gone));
                records.erase(records.begin() + std::ptrdiff_t(gone));
                return 0;
            }
            case ReplicableOpEnum::Clear:
                records.clear();
                return 0;
            default:
                refuse("ReplicableVector invalid operation " + std::to_string(operation));
        }
    }

private:
    static std::size_t place(Fields& f) {
        int place = 0;
        f.u8(place);
        return std::size_t(place);
    }
};
