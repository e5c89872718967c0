/*
 * Plays raids against a practice server under a hand-driven clock and checks when raiders come,
 * what the captain is told and what makes them turn back. Home holds the clock, the server and one
 * captain; a case edits the stored world while the server is stopped, signs the captain in again
 * and then plays until a raider shows up among the bodies he sees. Where the kind of raider
 * matters, a FixedChance made before Home settles it. The news is read as a list of titles, in
 * which an empty title stands for a withdrawn item.
 */
#include <doctest/doctest.h>

#include <algorithm>

#include "base/Chance.h"
#include "enum/TypeEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "model/motd/MotDModel.h"
#include "server/World.h"
#include "service/server/incoming/MailResponses.h"
#include "service/server/outgoing/MailRequests.h"
#include "tests/server/Commander.h"

namespace {

constexpr int MINUTE = 60;

struct Home {
    explicit Home(bool beginner = true) {
        practice.options.beginners = beginner;
        practice.start();
        captain->enter("Ada");
    }

    void skipTraining() { captain->send(StarbaseSkipTrainingRequest()); }

    enum Shield { UNPROTECTED, AS_BEFORE };
    // Lets the next raid come after `peace` seconds of play. UNPROTECTED also ends the base's protection.
    void ripen(Shield shield = UNPROTECTED, int peace = 0) {
        captain->keepPace();
        // The world is edited in the callback of stop, and comeBack starts the server on the
        // changed state. Every captain gets the same peace, but only the last one in the list
        // loses the bubble, so ripen has to come before another captain joins the server.
        practice.stop([&](World& world) {
            for (const auto& one : world.captains) one->peace = peace;
            if (shield == UNPROTECTED) world.captains.back()->base().bubbleEnds = 0;
        });
        comeBack();
    }
    void comeBack() {
        practice.start();
        // The empty name with the kept guest ID brings back the same account instead of founding a
        // new one. The sector is watched again afterwards, as raider() and distantGate() search
        // the bodies that the captain sees.
        captain->enter("", captain->player->guestID);
        captain->watchSector(base().sector->id);
    }

    void removeTurrets() {
        captain->keepPace();
        practice.stop([](World& world) {
            std::erase_if(world.captains.back()->property->buildings,
                          [](auto& building) { return classOf(building->type) == TypeEnum::POINT_DEFENSE_PLATFORM; });
        });
        comeBack();
    }

    void leaveAlone(int seconds) {  // lets time pass without the captain
        constexpr int TICKS = 10;
        // A second is ten steps of 100 ms with one turn of the loop after each, so 5 seconds make
        // 50 turns. With 0 seconds the loop doesn't turn at all, and the server can't notice
        // anything.
        for (int tick = 0; tick < seconds * TICKS; ++tick) {
            clock.advance(1000.0 / TICKS);
            Loop::turn();
        }
    }

    BaseData& base() const { return *captain->own->bases[0]; }
    // Both are times in milliseconds, so the 0 that ripen writes lies in the past and means no
    // protection.
    bool isProtected() const { return base().bubbleEnds > Clock::epoch(); }
    // A raider is known by ".raid" within its id. The first match is returned, or an empty string
    // if none is in sight. The witness is a parameter because a case may need to look through
    // another captain's eyes.
    static std::string raider(const Commander& witness) {
        for (const auto& [id, body] : witness.bodies)
            if (id.find(".raid") != id.npos) return id;
        return "";
    }
    std::string distantGate() const {  // where the base doesn't stand already
        constexpr double NEAR = 1101;
        for (const auto& [id, body] : captain->bodies)
            if (body->type == SectorEntityTypeEnum::TRANS_GATE &&
                distance(body->location(), base().sectorLocation()) > NEAR)
                return id;
        return "";
    }
    // The wait looks at captain->fleet(), so the id passed must be that of this fleet. The gate is
    // searched among the bodies of the sector that the fleet is in after the launch, hence the
    // change of the watched sector before the search.
    void send(const std::string& fleet, const std::string& sector) {  // through a gate, and waits until it is there
        StarbaseLaunchFleetRequest launch;
        launch.fleets = {fleet};
        REQUIRE(captain->ask(launch));
        captain->play(1);
        captain->watchSector(captain->fleet()->sector);
        auto gate = std::ranges::find(captain->bodies, SectorEntityTypeEnum::TRANS_GATE,
                                      [](auto& body) { return body.second->type; });
        captain->order(fleet, OrderEnum::TRANS_GATE_TRAVEL, gate->first, sector);
        captain->play([&] { return captain->fleet()->sector == sector; });
    }
    std::string awaitRaider() {
        captain->play([this] { return !raider(*captain).empty(); });
        return raider(*captain);
    }

