#pragma once
#include <vector>

#include "base/Listener.h"

class SignalBase {
public:
    SignalBase() = default;
    SignalBase(SignalBase&&) = default;  // can be moved, but not copied: copies would share their listeners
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

    // Iterates over the listeners that existed when it was created.
    class Pass {
    public:
        explicit Pass(const SignalBase& signal);
        ~Pass();
        bool next();

        void* self = nullptr;
        ListenerBase::Call call = nullptr;

    private:
        std::shared_ptr<List> _list;  // keeps the list if the signal is destroyed meanwhile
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

// Calls its listeners by falling priority, then in the order in which they were added. Adding a listener again changes
// nothing. A listener that is added during a dispatch is called from the next dispatch on. If a listener throws, the
// error is reported, and the others still run.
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
