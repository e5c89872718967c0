#pragma once
#include <memory>

// Everything that more than one party holds, or that listens to anything. Made by make<T>(…) alone, on the client's
// one thread: workers hand over plain data.
class Object : public std::enable_shared_from_this<Object> {
public:
    Object() { ++_alive; }
    virtual ~Object() {
        --_alive;
        dropListeners();
    }
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // Ends the object's work, while others may still refer to it.
    virtual void destroy() {}

    // A closed window lives on while it slides out; nothing that it listened to reaches it any more.
    void dropListeners() {
        if (_ear) *_ear = nullptr;
        _ear = nullptr;
    }

    // What listeners know of their object: usable in constructors, empty once it has stopped listening.
    const std::shared_ptr<Object*>& ear() {
        if (!_ear) _ear = std::make_shared<Object*>(this);
        return _ear;
    }

    // The memory of short-lived objects is used again, the objects never are: a reference that outlives its object's
    // end sees the finished object, never somebody else's.
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size);
    static void* operator new(std::size_t, void* place) { return place; }

    static int alive() { return _alive; }

private:
    std::shared_ptr<Object*> _ear;
    static inline int _alive = 0;
};

std::shared_ptr<Object> own(Object* made);

// Costs a quarter of std::make_shared to compile.
template <class T, class... Args>
std::shared_ptr<T> make(Args&&... args) {
    T* made = new T(std::forward<Args>(args)...);
    return std::shared_ptr<T>(own(made), made);
}

// The object as a shared pointer of its own class.
template <class T>
std::shared_ptr<T> shared(T& object) {
    return std::static_pointer_cast<T>(object.shared_from_this());
}
