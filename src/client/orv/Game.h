#pragma once
#include <optional>

#include "base/Context.h"
#include "orv/Node.h"

// The order in which systems run. Systems of equal priority run in the order in which they were added.
enum PriorityEnum { PREUPDATE = 1, UPDATE, MOVE, RESOLVE_COLLISIONS, RENDER, POST_RENDER };

class Game;

// Logic that runs in every frame. It is injected before it is added: addToGame can use its services and node lists.
class System : public Injectable {
public:
    System();
    ~System() override;
    int priority = 0;
    virtual void addToGame(Game&) {}
    virtual void removeFromGame(Game&) {}
    virtual void update(double) {}

protected:
    // For addToGame: calls `joined` once for each node, also for those that exist already, and `left` once when the
    // node or the system is removed. The first calls come after addToGame, the last ones before removeFromGame. Pass {}
    // for a call that isn't needed.
    //     _shieldNodes = follow<ShieldNode>(game, on<&S::onJoined>(this), on<&S::onLeft>(this));
    template <class N>
    using Told = std::optional<ListenerTo<N, Node>>;
    template <class N>
    NodeList<N>* follow(Game& game, const Told<N>& joined, const Told<N>& left);

private:
    friend class Game;
    class Follower;
    void follow(NodeListBase& list, const std::optional<Listener<Node&>>& joined,
                const std::optional<Listener<Node&>>& left);
    void leave(Game& game);

    std::vector<std::shared_ptr<Follower>> _followers;
};

// The entities and systems of a starbase, sector or battle.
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

    // The list of all nodes of a class. It is created once, and updated as entities change.
    template <class N>
    NodeList<N>* getNodeList() {
        auto found = _lists.find(classId<N>);
        NodeListBase& list = found == _lists.end() ? addList(classId<N>, make<NodeList<N>>()) : *found->second;
        return &static_cast<NodeList<N>&>(list);
    }

    template <class N>
    void releaseNodeList() {  // when no system uses it any more
        releaseList(classId<N>);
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

private:
    void releaseList(ClassId type);
    NodeListBase& addList(ClassId type, std::shared_ptr<NodeListBase> list);
    void onComponentAdded(Entity& entity);
    void offer(Entity& entity);

    Context* _context = nullptr;
    std::vector<std::shared_ptr<Entity>> _entities;
    std::unordered_map<std::string, std::shared_ptr<Entity>> _index;
    std::vector<std::shared_ptr<System>> _systems;
    std::unordered_map<ClassId, std::shared_ptr<NodeListBase>> _lists;
    std::vector<NodeListBase*> _listOrder;
};

template <class N>
NodeList<N>* System::follow(Game& game, const Told<N>& joined, const Told<N>& left) {
    auto* list = game.getNodeList<N>();
    follow(*list, joined, left);
    return list;
}
