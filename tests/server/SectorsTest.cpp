/*
 * Plays the sector side of the game end to end: flights, orders, salvage, missions, gates, moving
 * bases and the population of sectors. Most cases run a practice server and a scripted captain in
 * one process on a clock that moves by hand, so hours pass at once. A case sends requests as a
 * client would, lets time go by, then compares the captain's records, news and watched bodies with
 * what it expects. To reach rare states it stops the server, edits the saved world and starts it
 * again under the same account. Two cases go without a server and drive a sector and its
 * inhabitants directly.
 */
#include <doctest/doctest.h>

#include <cmath>
#include <set>

#include "base/Chance.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "model/Simulation.h"
#include "model/sector/SectorVO.h"
#include "server/Galaxy.h"
#include "server/World.h"
#include "server/battle/Crews.h"
#include "server/sector/Inhabitants.h"
#include "service/server/outgoing/BattleRequests.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/SectorRequests.h"
#include "tests/server/Commander.h"

namespace {

// In seconds, as rest() and shutDown() take them; both multiply by 1000 for the clock, which
// counts in milliseconds.
constexpr double HOUR = 3600;

// A captain whose first fleet is in space, in the sector of the base.
struct Traveller {
    // Launching needs an account, so the captain enters first. Each Traveller begins with fleet 0
    // in space, which is why cases with several fleets launch only the others.
    Traveller() {
        captain->enter("Ida");
        launch();
    }

    // Requires the server's consent, so a case stops here rather than go on with a docked fleet.
    // The second that is played afterwards lets the launch show in the captain's records before a
    // caller reads the fleet's sector or place.
    void launch(std::size_t fleet = 0) const {
        StarbaseLaunchFleetRequest launch;
        launch.fleets = {captain->fleet(fleet)->id};
        REQUIRE(captain->ask(launch));
        captain->play(1);
    }
    // Only gives the order. The fleet still has to fly, and callers wait until its sector is
    // empty, which is how a docked fleet shows.
    void recall() const {
        StarbaseRecallFleetRequest recall;
        recall.fleet = captain->fleet()->id;
        REQUIRE(captain->ask(recall));
    }
    // The place is cut to whole numbers, so a goal with a fraction would never equal the place
    // reached in isAt(). The call returns while the fleet is still on its way.
    void sendTo(const std::string& sector, Point place, std::size_t fleet = 0) const {
        SectorOrderRequest order;
        order.entityId = captain->fleet(fleet)->id;
        order.orderType = OrderEnum::REMOTE_MOVE;
        order.destinationSector = sector;
        order.targetLocationX = int(place.x);
        order.targetLocationY = int(place.y);
        captain->send(std::move(order));
        captain->keepPace();
    }
    // Compares the place exactly, without tolerance, and looks at fleet 0 only. It turns true on
    // arrival, not when the fleet is merely close.
    bool isAt(const std::string& sector, Point place) const {
        return captain->fleet()->sector == sector && captain->fleet()->sectorLocation() == place;
    }

    // Lets time pass without the player, while the machine sleeps or the server is off.
    void rest(double seconds, bool asleep) {
        // Both ways end in one played second, so a caller sees the state after the server has
        // caught up, one second later than the rest it asked for.
        if (!asleep) return shutDown(seconds);
        clock.sleep(seconds * 1000);
        captain->play(1);
    }
    // The guest ID is read before the stop, because it is what brings the captain back to the same
    // account instead of a new one. The change is applied to the world as the server stops, and
    // the clock moves between stop and start, so the new server finds both the edit and the time
    // gap. With 0 seconds it is a plain restart that serves to edit the world.
    void shutDown(double seconds, const std::function<void(World&)>& change = {}) {
        const std::string guest = captain->player->guestID;
        practice.stop(change);
        clock.advance(seconds * 1000);
        practice.start();
        captain->enter("", guest);
        captain->play(1);
    }

    // Searches the bodies that the captain has been told of, so watchSector() must have been
    // called for the right sector first. Returns null if no gate is among them; on equal distances
    // the first one found stays.
    std::shared_ptr<SectorEntityData> gateNextTo(Point place) const {  // in the sector that the captain watches
        std::shared_ptr<SectorEntityData> nearest;
        for (const auto& [id, body] : captain->bodies)
            if (body->type == SectorEntityTypeEnum::TRANS_GATE &&
                (!nearest || distance(place, body->location()) < distance(place, nearest->location())))
                nearest = body;
        return nearest;
    }
    Point place() const { return captain->fleet()->sectorLocation(); }

    // The order of these three matters: the captain is built from the clock and the server, so
    // both must exist before it, and they are destroyed after it.
    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<Commander> captain = make<Commander>(practice, clock);
};

// Counts the orders of each fleet in the sector that a captain watches.
struct OrderCounter : Object {
    // Starts to count when it is made, so cases create it after the flights that shouldn't count.
    explicit OrderCounter(Commander& captain) { captain.onMessage.add(on<&OrderCounter::hear>(this)); }
    void hear(IResponse& message) {
        // The captain's own fleets come in one kind of message and the other bodies in another;
        // both go into one map, so a case can ask for a fleet or a patrol in the same way.
        if (const auto* own = dynamic_cast<SectorAlwaysVisibleUpdateResponse*>(&message))
            for (const auto& order : own->orders) ++orders[order->entityId];
        if (const auto* others = dynamic_cast<SectorUpdateResponse*>(&message))
            for (const auto& order : others->orders) ++orders[order->entityId];
    }
    // By entity id. Reading an id that had no order yet creates a zero, so a case may compare with
    // 0 without looking it up first.
    std::map<std::string, int> orders;
};

constexpr const char* ABROAD = "sector.8";
constexpr const char* MARCH = "sector.2";  // of the captain's people: the base can move there

}  // namespace

// A save refers to sectors by id, so a reordered table would put bases into sectors of another
// kind. The eight kinds repeat: number 9 gives (9 - 1) % 8 = 0, the same kind as number 1, and
// number 16 gives 7, the last. Higher numbers aren't checked.
TEST_CASE("sectors: all keep the numbers by which saved worlds know them") {
    constexpr const char* KINDS[] = {"VUR_Home", "VUR_March", "SOV_Home",   "SOV_March",
                                     "ROZ_Home", "ROZ_March", "CAS_Border", "CAS_Heart"};
    for (const auto& sector : allSectors(Rules()))
        if (const int number = SectorVO::numberOf(sector->id); number <= 16)
            CHECK(sector->prototype == std::string(KINDS[(number - 1) % 8]));
}

