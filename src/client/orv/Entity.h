#pragma once
#include <string>
#include <vector>

#include "base/Signal.h"

// Identifies a class by the address of a tag, which compares faster than a std::type_index.
using ClassId = const void*;
template <class T>
inline constexpr char classTag = 0;
template <class T>
inline constexpr ClassId classId = &classTag<T>;

// An object of the world: a set of components, at most one of each class.
class Entity : public Object {
public:
    std::string id;
    Signal<Entity&, ClassId> componentAdded;
    Signal<Entity&, ClassId> componentRemoved;

    // Replaces a component of the same class.
    template <class T>
    Entity& add(std::shared_ptr<T> component) {
        return add(std::move(component), classId<T>);
    }
    template <class T>
    std::shared_ptr<T> remove() {
        return std::static_pointer_cast<T>(remove(classId<T>));
    }
    template <class T>
    T* get() const {
        return static_cast<T*>(get(classId<T>));
    }
    template <class T>
    bool has() const {
        return get(classId<T>);
    }
    void destroy() override;

private:
    friend class Game;
    friend class NodeListBase;
    Entity& add(std::shared_ptr<Object> component, ClassId type);
    std::shared_ptr<Object> remove(ClassId type);
    Object* get(ClassId type) const {
        for (auto& [key, component] : _components)
            if (key == type) return component.get();
        return nullptr;
    }

    std::vector<std::pair<ClassId, std::shared_ptr<Object>>> _components;
    bool _inGame = false;
};
