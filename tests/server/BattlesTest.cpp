/*
 * Fights battles on a practice server through scripted clients and compares what those clients,
 * the saved world and the stored recording tell of them. Front ties a hand-driven clock, a server
 * and one captain together; a typical test launches the fleets, seeks a patrol, lets time run
 * until a condition holds and then checks. A restart drops the captain's session, so the captain
 * enters again with the guest ID and has to watch the sector or battle anew. The helpers above the
 * tests reduce a battle to bytes, health or a position, so that two views of it, or one view
 * before and after a restart, can be compared.
 */
#include <doctest/doctest.h>

#include <cmath>

#include "base/Inflate.h"
#include "enum/FactionEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "model/fleet/ShipVO.h"
#include "model/prototype/PrototypeModel.h"
#include "server/battle/Archive.h"
#include "server/battle/Crews.h"
#include "service/server/EightTrack.h"
#include "service/server/outgoing/BattleRequests.h"
#include "tests/server/Commander.h"

using namespace std::chrono_literals;

namespace {

struct Front {
    static constexpr std::size_t HELP = 3;  // index of a second fleet

    // The option must be set before the server is started, hence the extra start for beginners.
    // The guest ID is kept because a later entry passes it with an empty name to get the same
    // captain back.
    explicit Front(bool beginner = false) {
        practice.options.beginners = beginner;
        if (beginner) practice.start();
        captain->enter("Ada");
        guestID = captain->player->guestID;
    }

    // Sends the first fleet against the weakest patrol in its sector, until they fight.
    void attackPatrol() {
        // Launches both fleets, though only the first is ordered to attack. The second waits in
        // space until a test calls it in.
        launch();
        seekPatrol();
    }
    // Expects the first fleet to be in space already, and at least one fitting body in its sector,
    // since the order goes to whatever id was found. With patrols of levels 5, 9 and 12 and a
    // level of 8, the one of level 9 is chosen. It returns once the battle exists and the captain
    // watches it, possibly still in the countdown.
    void seekPatrol(double level = 1, bool ofMission = false) {  // level: the lowest that will do
        captain->watchSector(captain->fleet()->sector);
        std::string weakest;
        for (auto& [id, body] : captain->bodies) {
            // The mission flag has to match exactly, so a plain search passes over the marked
            // enemy of a mission, and a mission search passes over plain patrols.
            const bool fits = body->type == SectorEntityTypeEnum::FLEET && kindOfNPC(body->ownerId) == "Patrol" &&
                              body->mission == ofMission && body->level >= level;
            // The test for an empty id comes first, so the lookup runs only when there is a
            // candidate. The strict comparison keeps the first of several equal ones.
            if (fits && (weakest.empty() || body->level < captain->bodies[weakest]->level)) weakest = id;
        }
        patrol = weakest;
        captain->order(captain->fleet()->id, OrderEnum::ATTACK, weakest);
        // The battle has no key to watch before the server reports it, so the wait has to come
        // before watchBattle.
        captain->play([&] { return !captain->fleetBattle(captain->fleet()->id).empty(); });
        captain->watchBattle(captain->fleetBattle(captain->fleet()->id));
    }
    void launch() {
        StarbaseLaunchFleetRequest launch;
        launch.fleets = {captain->fleet()->id, captain->fleet(HELP)->id};
        REQUIRE(captain->ask(launch));
    }
    // The save has to come before the start, or what happened since the last save would be missing
    // from the new server's world. Nothing is watched afterwards: callers watch their sector or
    // battle again.
    void restart() {
        practice.server->save();
        practice.start();
        captain->enter("", guestID);
    }
    // Callers read the tick or send further orders right after this, so the client first catches
    // up with the server.
    void pause(bool pause) {
        BattlePauseRequest request;
        request.pause = pause;
        captain->send(std::move(request));
        captain->keepPace();
    }
    // Counts only the captain's own units in the watched battle, and the index must be below their
    // number. Tests keep the id rather than the index, as destroyed ships drop out of the battle.
    std::shared_ptr<BattleEntityData> ship(std::size_t index = 0) { return captain->unitsOf(captain->id())[index]; }
    // Doesn't wait and gets no answer, even when the order is for a foreign ship or a place off
    // the battlefield. Whether it was obeyed shows only in the later location of the ship.
    void move(const std::string& ship, int x, int y) {
        BattleMoveOrderRequest order;
        order.entityID = ship;
        order.targetX = x;
        order.targetY = y;
        captain->send(std::move(order));
    }