TEST_CASE_FIXTURE(Traveller, "sectors: if the tables no longer have one, its bases and fleets go home") {
    // A copy of the id, taken before the saved base is given another one.
    const std::string home = captain->own->bases[0]->sector->id;
    shutDown(1, [&](World& world) {
        Account& ida = *world.find(captain->id());
        // Puts base and fleet into a sector that the tables don't have. After the restart the base
        // must be in its old sector and the fleet docked, and the launch below shows that the
        // fleet is still usable there.
        ida.base().sector->id = ida.property->fleets[0]->sector = "sector.99";
    });
    CHECK(captain->own->bases[0]->sector->id == home);
    CHECK(captain->fleet()->sector.empty());
    launch();
    CHECK(captain->fleet()->sector == home);
}

// Measures a flight in normal play, then repeats it with the time skipped. The second flight must
// be neither done 20 seconds early nor still under way when the measured time is over.
TEST_CASE("fleet: it flies on in the same time while the machine sleeps or the server is off") {
    constexpr Point GOAL{9000, 2000};
    constexpr double SHORTLY = 20;
    for (const bool asleep : {false, true}) {
        CAPTURE(asleep);
        Traveller one;
        Commander& captain = *one.captain;
        one.sendTo(ABROAD, GOAL);
        // The clock's epoch is in milliseconds, hence the division below that turns the flight
        // time into seconds.
        const double begun = Clock::epoch();
        captain.play([&] { return one.isAt(ABROAD, GOAL); });
        const double lasts = (Clock::epoch() - begun) / 1000;
        one.recall();
        // Far longer than the way home takes, so the fleet is docked and the second flight starts
        // from the base like the first one.
        one.rest(8 * HOUR, asleep);
        CHECK(captain.fleet()->sector.empty());

        one.launch();
        one.sendTo(ABROAD, GOAL);
        // Each rest adds a played second. The first check thus comes about 19 seconds before the
        // measured end, when the fleet has passed the gate but not reached the goal, and the last
        // one shortly after that end.
        one.rest(lasts - SHORTLY, asleep);
        CHECK(captain.fleet()->sector == ABROAD);
        CHECK_FALSE(one.isAt(ABROAD, GOAL));
        one.rest(SHORTLY, asleep);
        CHECK(one.isAt(ABROAD, GOAL));
    }
}

// Both orders name a target that gives no usable place: first the fleet itself, then a gate of the
// sector that the fleet is about to leave. The fleet must go by the coordinates in the order
// instead.
TEST_CASE_FIXTURE(Traveller, "orders: a target leads no fleet off the map, be it itself or in another sector") {
    constexpr Point GOAL{9000, 2000};
    const std::string fleet = captain->fleet()->id, home = captain->fleet()->sector;
    captain->watchSector(home);
    SectorOrderRequest order;
    // The fleet is its own target here. The order sets no location, and the fleet is expected to
    // come to rest at {0, 0}.
    order.entityId = order.targetId = fleet;
    order.orderType = OrderEnum::MOVE;
    captain->player->send(order);
    captain->play([&] { return isAt(home, {0, 0}); });
    // The gate belongs to the home sector while the destination is abroad, so its coordinates mean
    // nothing there. The same request object is used again, which is why it is sent without a
    // move.
    order.targetId = gateNextTo(place())->id;
    order.orderType = OrderEnum::REMOTE_MOVE;
    order.destinationSector = ABROAD;
    order.targetLocationX = int(GOAL.x);
    order.targetLocationY = int(GOAL.y);
    captain->player->send(order);
    captain->play([&] { return isAt(ABROAD, GOAL); });
}

// doctest runs the case once for each innermost subcase, so there are three runs: no time away, an
// hour away, and an hour away with the course interrupted. Even the first one restarts the server,
// as that is how the target gets removed.
TEST_CASE("orders: the captain is told if the target has gone when the fleet arrives") {
    double away = 0;
    bool isInterrupted = false;
    SUBCASE("while the player is there") {}
    SUBCASE("while the player is away") {
        away = HOUR;
        SUBCASE("without a stop") {}
        SUBCASE("after a fight on the way") {
            isInterrupted = true;
        }
    }
    for (const OrderEnum order : {OrderEnum::ATTACK, OrderEnum::TACKLE, OrderEnum::SALVAGE}) {
        CAPTURE(order);
        Traveller one;
        Commander& captain = *one.captain;
        captain.watchSector(captain.fleet()->sector);
        // Salvage needs a wreck, the two other orders need a fleet.
        const auto type = order == OrderEnum::SALVAGE ? SectorEntityTypeEnum::DERELICT : SectorEntityTypeEnum::FLEET;
        std::string target;  // the nearest one
        double way = 1e9;
        for (const auto& [id, body] : captain.bodies) {
            const double there = distance(one.place(), body->location());
            // Skips the captain's own fleet, which is a fleet at distance 0 and would otherwise
            // win. Traders are left out as well.
            if (body->type != type || there > way || id == captain.fleet()->id) continue;
            if (kindOfNPC(body->ownerId) == "Trader") continue;
            target = id;
            way = there;
        }
        captain.order(captain.fleet()->id, order, target);
        captain.keepPace();
        one.shutDown(away, [&](World& world) {
            // Requires that exactly one body was taken out. Otherwise the target would still be
            // there, and the wait for the news would test nothing.
            REQUIRE(std::erase_if(world.bodies, [&](auto& saved) { return saved->body->id() == target; }) == 1);
            // Marks the first saved course, that of the captain's only fleet in space, as cut
            // short by a fight. The server has to take it up again before the fleet can arrive and
            // find the target gone.
            if (isInterrupted) world.courses.at(0).state = Course::INTERRUPTED;
        });
        captain.play([&] { return captain.news.back() == "CodeString.News.TooLate.Title"; });
    }
}

// Here the target is unknown already when the order reaches the server. The refused order must not
// replace the course abroad, so the fleet still has to arrive there at the end.
TEST_CASE_FIXTURE(Traveller, "orders: the captain is told if the target has just gone, and the fleet flies on") {
    constexpr Point GOAL{9000, 2000};
    sendTo(ABROAD, GOAL);
    for (const OrderEnum order : {OrderEnum::ATTACK, OrderEnum::TACKLE, OrderEnum::SALVAGE}) {
        CAPTURE(order);
        // Emptied for each order, so the comparison below proves that each one brings exactly one
        // piece of news.
        captain->news.clear();
        captain->order(captain->fleet()->id, order, "a patrol that has left the sector");
        captain->play(1);
        CHECK(captain->news == std::vector<std::string>{"CodeString.News.TooLate.Title"});
    }
    captain->play([&] { return isAt(ABROAD, GOAL); });
}

