#pragma once
#include <unordered_map>

#include "orv/Entity.h"

class Node;
enum Need { REQUIRED, OPTIONAL };

class ComponentField {
protected:
    ComponentField(Node* node, ClassId type, Need need);

    friend class NodeListBase;
    ComponentField* _next;
    ClassId _type;
    Need _need;
    std::shared_ptr<Object> _component;
};

// Declares a component of a node:
//     struct ShieldNode : Node {
//         Component<Shield> shield{this};
//         Component<Building> building{this, OPTIONAL};
//     };
// An optional component is null if the entity didn't have it when the node was created.
template <class T>
class Component : ComponentField {
public:
    explicit Component(Node* node, Need need = REQUIRED) : ComponentField(node, classId<T>, need) {}
    T* operator->() const { return static_cast<T*>(_component.get()); }
    T& operator*() const { return *operator->(); }
    T* get() const { return operator->(); }
    explicit operator bool() const { return _component != nullptr; }
};

// The components of one entity that a kind of system uses.
class Node : public Object {
public:
    std::shared_ptr<Entity> entity;

private:
    friend class ComponentField;
    friend class NodeListBase;
    friend class System;
    template <class>
    friend class NodeList;
    ComponentField* _fields = nullptr;
    Node* _previous = nullptr;
    Node* _next = nullptr;
    bool _listed = false;
};

// All nodes of one class. Follows the entities and components that are added and removed.
class NodeListBase : public Object {
public:
    bool empty() const { return !_head; }
    void swap(Node& one, Node& other);  // exchanges their positions in the list

protected:
    friend class Game;
    friend class System;
    using Maker = std::shared_ptr<Node> (*)();
    explicit NodeListBase(Maker make);
    void offer(Entity& entity);
    void take(Entity& entity);
    Node* nodeOf(const Entity& entity) const;

    Node* _head = nullptr;
    Node* _tail = nullptr;

private:
    void onComponentRemoved(Entity& entity, ClassId type);

    Maker _make;
    std::vector<ClassId> _required;
    std::unordered_map<const Entity*, std::shared_ptr<Node>> _nodes;
    // Removed nodes keep their neighbours, entity and components until Game::update() ends: a loop may still stand on
    // such a node.
    std::vector<std::shared_ptr<Node>> _removed;
    Signal<Node&> _nodeAdded;
    Signal<Node&> _nodeRemoved;
};

// The nodes of class N. A loop over the list may remove any entity: it skips removed nodes.
//     for (HealthNode& node : *_healthNodes) …
//
// To be told when nodes join and leave, use System::follow.
template <class N>
class NodeList : public NodeListBase {
public:
    NodeList() : NodeListBase([]() -> std::shared_ptr<Node> { return make<N>(); }) {}

    class Iterator {
    public:
        explicit Iterator(Node* node) : _node(node) {}
        N& operator*() const { return static_cast<N&>(*_node); }
        Iterator& operator++() {
            do _node = _node->_next;
            while (_node && !_node->_listed);
            return *this;
        }
        bool operator!=(std::nullptr_t) const { return _node; }

    private:
        Node* _node;
    };
    Iterator begin() const { return Iterator(_head); }
    std::nullptr_t end() const { return nullptr; }
    N* head() const { return static_cast<N*>(_head); }

    // The entity's node, or null if this list has none. next() and previous() wrap around at the ends.
    N* find(const Entity& entity) const { return static_cast<N*>(nodeOf(entity)); }
    N& next(const N& node) const { return static_cast<N&>(node._next ? *node._next : *_head); }
    N& previous(const N& node) const { return static_cast<N&>(node._previous ? *node._previous : *_tail); }
};
