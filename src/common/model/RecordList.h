#pragma once
#include <algorithm>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

// Records in the order in which they were added, searchable by `id`. Change an id with changeID() only.
template <class T, class Id>
class KeyedRecords {
public:
    using Ptr = std::shared_ptr<T>;

    auto begin() const { return _list.begin(); }
    auto end() const { return _list.end(); }
    std::size_t size() const { return _list.size(); }
    bool empty() const { return _list.empty(); }
    const Ptr& operator[](std::size_t index) const { return _list[index]; }

    Ptr find(const Id& id) const {
        auto found = _byID.find(id);
        return found == _byID.end() ? nullptr : found->second;
    }

    void add(Ptr record) {
        remove(record->id);
        _byID[record->id] = record;
        _list.push_back(std::move(record));
    }

    Ptr remove(const Id& id) {
        auto found = _byID.extract(id);
        if (found.empty()) return nullptr;
        _list.erase(std::ranges::find(_list, found.mapped()));
        return found.mapped();
    }

    void clear() {
        _list.clear();
        _byID.clear();
    }

    // Replaces the id that the client gave a record by the server's id. If there is already a record with the server's
    // id, that record is kept, and the client's is removed.
    void changeID(const Id& from, const Id& to) {
        if (from == to) return;
        if (_byID.contains(to)) {
            remove(from);
            return;
        }
        auto entry = _byID.extract(from);
        if (entry.empty()) return;
        entry.key() = to;
        entry.mapped()->id = to;
        _byID.insert(std::move(entry));
    }

private:
    std::vector<Ptr> _list;
    std::unordered_map<Id, Ptr> _byID;
};

template <class T>
class RecordList : public KeyedRecords<T, std::string> {};