// The first hour covers the flight and the whole salvage. The second must add nothing, which shows
// that the work was finished and isn't counted again after another rest.
TEST_CASE("salvage: it goes on while the machine sleeps or the server is off") {
    constexpr double LEAST_IN_WRECK = 400;
    for (const bool asleep : {false, true}) {
        CAPTURE(asleep);
        Traveller one;
        Commander& captain = *one.captain;
        captain.watchSector(captain.fleet()->sector);
        auto wreck = std::ranges::find(captain.bodies, SectorEntityTypeEnum::DERELICT,
                                       [](auto& body) { return body.second->type; });
        captain.order(captain.fleet()->id, OrderEnum::SALVAGE, wreck->first);
        captain.keepPace();
        one.rest(HOUR, asleep);
        const int cargo = captain.fleet()->currentCargo;
        // A small fleet can't take the whole wreck, so its capacity limits what is asked for: a
        // hold of 300 must be full, while a hold of 1000 must have at least 400.
        CHECK(cargo >= std::min(LEAST_IN_WRECK, double(captain.fleet()->cargoCapacity)));
        one.rest(HOUR, asleep);
        CHECK(captain.fleet()->currentCargo == cargo);
    }
}

// Sends two fleets to a wreck that holds only 10 and lets time pass in five different ways.
// However it passes, the fleet that finds nothing must cause news, and the cargo must be shared
// out without loss or doubling.
TEST_CASE("salvage: of two fleets at a small wreck one finds it empty, and the captain is told") {
    constexpr double SMALL = 10;
    const struct {
        const char* when;
        std::function<void(Traveller&)> pass;
    } cases[] = {
        {"in play", [](Traveller&) {}},
        {"while the machine sleeps", [](Traveller& one) { one.rest(HOUR, true); }},
        {"while the server is off", [](Traveller& one) { one.rest(HOUR, false); }},
        {"while the server is off, once the first fleet is there",
         [](Traveller& one) {
             // Waits until fleet 1 has loaded something, so the server stops between the two
             // arrivals rather than before both.
             one.captain->play([&] { return one.captain->fleet(1)->currentCargo > 0; });
             one.rest(HOUR, false);
         }},
        {"while the player is away",
         [](Traveller& one) {
             const std::string guest = one.captain->player->guestID;
             // Drops the connection while the server keeps running, unlike a shutdown. Since the
             // captain can't play without a player, the loop below moves the clock and the server
             // by hand: 3000 steps of 100 ms are five minutes.
             one.captain->player = nullptr;
             constexpr int TICKS = 3000;
             for (int tick = 0; tick < TICKS; ++tick) {
                 one.clock.advance(100);
                 Loop::turn();
             }
             one.captain->enter("", guest);
         }},
    };
    for (const auto& [when, pass] : cases) {
        CAPTURE(std::string(when));
        Traveller one;
        Commander& captain = *one.captain;
        one.launch(1);
        captain.watchSector(captain.fleet()->sector);
        const auto found = std::ranges::find(captain.bodies, SectorEntityTypeEnum::DERELICT,
                                             [](auto& body) { return body.second->type; });
        // Copied, because the restart below brings the captain's bodies anew, while the wreck
        // keeps its id in the saved world.
        const std::string wreck = found->first;
        // A restart without any pause, just to leave 10 units in the chosen wreck before the
        // fleets set out.
        one.shutDown(0, [&](World& world) {
            for (const auto& saved : world.bodies)
                if (saved->body->id() == wreck) saved->body->cargo = SMALL;
        });
        for (std::size_t i : {0, 1}) captain.order(captain.fleet(i)->id, OrderEnum::SALVAGE, wreck);
        captain.keepPace();
        pass(one);
        captain.play([&] { return std::ranges::count(captain.news, "CodeString.News.TooLate.Title") > 0; });
        // Together the fleets hold exactly what the wreck had, so neither the restart nor the
        // second arrival may pay it out twice.
        CHECK(captain.fleet(0)->currentCargo + captain.fleet(1)->currentCargo == SMALL);
    }
}

// Beats a patrol, empties a wreck, then restarts three times: at once, after a second, and after
// 65 more seconds. Each time the sector must hold the same bodies as just before the restart.
TEST_CASE("sector: defeated patrols and emptied wrecks stay away after a restart, and newcomers stay there") {
    struct Watcher : Object {
        void hear(IResponse& message) {
            // Keeps the last reason for each removed body, since the captain's own list only shows
            // that a body is gone and not why.
            if (const auto* news = dynamic_cast<SectorUpdateResponse*>(&message))
                for (const auto& gone : news->removedEntities) reasons[gone->id] = gone->reason;
        }
        std::map<std::string, RemoveReasonEnum> reasons;
    };
    constexpr int UNTIL_OTHERS = 65;
    Traveller one;
    Commander& captain = *one.captain;
    const std::string fleet = captain.fleet()->id, sector = captain.fleet()->sector;
    captain.watchSector(sector);
    // Gives the id of the body with the lowest level. For fleets only patrols count; a wreck needs
    // no such check. At least one match must be in the watched sector, as the result is read
    // without a test.
    auto weakest = [&](SectorEntityTypeEnum type) {
        std::shared_ptr<SectorEntityData> found;
        for (const auto& [id, body] : captain.bodies)
            if (body->type == type &&
                (type == SectorEntityTypeEnum::DERELICT || kindOfNPC(body->ownerId) == "Patrol") &&
                (!found || body->level < found->level))
                found = body;
        return found->id;
    };
    // Watches the sector anew, so the list comes from what the server sends now and not from what
    // the captain knew before the restart.
    auto names = [&] {
        captain.watchSector(sector);
        std::vector<std::string> all;
        for (const auto& [id, body] : captain.bodies) all.push_back(id);
        return all;
    };
    const std::string patrol = weakest(SectorEntityTypeEnum::FLEET);
    captain.order(fleet, OrderEnum::ATTACK, patrol);
    captain.play([&] { return !captain.fleetBattle(fleet).empty(); });
    captain.watchBattle(captain.fleetBattle(fleet));
    captain.lead();
    captain.watchBattle("");
    // The captain has just watched a battle, so the sector's bodies are asked for again before a
    // wreck is chosen from them.
    captain.watchSector(sector);
    const std::string wreck = weakest(SectorEntityTypeEnum::DERELICT);
    const auto watcher = make<Watcher>();
    captain.onMessage.add(on<&Watcher::hear>(watcher.get()));
    captain.order(fleet, OrderEnum::SALVAGE, wreck);
    captain.play([&] { return !captain.bodies.contains(wreck); });
    CHECK(watcher->reasons[wreck] == RemoveReasonEnum::Destroyed);  // only then do clients show a flare
    for (const int since : {0, 1, UNTIL_OTHERS}) {
        captain.play(since);
        // A finished salvage order that survived the restart would send the fleet to a wreck that
        // no longer exists, and this news would give it away.
        CHECK(std::ranges::count(captain.news, "CodeString.News.TooLate.Title") == 0);  // the salvage is over
        const auto before = names();
        CHECK_FALSE(captain.bodies.contains(patrol));
        one.shutDown(1);
        CHECK(names() == before);
    }
}

