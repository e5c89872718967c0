/*
 * Stores components by class and signals each change. Replacing one is a removal followed by an
 * addition, so listeners hear of both.
 */
#include "orv/Entity.h"

#include <algorithm>

Entity& Entity::add(std::shared_ptr<Object> component, ClassId type) {
    remove(type);
    _components.emplace_back(type, std::move(component));
    componentAdded.dispatch(*this, type);
    return *this;
}

std::shared_ptr<Object> Entity::remove(ClassId type) {
    auto found = std::ranges::find(_components, type, [](auto& entry) { return entry.first; });
    if (found == _components.end()) return nullptr;
    auto component = std::move(found->second);
    // Erased before the signal: listeners no longer find the component, though the local pointer
    // keeps it alive.
    _components.erase(found);
    componentRemoved.dispatch(*this, type);
    return component;
}

void Entity::destroy() {
    id.clear();
    componentAdded.removeAll();
    componentRemoved.removeAll();
}
