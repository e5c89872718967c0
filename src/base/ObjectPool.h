#pragma once
#include "base/Object.h"

// Short-lived objects are taken here and given back. Only their memory is used again: see Object.
struct ObjectPool {
    template <class T>
    static std::shared_ptr<T> get() {
        return make<T>();
    }

    // Ends the object and empties the giver's variable; whoever else holds it keeps the finished object.
    template <class T>
    static void give(std::shared_ptr<T>& object) {
        if (auto gone = std::move(object)) gone->destroy();
    }

    static void gc();
};
