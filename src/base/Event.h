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
    int number() const { return _number; }  // the dispatcher's first event is 1

private:
    friend class EventDispatcher;
    int _number = 0;  // an event is acted on once, however often its holder sends it
};

class Context;

// Commands and listeners of one type run in the order in which they were added, synchronously and nested; one that
// fails is reported, and the others run. Different event classes may share a type: E says which class is meant, and E =
// Event stands for every class.
class EventDispatcher {
public:
    explicit EventDispatcher(Context& context) : _context(context) {}

    template <class E>
    void add(std::string_view type, const ListenerTo<E, Event>& listener) {
        add(type, typeid(E), listener, nullptr, false);
    }
    template <class E>
    void remove(std::string_view type, const ListenerTo<E, Event>& listener) {
        remove(type, typeid(E), listener);
    }

    // A command is made for each event: struct C { Context& context; void execute(E& event); };
    template <class E, class C>
    void map(std::string_view type, bool once = false) {
        auto run = [](Context& context, Event& event) { C{context}.execute(static_cast<E&>(event)); };
        add(type, typeid(E), {}, run, once);
    }

    bool hasListener(std::string_view type) const;
    int sent() const { return _sent; }  // how many events have begun
    void dispatch(Event& event);
    void dispatch(Event&& event) { dispatch(event); }
    void dispatch(std::shared_ptr<Event> event) {  // by value: the sender may drop its own meanwhile
        if (event) dispatch(*event);
    }

private:
    using Command = void (*)(Context&, Event&);
    struct Entry {
        std::type_index event;
        std::optional<Listener<Event&>> listener;
        Command command;
        bool once;
        bool gone = false;
        bool hears() const { return !gone && (!listener || listener->listens()); }
    };
    void add(std::string_view type, std::type_index event, std::optional<Listener<Event&>> listener, Command command,
             bool once);
    void remove(std::string_view type, std::type_index event, const Listener<Event&>& listener);

    Context& _context;
    int _sent = 0;
    std::unordered_map<std::string, std::vector<std::shared_ptr<Entry>>> _entries;
};