    // The order of these members matters: the captain is built from the server and the clock, so
    // both must be declared before him, and they outlive him. All three exist when the
    // constructor's body starts the server.
    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<Commander> captain = make<Commander>(practice, clock);
};

// The news that the captain's client shows. A client that comes back after an outage goes on with it.
struct Reader : Object {
    explicit Reader(Commander& captain) { captain.onMessage.add(on<&Reader::hear>(this)); }
    void hear(IResponse& message) {
        // Other kinds of messages make the cast give null and are ignored.
        if (auto* news = dynamic_cast<StarbaseMotdListResponse*>(&message)) client.addMessages(*news);
    }
    bool shows(const std::string& title) const { return std::ranges::count(client.motd(), title, &MotDVO::title) > 0; }
    MotDModel client;
};

}  // namespace

TEST_CASE("raids: an unprotected base is attacked after a warning, and holds out if a fleet defends it") {
    for (const bool defends : {true, false}) {
        CAPTURE(defends);
        FixedChance chance({}, defends ? 0 : 0.9);  // 0: a patrol comes, 0.9: a neighbour
        Home home(defends);                         // a grown base has enough to lose
        Commander& captain = *home.captain;
        home.skipTraining();
        if (!defends) home.removeTurrets();  // which could hold the base alone
        home.ripen();
        const double signedIn = Clock::epoch();
        const std::string raider = home.awaitRaider();
        const double seen = Clock::epoch();
        // The clock counts milliseconds, so the bound is 14 * 60 * 1000 = 840,000. Even with a
        // peace of 0 the raiders need this much play after the sign-in before they are seen.
        CHECK(seen - signedIn > 14 * MINUTE * 1000);
        const char* warning = defends ? "CodeString.News.Patrol.Title" : "CodeString.News.Enemy.Title";
        CHECK(captain.news == std::vector<std::string>{warning});
        if (defends) captain.order(captain.fleet()->id, OrderEnum::DEFEND, home.base().id);
        captain.play([&] { return !captain.baseBattle.empty(); });
        CHECK(Clock::epoch() - seen > MINUTE * 1000);
        captain.play(2);
        CHECK(captain.news == std::vector<std::string>{""});  // the warning is withdrawn
        // The battle under way is written out first, because comeBack starts the server anew and
        // can go on just with what was saved.
        home.practice.server->save();
        home.comeBack();  // the raid must go on
        CHECK_FALSE(captain.baseBattle.empty());
        // Comparing with != covers both rounds: with a defender the fleet has a battle, so empty()
        // is false and differs from true; without one it is true and differs from false. The
        // checks of loot and protection below work in the same way.
        CHECK(captain.fleetBattle(captain.fleet()->id).empty() != defends);
        captain.watchBattle(captain.baseBattle);
        captain.play([&] { return captain.end != nullptr; });
        captain.play(1);
        CHECK((captain.end->loot.credits < 0) != defends);
        CHECK(home.isProtected() != defends);  // only a lost base gets protection
        captain.play([&] { return !captain.bodies.contains(raider); });
        captain.play(1);
        CHECK(Home::raider(captain).empty());
        CHECK(captain.front.empty());
        const std::vector<std::string> over{"CodeString.News.Over.Title"};
        CHECK(captain.news != over);  // the report has told the end
        // The rest needs further raids, and the base that was lost is under protection now, which
        // keeps them away.
        if (!defends) continue;
        // This time the fleet meets the raiders on their way, so the fight must be the fleet's
        // alone and the base must stay out of it.
        captain.order(captain.fleet()->id, OrderEnum::ATTACK, home.awaitRaider());
        captain.play([&] { return !captain.fleetBattles.empty(); });
        CHECK(captain.baseBattle.empty());
        captain.watchBattle(captain.fleetBattle(captain.fleet()->id));
        captain.lead();
        captain.play(2);
        CHECK(captain.news == over);  // in place of the warning
        home.awaitRaider();
        captain.play([&] { return captain.news == std::vector<std::string>{""}; });  // withdrawn, as others have come
    }
}