    // The order of these members matters: they are built from top to bottom, and the captain is
    // built from the server and the clock. They are destroyed in reverse, so the captain goes
    // first.
    ManualClock clock;
    PracticeServer practice;
    std::string guestID;
    // Set by seekPatrol. Ordering the second fleet against the same id makes it join the battle
    // that is already going on.
    std::string patrol;
    std::shared_ptr<Commander> captain = make<Commander>(practice, clock);
};

// What a client knows of the units that still fight. Destroyed ones are left out: only clients that come later are sent
// these.
std::map<std::string, std::vector<std::uint8_t>> stateOf(const BattleData& battle) {
    // Keyed by id, so two clients compare equal even if they hold their units in different orders.
    std::map<std::string, std::vector<std::uint8_t>> state;
    for (const auto& entity : battle.entities) {
        BinaryInputStream bytes;
        // Despite the name of the stream type, the entity writes its fields into it here. The
        // resulting bytes cover whatever fields() handles, so a field added there is compared too.
        Fields out = Fields::writing(bytes);
        entity->fields(out);
        state[entity->id] = bytes.bytes;
    }
    return state;
}

// A unit that is gone has no entry. Reading it with [] from the result yields 0, which the restart
// test uses to count it as fully lost.
std::map<std::string, int> healthOf(const BattleData& battle) {
    std::map<std::string, int> health;
    for (const auto& entity : battle.entities) health[entity->id] = entity->currentHealth;
    return health;
}

// Each unit adds its share of the mean: two units at x 100 and 300 give 50 + 150 = 200. Without
// units the loop doesn't run, so nothing is divided by zero.
Point placeOf(const BattleData& battle) {  // the middle of its units
    Point sum;
    for (const auto& entity : battle.entities) {
        sum.x += entity->location.x / double(battle.entities.size());
        sum.y += entity->location.y / double(battle.entities.size());
    }
    return sum;
}

// The health of each unit in the first state of a battle that the captain is sent.
struct FirstLook : Object {
    // Has to be made before the battle is watched, or the first state would go by unheard. It
    // refers to the captain, who must outlive it.
    explicit FirstLook(Commander& captain) : _captain(captain) { captain.onMessage.add(on<&FirstLook::look>(this)); }
    void look(IResponse&) {
        // Being filled closes the gate: later messages carry further damage and mustn't replace
        // the first state.
        if (health.empty() && _captain.battle.hasBeenBaselined) health = healthOf(_captain.battle);
    }
    std::map<std::string, int> health;

private:
    Commander& _captain;
};

// Plays a recording as the client does.
struct Player : Object {
    // Fetches the recording from the server, unpacks it and plays it to its end within the
    // constructor, so tests can read battle and end at once.
    explicit Player(PracticeServer& practice, const std::string& key) {
        const LoginAnswer file = askLogin(practice, "/battles?id=" + key + ".battle", {});
        REQUIRE(file.status == 200);
        // The listener is added before the track is given its data, so that no message is played
        // unheard.
        track->onResponse.add(on<&Player::hear>(this));
        track->init(std::make_shared<std::string>(inflateZlib(file.body, 1 << 28)));
        track->onReceive();
    }
    // State messages are applied to battle one after another, in the order of the recording. Other
    // kinds are ignored, and end stays null unless the recording holds the end of the battle.
    void hear(const std::shared_ptr<IResponse>& message) {
        if (auto data = std::dynamic_pointer_cast<BattleDataResponse>(message)) battle.decodeResponse(*data);
        if (auto over = std::dynamic_pointer_cast<BattleHasEndedResponse>(message)) end = over;
    }
    std::shared_ptr<EightTrack> track = make<EightTrack>();
    BattleData battle;
    std::shared_ptr<BattleHasEndedResponse> end;
};

}  // namespace

