#pragma once
#include <unordered_map>

#include "orv/Entity.h"

class Node;
enum Need { REQUIRED, OPTIONAL };

class ComponentField {
protected:
    ComponentField(Node* node, ClassId type, Need need);

    friend class Family;
    ComponentField* _next;
    ClassId _type;
    Need _need;
    std::shared_ptr<Object> _component;
};

// A node states each component once:
//     struct ShieldNode : Node {
//         Component<Shield> shield{this};
//         Component<Building> building{this, OPTIONAL};
//     };
// An optional component is there if the entity had it when the node was made.
template <class T>
class Component : ComponentField {
public:
    explicit Component(Node* node, Need need = REQUIRED) : ComponentField(node, classId<T>, need) {}
    T* operator->() const { return static_cast<T*>(_component.get()); }
    T& operator*() const { return *operator->(); }
    T* get() const { return operator->(); }
    explicit operator bool() const { return _component != nullptr; }
};

// One entity's components, as one kind of system wants them.
class Node : public Object {
public:
    static constexpr bool dispatchedByBase = true;
    std::shared_ptr<Entity> entity;

private:
    friend class ComponentField;
    friend class Family;
    friend class NodeListBase;
    template <class>
    friend class NodeList;
    ComponentField* _fields = nullptr;
    Node* _previous = nullptr;
    Node* _next = nullptr;
    bool _listed = false;
};

class NodeListBase {
public:
    Signal<Node&> nodeAdded;
    Signal<Node&> nodeRemoved;
    bool empty() const { return !_head; }

protected:
    friend class Family;
    Node* _head = nullptr;
    Node* _tail = nullptr;
};

// for (HealthNode& node : *_healthNodes) … may remove any entity on the way; removed nodes are passed over.
template <class N>
class NodeList : public NodeListBase {
public:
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
};

class Game;

// The nodes of one class, kept as components come and go.
class Family : public Object {
public:
    using Maker = std::shared_ptr<Node> (*)();
    Family(Game& game, Maker make);
    void addIfMatch(Entity& entity);
    void removeIfMember(Entity& entity);
    void releaseNodes();

    NodeListBase nodes;

private:
    void onComponentRemoved(Entity& entity, ClassId type);
    std::shared_ptr<Node> take();

    Game& _game;
    Maker _make;
    std::unordered_map<Entity*, std::shared_ptr<Node>> _members;
    std::vector<std::shared_ptr<Node>> _idle;
    std::vector<std::shared_ptr<Node>> _removed;
    std::vector<ClassId> _required;
};