// Always beating the weakest patrol would drain the low levels if newcomers were of arbitrary
// strength. The case compares the set of levels before and after 300 such defeats, then after all
// patrols became strong, then after all became traders.
TEST_CASE("sector: it keeps patrols of all levels, and gets them back if only strong ones or traders are left") {
    constexpr int DEFEATED = 300, LEAST = 28;
    const Rules rules;
    Inhabitants inhabitants(rules);
    for (const auto& data : allSectors(rules)) {
        CAPTURE(data->prototype);
        Sector sector(data, rules);
        inhabitants.settle(sector);
        // Returns a new list of shared pointers, so a caller may remove a body from the sector
        // while it holds the result. Patrols are recognised by their owner, so one that is given
        // another owner drops out.
        auto patrols = [&] {  // the weakest first
            std::vector<std::shared_ptr<Body>> found;
            std::ranges::copy_if(sector.bodies, std::back_inserter(found),
                                 [](auto& body) { return kindOfNPC(body->data->ownerId) == "Patrol"; });
            std::ranges::stable_sort(found, {}, [](auto& patrol) { return patrol->data->level; });
            return found;
        };
        // A set, so it tells which levels occur and not how many patrols have each.
        auto levels = [&] {
            std::set<double> all;
            for (const auto& patrol : patrols()) all.insert(patrol->data->level);
            return all;
        };
        // Applies the change to all patrols of the moment, then renews 28 times, as one call need
        // not restore the whole population.
        auto renewAfter = [&](auto change) {
            for (const auto& patrol : patrols()) change(*patrol->data);
            for (const auto& body : sector.bodies)
                if (body->speed > 0) sector.order(*body, OrderEnum::MOVE, {0, 0}, 1);
            for (int i = 0; i < LEAST; ++i) inhabitants.renew(sector);
        };
        const auto usual = levels();
        for (int i = 0; i < DEFEATED; ++i) {
            sector.remove(patrols().front(), RemoveReasonEnum::Destroyed);
            inhabitants.renew(sector);
        }
        CHECK(patrols().size() >= LEAST);
        CHECK(levels() == usual);

        // All patrols now share the highest level, so the sector is full in number but has lost
        // the weaker ones. Renewal must look at the levels too, not just at the count.
        renewAfter([&](SectorEntityData& patrol) { patrol.level = *usual.rbegin(); });
        CHECK(levels() == usual);

        // With another owner none of them counts as a patrol any more. The count starts from 0 and
        // must be exactly 28 after 28 renewals.
        renewAfter([](SectorEntityData& patrol) { patrol.ownerId = "npc.VUR.Trader"; });
        CHECK(patrols().size() == LEAST);
    }
}

TEST_CASE("sector: a newcomer doesn't get the id of a beaten patrol, not even after a restart") {
    // A fleet may still be on its way to the beaten one: it would attack the newcomer.
    ManualClock clock;
    const Rules rules;
    Sector sector(allSectors(rules).front(), rules);
    Inhabitants(rules).settle(sector);
    std::set<std::string> known;
    for (int restarts = 0; restarts < 3; ++restarts) {
        // The pointer is copied first: a reference into the sector's list would refer to an
        // element that the removal takes away.
        sector.remove(std::shared_ptr(sector.bodies.back()), RemoveReasonEnum::Destroyed);
        clock.advance(millis(1min));
        // A new Inhabitants object in each round has no memory of earlier ones, as after a
        // restart, so ids can't rely on a counter that it keeps for itself.
        Inhabitants(rules).renew(sector);
        // The insertion fails on an id that was there before. Each round removes the newcomer of
        // the previous one, so the second newcomer is compared with the first, and the third with
        // both.
        CHECK(known.insert(sector.bodies.back()->id()).second);
    }
}

TEST_CASE("missions: the target keeps its place and its damage over restarts") {
    // A fleet to beat, a patrol that was chosen for the captain's undamaged fleet, a place to scan, a ship to escort.
    for (const char* mission : {"VUR_Ch1_M6", "VUR_Ch9_M3", "VUR_Ch2_M2", "VUR_Ch2_M5"}) {
        CAPTURE(mission);
        Traveller one;
        Commander& captain = *one.captain;
        // Turns the captain's latest mission into the one under test and marks it as accepted,
        // which saves playing through all the missions before it.
        one.shutDown(1, [&](World& world) {
            MissionData& current = *world.find(captain.id())->property->missions.back();
            current.id += "b";
            current.missionPrototype = mission;
            current.accepted = true;
        });
        const std::string sector = captain.own->missions.back()->sector;
        // Describes the target as id, place and health, whether it is a body or only a marker. A
        // marker has no health and counts as whole with 1.0, so both kinds can be compared in the
        // same way. If there is no marked body, exactly one marker is required.
        auto goal = [&] {
            captain.watchSector(sector);
            captain.play(2);
            for (const auto& [id, body] : captain.bodies)
                if (body->mission) return std::tuple(id, body->locationX, body->locationY, body->currentHealthPct);
            REQUIRE(captain.markers.size() == 1);
            const auto& [id, marker] = *captain.markers.begin();
            return std::tuple(id, marker->locationX, marker->locationY, 1.0);
        };
        const std::string fleet = captain.fleet()->id, target = std::get<0>(goal());
        // Depends on goal() having run just before, as that is what fills the markers. A target
        // that has a marker is one to reach, not to beat.
        const bool fights = captain.markers.empty();
        // Health of the enemy's ships by id, taken from the battle that is being watched. It has
        // to be read before the captain stops watching.
        auto enemies = [&] {
            std::map<std::string, int> health;
            for (const auto& unit : captain.unitsOf(captain.battle.entities.find(captain.enemy())->ownerId))
                health[unit->id] = unit->currentHealth;
            return health;
        };
        std::map<std::string, int> left;
        if (fights) {  // the captain retreats when one enemy ship is destroyed
            captain.order(fleet, OrderEnum::ATTACK, target);
            captain.play([&] { return !captain.fleetBattle(fleet).empty(); });
            captain.watchBattle(captain.fleetBattle(fleet));
            captain.send(BattlePauseRequest());
            const std::size_t all = enemies().size();
            // The condition gives the attack order again each time it is checked, and ends the
            // wait as soon as fewer enemy ships are left than at the start.
            captain.play([&] {
                captain.attack(captain.enemy());
                return enemies().size() < all;
            });
            captain.send(BattleRetreatRequest());
            captain.play([&] { return captain.end != nullptr; });
            left = enemies();
            captain.watchBattle("");
        }
        // The target as the first fight left it. Comparing the whole tuple after each of two
        // nights shows that it neither moves nor repairs itself, and that a second restart doesn't
        // undo what the first one kept.
        const auto before = goal();
        // Only a target that was fought may be damaged. For the others this holds through the 1.0
        // that goal() fills in.
        CHECK((std::get<3>(before) < 1) == fights);
        for (int night = 0; night < 2; ++night) {
            one.shutDown(HOUR);
            CHECK(goal() == before);
        }

        captain.order(fleet, fights ? OrderEnum::ATTACK : OrderEnum::WAYPOINT_TRAVEL, target);
        captain.keepPace();
        // The fleet is still on its way when the server stops, so it has to arrive within the
        // skipped hour. Then either a battle is open or the mission has moved on.
        one.shutDown(HOUR);
        CHECK((fights ? !captain.fleetBattle(fleet).empty() : captain.own->missions.back()->progress > 0));
        if (!fights) continue;
        captain.watchBattle(captain.fleetBattle(fleet));
        const auto now = enemies();  // each as damaged as before, and the fallen are gone
        // The numbers are compared first. An id that wasn't there before would read as health 0
        // from the map below, and so fail too unless its own health is at most 1. The difference
        // of 1 leaves room for rounding.
        CHECK(now.size() == left.size());
        for (const auto& [id, health] : now) CHECK(std::abs(health - left[id]) <= 1);
    }
}

