/*
 * Keeps values by key and applies the server's changes to them, noting what changed until
 * resetDeltas() is called. fields() handles the complete map, change() a single operation, and
 * decode() of an element takes over for nested changes. Elements are shared between values and the
 * lists of changes.
 */
#pragma once
#include <map>
#include <vector>

#include "base/Fields.h"
#include "enum/server/ReplicableOpEnum.h"
#include "service/server/replicable/IReplicable.h"

// Values by key. A value may be a map, too.
template <class Element>
class ReplicableMap : public IReplicable {
public:
    using Values = std::map<std::string, std::shared_ptr<Element>>;

    Values values;

    // Changes by the last message.
    Values added;
    // Keyed as well, so an element that changes several times is listed once.
    Values modified;
    std::vector<std::string> removed;

    void resetDeltas() override {
        // Has to come before clear(), which drops the list of elements whose own changes need
        // resetting.
        for (auto& entry : modified) entry.second->resetDeltas();
        added.clear();
        modified.clear();
        removed.clear();
    }

    void fields(Fields& f) override {
        // The keys in a map are const, so Fields gets pairs whose keys it can fill in.
        std::vector<std::pair<std::string, std::shared_ptr<Element>>> entries(values.begin(), values.end());
        f.list(entries, [&](auto& entry) {
            f.str(entry.first);
            if (!entry.second) entry.second = make<Element>();
            entry.second->fields(f);
        });
        values = Values(entries.begin(), entries.end());
    }

    int change(int operation, Fields& f) override {
        // Clear carries no key, so it has to be handled before one is read.
        if (operation == ReplicableOpEnum::Clear) {
            values.clear();
            return 0;
        }
        std::string key;
        f.str(key);
        switch (operation) {
            case ReplicableOpEnum::Modifychild: {
                auto found = values.find(key);
                if (found == values.end()) refuse("ReplicableMap modifying " + key + " that is not present");
                modified[key] = found->second;
                // Passes on how many levels have ended, which the caller's decode() needs.
                return found->second->decode(f);
            }
            // No value follows, and the element isn't listed in added.
            case ReplicableOpEnum::Insertdefault:
                values[key] = make<Element>();
                return 0;
            case ReplicableOpEnum::Set:
                // Both maps share one element, so reading it once fills both.
                values[key] = added[key] = make<Element>();
                values[key]->fields(f);
                return 0;
            case ReplicableOpEnum::Erase:
                values.erase(key);
                // Listed even if the key wasn't present.
                removed.push_back(key);
                return 0;
            default:
                refuse("ReplicableMap invalid operation " + std::to_string(operation));
        }
    }
};