TEST_CASE("raids: a fleet in space can join the defence of its base, also if it was sent to stop the raiders") {
    const struct {
        double chance;  // 0: a patrol comes, 0.9: a neighbour
        OrderEnum order;
    } CASES[] = {{0, OrderEnum::ATTACK}, {0, OrderEnum::TACKLE}, {0.9, OrderEnum::TACKLE}};
    for (const auto& [comes, order] : CASES) {
        CAPTURE(comes);
        CAPTURE(order);
        FixedChance chance({}, comes);
        Home home(comes == 0);
        Commander& captain = *home.captain;
        home.skipTraining();
        StarbaseLaunchFleetRequest launch;
        launch.fleets = {captain.fleet()->id};
        captain.ask(launch);
        // The fleet was launched before the restart, so it is in space when the raiders arrive and
        // takes no part in the battle at first.
        home.ripen();
        const std::string raider = home.awaitRaider();
        captain.play([&] { return !captain.baseBattle.empty(); });
        captain.play(1);
        CHECK(captain.invitations == std::vector{captain.baseBattle});
        // The order names the raider, not the base or the battle. As the raider is already
        // fighting, carrying it out has to put the fleet into the base's battle, which the equal
        // battle ids prove.
        captain.order(captain.fleet()->id, order, raider);
        captain.play([&] { return captain.fleetBattle(captain.fleet()->id) == captain.baseBattle; });
    }
}

TEST_CASE(
    "raids: training and protection prevent them, and raiders turn back if the captain leaves or buys protection") {
    for (const bool beginner : {true, false}) {
        CAPTURE(beginner);
        Home home(beginner);  // a grown captain begins under protection
        CHECK(home.isProtected() != beginner);
        // The peace is 0 in both rounds, so just the unfinished training or the running protection
        // can hold the raiders back. The 20 minutes played exceed the time after which they come
        // to an unprotected base.
        home.ripen(Home::AS_BEFORE);
        home.captain->play(20 * MINUTE);
        CHECK(Home::raider(*home.captain).empty());
    }

    for (const bool buysProtection : {true, false}) {
        CAPTURE(buysProtection);
        Home home;
        home.skipTraining();
        home.ripen();
        // The neighbour is the witness, since in one round the captain has no connection with
        // which to see the raiders leave. He joins after ripen, which takes the last captain in
        // the world for its own.
        auto neighbour = make<Commander>(home.practice, home.clock);
        neighbour->enter("Bo");
        neighbour->watchSector(home.base().sector->id);
        const std::string raider = home.awaitRaider();
        neighbour->keepPace();
        CHECK(Home::raider(*neighbour) == raider);
        StarbaseBuyStoreItemRequest protection;
        protection.buffPrototype = "Bubble_1d";
        protection.expectedCost.hardCurrencyCost = 1;
        if (buysProtection)
            REQUIRE(home.captain->ask(protection));
        else
            home.captain->player = nullptr;
        neighbour->play([&] {
            CHECK(neighbour->front.empty());
            return !neighbour->bodies.contains(raider);
        });
    }
}

