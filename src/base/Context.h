#pragma once
#include <functional>

#include "base/Event.h"
#include "base/PerClient.h"

class Context;

// An object into which the context injects its services, and which it initialises directly afterwards. Objects that the
// context makes itself are registered before they are injected, so that two of them can refer to each other.
class Injectable : public Object {
public:
    virtual void inject(Context&) {}
    virtual void init() {}
};

// Each presenter interface has at most one instance, which exists as long as somebody holds it (highfive, shun).
class Presenter : public Injectable {
public:
    void highfive() { ++_holders; }
    void shun();

private:
    friend class Context;
    std::function<void()> _forget;
    int _holders = 0;
};

// Global access for records, texts and rules, into which nothing is injected: StarbaseModel::instance(). If the process
// has several contexts, instance() returns the latest object that still exists.
template <class T>
class Reachable {
public:
    static T& instance();

protected:
    Reachable() { _living.push_back(static_cast<T*>(this)); }
    ~Reachable() { std::erase(_living, static_cast<T*>(this)); }
    Reachable(const Reachable&) = delete;

private:
    static inline std::vector<T*> _living;
};

class Context {
public:
    Context();
    ~Context();
    static Context& latest() { return *_living.back(); }

    // For the start-up commands only: binds an interface to its class.
    template <class T>
    void single() {
        single<T, T>();
    }
    template <class I, class T>
    void single() {
        bind<I, T>();
    }
    // get<Base>() returns the object that is bound as T.
    template <class Base, class T>
    void same() {
        Binding& binding = _bindings[typeid(Base)] = {};
        binding.other = [](Context& context) -> void* { return static_cast<Base*>(&context.get<T>()); };
    }
    template <class I, class T>
    void presenter() {
        bind<I, T>().presenter = true;
    }
    template <class T>
    void value(std::shared_ptr<T> object) {
        Binding& binding = _bindings[typeid(T)];
        binding.as = object.get();
        binding.object = std::move(object);
    }

    // Creates all objects that don't exist yet, except presenters: controllers must hear the server's messages from the
    // start.
    void makeAll();

    template <class T>
    T& get() {
        return *static_cast<T*>(find(typeid(T)).as);
    }
    template <class I>
    std::shared_ptr<I> presenter() {
        Binding& binding = find(typeid(I));
        return {binding.object, static_cast<I*>(binding.as)};
    }

    // Fills injected members: context.fill(_fleetModel, _soundController, _presenter);
    template <class... T>
    void fill(T&... members) {
        (fillOne(members), ...);
    }

    // For objects that the context doesn't make itself: screens, systems, login flows.
    void inject(Injectable& object) {
        object.inject(*this);
        object.init();
    }

    EventDispatcher events{*this};

private:
    struct Binding {
        std::shared_ptr<Injectable> (*make)() = nullptr;
        void* (*cast)(Injectable&) = nullptr;
        void* (*other)(Context&) = nullptr;  // for same(): returns the other type's object
        std::shared_ptr<Object> object;
        void* as = nullptr;
        bool presenter = false;
    };
    template <class I, class T>
    Binding& bind() {
        Binding& binding = _bindings[typeid(I)];
        binding.make = [] { return std::shared_ptr<Injectable>(make<T>()); };
        binding.cast = [](Injectable& object) -> void* { return static_cast<I*>(static_cast<T*>(&object)); };
        return binding;
    }
    template <class T>
    void fillOne(T*& member) {
        member = &get<T>();
    }
    template <class T>
    void fillOne(std::shared_ptr<T>& member) {
        member = presenter<T>();
    }
    Binding& find(std::type_index type);

    std::unordered_map<std::type_index, Binding> _bindings;
    std::vector<std::type_index> _made;
    static inline std::vector<Context*> _living;
};

template <class T>
T& Reachable<T>::instance() {
    return _living.empty() ? Context::latest().get<T>() : *_living.back();
}