TEST_CASE("battle: the fleet obeys and wins, and all viewers and the recording show the same") {
    constexpr double LEVEL = 8;  // the weakest patrol may fall before the second fleet comes
    Front front;
    front.launch();
    front.seekPatrol(LEVEL);
    Commander& captain = *front.captain;
    const std::string key = captain.fleetBattle(captain.fleet()->id);
    CHECK(captain.battle.battleState == BattleData::COUNTDOWN);
    // Counted before any unit falls and before the second fleet joins. The captain's score must
    // later rise to exactly this number.
    const std::size_t enemies = captain.battle.entities.size() - captain.unitsOf(captain.id()).size();
    captain.play([&] { return captain.battle.battleState == BattleData::RUNNING; });

    // Orders only work for the captain's own ships, and for places on the battlefield.
    const std::string first = front.ship(0)->id, second = front.ship(1)->id;
    const std::string enemy = captain.enemy();
    // Orders carry whole numbers, so the target is truncated to let the arrival be compared
    // exactly: a ship at (1234.7, 980.2) is sent to (1134, 930).
    const Point near{std::trunc(front.ship(0)->location.x) - 100, std::trunc(front.ship(0)->location.y) - 50};
    front.move(first, int(near.x), int(near.y));
    front.move(second, 5001, 2000);
    front.move(enemy, 1, 1);
    // Waiting for the one valid order to be fulfilled also gives the other two time to show an
    // effect, if they had been accepted.
    captain.play([&] { return captain.battle.entities.find(first)->location == near; });
    CHECK(captain.battle.entities.find(second)->location.x < 3000);
    CHECK(captain.battle.entities.find(enemy)->location.x > 1000);

    auto guest = make<Commander>(front.practice, front.clock);
    guest->enter("Bo");
    // A newcomer is told of battles in progress without taking part in them.
    CHECK(guest->front == std::vector{key});
    guest->watchBattle(key);
    const std::string help = captain.fleet(Front::HELP)->id;
    const std::size_t ships = captain.unitsOf(captain.id()).size();
    // The pause holds the battle while the second fleet is on its way, so it can't be over before
    // the fleet arrives. The unchanged tick below proves that it held.
    front.pause(true);
    const int tick = captain.battle.tick;
    captain.order(help, OrderEnum::ATTACK, front.patrol);
    captain.play([&] { return captain.fleetBattle(help) == key; });
    CHECK(captain.battle.tick == tick);
    auto latecomer = make<Commander>(front.practice, front.clock);
    latecomer->enter("Cy");
    // This client starts watching after both fleets have come, so it gets the battle so far as one
    // state, where the captain got it piece by piece. Both must end up equal.
    latecomer->watchBattle(key);
    front.pause(false);
    captain.play(1);
    CHECK(captain.unitsOf(captain.id()).size() > ships);
    captain.attack(captain.enemy());
    captain.play([&] { return captain.end != nullptr; });
    CHECK(captain.end->victors == std::vector{captain.id()});
    // Only the captain's client was driven to the end, so the other two have to catch up before
    // their views are compared.
    latecomer->keepPace();
    CHECK(stateOf(latecomer->battle) == stateOf(captain.battle));
    guest->keepPace();
    CHECK(guest->end != nullptr);
    CHECK(guest->front.empty());
    CHECK(stateOf(guest->battle) == stateOf(captain.battle));
    Player recording(front.practice, key);
    CHECK(stateOf(recording.battle) == stateOf(captain.battle));
    CHECK(recording.end->victors == captain.end->victors);
    CHECK(recording.end->tick > recording.battle.tick);

    // What the captain has gained.
    CHECK(captain.fleetBattle(captain.fleet()->id).empty());
    CHECK(captain.fleet()->currentCargo > 0);
    for (auto& ship : captain.own->ships) {
        // Ships that were destroyed or didn't fight aren't found and are skipped. The fleet's
        // record holds health as a fraction: 150 of 200 in battle must be saved as about 0.75.
        auto fought = captain.battle.entities.find(ship->id);
        if (fought)
            CHECK(ship->currentHealth ==
                  doctest::Approx(double(fought->currentHealth) / fought->maxHealth).epsilon(0.01));
    }
    auto log = Value::parse(askLogin(front.practice, "/battles?p=" + captain.id(), {}).body).list();
    REQUIRE(!log.empty());
    CHECK(log[0]["_id"].text() == key);
    CHECK(bool(log[0]["hasReplay"]));

    // Cleared first, so that an offer found after the restart must have been sent by the new
    // server.
    captain.offer = nullptr;
    front.restart();  // the offer outlives the server
    REQUIRE(captain.offer);
    const unsigned palladium = captain.own->players[0]->premium;
    StarbaseRerollBlueprintChanceRequest scan;
    scan.battleKey = key;
    // The scan is accepted only if the offer holds no blueprint yet, and then it costs premium
    // currency. In either case the second request must fail: the scan is used up, or there was
    // nothing to scan for.
    CHECK(captain.ask(scan) == captain.offer->blueprintPrototype.empty());
    if (captain.offer->blueprintPrototype.empty()) CHECK(captain.own->players[0]->premium < palladium);
    StarbaseRerollBlueprintChanceRequest again;
    again.battleKey = key;
    CHECK(!captain.ask(again));

    CHECK(captain.score("KillsNPC") == enemies);
    // The enemies were a patrol, so points are due for battles against the computer and none for
    // battles against players.
    CHECK(captain.own->players[0]->commendationPointsPVE > 0);
    CHECK(captain.own->players[0]->commendationPointsPVP == 0);

    front.practice.server->save();
    front.practice.start();
    captain.enter("", front.guestID);
    CHECK(captain.news.front() == "CodeString.News.Welcome.Title");  // no news of missed battles
}

