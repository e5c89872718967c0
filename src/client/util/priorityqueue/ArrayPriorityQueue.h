#pragma once
#include <algorithm>
#include <memory>
#include <string>
#include <vector>

// Returns the item with the lowest priority number first; of items with equal priority, the one that was added first.
// An item's priority is read only when the item is added.
template <class Item>
class ArrayPriorityQueue {
public:
    using ItemPtr = std::shared_ptr<Item>;

    void add(const ItemPtr& item) {
        int priority = int(item->priority());
        auto place = std::ranges::upper_bound(_queue, priority, {}, &Entry::priority);
        _queue.insert(place, {priority, item});
    }
    bool contains(const ItemPtr& item) const { return std::ranges::find(_queue, item, &Entry::item) != _queue.end(); }

    // Removes and returns the first item for which `suits` is true; null if there is none.
    template <class Suits>
    ItemPtr getNext(Suits suits) {
        auto found = std::ranges::find_if(_queue, [&](const Entry& entry) { return suits(*entry.item); });
        if (found == _queue.end()) return nullptr;
        ItemPtr item = std::move(found->item);
        _queue.erase(found);
        return item;
    }
    ItemPtr getNext() {
        return getNext([](const Item&) { return true; });
    }
    ItemPtr peekNext() const { return isEmpty() ? nullptr : _queue.front().item; }
    void remove(const ItemPtr& item) {
        auto found = std::ranges::find(_queue, item, &Entry::item);
        if (found != _queue.end()) _queue.erase(found);
    }
    template <class Suits>
    int count(Suits suits) const {
        return int(std::ranges::count_if(_queue, [&](const Entry& entry) { return suits(*entry.item); }));
    }
    std::vector<ItemPtr> toVector() const {
        std::vector<ItemPtr> items;
        for (const Entry& entry : _queue) items.push_back(entry.item);
        return items;
    }
    std::string toString() const {  // lists the priorities: "[0,3,3,]"
        std::string text = "[";
        for (const Entry& entry : _queue) text += std::to_string(entry.priority) + ",";
        return text + "]";
    }
    bool isEmpty() const { return _queue.empty(); }
    std::size_t size() const { return _queue.size(); }

private:
    struct Entry {
        int priority;
        ItemPtr item;
    };
    std::vector<Entry> _queue;
};
