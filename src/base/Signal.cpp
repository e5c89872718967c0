/*
 * Keeps a signal's listeners in one list and walks through it during a dispatch. A Pass goes by
 * index and raises the list's depth, so while one exists, slots may be marked dead or appended,
 * but not erased or sorted. tidy does both once the last Pass has ended.
 */
#include "base/Signal.h"

#include <algorithm>

#include "base/Error.h"

void SignalBase::add(const ListenerBase& listener, int priority, bool once) {
    if (!_list) _list = std::make_shared<List>();
    for (Slot& slot : _list->slots) {
        if (!slot._call) continue;
        if (slot == listener) return;
        if (slot.listens()) continue;
        // drop the dead listener now: a signal that is hardly ever sent would otherwise keep it for good
        slot._call = nullptr;
        _list->untidy = true;
    }
    // In a tidy list the last slot has the lowest priority, so only a higher one calls for
    // sorting.
    if (!_list->slots.empty() && _list->slots.back().priority < priority) _list->untidy = true;
    _list->slots.push_back({listener, priority, once});
    tidy(*_list);
}

void SignalBase::remove(const ListenerBase& listener) {
    if (!_list) return;
    for (Slot& slot : _list->slots) {
        if (!(slot == listener)) continue;
        slot._call = nullptr;
        _list->untidy = true;
    }
    tidy(*_list);
}

void SignalBase::removeAll() {
    if (!_list) return;
    for (Slot& slot : _list->slots) slot._call = nullptr;
    _list->untidy = true;
    tidy(*_list);
}

int SignalBase::numListeners() const {
    if (!_list) return 0;
    return int(std::ranges::count_if(_list->slots, [](const Slot& slot) { return slot._call && slot.listens(); }));
}

void SignalBase::reportCaught() {
    // Rethrows the exception being handled, so this may only be called from within a catch block.
    guarded([] { throw; });
}

void SignalBase::tidy(List& list) {
    if (list.depth || !list.untidy) return;
    list.untidy = false;
    std::erase_if(list.slots, [](const Slot& slot) { return !slot._call; });
    std::ranges::stable_sort(list.slots, std::greater{}, &Slot::priority);
}

SignalBase::Pass::Pass(const SignalBase& signal) : _list(signal._list) {
    if (!_list) return;
    ++_list->depth;
    // Slots appended later lie behind this end. A nested dispatch takes its own end and does reach
    // them.
    _end = _list->slots.size();
}

SignalBase::Pass::~Pass() {
    if (!_list) return;
    --_list->depth;
    tidy(*_list);
}

bool SignalBase::Pass::next() {
    _kept = nullptr;  // releases the last listener's object before a slot is read: its destructor may change the list
    while (_at < _end) {
        Slot& slot = _list->slots[_at++];
        if (!slot._call) continue;
        self = slot._self;
        call = slot._call;
        bool listens = slot.listens();
        if (listens) _kept = slot.keep();
        // A one-time listener is cleared before it runs, so a dispatch from within it doesn't call
        // it again.
        if (!listens || slot.once) {
            slot._call = nullptr;
            _list->untidy = true;
        }
        if (listens) return true;
    }
    return false;
}
