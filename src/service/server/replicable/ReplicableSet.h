/*
 * Keeps records both in an ordered vector and in a map by id, and notes which of them the last
 * message set, changed in place or erased. Single operations arrive through change, while fields
 * carries the whole list at once. The deltas pile up until resetDeltas, so that has to run between
 * two messages, or their changes mix.
 */
#pragma once
#include <algorithm>
#include <unordered_map>
#include <vector>

#include "base/Fields.h"
#include "enum/server/ReplicableOpEnum.h"
#include "service/server/replicable/IReplicable.h"

// Records in order, each known by its id: for (auto& entity : battle.entities) …
template <class Record, class Removal>
class ReplicableSet : public IReplicable {
public:
    using Id = decltype(Record::id);
    using Records = std::vector<std::shared_ptr<Record>>;

    // What the last message did. A set that came whole is not listed.
    Records added;
    Records modified;
    std::vector<std::shared_ptr<Removal>> removed;

    // Adding or erasing inside a loop over the set invalidates its iterators.
    auto begin() const { return _records.begin(); }
    auto end() const { return _records.end(); }
    std::size_t size() const { return _records.size(); }

    std::shared_ptr<Record> find(const Id& id) const {
        auto found = _byId.find(id);
        return found == _byId.end() ? nullptr : found->second;
    }

    // In place of the one that has its id.
    void add(const std::shared_ptr<Record>& record) {
        // The new record goes to the end, even when it replaces one from the middle.
        erase(record->id);
        _records.push_back(record);
        _byId[record->id] = record;
    }

    bool erase(const Id& id) {
        auto found = _byId.find(id);
        if (found == _byId.end()) return false;
        _records.erase(std::find(_records.begin(), _records.end(), found->second));
        _byId.erase(found);
        return true;
    }

    void clear() {
        _records.clear();
        _byId.clear();
    }

    void resetDeltas() override {
        // The marks have to go before the list does: a record left marked would not be listed by
        // the next message that changes it.
        if constexpr (CHANGES_IN_PLACE) {
            for (auto& record : modified) {
                record->listed = false;
                record->resetDeltas();
            }
        }
        added.clear();
        modified.clear();
        removed.clear();
    }

    void fields(Fields& f) override {
        Records records = _records;
        f.records(records);
        if (!f.reads()) return;
        // Going through add keeps the map in step with the vector; of two records with one id the
        // last stays.
        clear();
        for (auto& record : records) add(record);
    }

    int change(int operation, Fields& f) override {
        switch (operation) {
            case ReplicableOpEnum::Modifychild:
                return modify(f);
            case ReplicableOpEnum::Set:
                added.push_back(make<Record>());
                added.back()->fields(f);
                // This has to follow the reading, which gives the record the id that add files it
                // under.
                add(added.back());
                return 0;
            case ReplicableOpEnum::Erase: {
                auto removal = make<Removal>();
                removal->fields(f);
                if (!erase(removal->id)) missing("erasing", removal->id);
                removed.push_back(removal);
                return 0;
            }
            // The records that go this way are not listed in removed.
            case ReplicableOpEnum::Clear:
                clear();
                return 0;
            default:
                refuse("ReplicableSet invalid operation " + std::to_string(operation));
        }
    }

private:
    static constexpr bool CHANGES_IN_PLACE = std::is_base_of_v<IReplicable, Record>;

    int modify(Fields& f) {
        if constexpr (std::is_same_v<Id, std::string>)
            f.str(_named);
        else
            f.i32(_named);
        auto found = _byId.find(_named);
        if (found == _byId.end()) missing("modifying", _named);
        if constexpr (CHANGES_IN_PLACE) {
            auto& record = found->second;
            // A record that is changed twice in one message is listed once.
            if (!record->listed) modified.push_back(record);
            record->listed = true;
            return record->decode(f);
        }
        // Records without operations of their own can only be set anew or erased.
        refuse("ReplicableSet can't modify " + text(_named));
    }

    static std::string text(const std::string& id) { return id; }
    // An id of -1 is shown as 4294967295.
    static std::string text(int id) { return std::to_string(unsigned(id)); }
    [[noreturn]] static void missing(const char* what, const Id& id) {
        refuse("ReplicableSet " + std::string(what) + " " + text(id) + " that is not present");
    }

    Records _records;
    std::unordered_map<Id, std::shared_ptr<Record>> _byId;
    Id _named{};  // by a change: kept for its memory
};
