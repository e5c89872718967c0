#pragma once
#include <cstring>
#include <tuple>
#include <type_traits>

#include "base/Object.h"

// A callback that can be compared: an object and one of its member functions. It doesn't keep the object alive, and
// does nothing once the object no longer exists or has dropped its listeners.
class ListenerBase {
public:
    using Call = void (*)();
    ListenerBase(Object& object, void* self, const void* operation, Call call)
        : _ear(object.ear()), _self(self), _operation(operation), _call(call) {}
    bool operator==(const ListenerBase& other) const {
        return _self == other._self && _operation == other._operation && _ear == other._ear;
    }

    bool listens() const { return *_ear; }

protected:
    friend class SignalBase;
    std::shared_ptr<Object> keep() const { return (*_ear)->weak_from_this().lock(); }

    std::shared_ptr<Object*> _ear;
    void* _self;
    const void* _operation;
    Call _call;
};

template <class... Args>
class Listener : public ListenerBase {
public:
    using ListenerBase::ListenerBase;
    void operator()(Args... args) const {
        if (!listens()) return;
        auto kept = keep();
        reinterpret_cast<void (*)(void*, Args...)>(_call)(_self, args...);
    }
};

// A listener for T, for senders that only know T's base class: they must pass it objects of class T only.
template <class T, class Base>
class ListenerTo : public Listener<Base&> {
public:
    using Listener<Base&>::Listener;
};

namespace detail {

template <class F>
struct Member;
template <class C, class R, class... Params>
struct Member<R (C::*)(Params...)> {
    using Class = C;

    // Calls the member function with as many of the sent values as it has parameters.
    template <R (C::*F)(Params...), class... Args>
    static void call(void* self, Args... args) {
        static_assert(sizeof...(Params) <= sizeof...(Args), "The listener takes more than is sent");
        auto all = std::tie(args...);
        [&]<std::size_t... I>(std::index_sequence<I...>) {
            static_assert((std::is_convertible_v<std::tuple_element_t<I, std::tuple<Args&...>>, Params> && ...),
                          "The listener takes something else than is sent");
            (static_cast<C*>(self)->*F)(std::get<I>(all)...);
        }
        (std::index_sequence_for<Params...>());
    }
    template <R (C::*F)(Params...), class T, class Base>
    static void callTo(void* self, Base& sent) {
        call<F, T&>(self, static_cast<T&>(sent));
    }
};

template <auto F>
struct Bound {
    using M = Member<decltype(F)>;
    typename M::Class* self;

    template <class... Args>
    operator Listener<Args...>() const {
        return {*self, self, operation(), reinterpret_cast<ListenerBase::Call>(&M::template call<F, Args...>)};
    }
    template <class T, class Base>
    operator ListenerTo<T, Base>() const {
        return {*self, self, operation(), reinterpret_cast<ListenerBase::Call>(&M::template callTo<F, T, Base>)};
    }

private:
    static const void* operation() {
        // the first word of a member function pointer, which is the same for a virtual function and its overrides
        auto f = F;
        const void* operation;
        std::memcpy(&operation, &f, sizeof operation);
        return operation;
    }
};

}  // namespace detail

// Makes a listener: signal.add(on<&StoreView::refresh>(this));
template <auto F>
detail::Bound<F> on(typename detail::Member<decltype(F)>::Class* self) {
    return {self};
}

// Wraps a callback for an answer that comes once. The callback isn't called if the object no longer exists by then, or
// has dropped its listeners; the result is then false, 0 or empty.
//     getFromCache(path, whileAlive(this, [=, this](const Value& image) { … }));
template <class F>
auto whileAlive(Object* self, F f) {
    return [ear = self->ear(), f](auto&&... args) {
        if (!*ear) return decltype(f(args...))();
        auto kept = (*ear)->weak_from_this().lock();
        return f(args...);
    };
}
