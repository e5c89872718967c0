#include <doctest/doctest.h>

#include "base/Clock.h"
#include "orv/FrameTickProvider.h"
#include "orv/Game.h"

namespace {

struct Health : Object {
    int points = 10;
};
struct Shield : Object {};
struct Decoration : Object {};

struct HealthNode : Node {
    Component<Health> health{this};
    Component<Shield> shield{this};
    Component<Decoration> decoration{this, OPTIONAL};
};
struct IShipNode : Node {
    virtual int path() const = 0;
};
struct ShipNode : IShipNode {
    Component<Health> health{this};
    int path() const override { return 1; }
};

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

struct Recorder : System {
    std::vector<int>* order = nullptr;
    int number = 0;
    void update(double) override { order->push_back(number); }
};

// Ends the state of the game in the middle of a frame.
struct Leaver : System {
    Game* game = nullptr;
    void addToGame(Game& to) override { game = &to; }
    void update(double) override { game->removeAllSystems(); }
};

// Walks a list and removes what it stands on, and what comes next.
struct Reaper : System {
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
            if (auto next = game->getEntity("b")) game->removeEntity(*next);
            game->removeEntity(*node.entity);
            points += node.health->points;
        }
    }
};

}  // namespace

TEST_CASE("node lists follow the components of their entities") {
    Game game;
    auto a = ship(game, "a");
    auto& nodes = *game.getNodeList<HealthNode>();
    auto b = ship(game, "b");
    CHECK(&nodes == game.getNodeList<HealthNode>());
    CHECK(ids(nodes) == std::vector<std::string>{"a", "b"});
    a->add(make<Decoration>());  // optional: its node stays as it was
    CHECK(!nodes.head()->decoration);
    a->add(make<Health>());  // replaced: a new node, at the end
    CHECK(ids(nodes) == std::vector<std::string>{"b", "a"});
    b->remove<Shield>();
    CHECK(ids(nodes) == std::vector<std::string>{"a"});
    game.updateEntityID(*a, "c");
    CHECK(!game.getEntity("a"));
    CHECK(game.getEntity("c") == a);
    game.removeEntity(*a);
    CHECK(a->id.empty());
    CHECK(nodes.empty());
}

TEST_CASE("systems run by priority, and may remove entities on the way") {
    Game game;
    std::vector<int> order;
    const std::pair<int, int> systems[] = {{1, 3}, {2, 1}, {3, 3}, {4, 2}};
    for (auto [number, priority] : systems) {
        auto system = make<Recorder>();
        system->order = &order;
        system->number = number;
        game.addSystem(system, priority);
    }
    auto reaper = make<Reaper>();
    game.addSystem(reaper, POST_RENDER);
    ship(game, "a");
    ship(game, "b");
    ship(game, "c");
    game.update(0.033);
    CHECK(order == std::vector{2, 4, 1, 3});
    CHECK(reaper->seen == 2);
    CHECK(reaper->points == 20);
    CHECK(game.allEntities().empty());
    CHECK(game.getSystem<Recorder>()->number == 2);
    CHECK(game.removeAllSystems().size() == 5);
    CHECK(!game.getSystem<System>());
}

TEST_CASE("the systems can end in the middle of a frame") {
    Game game;
    std::vector<int> order;
    auto after = make<Recorder>();
    after->order = &order;
    game.addSystem(make<Leaver>(), UPDATE);
    game.addSystem(after, MOVE);
    game.update(0.033);
    CHECK(order.empty());
    CHECK(!game.getSystem<System>());
}

TEST_CASE("a node interface leads to the class of the render path") {
    Game game;
    CHECK_THROWS(game.getNodeList<IShipNode>());
    game.addLookup<IShipNode, ShipNode>();
    ship(game, "a");
    CHECK((*game.getNodeList<IShipNode>()->begin()).path() == 1);
}

TEST_CASE("the tick measures from the end of the last, and a failing listener does not end it") {
    struct Frame : Object {
        std::vector<double> steps;
        ManualClock* clock = nullptr;
        void onTick(double seconds) {
            steps.push_back(seconds);
            clock->advance(50);
            throw std::runtime_error("frame");
        }
    };
    ManualClock clock;
    auto provider = make<FrameTickProvider>();
    auto frame = make<Frame>();
    frame->clock = &clock;
    provider->addFrameListener(on<&Frame::onTick>(frame.get()));
    for (int i = 0; i < 12; ++i) {
        clock.advance(11);
        Loop::turn();
    }
    REQUIRE(frame->steps.size() == 3);
    CHECK(frame->steps[0] == 0.033);
    CHECK(frame->steps[1] == 0.083);
}