TEST_CASE("pause: a spectator who leaves neither begins nor ends it") {
    for (const bool isTraining : {true, false}) {
        CAPTURE(isTraining);
        Front front(isTraining);
        Commander& captain = *front.captain;
        if (isTraining)
            captain.finishIntro();
        else
            front.attackPatrol();
        captain.play([&] { return !captain.fleetBattle(captain.fleet()->id).empty(); });
        const std::string key = captain.fleetBattle(captain.fleet()->id);
        captain.watchBattle(key);
        captain.play([&] { return captain.battle.battleState == BattleData::RUNNING; });
        // Each case puts the battle into the state that the guest mustn't change: running in
        // training, paused against a patrol.
        front.pause(!isTraining);
        auto guest = make<Commander>(front.practice, front.clock);
        guest->enter("Bo");
        guest->watchBattle(key);
        // An empty key stops watching.
        guest->watchBattle("");
        guest->keepPace();
        captain.keepPace();
        const int tick = captain.battle.tick;
        captain.play(2);
        // In training the tick must have moved on, against the patrol it must stand still.
        CHECK((captain.battle.tick > tick) == isTraining);
    }
}

TEST_CASE("loot: the cargo of a destroyed fleet is lost, even if its captain's other fleet wins") {
    constexpr double CARGO = 300;
    Front front;
    Commander& captain = *front.captain;
    const std::string first = captain.fleet()->id, help = captain.fleet(Front::HELP)->id;
    // The world is edited while the server is down, and the next start takes up the change.
    front.practice.stop([&](World& world) {
        const auto& property = world.findByName("Ada")->property;
        byID(property->fleets, first)->currentCargo = CARGO;
        for (const auto& ship : property->ships) {
            if (ship->fleetOwner != first) continue;
            ship->currentHealth = 0.01;
            // The first fleet keeps just its ship at position 0, with a hundredth of its health,
            // so that it is sure to fall early.
            if (ship->positionIndex > 0) ship->fleetOwner.clear();
        }
    });
    front.practice.start();
    captain.enter("", front.guestID);
    front.launch();
    // Half the level of the second fleet, so that this fleet can win alone: at level 20 it looks
    // for patrols from level 10 up.
    front.seekPatrol(captain.fleet(Front::HELP)->level / 2.0);
    // Without the pause the crippled ship could be destroyed, and the battle over, before the
    // second fleet arrives.
    front.pause(true);
    captain.order(help, OrderEnum::ATTACK, front.patrol);
    captain.play([&] { return captain.fleetBattle(help) == captain.fleetBattle(first); });
    front.pause(false);
    captain.play([&] { return captain.battle.battleState == BattleData::RUNNING; });
    const std::string ship = front.ship()->id;
    const Point enemy = captain.battle.entities.find(captain.enemy())->location;
    // Sends the ship right into the enemy's fire. The wait below also stops if the battle ends
    // first.
    front.move(ship, int(enemy.x), int(enemy.y));
    captain.play([&] { return captain.end || !captain.battle.entities.find(ship); });
    captain.lead();
    REQUIRE(captain.end->victors == std::vector{captain.id()});
    CHECK(captain.end->loot.goods() == captain.fleet(Front::HELP)->currentCargo - CARGO);
}

TEST_CASE("retreat: the announced end of the battle is put off when another fleet joins") {
    Front front;
    front.attackPatrol();
    Commander& captain = *front.captain;
    captain.play([&] { return captain.battle.battleState == BattleData::RUNNING; });
    // The end tick before the retreat. The retreat must bring it forward, and the second fleet
    // must restore exactly this value.
    const int latest = captain.battle.battleEndTick;
    captain.send(BattleRetreatRequest());
    captain.play(1);
    CHECK(captain.battle.battleEndTick < latest);
    // Keeps the shortened battle from running out while the second fleet is under way.
    front.pause(true);
    const std::string help = captain.fleet(Front::HELP)->id;
    captain.order(help, OrderEnum::ATTACK, front.patrol);
    captain.play([&] { return !captain.fleetBattle(help).empty(); });
    front.pause(false);
    captain.play(1);
    CHECK(captain.battle.battleEndTick == latest);
}

TEST_CASE("battle: ships that are sent to one place stop side by side") {
    Front front;
    front.attackPatrol();
    Commander& captain = *front.captain;
    captain.play([&] { return captain.battle.battleState == BattleData::RUNNING; });
    const std::string ships[]{front.ship(0)->id, front.ship(1)->id};
    const Point near{std::trunc(front.ship(0)->location.x) - 100, std::trunc(front.ship(0)->location.y) - 50};
    for (const std::string& ship : ships) front.move(ship, int(near.x), int(near.y));
    captain.play(10);
    const Point one = captain.battle.entities.find(ships[0])->location;
    const Point other = captain.battle.entities.find(ships[1])->location;
    CHECK(one == near);
    // The lower bound rules out ships on top of each other, the upper one a ship that stopped far
    // off or never came. A gap of 50 would pass both.
    CHECK(distance(one, other) > 20);
    CHECK(distance(one, other) < 150);
}

