/*
 * Keeps one node for each entity that has all components a list requires, and drops it when one of
 * these is removed. The map owns the listed nodes, while raw pointers chain them in order. Removed
 * nodes move to _removed, which keeps them alive until Game::update empties it.
 */
#include "orv/Node.h"

#include <algorithm>

ComponentField::ComponentField(Node* node, ClassId type, Need need) : _next(node->_fields), _type(type), _need(need) {
    node->_fields = this;
}

NodeListBase::NodeListBase(Maker make) : _make(make) {
    // This node is never listed; it only shows which component types the class requires.
    auto pattern = make();
    for (auto* field = pattern->_fields; field; field = field->_next)
        if (field->_need == REQUIRED) _required.push_back(field->_type);
}

Node* NodeListBase::nodeOf(const Entity& entity) const {
    auto found = _nodes.find(&entity);
    return found == _nodes.end() ? nullptr : found->second.get();
}

void NodeListBase::swap(Node& one, Node& other) {
    if (&one == &other) return;
    // Neighbours are always handled with `one` in front, so a single repair below is enough.
    if (other._next == &one) return swap(other, one);
    const bool neighbours = one._next == &other;
    std::swap(one._previous, other._previous);
    std::swap(one._next, other._next);
    // After the exchange, neighbours would point to themselves: `one` back to `one`, and `other`
    // on to `other`.
    if (neighbours) {
        one._previous = &other;
        other._next = &one;
    }
    for (Node* node : {&one, &other}) {
        (node->_previous ? node->_previous->_next : _head) = node;
        (node->_next ? node->_next->_previous : _tail) = node;
    }
}

void NodeListBase::offer(Entity& entity) {
    for (ClassId type : _required)
        if (!entity.get(type)) return;
    // An entity is offered again whenever it gains a component, but must keep its single node.
    if (nodeOf(entity)) return;
    auto node = _make();
    for (auto* field = node->_fields; field; field = field->_next)
        if (Object* component = entity.get(field->_type)) field->_component = component->shared_from_this();
    node->entity = shared(entity);
    _nodes[&entity] = node;
    entity.componentRemoved.add(on<&NodeListBase::onComponentRemoved>(this));
    node->_listed = true;
    node->_previous = _tail;
    (_tail ? _tail->_next : _head) = node.get();
    _tail = node.get();
    _nodeAdded.dispatch(*node);
}

void NodeListBase::onComponentRemoved(Entity& entity, ClassId type) {
    if (std::ranges::find(_required, type) != _required.end()) take(entity);
}

void NodeListBase::take(Entity& entity) {
    // Taking the node out of the map first makes a nested call for the same entity return at once.
    auto member = _nodes.extract(&entity);
    if (member.empty()) return;
    auto node = std::move(member.mapped());
    entity.componentRemoved.remove(on<&NodeListBase::onComponentRemoved>(this));
    (node->_previous ? node->_previous->_next : _head) = node->_next;
    (node->_next ? node->_next->_previous : _tail) = node->_previous;
    // The node keeps its own _next, so a loop that stands on it can still go on.
    node->_listed = false;
    _removed.push_back(node);
    _nodeRemoved.dispatch(*node);
}
