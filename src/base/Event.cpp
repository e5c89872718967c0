/*
 * Keeps a list of entries for each event type and runs the matching ones when an event is
 * dispatched. Entries are held by shared pointers, so a dispatch can walk a copy of the list while
 * nested calls add or remove entries, and the `gone` mark tells it which were dropped meanwhile.
 */
#include "base/Event.h"

#include <algorithm>

#include "base/Error.h"
#include "base/Log.h"

namespace {
const Logger theLog("EventDispatcher");
}

void EventDispatcher::add(std::string_view type, Entry entry) {
    auto& entries = _entries[std::string(type)];
    // drops listeners whose object no longer exists
    std::erase_if(entries, [](auto& one) { return !one->hears(); });
    // `once` isn't compared: mapOnce() changes nothing if map() has already added the same command
    // for the same event class.
    for (auto& one : entries)
        if (one->event == entry.event && one->listener == entry.listener && one->command == entry.command) return;
    entries.push_back(std::make_shared<Entry>(std::move(entry)));
}

void EventDispatcher::remove(std::string_view type, std::type_index event, const Listener<Event&>& listener) {
    auto found = _entries.find(std::string(type));
    if (found == _entries.end()) return;
    std::erase_if(found->second, [&](auto& entry) {
        // An entry with a command has no listener, so it never matches here and stays.
        if (entry->event != event || entry->listener != listener) return false;
        entry->gone = true;  // a running dispatch goes through a copy of the list, and skips marked entries
        return true;
    });
}

bool EventDispatcher::hasListener(std::string_view type) const {
    auto found = _entries.find(std::string(type));
    return found != _entries.end() && std::ranges::any_of(found->second, [](auto& entry) { return entry->hears(); });
}

void EventDispatcher::dispatch(Event& event) {
    if (event._number) return;
    event._number = ++_sent;
    auto found = _entries.find(event.type);
    if (found == _entries.end()) return;
    const auto entries = found->second;  // a copy: listeners that are added now hear the next event only
    bool heard = false, missed = false;
    for (auto& entry : entries) {
        if (!entry->hears()) continue;
        // typeid compares the exact class: an entry for a base class other than Event isn't
        // called.
        bool meant = entry->event == typeid(Event) || entry->event == typeid(event);
        (meant ? heard : missed) = true;
        if (!meant) continue;
        if (entry->once) {
            // Marked before the call, so that a nested event of this type can't run it again. The
            // list is looked up anew because earlier listeners may have changed the map and
            // invalidated `found`.
            entry->gone = true;
            std::erase(_entries[event.type], entry);
        }
        guarded([&] { entry->command ? entry->command(_context, event) : (*entry->listener)(event); });
    }
    if (missed && !heard) theLog.error("Nobody hears {}: it was added for another class of event", event.type);
}
