/*
 * Checks the entity framework: entities hold components, node lists gather the entities that have
 * the components of a node type, and systems run in each frame by priority. The helper systems
 * write down what they are told or change the game in the middle of a loop, a join or a frame,
 * since lists and systems must stand such changes. Errors thrown inside systems go to the handler
 * set with takeErrors(), so a case that counts them sets its own and takes it off at the end. The
 * last case checks the ticks that drive frames.
 */
#include <doctest/doctest.h>

#include "base/Clock.h"
#include "base/Error.h"
#include "orv/FrameTickProvider.h"
#include "orv/Game.h"

namespace {

struct Health : Object {
    int points = 10;
};
struct Shield : Object {};
struct Decoration : Object {};

// An entity needs both Health and Shield to get this node. Decoration is optional: without it the
// node still exists, and the field is empty.
struct HealthNode : Node {
    Component<Health> health{this};
    Component<Shield> shield{this};
    Component<Decoration> decoration{this, OPTIONAL};
};
// The components are added before the entity joins the game, so it enters matching lists at once.
std::shared_ptr<Entity> ship(Game& game, const char* id) {
    auto entity = make<Entity>();
    entity->id = id;
    entity->add(make<Health>()).add(make<Shield>());
    game.addEntity(entity);
    return entity;
}

std::vector<std::string> ids(const NodeList<HealthNode>& nodes) {
    std::vector<std::string> all;
    for (HealthNode& node : nodes) all.push_back(node.entity->id);
    return all;
}

struct ShieldNode : Node {
    Component<Shield> shield{this};
};

// order has no default target and must be set before the first update, because update() writes
// through it.
struct Recorder : System {
    std::vector<int>* order = nullptr;
    int number = 0;
    void update(double) override { order->push_back(number); }
};

// Removes all systems in the middle of a frame.
struct RemovesAllSystems : System {
    Game* game = nullptr;
    void addToGame(Game& to) override { game = &to; }
    void update(double) override { game->removeAllSystems(); }
};

// Records the ids of nodes that join (+) and leave (-).
struct Follower : System {
    NodeList<HealthNode>* nodes = nullptr;
    std::string log;
    std::string removeAtOnce;
    Game* game = nullptr;
    void addToGame(Game& to) override {
        // This must come before follow(), which reports the nodes that already exist while it
        // runs; onJoined() may then need the game. The nodes field is still null during those
        // calls.
        game = &to;
        nodes = follow<HealthNode>(to, on<&Follower::onJoined>(this), on<&Follower::onLeft>(this));
    }
    void removeFromGame(Game&) override { log += "end"; }
    void onJoined(HealthNode& node) {
        // The order matters to the expected logs: the id is written first, so a removal at this
        // point gives "+c-c", and a throwing "x" still appears as "+x".
        log += "+" + node.entity->id;
        if (node.entity->id == removeAtOnce) game->removeEntity(*node.entity);
        if (node.entity->id == "x") throw std::runtime_error("x can't join");
    }
    void onLeft(HealthNode& node) { log += "-" + node.entity->id; }
};

// Removes the entity of each node in a loop over the list, and the entity "b" in the first round.
struct RemovesEntities : System {
    Game* game = nullptr;
    NodeList<HealthNode>* nodes = nullptr;
    int seen = 0;
    int points = 0;
    void addToGame(Game& to) override {
        game = &to;
        nodes = to.getNodeList<HealthNode>();
    }
    void update(double) override {
        for (HealthNode& node : *nodes) {
            ++seen;
            // The first round stands at "a" and removes "b", the node that would come next, so the
            // loop must go on to "c".
            if (auto next = game->getEntity("b")) game->removeEntity(*next);
            game->removeEntity(*node.entity);
            // The node's components must still be readable after its entity has left the game.
            points += node.health->points;
        }
    }
};

}  // namespace

TEST_CASE("node list: follows the components of its entities") {
    Game game;
    auto a = ship(game, "a");
    auto& nodes = *game.getNodeList<HealthNode>();
    auto b = ship(game, "b");
    CHECK(&nodes == game.getNodeList<HealthNode>());
    CHECK(ids(nodes) == std::vector<std::string>{"a", "b"});
    a->add(make<Decoration>());  // an optional component doesn't change the node
    // The node was filled before the decoration came, and it isn't filled again.
    CHECK(!nodes.head()->decoration);
    a->add(make<Health>());  // replacing a component creates a new node at the end
    CHECK(ids(nodes) == std::vector<std::string>{"b", "a"});
    b->remove<Shield>();
    CHECK(ids(nodes) == std::vector<std::string>{"a"});
    game.updateEntityID(*a, "c");
    CHECK(!game.getEntity("a"));
    CHECK(game.getEntity("c") == a);
    game.removeEntity(*a);
    // Leaving the game also clears the entity's id.
    CHECK(a->id.empty());
    CHECK(nodes.empty());
}