// The mission is set back to not accepted, and the map is checked to be without a marked body
// first, so it must be the acceptance that brings the enemy.
TEST_CASE_FIXTURE(Traveller, "missions: the enemy to beat is on the map in the first tick after the acceptance") {
    shutDown(1, [&](World& world) {
        MissionData& current = *world.find(captain->id())->property->missions.back();
        current.missionPrototype = "VUR_Ch1_M6";
        current.accepted = false;
    });
    captain->watchSector(captain->fleet()->sector);
    auto isShown = [&] {
        return std::ranges::any_of(captain->bodies, [](auto& body) { return body.second->mission; });
    };
    CHECK_FALSE(isShown());
    StarbaseMissionAcceptRequest accept;
    accept.missionPersistence = captain->own->missions.back()->id;
    REQUIRE(captain->ask(accept));
    // Exactly one tick. A longer wait would also pass if the enemy came late.
    captain->rest(1.0 / Simulation::TICKS_A_SECOND);
    CHECK(isShown());
}

// Beating any patrol counts for this mission, so the marked one could be replaced when another
// falls. That must not happen while a fleet is flying to it.
TEST_CASE_FIXTURE(Traveller, "missions: a fleet reaches the marked patrol, though another fleet beats one meanwhile") {
    shutDown(1, [&](World& world) {
        MissionData& current = *world.find(captain->id())->property->missions.back();
        current.missionPrototype = "VUR_Ch1_M5";
        current.accepted = true;
        current.progress = 0;
    });
    launch(1);
    const std::string sector = captain->fleet()->sector;
    captain->watchSector(sector);
    captain->play(2);
    // Holds the body itself and not a place in the captain's map, so its id can still be read
    // after the map has changed.
    const auto mark = std::ranges::find_if(captain->bodies, [](auto& body) { return body.second->mission; })->second;
    // Sends the first fleet to the other side, at the same height, so its way back is long enough
    // for the other fight to end first. A mark at x = 2500 gives 7000, one at 6000 gives 1000; the
    // gap is at least 3000.
    const Point away{mark->locationX < 4000 ? 7000.0 : 1000.0, mark->location().y};
    sendTo(sector, away);
    captain->play([&] { return isAt(sector, away); });
    // The weakest patrol apart from the marked one. Bodies that don't fit count as level 1e9, so
    // they lose to any real patrol without a separate filter.
    const auto patrol = std::ranges::min_element(captain->bodies, {}, [&](auto& body) {
        const bool fits = kindOfNPC(body.second->ownerId) == "Patrol" && body.second != mark;
        return fits ? body.second->level : 1e9;
    });
    captain->order(captain->fleet(1)->id, OrderEnum::ATTACK, patrol->first);
    captain->play([&] { return !captain->fleetBattle(captain->fleet(1)->id).empty(); });
    captain->order(captain->fleet()->id, OrderEnum::ATTACK, mark->id);
    // The other fleet has won while the first is still flying. The next line requires that order
    // of events, as otherwise the case would say nothing about the mark.
    captain->play([&] { return captain->own->missions.back()->progress > 0; });
    REQUIRE(captain->fleetBattle(captain->fleet()->id).empty());
    captain->play([&] { return !captain->fleetBattle(captain->fleet()->id).empty(); });
}

// In one run the hunter is only on its way when the server stops, in the other it is already
// fighting. In both the mark must stay the same although progress has grown by one, which normally
// calls for the next target.
TEST_CASE("missions: a marked patrol outlasts a restart while a fleet attacks it, though another was beaten") {
    for (const bool fights : {false, true}) {
        CAPTURE(fights);
        Traveller one;
        Commander& captain = *one.captain;
        // Restarts with the mission at the given progress, as if that many patrols had been
        // beaten. In the run with a fight and a progress above 0 it also adds a second marked body
        // to the save.
        auto restartWith = [&](int progress) {
            one.shutDown(1, [&](World& world) {
                MissionData& current = *world.find(captain.id())->property->missions.back();
                current.missionPrototype = "VUR_Ch1_M5";  // asks for three patrols
                current.accepted = true;
                current.progress = progress;
                for (Course& course : world.courses) course.state = Course::INTERRUPTED;  // by a fight on the way
                if (!fights || progress == 0) return;
                // Older servers placed the next target beside one that was being fought.
                const auto fought =
                    *std::ranges::find_if(world.bodies, [](auto& saved) { return saved->body->data->mission; });
                auto next = make<SavedBody>();
                next->sector = fought->sector;
                next->owner = fought->owner;
                next->body->seenBy = captain.id();
                // Target ids consist of the mission's id and its progress, so with a progress of 1
                // the added body ends in ".1".
                next->body->data->id = current.id + "." + std::to_string(progress);
                next->body->data->ownerId = fought->owner->id;
                next->body->data->mission = true;
                world.bodies.push_back(next);
            });
        };
        // Watches the sector of the base, where the mission's patrols are, and gives the ids of
        // all marked bodies. A second mark would show up as a second entry.
        auto marks = [&] {
            captain.watchSector(captain.own->bases[0]->sector->id);
            captain.play(2);
            std::vector<std::string> found;
            for (const auto& [id, body] : captain.bodies)
                if (body->mission) found.push_back(id);
            return found;
        };
        restartWith(0);
        one.launch(1);
        const auto before = marks();
        const std::string hunter = captain.fleet(1)->id;
        REQUIRE(before.size() == 1);
        one.sendTo(ABROAD, {9000, 2000});
        captain.order(hunter, OrderEnum::ATTACK, before.front());
        // Without a fight the condition is true from the start, so the hunter is still flying when
        // the server restarts.
        captain.play([&] { return !fights || !captain.fleetBattle(hunter).empty(); });
        captain.keepPace();
        restartWith(1);
        // The list must be the same as before: the attacked patrol is still marked, and the second
        // one from the save is not shown.
        CHECK(marks() == before);
        CHECK(captain.fleetBattle(hunter).empty() == !fights);
        if (fights) continue;
        // Once nobody is after the old mark, the mission must move on to a single new one.
        captain.order(hunter, OrderEnum::HALT);
        const auto after = marks();
        CHECK(after.size() == 1);
        CHECK(after != before);
    }
}