TEST_CASE("battle: clients learn which ships are weakened, and when that ends") {
    constexpr double LEVEL = 11;  // a weaker patrol may fall before any ship has recovered
    Front front;
    Commander& captain = *front.captain;
    front.launch();
    front.seekPatrol(LEVEL);
    enum Ship { WEAKENED, RECOVERED };
    // When a debuff ends, its kind stays listed with no values left. That tells a recovered ship
    // from one that was never hit, which has no entry for it.
    auto hasAny = [&](Ship wanted) {
        for (const auto& entity : captain.battle.entities)
            for (const auto& [kind, debuffs] : entity->debuffs.values)
                if ((debuffs->values.empty() ? RECOVERED : WEAKENED) == wanted) return true;
        return false;
    };
    // The attack order is given again each time, because the previous target may have been
    // destroyed. The wait ends with the battle, so the REQUIRE below decides whether a weakened
    // ship was seen.
    captain.play([&] {
        captain.attack(captain.enemy());
        return captain.end || hasAny(WEAKENED);
    });
    REQUIRE(hasAny(WEAKENED));
    captain.play([&] { return captain.end || hasAny(RECOVERED); });
    CHECK(hasAny(RECOVERED));
}

TEST_CASE("missions: the battle against the marked enemy begins paused, one against a patrol doesn't") {
    for (const bool ofMission : {true, false}) {
        CAPTURE(ofMission);
        Front front(true);
        Commander& captain = *front.captain;
        captain.send(StarbaseSkipTrainingRequest());
        // Skipping the training takes effect on the server, so the mission has to appear before
        // its id can be used.
        captain.play([&] { return captain.own->missions.back()->missionPrototype == "VUR_Ch0_M1"; });
        captain.watchSector(captain.fleet()->sector);
        captain.play(2);  // the enemy isn't there before the mission is accepted
        CHECK(std::ranges::none_of(captain.bodies, [](auto& body) { return body.second->mission; }));
        StarbaseMissionAcceptRequest accept;
        accept.missionPersistence = captain.own->missions.back()->id;
        REQUIRE(captain.ask(accept));
        // Gives the server time to put the marked enemy into the sector once the mission is
        // accepted.
        captain.play(1);
        front.seekPatrol(1, ofMission);
        front.restart();  // the battle still belongs to its mission
        // The map the captain had came from the old server, so the sector is watched again before
        // its bodies are checked.
        captain.watchSector(captain.fleet()->sector);
        CHECK(captain.bodies.at(front.patrol)->mission == ofMission);
        captain.watchBattle(captain.fleetBattle(captain.fleet()->id));
        CHECK(captain.battle.missionPersistence == (ofMission ? accept.missionPersistence : ""));
        captain.play([&] { return captain.battle.battleState == BattleData::RUNNING; });
        const int begun = captain.battle.tick;
        captain.play(10);
        CHECK((captain.battle.tick == begun) == ofMission);
        // Needed only in the mission's case, where the battle would otherwise stand still for
        // good.
        front.pause(false);
        captain.play([&] { return captain.end != nullptr; });
        // The battle may go either way, so the check ties the two facts together: progress is made
        // exactly when the captain is the victor.
        CHECK((captain.own->missions.back()->progress > 0) == (captain.end->victors == std::vector{captain.id()}));
    }
}

TEST_CASE("missions: a defeated patrol doesn't count as the marked commander") {
    Front front;
    Commander& captain = *front.captain;
    // Puts the captain straight into an accepted mission without playing the earlier ones.
    front.practice.stop([&](World& world) {
        MissionData& mission = *world.findByName("Ada")->property->missions.back();
        mission.missionPrototype = "VUR_Ch1_M6";
        mission.accepted = true;
        mission.progress = 0;
    });
    front.practice.start();
    captain.enter("", front.guestID);
    const auto record = PrototypeModel::instance().getMissionPrototye("VUR_Ch1_M6");
    front.launch();
    // The patrol is at least as strong as the marked enemy, so its level can't be the reason why
    // it doesn't count.
    front.seekPatrol(record->getValue("enemyLevel").number());
    captain.lead();
    REQUIRE(captain.end->victors == std::vector{captain.id()});
    CHECK(captain.own->missions.back()->progress == 0);

    captain.watchBattle("");
    // The body of the marked enemy is named after the mission: its id followed by ".0".
    const std::string marked = captain.own->missions.back()->id + ".0";
    captain.watchSector(captain.fleet()->sector);
    captain.order(captain.fleet()->id, OrderEnum::ATTACK, marked);
    captain.play([&] { return !captain.fleetBattle(captain.fleet()->id).empty(); });
    captain.watchBattle(captain.fleetBattle(captain.fleet()->id));
    captain.lead();
    REQUIRE(captain.end->victors == std::vector{captain.id()});
    CHECK(captain.own->missions.back()->progress == 1);
}

