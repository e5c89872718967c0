#pragma once
#include "base/Object.h"

// Creates and ends short-lived objects. Only their memory is recycled (see Object).
struct ObjectPool {
    template <class T>
    static std::shared_ptr<T> get() {
        return make<T>();
    }

    // Ends the object and clears the caller's pointer. Other holders keep the finished object.
    template <class T>
    static void give(std::shared_ptr<T>& object) {
        if (auto gone = std::move(object)) gone->destroy();
    }

    static void gc();
};
