#pragma once
#include <optional>
#include <vector>

#include "orv/Entity.h"

// The parts that an entity wants to have while it is seen (TypeEnum: a health bar, a name, a shield), and the child
// entities that were made of them.
class VCList : public Object {
public:
    void init(std::vector<std::string> names) { _names = std::move(names); }
    void destroy() override;

    void addComponentType(const std::string& name);  // one that it has is made anew
    void removeComponentType(const std::string& name);
    bool hasComponentType(const std::string& name) const;
    const std::vector<std::string>& names() const { return _names; }

    // While the entity is seen, the visual-component system hears of each change.
    using Callback = Listener<Entity&, const std::string&>;
    void addCallbacks(const Callback& add, const Callback& remove, Entity& entity);
    void removeCallbacks();

    std::vector<std::shared_ptr<Entity>> components;
    std::shared_ptr<Entity> getComponent(const std::string& type) const;  // none that has not been made

private:
    std::vector<std::string> _names;
    std::optional<Callback> _add;
    std::optional<Callback> _remove;
    Entity* _entity = nullptr;
};