TEST_CASE("loot: a victory over an equal patrol brings more than the repair of a destroyed fleet costs") {
    Front front(true);
    Commander& captain = *front.captain;
    captain.send(StarbaseSkipTrainingRequest());
    // The training battle has to be gone before the fleet can be sent against a patrol.
    captain.play([&] { return captain.fleetBattle(captain.fleet()->id).empty(); });
    constexpr double DAMAGED = 0.2;  // else patrols would win every third battle; their wrecks are worth the same
    front.practice.stop([&](World& world) {
        for (const auto& saved : world.bodies) saved->body->data->currentHealthPct = DAMAGED;
    });
    front.practice.start();
    captain.enter("", front.guestID);
    front.seekPatrol(captain.fleet()->level);
    captain.lead();
    REQUIRE(captain.end->victors == std::vector{captain.id()});
    auto worth = [](const Resources& all) { return all.credits + all.goods(); };
    // Adds up the repair of each ship the captain owns, at zero health. Health is set after the
    // import, so the price is that of a wreck, whatever state the ship came home in.
    double repairs = 0;
    for (const auto& data : captain.own->ships) {
        ShipVO ship;
        ship.importData(*data, PrototypeModel::instance().getShipPrototype(data->prototype));
        ship.setCurrentHealth(0);
        repairs += worth(ship.repairCosts());
    }
    CHECK(repairs > 0);
    // With repairs worth 1000, the loot must be worth more than 1500.
    CHECK(worth(captain.end->loot) > 1.5 * repairs);
}

TEST_CASE("tackle: a patrol under way is stopped and attacked") {
    Front front;
    Commander& captain = *front.captain;
    front.launch();
    captain.watchSector(captain.fleet()->sector);
    auto patrol =
        std::ranges::find_if(captain.bodies, [](auto& one) { return kindOfNPC(one.second->ownerId) == "Patrol"; });
    REQUIRE(patrol != captain.bodies.end());
    // Takes the first patrol found, whatever its level, as nobody has to win. The wait below is
    // itself the test: the order counts as fulfilled once a battle begins.
    captain.order(captain.fleet()->id, OrderEnum::TACKLE, patrol->first);
    captain.play([&] { return !captain.fleetBattle(captain.fleet()->id).empty(); });
}

TEST_CASE("battle: it goes on from where it was, after several restarts of the server") {
    constexpr double LEVEL = 8;  // the weakest patrol may fall before the last restart
    Front front;
    front.launch();
    front.seekPatrol(LEVEL);
    Commander& captain = *front.captain;
    const std::string fleet = captain.fleet()->id, key = captain.fleetBattle(fleet);
    const std::size_t enemies = captain.battle.entities.size() - captain.unitsOf(captain.id()).size();
    // Ordered just once, before the first restart, so its journey has to survive the restarts as
    // well.
    captain.order(captain.fleet(Front::HELP)->id, OrderEnum::ATTACK, front.patrol);
    const Point middle = placeOf(captain.battle);
    for (int i = 0; i < 3; ++i) {
        captain.play(i ? 4 : 7);  // first in the countdown
        REQUIRE_FALSE(captain.end);
        const auto before = healthOf(captain.battle);
        const int tick = captain.battle.tick, begins = captain.battle.battleStartTick;
        front.restart();
        CHECK(captain.fleetBattle(fleet) == key);
        // Listens before the battle is watched, because the fight goes on and later states would
        // show more damage than the restart caused.
        const auto after = make<FirstLook>(captain);
        captain.watchBattle(key);
        // The start tick must be the same as before, and the current tick at most 20 further: the
        // battle neither begins anew nor leaps ahead.
        CHECK(captain.battle.battleStartTick == begins);
        CHECK(captain.battle.tick - tick <= 20);
        double all = 0, lost = 0;
        for (const auto& [id, health] : before) {
            INFO(id);
            // Units may not come back healed, with one point of tolerance. A unit missing from the
            // first state reads as 0 here and counts as lost in full.
            CHECK(after->health[id] <= health + 1);
            all += health;
            lost += health - after->health[id];
        }
        // Summed over the units known before the restart: of 5000 points, fewer than 500 may be
        // gone.
        CHECK(lost < 0.1 * all);  // some shots may have hit: the battle goes on before the captain is sent its state
        const Point now = placeOf(captain.battle);
        // Compared with the middle before the first restart, so that units put back in a wrong
        // place would show, also if the error grew with each restart.
        CHECK(distance(now, middle) < 600);
    }
    captain.play([&] { return captain.end != nullptr; });
    REQUIRE(captain.end->victors == std::vector{captain.id()});
    CHECK(captain.fleet()->currentCargo > 0);
    Player recording(front.practice, key);
    // The recording must be whole although three servers in turn took over the battle after the
    // first.
    CHECK(stateOf(recording.battle) == stateOf(captain.battle));
    CHECK(captain.score("KillsNPC") == enemies);  // also those destroyed before a restart
    captain.watchSector(captain.fleet()->sector);
    CHECK_FALSE(captain.bodies.contains(front.patrol));
}

