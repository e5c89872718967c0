/*
 * Keeps the names of an entity's parts and reports changes through the callbacks while these are
 * set. Without callbacks only the names change, so a part can be listed before it is created.
 */
#include "game/entity/components/shared/VCList.h"

#include <algorithm>

#include "game/entity/components/shared/Detail.h"

void VCList::destroy() {
    removeCallbacks();
    _names.clear();
    components.clear();
}

void VCList::addComponentType(const std::string& name) {
    // A name is listed once. Adding it again calls remove and then add, which replaces the part.
    if (!hasComponentType(name))
        _names.push_back(name);
    else if (_remove)
        (*_remove)(*_entity, name);
    if (_add) (*_add)(*_entity, name);
}

void VCList::removeComponentType(const std::string& name) {
    if (std::erase(_names, name) && _remove) (*_remove)(*_entity, name);
}

bool VCList::hasComponentType(const std::string& name) const {
    return std::ranges::find(_names, name) != _names.end();
}

void VCList::addCallbacks(const Callback& add, const Callback& remove, Entity& entity) {
    _add = add;
    _remove = remove;
    _entity = &entity;
}

void VCList::removeCallbacks() {
    _add.reset();
    _remove.reset();
    _entity = nullptr;
}

std::shared_ptr<Entity> VCList::getComponent(const std::string& type) const {
    for (auto& component : components) {
        // Components without a Detail or with another type are passed over.
        auto* detail = component->get<Detail>();
        if (detail && detail->type() == type) return component;
    }
    return nullptr;
}