TEST_CASE("node list: nodes can be swapped, also neighbours, and the list can be released") {
    Game game;
    auto& nodes = *game.getNodeList<HealthNode>();
    auto a = ship(game, "a"), b = ship(game, "b"), c = ship(game, "c");
    auto swapped = [&](Entity& one, Entity& other) {
        nodes.swap(*nodes.find(one), *nodes.find(other));
        std::string order;
        for (const std::string& id : ids(nodes)) order += id;
        return order;
    };
    // The three swaps cover the neighbours at the front, abc to bac, those at the end, bac to bca,
    // and then the two outer nodes, bca to acb.
    CHECK(swapped(*a, *b) == "bac");
    CHECK(swapped(*c, *a) == "bca");
    CHECK(swapped(*b, *a) == "acb");
    // "b" is now last, and next() goes round to the first node, "a".
    CHECK(&nodes.next(*nodes.find(*b)) == nodes.find(*a));
    game.releaseNodeList<HealthNode>();
    b->remove<Shield>();  // the list has been released, and doesn't notice this
    // A new list is built from the entities as they are now. "b" has lost its shield, and "a"
    // comes first again, so the swapped order is gone with the old list.
    CHECK(ids(*game.getNodeList<HealthNode>()) == std::vector<std::string>{"a", "c"});
}

TEST_CASE("node list: next() and previous() go round, and a loop may remove its entities") {
    Game game;
    auto& nodes = *game.getNodeList<HealthNode>();
    auto a = ship(game, "a"), b = ship(game, "b"), c = ship(game, "c");
    CHECK(&nodes.previous(*nodes.find(*a)) == nodes.find(*c));
    CHECK(&nodes.previous(*nodes.find(*c)) == nodes.find(*b));
    CHECK(&nodes.next(*nodes.find(*c)) == nodes.find(*a));
    int points = 0;
    for (HealthNode& node : nodes) {
        game.removeEntity(*node.entity);
        points += node.health->points;
    }
    // Each of the three nodes was visited once and could still be read after its removal: 3 * 10.
    CHECK(points == 30);
    CHECK(!nodes.find(*a));
    std::weak_ptr<Entity> gone = a;
    // The test lets go of its own pointer, so from here on just the game could keep the entity
    // alive. After the next update it must not.
    a = nullptr;
    game.update(0);
    CHECK(gone.expired());
}

TEST_CASE("follow: a system is told of each node once when it joins, and once when it leaves") {
    Game game;
    int errors = 0;
    // The handler refers to a local variable, so it must be taken off before the case ends.
    takeErrors([&](auto&) { ++errors; });
    auto& healths = *game.getNodeList<HealthNode>();
    auto& shields = *game.getNodeList<ShieldNode>();
    auto a = ship(game, "a");
    auto x = ship(game, "x");
    auto follower = make<Follower>(), second = make<Follower>();
    game.addSystem(follower, UPDATE);
    game.addSystem(second, UPDATE);
    auto b = ship(game, "b");
    CHECK(follower->log == "+a+x+b");
    // Both followers throw at "x", but the same error is counted once. The throw doesn't keep them
    // from hearing of "b".
    CHECK(errors == 1);
    a->remove<Shield>();
    follower->removeAtOnce = "c";
    auto c = ship(game, "c");
    // "c" was removed while it was still being added, so it must not be left behind in either
    // list.
    CHECK(!healths.find(*c));
    CHECK(!shields.find(*c));
    CHECK(follower->log == "+a+x+b-a+c-c");
    CHECK(second->log == "+a+x+b-a");  // "c" was removed before the second system was told of it
    // The test case runs once for each of the two ways, and both must give the same log.
    SUBCASE("when the system is removed") {
        game.removeSystem(*follower);
    }
    SUBCASE("when all systems are removed") {
        game.removeAllSystems();
    }
    // The remaining nodes leave first, and removeFromGame() comes after them, so "end" is last.
    CHECK(follower->log == "+a+x+b-a+c-c-x-bend");
    game.addSystem(follower, UPDATE);
    // Added again, the system hears of the present nodes anew. "a" lost its shield and "c" is
    // gone, so "x" and "b" remain.
    CHECK(follower->log == "+a+x+b-a+c-c-x-bend+x+b");
    takeErrors(nullptr);
}