TEST_CASE("battle: it goes on after its captain's client has vanished") {
    Front front;
    front.attackPatrol();
    Commander& captain = *front.captain;
    const std::string key = captain.fleetBattle(captain.fleet()->id);
    captain.player = nullptr;  // the connection ends without a word
    auto guest = make<Commander>(front.practice, front.clock);
    guest->enter("Bo");
    // Time is driven by the guest alone, until no battle is listed any more.
    guest->play([&] { return guest->front.empty(); });
    captain.enter("", front.guestID);
    CHECK(captain.fleetBattle(captain.fleet()->id).empty());
    CHECK(captain.news.front() == "CodeString.News.Won.Title");
    // The second entry shows that the news of the victory is told once and then gives way to the
    // usual welcome.
    captain.enter("", front.guestID);
    CHECK(captain.news.front() == "CodeString.News.Welcome.Title");
    auto log = Value::parse(askLogin(front.practice, "/battles?p=" + captain.id(), {}).body).list();
    CHECK(log[0]["_id"].text() == key);
}

TEST_CASE("remote move: a fleet reaches its place in another sector, also if the server restarts on the way") {
    Front front;
    Commander& captain = *front.captain;
    front.launch();
    captain.watchSector(captain.fleet()->sector);
    SectorOrderRequest order;
    order.entityId = captain.fleet()->id;
    order.orderType = OrderEnum::REMOTE_MOVE;
    order.destinationSector = "sector.8";
    order.targetLocationX = 11000;  // the home sector isn't as wide
    order.targetLocationY = 2000;
    captain.player->send(order);
    // The first restart comes early in the journey, the second after the fleet has entered the
    // other sector, so both legs have to be resumed from the saved world.
    captain.play(5);
    front.restart();
    captain.play([&] { return captain.fleet()->sector == order.destinationSector; });
    captain.play(5);
    front.restart();
    captain.play([&] { return captain.fleet()->sectorLocationX == 11000; });
    CHECK(captain.fleet()->sectorLocationY == 2000);
}

TEST_CASE("siege: a protected base can't be attacked, a retreat loses the battle, and a simulation costs nothing") {
    Front front;
    Commander& captain = *front.captain;
    auto rival = make<Commander>(front.practice, front.clock);
    rival->enter("Bo", "", "Ziriraza", "Lacerta_Male1");
    const auto home = rival->own->bases[0];
    front.launch();
    const std::string fleet = captain.fleet()->id;
    captain.watchSector(captain.fleet()->sector);
    std::string gate;
    // If there are several gates, the last one found is used.
    for (auto& [id, body] : captain.bodies)
        if (body->type == SectorEntityTypeEnum::TRANS_GATE) gate = id;
    captain.order(fleet, OrderEnum::TRANS_GATE_TRAVEL, gate, home->sector->id);
    captain.play([&] { return captain.fleet()->sector == home->sector->id; });

    captain.watchSector(home->sector->id);
    REQUIRE(captain.bodies[home->id]);
    CHECK(captain.bodies[home->id]->bubbled);
    captain.order(fleet, OrderEnum::ATTACK, home->id);
    // Long enough for an attack to have begun if the base could be attacked.
    captain.play(120);
    CHECK(captain.fleetBattle(fleet).empty());

    // Two days, or 172800 seconds, pass. The same order then leads to a battle, as the protection
    // has run out.
    captain.rest(2 * 24 * 3600);
    captain.order(fleet, OrderEnum::ATTACK, home->id);
    captain.play([&] { return !captain.fleetBattle(fleet).empty(); });
    rival->keepPace();
    // The owner learns of the siege without having watched the sector.
    CHECK(rival->baseBattle == captain.fleetBattle(fleet));
    rival->watchBattle(rival->baseBattle);
    captain.watchBattle(captain.fleetBattle(fleet));
    CHECK(captain.battle.isBaseCombat);
    captain.play([&] { return captain.battle.battleState == BattleData::RUNNING; });
    captain.play(5);
    captain.send(BattleRetreatRequest());
    captain.play([&] { return captain.end != nullptr; });
    CHECK(captain.end->victors == std::vector{rival->id()});
    // Retreating loses the battle but not the fleet.
    CHECK(captain.fleet()->currentHealth > 0);
    rival->keepPace();
    CHECK(rival->baseBattle.empty());
    CHECK(stateOf(rival->battle) == stateOf(captain.battle));

    // Noted before the simulation, which is then fought to its end. Neither value may differ
    // afterwards.
    const double health = captain.fleet()->currentHealth;
    const int experience = captain.own->players[0]->xp;
    StarbaseInstancedMissionStartRequest simulation;
    simulation.instancedMissionID = "M9000";
    CHECK(captain.ask(simulation));
    REQUIRE(!captain.simulation.empty());
    captain.watchBattle(captain.simulation);
    CHECK(captain.battle.isInstancedMission);
    CHECK(!captain.unitsOf(captain.id()).empty());
    captain.attack(captain.enemy());
    captain.play([&] { return captain.end != nullptr; });
    CHECK(captain.simulation.empty());
    CHECK(captain.fleet()->currentHealth == health);
    CHECK(captain.own->players[0]->xp == experience);
}