TEST_CASE("missions: several fleets that come to the same crate count once, also while the player is away") {
    Traveller one;
    Commander& captain = *one.captain;
    one.shutDown(1, [&](World& world) {
        MissionData& current = *world.find(captain.id())->property->missions.back();
        current.missionPrototype = "VUR_Ch1_M3";  // asks for three crates
        current.accepted = true;
        current.progress = 0;
    });
    // Fleet 0 is in space already, so these two make three fleets.
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {captain.fleet(1)->id, captain.fleet(2)->id};
    REQUIRE(captain.ask(launch));
    captain.watchSector(captain.fleet()->sector);
    captain.play([&] { return !captain.markers.empty(); });
    const std::string crate = captain.markers.begin()->first;
    for (std::size_t i = 0; i < 3; ++i) captain.order(captain.fleet(i)->id, OrderEnum::WAYPOINT_TRAVEL, crate);
    captain.keepPace();
    one.shutDown(HOUR);
    // Three arrivals at one crate would complete a mission for three crates if each counted. The
    // skipped hour lets all of them arrive without the player.
    CHECK(captain.own->missions.back()->progress == 1);
}

TEST_CASE("fleet: the sector shows a new name at once") {
    Traveller one;
    Commander& captain = *one.captain;
    StarbaseRenameFleetRequest rename;
    rename.fleetId = captain.fleet()->id;
    rename.newName = "Long Watch";
    // The fleet is in space when it gets the new name, so the name has to reach the body in the
    // sector and not just the captain's record.
    REQUIRE(captain.ask(rename));
    captain.play(1);
    captain.watchSector(captain.fleet()->sector);
    CHECK(captain.bodies.at(captain.fleet()->id)->name == "Long Watch");  // battle logs take it from there
}

TEST_CASE("gates: a fleet leaves by the nearest one, and comes out of the one nearest to its destination") {
    Traveller one;
    Commander& captain = *one.captain;
    const std::string home = captain.fleet()->sector;
    const Point base = captain.own->bases[0]->sectorLocation();
    // To be called before the order, while the fleet rests: it notes the start and the nearest
    // gate, and returns the second half of the check, to be called after the order. That half
    // keeps both places by value, as they are gone when this one returns.
    auto checkCourse = [&] {  // it must lead straight to the nearest gate
        captain.watchSector(captain.fleet()->sector);
        const Point from = one.place(), gate = one.gateNextTo(from)->location();
        return [&one, from, gate] {
            one.captain->play(3);
            one.captain->order(one.captain->fleet()->id, OrderEnum::HALT);
            one.captain->play(1);
            const Point here = one.place();
            // Without this a fleet that never moved would pass the next check.
            CHECK(distance(from, here) > 1);
            // The two parts add up to the whole only if the fleet is on the straight line. From
            // (0, 0) to a gate at (300, 400) is 500: a stop at (60, 80) gives 100 + 400, but one
            // at (80, 60) gives 100 + 405, far outside the tolerance of 0.1 %.
            CHECK(distance(from, here) + distance(here, gate) == doctest::Approx(distance(from, gate)).epsilon(0.001));
        };
    };
    // Waits for the moment when the fleet changes sector, then measures how far it is from the
    // gate nearest to the goal. The sector must be watched first, because the gates are looked up
    // among the watched bodies.
    auto checkExit = [&](const std::string& sector, Point goal) {
        constexpr double BESIDE = 260;
        captain.play([&] { return captain.fleet()->sector == sector; });
        captain.watchSector(sector);
        CHECK(distance(one.place(), one.gateNextTo(goal)->location()) < BESIDE);
    };
    for (const Point goal : {Point{700, 700}, Point{11000, 700}, Point{700, 11000}, Point{11000, 11000}}) {
        CAPTURE(goal.x);
        CAPTURE(goal.y);
        const auto course = checkCourse();
        one.sendTo(ABROAD, goal);
        course();
        // The check of the course has halted the fleet, so the order is given a second time.
        one.sendTo(ABROAD, goal);
        checkExit(ABROAD, goal);
        captain.play([&] { return one.isAt(ABROAD, goal); });
        // The same for the way back, where the goal is the base; the recall is also repeated after
        // the halt.
        const auto way = checkCourse();
        one.recall();
        way();
        one.recall();
        checkExit(home, base);
        captain.play([&] { return captain.fleet()->sector.empty(); });
        one.launch();
    }
}

// Counts the orders that the recalled fleet gets. Near its base it needs one. From another sector
// the first leads towards a gate, and when the base comes to the fleet, a second one replaces it.
TEST_CASE("recall: the fleet flies straight to the base and docks, also if the base moves into its sector") {
    constexpr Point PLACE{2000, 2000};
    for (const bool moves : {false, true}) {
        CAPTURE(moves);
        Traveller one;
        Commander& captain = *one.captain;
        const std::string there = moves ? MARCH : captain.fleet()->sector;
        one.sendTo(there, PLACE);
        captain.play([&] { return one.isAt(there, PLACE); });
        captain.watchSector(there);
        // Made after the arrival, so the outward flight isn't counted.
        const auto counter = make<OrderCounter>(captain);
        one.recall();
        StarbaseMoveStarbaseToTransgateRequest move;
        move.targetSector = there;
        move.targetTransgate = one.gateNextTo({})->id;
        if (moves) REQUIRE(captain.ask(move));
        // The sector changes both when the fleet docks and when it leaves through a gate. The next
        // check tells them apart: only a docked fleet has an empty one.
        captain.play([&] { return captain.fleet()->sector != there; });
        CHECK(captain.fleet()->sector.empty());
        CHECK(counter->orders[captain.fleet()->id] == (moves ? 2 : 1));
    }
}

