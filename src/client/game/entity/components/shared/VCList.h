#pragma once
#include <optional>
#include <vector>

#include "orv/Entity.h"

// The parts that an entity has while it is visible, by TypeEnum: a health bar, a name, a shield. VCSystem creates child
// entities for them.
class VCList : public Object {
public:
    void init(std::vector<std::string> names) { _names = std::move(names); }
    void destroy() override;

    void addComponentType(const std::string& name);  // if the part exists already, it is recreated
    void removeComponentType(const std::string& name);
    bool hasComponentType(const std::string& name) const;
    const std::vector<std::string>& names() const { return _names; }

    // VCSystem sets these callbacks while the entity is visible. They are called for each part that is added or
    // removed.
    using Callback = Listener<Entity&, const std::string&>;
    void addCallbacks(const Callback& add, const Callback& remove, Entity& entity);
    void removeCallbacks();

    std::vector<std::shared_ptr<Entity>> components;
    std::shared_ptr<Entity> getComponent(const std::string& type) const;  // null if it hasn't been created

private:
    std::vector<std::string> _names;
    std::optional<Callback> _add;
    std::optional<Callback> _remove;
    Entity* _entity = nullptr;
};