TEST_CASE("follow: a system that removes itself at the first node is told of no other") {
    struct Guest : Follower {
        void addToGame(Game& to) override {
            game = &to;
            // follow() is still running when leaveAt() removes the system, and it must stop there,
            // although "b" is also in the list.
            follow<HealthNode>(to, on<&Guest::leaveAt>(this), on<&Guest::onLeft>(this));
        }
        void leaveAt(HealthNode& node) {
            onJoined(node);
            game->removeSystem(*this);
        }
    };
    Game game;
    ship(game, "a");
    ship(game, "b");
    auto guest = make<Guest>();
    game.addSystem(guest, UPDATE);
    // The node that was reported is also taken back before the end; "b" doesn't appear.
    CHECK(guest->log == "+a-aend");
}

TEST_CASE("systems: a failing one stops neither the others nor the frame") {
    struct Failing : System {
        void update(double) override { throw std::runtime_error("a system"); }
    };
    Game game;
    std::vector<int> order;
    auto after = make<Recorder>();
    after->order = &order;
    game.addSystem(make<Failing>(), UPDATE);
    game.addSystem(after, MOVE);
    int errors = 0;
    takeErrors([&](auto&) { ++errors; });
    game.update(0.033);
    game.update(0.033);
    // The recorder ran in both frames although a system before it threw.
    CHECK(order.size() == 2);
    // The system failed twice with the same error, which is counted once.
    CHECK(errors == 1);
    takeErrors(nullptr);
}

TEST_CASE("removeAllSystems: every system is removed, even if one of them fails") {
    struct Stubborn : System {
        void removeFromGame(Game&) override { throw std::runtime_error("a system stays"); }
    };
    Game game;
    auto follower = make<Follower>();
    // The failing system is added first, so the follower's "end" shows that the removal went on.
    game.addSystem(make<Stubborn>(), UPDATE);
    game.addSystem(follower, MOVE);
    int errors = 0;
    takeErrors([&](auto&) { ++errors; });
    game.removeAllSystems();
    takeErrors(nullptr);
    CHECK(errors == 1);
    CHECK(follower->log == "end");
}

TEST_CASE("systems: they run by priority, and may remove entities meanwhile") {
    Game game;
    std::vector<int> order;
    // The pairs are number and priority. Lower priorities run first, and equal ones in the order
    // they were added: 2, then 4, then 1 and 3.
    const std::pair<int, int> systems[] = {{1, 3}, {2, 1}, {3, 3}, {4, 2}};
    for (auto [number, priority] : systems) {
        auto system = make<Recorder>();
        system->order = &order;
        system->number = number;
        game.addSystem(system, priority);
    }
    auto remover = make<RemovesEntities>();
    game.addSystem(remover, POST_RENDER);
    ship(game, "a");
    ship(game, "b");
    ship(game, "c");
    game.update(0.033);
    CHECK(order == std::vector{2, 4, 1, 3});
    // "a" and "c" were visited, "b" was removed in the first round: two rounds with 10 points
    // each.
    CHECK(remover->seen == 2);
    CHECK(remover->points == 20);
    CHECK(game.allEntities().empty());
    // Of several systems of the same type, the first in running order is returned.
    CHECK(game.getSystem<Recorder>()->number == 2);
    CHECK(game.removeAllSystems().size() == 5);
    // Each system is also a System, so finding none means that the game has none left.
    CHECK(!game.getSystem<System>());
}

TEST_CASE("systems: after removeAllSystems() in the middle of a frame, no other one runs") {
    Game game;
    std::vector<int> order;
    auto after = make<Recorder>();
    after->order = &order;
    game.addSystem(make<RemovesAllSystems>(), UPDATE);
    game.addSystem(after, MOVE);
    game.update(0.033);
    CHECK(order.empty());
    CHECK(!game.getSystem<System>());
}

TEST_CASE("frame tick: gives the time since the last tick began, and survives a failing listener") {
    struct Frame : Object {
        std::vector<double> steps;
        ManualClock* clock = nullptr;
        void onTick(double seconds) {
            steps.push_back(seconds);
            clock->advance(50);
            throw std::runtime_error("frame");
        }
    };
    // This is 2592000000 ms, more than a signed 32-bit number can hold, so the time since the last
    // tick must not be computed in such a number.
    ManualClock clock(30.0 * 24 * 3600 * 1000);  // the clock has run for a month
    takeErrors([](auto&) {});
    auto provider = make<FrameTickProvider>();
    auto frame = make<Frame>();
    frame->clock = &clock;
    provider->addFrameListener(on<&Frame::onTick>(frame.get()));
    // Three turns of 11 ms make up the 33 ms of the first step.
    for (int i = 0; i < 12; ++i) {
        clock.advance(11);
        Loop::turn();
    }
    REQUIRE(frame->steps.size() == 3);
    takeErrors(nullptr);
    CHECK(frame->steps[0] == 0.033);
    // The listener itself took 50 ms, and 33 ms more passed until the next tick. The time counts
    // from the start of the last tick, so both are included: 83 ms.
    CHECK(frame->steps[1] == 0.083);
}
