#pragma once
#include "base/Context.h"
#include "orv/Node.h"

// Systems run in this order; equal ones in the order in which they were added.
enum PriorityEnum { PREUPDATE = 1, UPDATE, MOVE, RESOLVE_COLLISIONS, RENDER, POST_RENDER };

// The logic of a frame. It is injected before it is added, so addToGame finds its services and node lists.
class System : public Injectable {
public:
    int priority = 0;
    virtual void addToGame(Game&) {}
    virtual void removeFromGame(Game&) {}
    virtual void update(double) {}
};

// The world of starbase, sector or battle.
class Game : public Injectable {
public:
    void inject(Context& context) override { _context = &context; }
    void destroy() override;

    void addEntity(const std::shared_ptr<Entity>& entity);
    std::shared_ptr<Entity> getEntity(const std::string& id) const;
    void removeEntity(Entity& entity);
    void updateEntityID(Entity& entity, const std::string& id);
    void removeAllEntities();
    const std::vector<std::shared_ptr<Entity>>& allEntities() const { return _entities; }

    // One list for each node class, kept up to date as long as the game lives.
    template <class N>
    NodeList<N>* getNodeList() {
        Family::Maker make = nullptr;
        if constexpr (!std::is_abstract_v<N>) make = &Game::create<N>;
        return static_cast<NodeList<N>*>(&family(classId<N>, make).nodes);
    }

    // Two node classes of the two render paths share an interface; it leads to the one in use.
    template <class I, class N>
    void addLookup() {
        static_assert(std::is_base_of_v<I, N>);
        _lookup[classId<I>] = {classId<N>, &Game::create<N>};
    }

    void addSystem(std::shared_ptr<System> system, int priority);
    void removeSystem(System& system);
    std::vector<std::shared_ptr<System>> removeAllSystems();
    template <class S>
    S* getSystem() const {
        for (auto& system : _systems)
            if (auto* found = dynamic_cast<S*>(system.get())) return found;
        return nullptr;
    }

    void update(double seconds);
    bool updating() const { return _updating; }

private:
    struct NodeClass {
        ClassId type;
        Family::Maker make;
    };
    template <class N>
    static std::shared_ptr<Node> create() {
        return make<N>();
    }
    Family& family(ClassId type, Family::Maker make);
    void onComponentAdded(Entity& entity);
    void offer(Entity& entity);

    Context* _context = nullptr;
    bool _updating = false;
    std::vector<std::shared_ptr<Entity>> _entities;
    std::unordered_map<std::string, std::shared_ptr<Entity>> _index;
    std::vector<std::shared_ptr<System>> _systems;
    std::unordered_map<ClassId, std::shared_ptr<Family>> _families;
    std::vector<Family*> _familyOrder;
    std::unordered_map<ClassId, NodeClass> _lookup;
};