TEST_CASE("raids: after an outage the client shows the warning as long as the raiders come") {
    FixedChance chance({}, 0);  // a patrol comes
    constexpr const char* WARNING = "CodeString.News.Patrol.Title";
    constexpr int UNNOTICED = 0, NOTICED = 5, LONG = 60;
    for (const int seconds : {UNNOTICED, NOTICED, LONG}) {  // the raiders turn back as soon as the captain is absent
        for (const bool isNewClient : {false, true}) {
            CAPTURE(seconds);
            CAPTURE(isNewClient);
            Home home;
            Commander& captain = *home.captain;
            auto reader = make<Reader>(captain);
            home.skipTraining();
            home.ripen();
            const std::string raider = home.awaitRaider(), guest = captain.player->guestID;
            CHECK(reader->shows(WARNING));
            // The second outage checks that the news sent after the first one leaves the client in
            // a state from which it can recover again.
            for (int outage = 1; outage <= 2; ++outage) {
                captain.player = nullptr;
                home.leaveAlone(seconds);
                // The new client must listen before the sign-in, or it would miss the news that
                // comes with it. The old one still holds what it showed before the outage, so
                // there the server has to take the warning back.
                if (isNewClient) reader = make<Reader>(captain);
                captain.enter("", guest);
                captain.play(2);
                // After 0 seconds the loop hasn't turned, the raiders still come and the warning
                // must stay. After 5 or 60 seconds they have turned back, so it must be gone,
                // without an empty item in its place.
                CHECK(reader->shows(WARNING) == (seconds == UNNOTICED));
                CHECK_FALSE(reader->shows(""));
            }
            StarbaseBuyStoreItemRequest protection;
            protection.buffPrototype = "Bubble_1d";
            protection.expectedCost.hardCurrencyCost = 1;
            REQUIRE(captain.ask(protection));
            captain.play(2);
            CHECK_FALSE(reader->shows(WARNING));
            // The sign-ins above used enter without watching a sector, so the sector is watched
            // here before the raider's departure is awaited.
            captain.watchSector(home.base().sector->id);
            captain.play([&] { return !captain.bodies.contains(raider); });
            captain.play(2);
            CHECK_FALSE(reader->shows("CodeString.News.Over.Title"));
            CHECK_FALSE(reader->shows(""));
        }
    }
}

TEST_CASE("raids: none begins while the game is open without its player, and one under way turns back") {
    Home home;
    Commander& captain = *home.captain;
    home.skipTraining();
    // The peace is 20 minutes, and the idle stretch that follows is five times as long. Time that
    // passes while the captain is idle therefore must not lead to a raid.
    home.ripen(Home::UNPROTECTED, 20 * MINUTE);
    captain.idle = true;
    captain.play(100 * MINUTE);
    CHECK(Home::raider(captain).empty());

    captain.idle = false;
    // Five minutes of play are then enough for a raid to come, although the captain is idle again
    // when it shows up.
    captain.play(5 * MINUTE);
    captain.idle = true;
    const std::string raider = home.awaitRaider();
    home.clock.sleep(15 * MINUTE * 1000.0);
    captain.play([&] { return !captain.bodies.contains(raider); });
    CHECK(captain.baseBattle.empty());
}

TEST_CASE("raids: a patrol comes if the level rule lets the captain attack none of his neighbours") {
    FixedChance chance({}, 0.9);  // 0.9: a neighbour comes, if one may
    Home home;
    home.skipTraining();
    home.ripen();
    home.awaitRaider();
    // The same 0.9 brings a neighbour to the grown base in the first case. Here the captain is a
    // beginner, and the title shows that the draw fell back to a patrol.
    CHECK(home.captain->news == std::vector<std::string>{"CodeString.News.Patrol.Title"});
}

