/*
 * Keeps entities, node families and systems in step. An entity is offered to the families when it
 * is added and when it gains a component, and those it matches list it for the systems. update
 * runs the systems by ascending priority, while nodes removed meanwhile are held back until the
 * pass ends.
 */
#include "orv/Game.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

void Game::destroy() {
    // Entities go first, while the systems have not yet left the game and can still hear
    // nodeRemoved.
    removeAllEntities();
    removeAllSystems();
}

void Game::addEntity(const std::shared_ptr<Entity>& entity) {
    _entities.push_back(entity);
    if (!entity->id.empty()) _index[entity->id] = entity;
    // Connected before the offer, so a component that a nodeAdded listener adds also reaches the
    // families.
    entity->componentAdded.add(on<&Game::onComponentAdded>(this));
    offer(*entity);
}

void Game::onComponentAdded(Entity& entity) {
    offer(entity);
}

// By index: a listener of a new node may ask for a list that there was not.
void Game::offer(Entity& entity) {
    for (std::size_t i = 0; i < _familyOrder.size(); ++i) _familyOrder[i]->addIfMatch(entity);
}

std::shared_ptr<Entity> Game::getEntity(const std::string& id) const {
    auto found = _index.find(id);
    return found == _index.end() ? nullptr : found->second;
}

void Game::removeEntity(Entity& entity) {
    // The lists may hold the last references, and entity is still used after they let go.
    auto kept = shared(entity);
    // Disconnected first, or a component added by a nodeRemoved listener could bring the entity
    // back into a family.
    entity.componentAdded.remove(on<&Game::onComponentAdded>(this));
    for (std::size_t i = 0; i < _familyOrder.size(); ++i) _familyOrder[i]->removeIfMember(entity);
    std::erase(_entities, kept);
    _index.erase(entity.id);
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

Family& Game::family(ClassId type, Family::Maker make) {
    if (auto found = _lookup.find(type); found != _lookup.end()) {
        type = found->second.type;
        make = found->second.make;
    }
    auto& family = _families[type];
    if (!family) {
        if (!make) throw std::logic_error("A node interface has no node class yet.");
        family = ::make<Family>(*this, make);
        // Listed before the entities are offered, so one added by a listener meanwhile arrives
        // too; addIfMatch ignores the second offer. These nodeAdded signals precede the return of
        // the list, so its caller must walk the nodes already there.
        _familyOrder.push_back(family.get());
        auto& added = *family;  // the map may grow while the entities are offered
        for (std::size_t i = 0; i < _entities.size(); ++i) added.addIfMatch(*_entities[i]);
        return added;
    }
    return *family;
}

void Game::addSystem(std::shared_ptr<System> system, int priority) {
    if (_context) _context->inject(*system);
    system->priority = priority;
    system->addToGame(*this);
    // Searched after addToGame, which may itself add systems. Equal priorities keep their order: a
    // new 3 among 1, 3, 3, 5 goes before the 5.
    auto place = std::ranges::upper_bound(_systems, priority, {}, [](auto& other) { return other->priority; });
    _systems.insert(place, std::move(system));
}

void Game::removeSystem(System& system) {
    auto kept = shared(system);
    std::erase(_systems, kept);
    system.removeFromGame(*this);
}

std::vector<std::shared_ptr<System>> Game::removeAllSystems() {
    // Emptied first, so a running update finds no further system and stops.
    auto systems = std::exchange(_systems, {});
    for (auto& system : systems) system->removeFromGame(*this);
    return systems;
}

void Game::update(double seconds) {
    struct Pass {
        explicit Pass(Game& game) : game(game) { game._updating = true; }
        // A destructor, so that the nodes are released even when a system throws.
        ~Pass() {
            game._updating = false;
            for (Family* family : game._familyOrder) family->releaseNodes();
        }
        Game& game;
    } pass(*this);
    // By index: a system may end the state of the game, and all systems with it.
    for (std::size_t i = 0; i < _systems.size(); ++i) {
        // The copy keeps a system alive that removes itself during its own update.
        auto system = _systems[i];
        system->update(seconds);
    }
}
