/*
 * Keeps, for one node class, a linked list of the entities that have its required components. A
 * node goes from the idle stock into the list, on removal into _removed, and back to the stock
 * once no update can be standing on it. Signals go out after the links are set, so listeners see
 * the finished list.
 */
#include "orv/Node.h"

#include <algorithm>

#include "orv/Game.h"

ComponentField::ComponentField(Node* node, ClassId type, Need need) : _next(node->_fields), _type(type), _need(need) {
    // Fields chain themselves in front as the node is constructed, so the chain runs from the last
    // declared to the first.
    node->_fields = this;
}

Family::Family(Game& game, Maker make) : _game(game), _make(make) {
    // A first node is made just to read which components are required; it then waits in stock for
    // the first match.
    _idle.push_back(make());
    for (auto* field = _idle[0]->_fields; field; field = field->_next)
        if (field->_need == REQUIRED) _required.push_back(field->_type);
}

std::shared_ptr<Node> Family::take() {
    if (_idle.empty()) return _make();
    auto node = std::move(_idle.back());
    _idle.pop_back();
    return node;
}

void Family::addIfMatch(Entity& entity) {
    for (ClassId type : _required)
        if (!entity.get(type)) return;
    // A member is not filled again, so an optional component added later does not appear in its
    // node.
    if (_members.contains(&entity)) return;
    auto node = take();
    for (auto* field = node->_fields; field; field = field->_next) {
        Object* component = entity.get(field->_type);
        // The node shares ownership, so a component taken off the entity stays valid until the
        // node is released.
        field->_component = component ? component->shared_from_this() : nullptr;
    }
    node->entity = shared(entity);
    _members[&entity] = node;
    entity.componentRemoved.add(on<&Family::onComponentRemoved>(this));
    node->_listed = true;
    node->_previous = nodes._tail;
    node->_next = nullptr;
    if (nodes._tail)
        nodes._tail->_next = node.get();
    else
        nodes._head = node.get();
    nodes._tail = node.get();
    nodes.nodeAdded.dispatch(*node);
}

void Family::onComponentRemoved(Entity& entity, ClassId type) {
    if (std::ranges::find(_required, type) != _required.end()) removeIfMember(entity);
}

void Family::removeIfMember(Entity& entity) {
    auto member = _members.extract(&entity);
    if (member.empty()) return;
    auto node = std::move(member.mapped());
    entity.componentRemoved.remove(on<&Family::onComponentRemoved>(this));
    (node->_previous ? node->_previous->_next : nodes._head) = node->_next;
    (node->_next ? node->_next->_previous : nodes._tail) = node->_previous;
    // Iterators skip unlisted nodes. In A, B, C, a system on A removes A, then B: A still leads to
    // B, B to C, and the loop goes on at C. Reusing A during the update would overwrite that link.
    node->_listed = false;
    nodes.nodeRemoved.dispatch(*node);
    // A system may stand on the node: it keeps its successor, entity and components until the update ends.
    _removed.push_back(std::move(node));
    if (!_game.updating()) releaseNodes();
}

void Family::releaseNodes() {
    // Moved to a local first, since dropping the last reference to an entity or component runs its
    // destructor.
    auto removed = std::move(_removed);
    _removed.clear();
    for (auto& node : removed) {
        node->_next = nullptr;
        node->_previous = nullptr;
        node->entity = nullptr;
        for (auto* field = node->_fields; field; field = field->_next) field->_component = nullptr;
        _idle.push_back(std::move(node));
    }
}
