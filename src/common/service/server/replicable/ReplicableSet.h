/*
 * Keeps records in order and applies the server's changes to them by id, noting what was added,
 * modified and removed until resetDeltas() is called. fields() handles the complete set and
 * change() one operation. Records derived from IReplicable can change in place through their own
 * decode(); others can only be set or erased. An id that isn't present is refused when modifying
 * or erasing.
 */
#pragma once
#include "base/Fields.h"
#include "enum/server/ReplicableOpEnum.h"
#include "model/RecordList.h"
#include "service/server/replicable/IReplicable.h"

// Records in order, each with a unique id. Iterate over the set itself.
template <class Record, class Removal>
class ReplicableSet : public IReplicable, public KeyedRecords<Record, decltype(Record::id)> {
public:
    using Id = decltype(Record::id);
    using Records = std::vector<std::shared_ptr<Record>>;

    // Changes by the last message. Empty after a message that contained the complete set.
    Records added;
    // Shares its records with the set, so one that is modified and then erased in the same message
    // is still alive here.
    Records modified;
    std::vector<std::shared_ptr<Removal>> removed;

    void resetDeltas() override {
        if constexpr (CHANGES_IN_PLACE) {
            for (auto& record : modified) {
                // Without this, modify() would take the record for listed and leave it out after
                // later messages.
                record->listed = false;
                record->resetDeltas();
            }
        }
        added.clear();
        modified.clear();
        removed.clear();
    }

    void fields(Fields& f) override {
        Records records(this->begin(), this->end());
        f.records(records);
        // Writing ends here, as the set hasn't changed; only reading replaces its records.
        if (!f.reads()) return;
        this->clear();
        for (auto& record : records) this->add(record);
    }

    int change(int operation, Fields& f) override {
        switch (operation) {
            case ReplicableOpEnum::Modifychild:
                return modify(f);
            case ReplicableOpEnum::Set:
                added.push_back(make<Record>());
                // Has to come before add(), since the id arrives with the record's fields.
                added.back()->fields(f);
                this->add(added.back());
                return 0;
            case ReplicableOpEnum::Erase: {
                auto removal = make<Removal>();
                removal->fields(f);
                if (!this->remove(removal->id)) missing("erasing", removal->id);
                // Keeps the removal as it was sent, not the erased record.
                removed.push_back(removal);
                return 0;
            }
            case ReplicableOpEnum::Clear:
                this->clear();
                return 0;
            default:
                refuse("ReplicableSet invalid operation " + std::to_string(operation));
        }
    }

private:
    // Decides at compile time, so that a Record without listed, decode() and resetDeltas()
    // compiles, too.
    static constexpr bool CHANGES_IN_PLACE = std::is_base_of_v<IReplicable, Record>;

    int modify(Fields& f) {
        // An id is either a string or a number, and each has its own format in the message.
        if constexpr (std::is_same_v<Id, std::string>)
            f.str(_named);
        else
            f.i32(_named);
        auto record = this->find(_named);
        if (!record) missing("modifying", _named);
        if constexpr (CHANGES_IN_PLACE) {
            // A record that changes three times in one message is listed once.
            if (!record->listed) modified.push_back(record);
            record->listed = true;
            // Returns the number of ended levels to the caller's decode().
            return record->decode(f);
        }
        refuse("ReplicableSet can't modify " + text(_named));
    }

    static std::string text(const std::string& id) { return id; }
    // Shows the id as unsigned, so -1 appears as 4294967295.
    static std::string text(int id) { return std::to_string(unsigned(id)); }
    [[noreturn]] static void missing(const char* what, const Id& id) {
        refuse("ReplicableSet " + std::string(what) + " " + text(id) + " that is not present");
    }

    Id _named{};  // id in the current operation; a member so that its memory is reused
};