TEST_CASE("simulation: the sector's map doesn't show it, also after a restart") {
    Front front;
    Commander& captain = *front.captain;
    StarbaseInstancedMissionStartRequest simulation;
    simulation.instancedMissionID = "M9000";
    REQUIRE(captain.ask(simulation));
    front.restart();
    captain.watchBattle(captain.simulation);
    // A retreat ends the simulation quickly; who wins doesn't matter here.
    captain.send(BattleRetreatRequest());
    captain.play([&] { return captain.end != nullptr; });
    captain.watchSector(captain.own->bases[0]->sector->id);
    CHECK(captain.invitations.empty());
}

TEST_CASE("battle log: the few battles against captains outlast many against patrols") {
    constexpr std::size_t MOST = 50;
    Front front;
    std::size_t against = 0;
    front.practice.stop([&](World& world) {
        auto& battles = world.findByName("Ada")->battles;
        against = battles.size();  // a grown captain has met neighbours
        // Fills the log up to its limit with newer battles against a patrol, inserted in front, so
        // the earlier ones stay at the end. The key is the size after the insertion: with 3
        // battles there before, the keys run from "4" to "50".
        while (battles.size() < MOST) {
            auto& log = *battles.insert(battles.begin(), make<BattleLogDetailsResponse>());
            log->battleKey = std::to_string(battles.size());
            log->winners = {make<BattleLogPlayerDetailInfo>()};
            log->winners[0]->playerKey = playerOf(FactionEnum::CASTOVAR, "Patrol")->id;
        }
    });
    front.practice.start();
    Commander& captain = *front.captain;
    captain.enter("", front.guestID);
    // With no such battles, the loop at the end would check nothing.
    REQUIRE(against > 0);
    front.attackPatrol();
    captain.play([&] { return captain.end != nullptr; });
    captain.send(BattleLogListRequest());
    const auto battles = captain.player->next<BattleLogListResponse>()->battles;
    REQUIRE(battles.size() == MOST);
    CHECK(battles.front()->battleKey == captain.end->battleKey);
    // The new battle is one too many, so one entry has to go. It must be the oldest of those
    // against patrols, "4", although the battles against captains are older still.
    CHECK(std::ranges::count(battles, "4", &BattleLogSummaryInfo::battleKey) == 0);
    // Looks at the last entries: with 3 earlier battles, these are 49, 48 and 47.
    for (std::size_t i = 1; i <= against; ++i) CHECK(battles[MOST - i]->losers.at(0)->wasBase);
}

TEST_CASE("archive: the oldest recordings that no log needs make room, also after the clock was set back") {
    constexpr int MANY = 205;
    PracticeServer practice;
    const std::filesystem::path folder = practice.folder / "recordings";
    const Archive archive(folder);
    // Both are dated a day back and differ only in that the loop below names one of them as needed
    // by a log.
    for (const char* old : {"old", "logged"}) {
        archive.keep(old, "", {});
        std::filesystem::last_write_time(folder / (old + std::string(".battle")),
                                         std::filesystem::file_time_type::clock::now() - 24h);
    }
    for (int i = 0; i < MANY; ++i) {
        const std::string battle = std::to_string(i);
        // The list names the recordings that must stay: "logged" and the new one itself. The
        // others may be removed to make room.
        archive.keep(battle, "", {"logged", battle});
        REQUIRE(archive.has(battle));
        // Dated a day ahead, as if the clock had been set back since. The next recording then
        // looks older than these and must still be kept.
        std::filesystem::last_write_time(folder / (battle + ".battle"),
                                         std::filesystem::file_time_type::clock::now() + 24h);
    }
    CHECK_FALSE(archive.has("old"));
    CHECK(archive.has("logged"));
    archive.keep("new", "", {});
    archive.keep("newer", "", {});
    // By date "new" is older than those from the loop, yet keeping "newer" mustn't throw it out in
    // their place.
    CHECK(archive.has("new"));
}
