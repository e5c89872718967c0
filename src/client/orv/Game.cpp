#include "orv/Game.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "base/Error.h"

// Tells one system of the nodes that join and leave one list.
class System::Follower : public Object {
public:
    using Told = std::optional<Listener<Node&>>;
    Follower(NodeListBase& list, const Told& joined, const Told& left) : _list(list), _joined(joined), _left(left) {}

    void begin() {
        _list._nodeAdded.add(on<&Follower::join>(this));
        _list._nodeRemoved.add(on<&Follower::leave>(this));
        for (Node* node = _list._head; node && !_ended; node = node->_next) join(*node);
    }
    void end() {
        _ended = true;
        _list._nodeAdded.remove(on<&Follower::join>(this));
        for (Node* node = _list._head; node; node = node->_next) leave(*node);
        while (!_members.empty()) leave(**_members.begin());  // nodes that are already being removed
        _list._nodeRemoved.remove(on<&Follower::leave>(this));
    }

private:
    // Listeners may add and remove nodes, including this one. Each node that has joined leaves exactly once.
    void join(Node& node) {
        if (node._listed && _members.insert(&node).second && _joined) guarded([&] { (*_joined)(node); });
    }
    void leave(Node& node) {
        if (_members.erase(&node) && _left) guarded([&] { (*_left)(node); });
    }

    NodeListBase& _list;
    Told _joined;
    Told _left;
    std::unordered_set<Node*> _members;
    bool _ended = false;
};

System::System() = default;
System::~System() = default;

void System::follow(NodeListBase& list, const std::optional<Listener<Node&>>& joined,
                    const std::optional<Listener<Node&>>& left) {
    _followers.push_back(make<Follower>(list, joined, left));
}

void System::leave(Game& game) {
    for (auto& follower : std::exchange(_followers, {})) follower->end();
    removeFromGame(game);
}

void Game::destroy() {
    removeAllEntities();
    removeAllSystems();
}

void Game::addEntity(const std::shared_ptr<Entity>& entity) {
    if (std::exchange(entity->_inGame, true)) return;
    _entities.push_back(entity);
    if (!entity->id.empty()) _index[entity->id] = entity;
    entity->componentAdded.add(on<&Game::onComponentAdded>(this));
    offer(*entity);
}

void Game::onComponentAdded(Entity& entity) {
    offer(entity);
}

// By index: a listener may create new lists while it is told of a node. It may also remove the entity.
void Game::offer(Entity& entity) {
    for (std::size_t i = 0; i < _listOrder.size() && entity._inGame; ++i) _listOrder[i]->offer(entity);
}

std::shared_ptr<Entity> Game::getEntity(const std::string& id) const {
    auto found = _index.find(id);
    return found == _index.end() ? nullptr : found->second;
}

void Game::removeEntity(Entity& entity) {
    if (!std::exchange(entity._inGame, false)) return;
    auto kept = shared(entity);
    entity.componentAdded.remove(on<&Game::onComponentAdded>(this));
    for (std::size_t i = 0; i < _listOrder.size(); ++i) _listOrder[i]->take(entity);
    std::erase(_entities, kept);
    if (getEntity(entity.id) == kept) _index.erase(entity.id);  // another entity may have taken the id meanwhile
    entity.id.clear();
}

void Game::updateEntityID(Entity& entity, const std::string& id) {
    _index.erase(entity.id);
    entity.id = id;
    _index[id] = shared(entity);
}

void Game::removeAllEntities() {
    while (!_entities.empty()) removeEntity(*_entities.front());
}

NodeListBase& Game::addList(ClassId type, std::shared_ptr<NodeListBase> list) {
    NodeListBase& added = *list;
    _lists[type] = std::move(list);
    _listOrder.push_back(&added);
    for (std::size_t i = 0; i < _entities.size(); ++i) added.offer(*_entities[i]);
    return added;
}

void Game::releaseList(ClassId type) {
    auto list = _lists.extract(type);
    if (list.empty()) return;
    std::erase(_listOrder, list.mapped().get());
    while (Node* node = list.mapped()->_head) list.mapped()->take(*node->entity);
}

void Game::addSystem(std::shared_ptr<System> system, int priority) {
    if (_context) _context->inject(*system);
    system->priority = priority;
    system->addToGame(*this);
    auto place = std::ranges::upper_bound(_systems, priority, {}, [](auto& other) { return other->priority; });
    _systems.insert(place, system);
    for (std::size_t i = 0; i < system->_followers.size(); ++i) {
        const auto follower = system->_followers[i];  // a copy: a listener may remove the system with its followers
        follower->begin();
    }
}

void Game::removeSystem(System& system) {
    auto kept = shared(system);
    std::erase(_systems, kept);
    system.leave(*this);
}

std::vector<std::shared_ptr<System>> Game::removeAllSystems() {
    auto systems = std::exchange(_systems, {});
    // if a system fails, the others must still leave
    for (auto& system : systems) guarded([&] { system->leave(*this); });
    return systems;
}

void Game::update(double seconds) {
    // By index: a system may end the game's state, which removes all systems.
    for (std::size_t i = 0; i < _systems.size(); ++i) {
        auto system = _systems[i];
        guarded([&] { system->update(seconds); });
    }
    for (std::size_t i = 0; i < _listOrder.size(); ++i) std::exchange(_listOrder[i]->_removed, {});
}
