#pragma once
#include <memory>

// The base of all objects that have several owners or listen to signals. Create them with make<T>(…) only, on the
// client's thread: worker threads get plain data.
class Object : public std::enable_shared_from_this<Object> {
public:
    Object() { ++_alive; }
    virtual ~Object() {
        --_alive;
        dropListeners();
    }
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // Ends the object's work. Others may still hold pointers to it.
    virtual void destroy() {}

    // For closing windows, which still exist while they slide out: no signal reaches the object any more.
    void dropListeners() {
        if (_ear) *_ear = nullptr;
        _ear = nullptr;
    }

    // The pointer that this object's listeners share. It can be used in constructors, and becomes null when the object
    // is destroyed or drops its listeners.
    const std::shared_ptr<Object*>& ear() {
        if (!_ear) _ear = std::make_shared<Object*>(this);
        return _ear;
    }

    // The memory of short-lived objects is recycled, but never the objects themselves: an old pointer shows the
    // finished object, not a new one.
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size);
    static void* operator new(std::size_t, void* place) { return place; }

    static int alive() { return _alive; }

private:
    std::shared_ptr<Object*> _ear;
    static inline int _alive = 0;
};

std::shared_ptr<Object> own(Object* made);

// Like std::make_shared, which takes four times as long to compile.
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