TEST_CASE("raids: turrets don't bring stronger raiders, and a fleet that is away brings weaker ones") {
    enum Case { ARMED, DISARMED, AWAY };  // AWAY: without turrets, too
    int levels[3];
    for (const Case one : {ARMED, DISARMED, AWAY}) {
        FixedChance chance({}, 0);  // a patrol comes
        Home home(false);
        Commander& captain = *home.captain;
        const std::string fleet = captain.fleet()->id;
        captain.keepPace();
        home.practice.stop([&](World& world) {
            // Ships outside the one fleet are put out of action, so that the fleet's absence in
            // the AWAY round really takes away the base's strength.
            for (const auto& ship : world.captains.back()->property->ships)
                if (ship->fleetOwner != fleet) ship->currentHealth = 0;
        });
        home.comeBack();
        if (one != ARMED) home.removeTurrets();
        // The journey takes play time, so the raid is made ripe afterwards; the fleet is then
        // already away when the raiders are chosen.
        if (one == AWAY) home.send(fleet, "sector.5");
        home.ripen();
        levels[one] = int(captain.bodies[home.awaitRaider()]->level);
    }
    CHECK(levels[ARMED] == levels[DISARMED]);
    CHECK(levels[AWAY] > 1);
    // AWAY also lacks the turrets, but the equality above shows that they don't matter, so the
    // difference comes from the fleet.
    CHECK(levels[AWAY] < levels[ARMED]);
}

TEST_CASE("raids: raiders don't arrive sooner if the machine sleeps meanwhile") {
    Home home;
    home.skipTraining();
    home.ripen();
    home.awaitRaider();
    // Eight hours of sleep are far longer than the raiders' flight, yet a minute later they must
    // not have arrived.
    home.clock.sleep(8 * 60 * MINUTE * 1000.0);
    home.captain->play(MINUTE);
    CHECK(home.captain->baseBattle.empty());
    home.captain->play([&] { return !home.captain->baseBattle.empty(); });
}

TEST_CASE("raids: raiders follow a base that moves within its sector, at any tick") {
    constexpr int TICKS = 10, MOVES = 3;  // the captain can pay for so many
    // The inner loop advances tick, so each Home serves up to three moves: ticks 0 to 2, 3 to 5, 6
    // to 8, and 9 alone.
    for (int tick = 0; tick < TICKS;) {
        Home home(false);
        home.ripen();
        const std::string raider = home.awaitRaider();
        for (int i = 0; i < MOVES && tick < TICKS; ++i, ++tick) {
            CAPTURE(tick);
            StarbaseMoveStarbaseToTransgateRequest move;
            move.targetSector = home.base().sector->id;
            move.targetTransgate = home.distantGate();
            // The first move of a Home waits for as many steps of 100 ms as tick says, the later
            // ones for one more. At tick 3 that is three steps in a new Home, at tick 4 one
            // further step, since the two seconds played in between are whole ones.
            for (int passed = 0; passed < (i ? 1 : tick); ++passed) {
                home.clock.advance(1000.0 / TICKS);
                Loop::turn();
            }
            REQUIRE(home.captain->ask(move));
            home.captain->play(2);
            CHECK(home.captain->bodies.contains(raider));
        }
    }
}

TEST_CASE("raids: after an attack on a neighbour's base a letter and a raid follow") {
    constexpr const char *THERE = "sector.5", *NEIGHBOUR = "1007.base1";  // as strong as the captain
    Home home(false);
    Commander& captain = *home.captain;
    const std::string fleet = captain.fleet()->id;
    home.send(fleet, THERE);
    captain.watchSector(THERE);
    REQUIRE(captain.bodies.contains(NEIGHBOUR));
    captain.order(fleet, OrderEnum::ATTACK, NEIGHBOUR);
    captain.play([&] { return !captain.fleetBattle(fleet).empty(); });

    home.practice.server->save();
    home.comeBack();
    const std::string raider = home.awaitRaider();
    const std::string enemy = captain.bodies[raider]->ownerId;
    captain.send(MailRequestInboxRequest());
    const auto letter = captain.player->next<MailInboxResponse>()->mailData.front();
    // A base's id is its owner's id with ".base1". If the raider belongs to "1007", the attacked
    // neighbour comes himself and writes about his own base; any other owner writes on behalf of
    // one of his people. Chance isn't fixed here, so either may happen.
    CHECK(letter->subject == (NEIGHBOUR == enemy + ".base1" ? "About my base" : "You attacked one of ours"));
}