TEST_CASE_FIXTURE(Traveller, "patrol: it flies on, but not while a fleet is on its way to attack it") {
    const std::string fleet = captain->fleet()->id;
    captain->watchSector(captain->fleet()->sector);
    // Sorted by distance from the captain's fleet, so the last entry is the farthest patrol and
    // leaves the longest flight in which it could wrongly set off.
    std::map<double, std::string> patrols;  // by distance
    for (const auto& [id, body] : captain->bodies)
        if (kindOfNPC(body->ownerId) == "Patrol") patrols[distance(place(), body->location())] = id;
    const std::string farthest = patrols.rbegin()->second;
    const auto counter = make<OrderCounter>(*captain);
    captain->order(fleet, OrderEnum::ATTACK, farthest);
    captain->play(1);
    // The patrol is first attacked and then left alone, and must fly on. This shows that it is
    // held only as long as a fleet is coming, and that the zero at the end isn't just a patrol
    // that never moves.
    captain->order(fleet, OrderEnum::HALT);
    captain->play([&] { return counter->orders[farthest] > 0; });
    // Forgets the order that the patrol was just seen to get, so the last check covers only the
    // second approach.
    counter->orders.clear();
    captain->order(fleet, OrderEnum::ATTACK, farthest);
    captain->play([&] { return !captain->fleetBattle(fleet).empty(); });
    CHECK(counter->orders[farthest] == 0);
}

TEST_CASE("wreck: of two fleets that are sent there, none has to fly on when it arrives") {
    constexpr int FLIGHT = 300;  // seconds
    seedChance(1);               // no patrol comes between them
    Traveller one;
    Commander& captain = *one.captain;
    one.launch(1);
    captain.watchSector(captain.fleet()->sector);
    const auto wreck = std::ranges::find_if(
        captain.bodies, [](auto& body) { return body.second->type == SectorEntityTypeEnum::DERELICT; });
    REQUIRE(wreck != captain.bodies.end());
    const auto counter = make<OrderCounter>(captain);
    for (std::size_t i : {0, 1}) captain.order(captain.fleet(i)->id, OrderEnum::SALVAGE, wreck->first);
    captain.play(FLIGHT);
    // One order each: if both were sent to the very same spot, the later one would need a second
    // order to find room.
    for (std::size_t i : {0, 1}) CHECK(counter->orders[captain.fleet(i)->id] == 1);
}

TEST_CASE("defence: it ends, with news, when the base moves to another sector") {
    Traveller one;
    Commander& captain = *one.captain;
    captain.watchSector(captain.fleet()->sector);
    captain.order(captain.fleet()->id, OrderEnum::DEFEND, captain.own->bases[0]->id);
    // Time for the fleet to reach the base, as the defence is entered in its record only by then.
    captain.play(60);
    REQUIRE(captain.fleet()->defendTarget == captain.own->bases[0]->id);
    // Moves the base to the gate nearest to the map's origin. The sector is watched first, so that
    // gateNextTo() finds a gate of the destination.
    auto move = [&](const std::string& sector) {
        captain.watchSector(sector);
        StarbaseMoveStarbaseToTransgateRequest request;
        request.targetSector = sector;
        request.targetTransgate = one.gateNextTo({})->id;
        REQUIRE(captain.ask(request));
        captain.play(2);
    };
    // A move within the sector must not end the defence; only the one to another sector does, and
    // it brings exactly one piece of news.
    move(captain.fleet()->sector);
    CHECK_FALSE(captain.fleet()->defendTarget.empty());
    move(MARCH);
    CHECK(captain.fleet()->defendTarget.empty());
    CHECK(captain.news == std::vector<std::string>{"CodeString.News.Deserted.Title"});
}

TEST_CASE_FIXTURE(Traveller, "defence: the captain is told if the base has moved while the fleet fought on its way") {
    captain->watchSector(captain->fleet()->sector);
    captain->order(captain->fleet()->id, OrderEnum::DEFEND, captain->own->bases[0]->id);
    captain->keepPace();
    // Builds the state by hand in the save: the fleet has lost its defence target, its course is
    // interrupted, and the base is elsewhere. When the fleet resumes, only the course can still
    // tell it what it was to defend.
    shutDown(HOUR, [&](World& world) {
        Account& ida = *world.find(captain->id());
        ida.property->fleets[0]->defendTarget.clear();  // as after a retreat
        world.courses.at(0).state = Course::INTERRUPTED;
        ida.base().sector->id = MARCH;
    });
    captain->play([&] { return captain->news.back() == "CodeString.News.Deserted.Title"; });
}

TEST_CASE("sector: launched fleets appear side by side, each as its largest ship") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    captain->watchSector(captain->own->bases[0]->sector->id);
    constexpr std::size_t FLEETS = 4;
    // All four launches are asked for without a pause, so the later fleets must find room beside
    // those that have only just appeared.
    for (std::size_t i = 0; i < FLEETS; ++i) {
        StarbaseLaunchFleetRequest launch;
        launch.fleets = {captain->fleet(i)->id};
        REQUIRE(captain->ask(launch));
    }
    captain->play(1);
    constexpr double APART = 100;
    for (std::size_t i = 0; i < FLEETS; ++i)
        for (std::size_t j = 0; j < i; ++j) {
            const auto one = captain->bodies.at(captain->fleet(i)->id),
                       other = captain->bodies.at(captain->fleet(j)->id);
            CHECK(distance(one->location(), other->location()) > APART);
        }
    CHECK(captain->bodies.at(captain->fleet(0)->id)->shipPrototype == "VUR_Destroyer1");
}

TEST_CASE("sector: fleets that are sent to one place come to lie side by side") {
    constexpr std::size_t FLEETS = 4;
    constexpr double APART = 100;
    constexpr Point GOAL{5000, 5000};
    for (const char* destination : {"", ABROAD}) {
        CAPTURE(destination);
        Traveller one;
        Commander& captain = *one.captain;
        // An empty destination stands for the sector where the fleets start, so the case covers
        // arrivals by a direct flight as well as through a gate.
        const std::string sector = *destination ? destination : captain.fleet()->sector;
        for (std::size_t i = 0; i < FLEETS; ++i) {
            // Fleet 0 has been launched by the Traveller.
            if (i) one.launch(i);
            one.sendTo(sector, GOAL, i);
        }
        // Close enough to the goal rather than on it, since only one fleet can have the exact
        // place: within 4 * 100 = 400.
        auto rests = [&](std::size_t i) {
            return captain.fleet(i)->sector == sector &&
                   distance(captain.fleet(i)->sectorLocation(), GOAL) <= FLEETS * APART;
        };
        captain.play([&] { return rests(0) && rests(1) && rests(2) && rests(3); });
        for (std::size_t i = 0; i < FLEETS; ++i)
            for (std::size_t j = 0; j < i; ++j)
                CHECK(distance(captain.fleet(i)->sectorLocation(), captain.fleet(j)->sectorLocation()) >= APART);
    }
}

