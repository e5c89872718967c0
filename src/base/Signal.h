#pragma once
#include <vector>

#include "base/Listener.h"

class SignalBase {
public:
    SignalBase() = default;
    SignalBase(SignalBase&&) = default;  // a copy would share the listeners
    SignalBase& operator=(SignalBase&&) = default;

    void removeAll();
    int numListeners() const;

protected:
    struct Slot : ListenerBase {
        int priority = 0;
        bool once = false;
    };
    struct List {
        std::vector<Slot> slots;
        int depth = 0;
        bool untidy = false;
    };

    // One pass over the listeners that were there when it began.
    class Pass {
    public:
        explicit Pass(const SignalBase& signal);
        ~Pass();
        bool next();

        void* self = nullptr;
        ListenerBase::Call call = nullptr;

    private:
        std::shared_ptr<List> _list;  // outlives the signal
        std::shared_ptr<Object> _kept;
        std::size_t _at = 0;
        std::size_t _end = 0;
    };

    void add(const ListenerBase& listener, int priority, bool once);
    void remove(const ListenerBase& listener);
    static void reportCaught();

private:
    static void tidy(List& list);

    std::shared_ptr<List> _list;
};

// Listeners are called highest priority first, then in the order in which they were added. One that is present already
// keeps its place; one added during a dispatch hears the next. One that fails is reported, and neither the others nor
// the sender notice.
template <class... Args>
class Signal : public SignalBase {
public:
    void add(const Listener<Args...>& listener, int priority = 0) { SignalBase::add(listener, priority, false); }
    void addOnce(const Listener<Args...>& listener) { SignalBase::add(listener, 0, true); }
    void remove(const Listener<Args...>& listener) { SignalBase::remove(listener); }
    void dispatch(Args... args) const {
        dispatchUntil([] { return false; }, args...);
    }

protected:
    template <class Over>
    void dispatchUntil(Over over, Args... args) const {
        Pass pass(*this);
        while (!over() && pass.next()) {
            try {
                reinterpret_cast<void (*)(void*, Args...)>(pass.call)(pass.self, args...);
            } catch (const std::exception&) {
                reportCaught();
            }
        }
    }
};
