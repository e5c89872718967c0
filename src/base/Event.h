#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "base/Listener.h"

class Event {
public:
    explicit Event(std::string_view type) : type(type) {}
    virtual ~Event() = default;

    const std::string type;
    int number() const { return _number; }  // place in the order of the dispatcher's events, from 1; 0 before dispatch

private:
    friend class EventDispatcher;
    int _number = 0;  // 0 until the first dispatch; sending the same event object again does nothing
};

class Context;

// Calls the commands and listeners of an event's type in the order in which they were added, synchronously and nested.
// If a command or listener throws, the error is reported and the others still run. Different event classes may share a
// type: E selects the class, and E = Event stands for all classes.
class EventDispatcher {
public:
    explicit EventDispatcher(Context& context) : _context(context) {}

    template <class E>
    void add(std::string_view type, const ListenerTo<E, Event>& listener) {
        add(type, {.event = typeid(E), .listener = listener});
    }
    template <class E>
    void remove(std::string_view type, const ListenerTo<E, Event>& listener) {
        remove(type, typeid(E), listener);
    }

    // Maps an event's type to a command, which is created for each event:
    //     struct StoreCommand {
    //         Context& context;
    //         void execute(StoreEvent& event);
    //     };
    template <class E, class C>
    void map(std::string_view type) {
        add(type, {.event = typeid(E), .command = run<E, C>});
    }
    template <class E, class C>
    void mapOnce(std::string_view type) {  // for the next such event only
        add(type, {.event = typeid(E), .command = run<E, C>, .once = true});
    }

    bool hasListener(std::string_view type) const;
    int sent() const { return _sent; }  // number of events that have been dispatched so far
    void dispatch(Event& event);
    void dispatch(Event&& event) { dispatch(event); }
    // by value: keeps the event alive if the sender drops its own pointer
    void dispatch(std::shared_ptr<Event> event) {
        if (event) dispatch(*event);
    }

private:
    using Command = void (*)(Context&, Event&);
    struct Entry {
        std::type_index event;
        std::optional<Listener<Event&>> listener = {};
        Command command = nullptr;
        bool once = false;
        bool gone = false;
        bool hears() const { return !gone && (!listener || listener->listens()); }
    };
    template <class E, class C>
    static void run(Context& context, Event& event) {
        C{context}.execute(static_cast<E&>(event));
    }
    void add(std::string_view type, Entry entry);
    void remove(std::string_view type, std::type_index event, const Listener<Event&>& listener);

    Context& _context;
    int _sent = 0;
    std::unordered_map<std::string, std::vector<std::shared_ptr<Entry>>> _entries;
};