TEST_CASE("sector: a new viewer is told a fleet's exact place, also after several orders") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {captain->fleet()->id};
    REQUIRE(captain->ask(launch));
    captain->play(1);
    // The fleet's place as clients compute it: along its order, from the place in its record.
    auto place = [&] {
        ProxyConnectToSectorRequest connect;
        connect.key = captain->fleet()->sector;
        captain->send(std::move(connect));
        captain->send(SectorRequestBaselineRequest());
        const auto own = captain->player->next<SectorAlwaysVisibleBaselineResponse>();
        const auto near = captain->player->next<SectorBaselineResponse>();
        // The place in a body's record must be where its order begins. Otherwise a client would
        // compute the way from a wrong start.
        for (const auto& order : near->orders) {
            const auto body = std::ranges::find(near->entities, order->entityId, [](auto& one) { return one->id; });
            CHECK((*body)->locationX == order->originLocationX);
        }
        const auto fleet = std::ranges::find(own->entities, captain->fleet()->id, [](auto& one) { return one->id; });
        Point at{(*fleet)->locationX, (*fleet)->locationY};
        for (const auto& order : own->orders) {
            // The share of the way that is done: issued at tick 100, to finish at 200, seen at 150
            // gives 0.5, the middle. The cast keeps the division from being cut to whole numbers.
            const double share = double(near->tick - order->issuedTick) / (order->finishTick - order->issuedTick);
            at = {std::lerp(at.x, order->targetLocationX, share), std::lerp(at.y, order->targetLocationY, share)};
        }
        return at;
    };
    const struct {
        OrderEnum type;
        int x, y;
    } orders[] = {{OrderEnum::MOVE, 1000, 1000}, {OrderEnum::MOVE, 7000, 1000}, {OrderEnum::MOVE, 4000, 7000},
                  {OrderEnum::HALT, 0, 0},       {OrderEnum::MOVE, 1000, 7000}, {OrderEnum::RECALL, 0, 0}};
    for (const auto& [type, x, y] : orders) {
        CAPTURE(type);
        CAPTURE(x);
        // Taken just before and just after the order, with no time played in between. An order may
        // change where the fleet is going but not where it is, so the two must agree to within 1.
        const Point before = place();
        SectorOrderRequest order;
        order.entityId = captain->fleet()->id;
        order.orderType = type;
        order.targetLocationX = x;
        order.targetLocationY = y;
        captain->send(std::move(order));
        const Point after = place();
        CHECK(distance(before, after) < 1);
        // Lets the fleet get under way, so the next order catches it in flight.
        captain->play(3);
    }
}

TEST_CASE("base: it moves beside the chosen neighbour or gate, and fleets still find it") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    const std::string sector = captain->own->bases[0]->sector->id, base = captain->own->bases[0]->id;
    captain->watchSector(sector);
    // The first body of that type other than the captain's own base, which would otherwise be
    // found as its own neighbour.
    auto other = [&](SectorEntityTypeEnum type) {
        return std::ranges::find_if(captain->bodies,
                                    [&](auto& body) { return body.second->type == type && body.first != base; })
            ->second;
    };
    auto way = [&](const SectorEntityData& to) {
        return distance(captain->bodies.at(base)->location(), to.location());
    };
    const auto neighbour = other(SectorEntityTypeEnum::BASE), gate = other(SectorEntityTypeEnum::TRANS_GATE);
    StarbaseMoveStarbaseRequest toNeighbour;
    toNeighbour.targetPlayer = neighbour->ownerId;
    StarbaseMoveStarbaseToTransgateRequest toGate;
    toGate.targetSector = sector;
    toGate.targetTransgate = gate->id;

    // This fleet is in space during both moves, and its recall at the end must lead to the new
    // place.
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {captain->fleet()->id};
    REQUIRE(captain->ask(launch));
    captain->play(1);
    const unsigned palladium = captain->own->players[0]->premium;
    constexpr double NEAR = 1101;
    CHECK(captain->ask(toGate));
    captain->play(1);
    CHECK(way(*gate) < NEAR);
    CHECK(captain->ask(toNeighbour));
    // Read between the two equal requests. The second must be refused and cost nothing, so the
    // amount has to be the same a second later.
    const unsigned left = captain->own->players[0]->premium;
    CHECK_FALSE(captain->ask(toNeighbour));  // a second click
    captain->play(1);
    CHECK(way(*neighbour) < NEAR);
    CHECK(captain->own->players[0]->premium == left);
    // The captain's first bookmark must have moved along with the base.
    CHECK(captain->own->bases[0]->sectorLocationX == captain->own->players[0]->bookmarks->bookmarks.at(0).x);
    CHECK(captain->own->players[0]->premium < palladium);
    StarbaseRecallFleetRequest recall;
    recall.fleet = captain->fleet()->id;
    REQUIRE(captain->ask(recall));
    captain->play([&] { return captain->fleet()->sector.empty(); });
}

TEST_CASE_FIXTURE(Traveller, "sector: a base's level rises with its captain's") {
    // Without experience the captain starts at level 1, whatever the practice account had before.
    shutDown(1, [&](World& world) { world.find(captain->id())->player().xp = 0; });
    // Watches the sector again for each reading, so the level comes from a new answer of the
    // server.
    auto level = [&] {
        captain->watchSector(captain->own->bases[0]->sector->id);
        return captain->bodies.at(captain->own->bases[0]->id)->level;
    };
    CHECK(level() == 1);
    StarbaseRequestAchievementsRequest request;
    captain->player->send(request);
    const auto answer = captain->player->next<StarbaseAchievementsResponse>();
    // The rewards are what raises the captain's level here; all achievements in the answer are
    // claimed.
    for (const auto& reached : answer->achievements) {
        StarbaseClaimAchievementRewardRequest claim;
        claim.achievement = reached->key;
        captain->send(std::move(claim));
    }
    captain->play(1);
    CHECK(level() > 1);
}

TEST_CASE("sector: it shows a captain's new name") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    captain->play(1);
    StarbaseRenamePlayerRequest rename;
    rename.newName = "Iduna";
    REQUIRE(captain->ask(rename));
    captain->play(1);
    // Asks as a newly arrived viewer would, and looks at the list of players that comes with the
    // sector.
    ProxyConnectToSectorRequest connect;
    connect.key = captain->own->bases[0]->sector->id;
    captain->send(std::move(connect));
    captain->send(SectorRequestBaselineRequest());
    // Copies the list, because the answer it belongs to is gone at the end of this statement.
    const auto players = captain->player->next<SectorAlwaysVisibleBaselineResponse>()->players;
    auto known = std::ranges::find(players, captain->id(), [](auto& player) { return player->id; });
    REQUIRE(known != players.end());
    CHECK((*known)->name == "Iduna");
}
