/*
 * Checks that the client ends up in the right place whatever the order of the server's messages
 * and whatever happens on the way. `Client` starts the application's commands against a fake
 * server. Small steps send it messages or bring it into a situation, and `sight()` waits and sums
 * up the outcome as text to compare. `Voyage` adds a server that remembers which battles go on and
 * answers requests as `spend()` lets time pass, or leaves them queued while `silent` is set. The
 * tests build a new client for each run, because places, battles and queued requests carry over
 * from step to step.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <algorithm>
#include <set>

#include "Application.h"
#include "Place.h"
#include "controller/GameController.h"
#include "controller/command/AlertCommands.h"
#include "controller/command/ConnectionCommands.h"
#include "controller/command/StartupCommands.h"
#include "controller/command/TransitionCommands.h"
#include "controller/command/WelcomeBackCommand.h"
#include "enum/FactionEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "event/SectorEvent.h"
#include "event/ToastEvent.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/Transition.h"
#include "model/battle/BattleModel.h"
#include "model/player/CurrentUser.h"
#include "model/sector/SceneModel.h"
#include "presenter/shared/IMissionPresenter.h"
#include "service/server/incoming/BattleResponses.h"
#include "service/server/incoming/ProxyResponses.h"
#include "service/server/incoming/SectorResponses.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/SectorRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/game/Traveller.h"
#include "tests/platform/TestServer.h"
#include "tests/service/server/BattleTeller.h"
#include "ui/alert/AttackAlert.h"
#include "ui/modal/battle/BattleEndView.h"
#include "ui/modal/motd/MessageOfTheDayView.h"
#include "ui/start/TransitionView.h"

namespace {

// A client that changes places by itself, as the server's messages demand.
struct Client : Proxy, Traveller {
    // Logs the player in only as far as the connection: the base's data is applied, but no battle
    // alert has been told yet. A test therefore decides itself which alerts complete the login,
    // and in which order. The commands are mapped before that, so that they hear the events which
    // the login causes.
    Client() {
        auto& events = context.events;
        StateEvent start(StateEvent::STARTUP_COMPLETE);
        StartupCoreCommand{context}.execute(start);
        events.map<TransitionEvent, TransitionCommand>(TransitionEvent::TRANSITION_BEGIN);
        for (const char* type : {StarbaseEvent::ALERT_FLEET_BATTLE, StarbaseEvent::ALERT_STARBASE_BATTLE,
                                 StarbaseEvent::ALERT_INSTANCED_MISSION_BATTLE})
            events.map<StarbaseEvent, StarbaseCommand>(type);
        events.map<StarbaseEvent, WelcomeBackCommand>(StarbaseEvent::WELCOME_BACK);
        events.map<BattleEvent, BattleAlertCommand>(BattleEvent::BATTLE_ENDED);
        for (const char* type : {StateEvent::GAME_STARBASE, StateEvent::GAME_SECTOR, StateEvent::GAME_BATTLE})
            events.map<StateEvent, GameCommand>(type);
        StateEvent loaded(StateEvent::PRELOAD_COMPLETE);
        PreloadCommand{context}.execute(loaded);
        baseline.bases[0]->sector->prototype = "VUR_Home";
        apply();
        connect(context);
    }

    // Waits until the player has arrived, or until the client asks for a battle. Then tells what the player sees.
    std::string sight() {
        // Stays empty until the outcome is known, so it also serves as the sign that the wait may
        // end. The result starts with a battle's key or the name of the state, and details are
        // appended, as in "gameStarbase, asked to fight".
        std::string seen;
        runUntil([&] {
            pass(20);
            // `next` also drops the requests that came before, so the same request isn't reported
            // by a later call. A request with an empty key names no battle and is passed over.
            if (auto battle = next<ProxyConnectToBattleRequest>(); battle && !battle->key.empty()) seen = battle->key;
            // A requested battle ends the wait even under the loading screen, because the client
            // can't arrive there until the test tells the battle's data. Without one, the wait
            // goes on until the screen is gone.
            if (!seen.empty() || shows<TransitionView>()) return !seen.empty();
            seen = application->STATE;
            return true;
        });
        // The details are read later than the place, so that a question or a report which opens
        // after the arrival is still seen.
        pass(600);
        // The width shows whether the sector's own description has been used: the cases expect
        // 12000 after `tellOwn` and 8000 without it.
        if (isInSector()) seen += " " + std::to_string(int(context.get<SceneModel>().bounds().width));
        // The fleets are listed in the order in which the game returns its entities, and the
        // expected texts depend on that order.
        for (const auto& entity : game().allEntities())
            if (entity->has<Attack>() && entity->get<Attack>()->inBattle) seen += ", " + entity->id + " fights";
        if (auto question = context.get<ViewController>().getView<AttackAlert>())
            seen += ", asked to " + question->battleServerAddress;
        if (shows<BattleEndView>()) seen += ", report";
        return seen;
    }
    // Returns as soon as the state is reached, even if the loading screen still covers it.
    // Requests stay in the queue, unlike in `sight()`.
    void await(const char* state) {
        runUntil([&] {
            pass(20);
            return application->STATE == state;
        });
    }
    // True as soon as the view exists, whether or not something else lies over it.
    template <class V>
    bool shows() {
        return context.get<ViewController>().getView<V>() != nullptr;
    }
};

using Step = std::function<void(Client&)>;
using Messages = std::vector<Step>;  // of one server: they keep their order

// An empty name means that no such battle goes on, so `battles("")` reports peace for both the
// base and the fleet. The step copies the names, since it runs long after the arguments are gone.
Step battles(const std::string& base, const std::string& fleet = "") {
    return [=](Client& client) {
        StarbaseBattleAlertResponse alert;
        alert.homeBaseBattle = base;
        alert.fleetBattles["7.base1.fleet0"] = fleet;
        client.tell(alert);
    };
}

// Like `battles`, but for the player's simulation, which the server announces in a message of its
// own. An empty name again means none.
Step simulation(const std::string& battle) {
    return [=](Client& client) {
        StarbaseInstancedMissionAlertResponse alert;
        alert.instancedMissionBattle = battle;
        client.tell(alert);
    };
}

// Makes the least that the sector needs to show a fleet. The id matters most: battles and alerts
// refer to the fleet by it.
std::shared_ptr<SectorEntityData> fleetAt(Point place, const std::string& id, const std::string& owner) {
    auto fleet = make<SectorEntityData>();
    fleet->id = id;
    fleet->ownerId = owner;
    fleet->type = SectorEntityTypeEnum::FLEET;
    fleet->setLocation(place);
    fleet->currentHealthPct = 1;
    fleet->shipPrototype = "VUR_Corvette1";
    fleet->factionPrototype = FactionEnum::VUR;
    return fleet;
}

// The two participants come in different messages, the player's fleet in `tellOwn` and the pirate
// in `tellNear`. The battle may thus be known before one of its fleets, and both must still be
// marked as fighting in the end.
std::shared_ptr<SectorBattleData> skirmish() {
    auto battle = make<SectorBattleData>();
    battle->id = battle->serverIdentifier = "skirmish";
    battle->participantFleets = {"7.base1.fleet0", "pirate"};
    return battle;
}

// This is the message that names the sector and gives its prototype. `tellNear` and `tellNews`
// carry neither.
void tellOwn(Client& client) {
    SectorAlwaysVisibleBaselineResponse own;
    own.sector->id = "heart";
    own.sector->prototype = "CAS_Heart";
    own.entities = {fleetAt({9000, 9000}, "7.base1.fleet0", "7")};
    own.battles = {skirmish()};
    client.tell(own);
}

// Starts the count of ticks at 1000, which `tellNews` continues with 1001.
void tellNear(Client& client) {
    SectorBaselineResponse near;
    near.tick = 1000;
    near.timeStep = 100;
    near.entities = {fleetAt({9100, 9000}, "pirate", "foe")};
    client.tell(near);
}

// Follows `tellNear` by one tick, so the two stay in the same list of messages and are never
// swapped. The new fleet isn't part of the skirmish, so it must not appear among those that fight.
void tellNews(Client& client) {
    SectorUpdateResponse news;
    news.tick = 1001;
    news.timeStep = 100;
    news.entities = {fleetAt({9200, 9000}, "late", "foe")};
    client.tell(news);
}

void tellFight(Client& client) {
    BattleData state;
    state.maxSizeX = state.maxSizeY = 4000;
    state.battleEndTick = 3000;
    client.tell(*BattleTeller().baseline(state));
}

// The key is the one that `inBattle` joins. Another battle's end would need another key.
void tellEnd(Client& client) {
    BattleHasEndedResponse end;
    end.battleKey = "fight";
    client.tell(end);
}

void tellLoss(Client& client) {
    client.tell(ProxyBattleDisconnectedResponse());
}

// The alert completes the login, and `sight()` then waits for the arrival. It also drops the
// requests of the login, so that later steps see only new ones.
void inBase(Client& client) {
    battles("")(client);
    client.sight();
}

void asked(Client& client) {
    inBase(client);
    battles("", "fight")(client);
    CHECK(client.sight() == "gameStarbase, asked to fight");
}

// The fleet's battle is still named in the second alert, so only the siege is new. The client must
// leave the open question and connect to "siege".
void calledAwayFromQuestion(Client& client) {
    asked(client);
    battles("siege", "fight")(client);
    CHECK(client.sight() == "siege");
}

// Stops before the sector has told anything, so the messages of the case fall into the time of
// entering.
void onTheWayToSector(Client& client) {
    inBase(client);
    client.context.events.dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, "heart"));
    client.await(StateEvent::GAME_SECTOR_INIT);
}

// The fleet must have been told and the sector entered before it can be looked up and selected.
void withSelectedFleet(Client& client) {
    onTheWayToSector(client);
    tellOwn(client);
    tellNear(client);
    client.sight();
    client.game().getSystem<ISectorInteractSystem>()->selectInPlace(client.game().getEntity("7.base1.fleet0"));
}

void goHome(Client& client) {
    client.context.events.dispatch(StarbaseEvent(StarbaseEvent::ENTER_BASE));
}

// The two waits end differently. The first stops when the client asks to connect to "fight" and
// takes that request away; the second, after the battle's data, waits until the player has
// arrived.
void inBattle(Client& client) {
    inBase(client);
    battles("", "fight")(client);
    client.context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, "fight"));
    client.sight();
    tellFight(client);
    client.sight();
}

// The new login starts while the client is still waiting for the siege's data, which is never told
// here. The messages of the case then decide whether the siege goes on.
void loginInSiege(Client& client) {
    inBase(client);
    battles("siege")(client);
    CHECK(client.sight() == "siege");
    client.context.events.dispatch(ServerEvent(ServerEvent::LOGIN_TO_ACCOUNT));
}

// Here the battle has been entered before the new login, unlike in `loginInSiege`.
void loginInBattle(Client& client) {
    inBattle(client);
    client.context.events.dispatch(ServerEvent(ServerEvent::LOGIN_TO_ACCOUNT));
}

}  // namespace

// Messages of one server keep their order, and those of different servers are mixed in every
// possible way. Each mixture must lead to the same `seen`.
TEST_CASE("messages that belong together: their order doesn't matter") {
    const struct {
        std::string name;
        Step begin;  // empty: the player is logging in
        std::vector<Messages> servers;
        std::string seen;
    } cases[] = {
        {"login, siege", {}, {{battles("siege")}, {simulation("")}}, "siege"},
        {"login, simulation", {}, {{battles("")}, {simulation("lesson")}}, "lesson"},
        {"login, siege and simulation", {}, {{battles("siege"), simulation("lesson")}}, "siege"},
        {"login, a fleet fights", {}, {{battles("", "fight")}, {simulation("")}}, "gameStarbase, asked to fight"},
        {"login again, a fleet fights on", loginInBattle, {{battles("", "fight")}, {simulation("")}}, "fight"},
        {"login again, the simulation goes on", loginInBattle, {{battles("")}, {simulation("fight")}}, "fight"},
        {"login again, the siege is over", loginInSiege, {{battles("")}, {simulation("")}}, "gameStarbase"},
        {"siege, while the player is asked about a fleet", asked, {{battles("siege", "fight")}}, "siege"},
        {"siege over, the fleet fights on",
         calledAwayFromQuestion,
         {{battles("", "fight"), tellLoss}},
         "gameStarbase, asked to fight"},
        {"sector",
         onTheWayToSector,
         {{tellOwn}, {tellNear, tellNews}},
         "gameSector 12000, 7.base1.fleet0 fights, pirate fights"},
        {"sector that isn't named", onTheWayToSector, {{tellNear, tellNews}}, "gameSector 8000"},
        {"the selected fleet fights, and the player goes home",
         withSelectedFleet,
         {{battles("", "fight"), goHome}},
         "gameStarbase"},
        {"end of a battle", inBattle, {{tellEnd, tellLoss}, {battles("")}}, "gameBattle, report"},
    };
    for (const auto& [name, begin, servers, seen] : cases) {
        CAPTURE(name);
        std::string order;  // the server that sends each message
        // Writes one digit per message. For the case "sector", with one message from the first
        // server and two from the second, this gives "011". The digits start sorted, so the
        // permutations below run through all distinct orders: "011", "101" and "110". One digit
        // per server limits a case to ten servers.
        for (std::size_t i = 0; i < servers.size(); ++i) order.append(servers[i].size(), char('0' + i));
        do {
            CAPTURE(order);
            // Only the cases that start with the login are also run with pauses, so that their
            // messages arrive in different stages of the loading screen.
            for (int pause : begin ? std::vector{0} : std::vector{0, 500}) {  // in 500 ms the screen turns black
                CAPTURE(pause);
                Client client;
                if (begin) begin(client);
                // Counts the messages already sent by each server. With "101", the steps are
                // `servers[1][0]`, `servers[0][0]` and `servers[1][1]`, so the second server's
                // messages stay in order.
                std::vector<std::size_t> told(servers.size());
                for (char server : order) {
                    const std::size_t i = std::size_t(server - '0');
                    servers[i][told[i]++](client);
                    if (pause) client.pass(pause);
                }
                CHECK(client.sight() == seen);
            }
        } while (std::ranges::next_permutation(order).found);
    }
}

// `tellOwn` is left out on purpose: the pirate is known, but the sector has no name yet when its
// server is lost.
TEST_CASE("sector: if it is lost before it is named, nothing of it appears in the base") {
    Client client;
    onTheWayToSector(client);
    tellNear(client);
    client.tell(ProxySectorDisconnectedResponse());
    CHECK(client.sight() == "gameStarbase");
    // Gives a late build-up of the sector time to show itself, since the pirate might appear only
    // after the arrival in the base.
    client.pass(2500);
    CHECK_FALSE(client.game().getEntity("pirate"));
}

namespace {

// A player whose server knows which of his battles go on, and answers at once unless it is silent.
struct Voyage : Client {
    // The client is already connected here. The ear listens before the login, so no toast of the
    // journey is missed, and the final `rest()` makes each voyage begin at rest.
    Voyage() {
        network.folder = "tests";  // without pictures, the player arrives sooner
        context.events.map<BattleEvent, BattleCoreCommand>(BattleEvent::BATTLE_REPLAY);
        context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Ear::hear>(ear.get()));
        logIn();
        rest();
    }

    // Also serves a repeated login. The server tells its battles again, because the client needs
    // the alerts to decide where the player belongs.
    void logIn() {
        apply();
        tellBattles();
    }
    void begin(const std::string& battle) {
        going.insert(battle);
        tellBattles();
    }
    // Does nothing unless the watched battle still goes on, so a recording or a battle that is
    // already over isn't ended again. The battle leaves `going` first, so that the last alert no
    // longer names it.
    void endBattle() {  // the one that the player watches
        if (!going.erase(watched)) return;
        BattleHasEndedResponse end;
        end.battleKey = watched;
        tell(end);
        tellLoss(*this);
        tellBattles();
    }
    // Sets `isLed` because the player may now end up somewhere other than `wanted`, which the
    // checks must accept.
    void loseServer() {  // of the place where the player is, or which he is entering
        isLed = true;
        if (isInStarbase()) return tell(ProxyStarbaseDisconnectedResponse());
        isInSector() || isEnteringSector() ? tell(ProxySectorDisconnectedResponse()) : tellLoss(*this);
    }

    // Knows just two goals: the sector, and for anything else the base. `wanted` is what the test
    // later compares with the state reached.
    void go(const char* place) {
        wanted = place;
        if (wanted == StateEvent::GAME_SECTOR)
            context.events.dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, "heart"));
        else
            context.events.dispatch(StarbaseEvent(StarbaseEvent::ENTER_BASE));
    }
    void watch(const char* type, const std::string& battle) {
        wanted = StateEvent::GAME_BATTLE;
        context.events.dispatch(BattleEvent(type, battle));
    }
    // The battle doesn't exist yet. It begins when `answer()` finds the client's request for the
    // mission, so a silent server delays it.
    void start() {
        wanted = StateEvent::GAME_BATTLE;
        context.presenter<IMissionPresenter>()->startInstancedMission("M1");
    }

    // Requests are answered before the time passes. Those that arise during the pass wait for the
    // next turn.
    void spend(int milliseconds) {
        if (!silent) answer();
        pass(milliseconds);
    }
    // Waits until the player rests in a place, and any question has opened.
    void rest() {
        // Seven turns of 100 ms must be restful in a row. If the player is on his way again in the
        // sixth, the count falls back to 0 and the turn in which he rests next is the first of a
        // new seven. This catches an alert that calls him away shortly after he arrived.
        constexpr int CALM = 7;  // turns
        auto rests = [this] { return context.get<Transition>().phase() == Transition::Phase::RESTING; };
        // Ends the silence of an earlier step. Requests that piled up meanwhile are answered in
        // the first turn; without this, the player might never arrive.
        silent = false;
        for (int calm = 0; calm < CALM; ++calm)
            runUntil([&] {
                spend(100);
                if (!rests()) calm = 0;
                return rests();
            });
    }
    // A battle with its report open, or a recording, doesn't count: the player may be asked about
    // other battles there.
    bool fights() {
        const auto& battle = context.get<BattleModel>();
        return isInBattle() && !battle.finished && !battle.isReplay;
    }

    struct Ear : Object {
        // Once set, the flag stays set, so a toast from the middle of the journey still counts at
        // its end.
        void hear(ToastEvent& toast) { gaveUp |= toast.toastType == &ToastEnum::NEWS; }
        bool gaveUp = false;  // the client has led the player back from a way that he couldn't finish
    };
    std::shared_ptr<Ear> ear = make<Ear>();
    std::set<std::string> going;    // the player's battles: "siege" of his base, "fight" of a fleet, "lesson"
    std::set<std::string> entered;  // battles to which the client has connected
    std::string wanted = StateEvent::GAME_STARBASE;  // the place to which the player has clicked his way
    bool isLed = false;                              // a lost server or a new login has led him elsewhere
    bool silent = false;

private:
    // Both messages are always sent, with an empty name for a battle that is over. This is how the
    // client learns that it has ended.
    void tellBattles() {
        auto named = [this](const std::string& battle) { return going.contains(battle) ? battle : ""; };
        battles(named("siege"), named("fight"))(*this);
        simulation(named("lesson"))(*this);
    }
    void answer() {
        while (!quiet()) {
            if (hears<ProxyConnectToBattleRequest>()) {
                enter(take<ProxyConnectToBattleRequest>()->key);
                // `take` has already removed this request. Going on to `skip()` would drop the
                // next one unanswered, or read from an empty queue.
                continue;
            }
            if (hears<StarbaseInstancedMissionStartRequest>()) begin("lesson");
            // The server answers with the player's own things first and the surroundings second.
            // The other order is covered by the first test.
            if (hears<SectorRequestBaselineRequest>()) {
                tellOwn(*this);
                tellNear(*this);
            }
            skip();
        }
    }
    // A battle that ended before the client's request was answered is met with a lost connection
    // instead of data. An empty key only clears `watched`, so that `endBattle()` has nothing to
    // end.
    void enter(const std::string& battle) {
        watched = battle;
        if (battle.empty()) return;
        entered.insert(battle);
        going.contains(battle) ? tellFight(*this) : tellLoss(*this);
    }

    std::string watched;  // the battle to which the client is connected now
};

// The player goes home, and declines to watch any battle. Each that goes on must have been announced once.
void checkAnnouncements(Voyage& one) {
    std::set<std::string> asked;
    // Repeats because the way home may lead straight into another battle: if "fight" ends while
    // "siege" goes on, the client takes the player to the siege next.
    while (isInBattle()) {
        one.endBattle();
        one.go(StateEvent::GAME_STARBASE);
        one.rest();
    }
    while (auto question = one.context.get<ViewController>().getView<AttackAlert>()) {
        // The insertion fails if the same battle has been asked about before, so a repeated
        // question fails the check.
        CHECK(asked.insert(question->battleServerAddress).second);
        one.press(SDLK_ESCAPE);
        one.rest();
    }
    for (const auto& battle : one.going) {
        CAPTURE(battle);
        // A battle that the client has connected to needs no question, since the player knows of
        // it already.
        CHECK((asked.contains(battle) || one.entered.contains(battle)));
    }
}

}  // namespace

// The greetings are told in the sector, so they have to wait for the base, and a fleet's battle
// begins on the way there.
TEST_CASE("greetings: they come even if a fleet's battle ends while the loading screen covers the base") {
    Voyage one;
    one.context.get<ViewController>().closeWindows();
    one.go(StateEvent::GAME_SECTOR);
    one.rest();
    StarbaseMotdListResponse news;
    news.motds = {make<MotdData>()};
    news.motds[0]->text = "Welcome";
    one.tell(news);
    one.go(StateEvent::GAME_STARBASE);
    battles("", "fight")(one);
    // Short turns stop the journey in the phase `ARRIVED`, before the player rests. The battle
    // must end exactly in this gap.
    runUntil([&] {
        one.spend(20);
        return one.context.get<Transition>().phase() == Transition::Phase::ARRIVED;
    });
    CHECK_FALSE(one.shows<MessageOfTheDayView>());
    battles("")(one);
    one.rest();
    CHECK(one.shows<MessageOfTheDayView>());
}

TEST_CASE("changes of place: whatever happens on the way, the player arrives and hears of each battle") {
    struct Deed {
        std::string name;
        std::function<void(Voyage&)> act;
    };
    // The battle begins before the client asks for it, otherwise `enter()` would answer with a
    // lost connection.
    auto join = [](Voyage& one) {
        one.begin("fight");
        one.watch(BattleEvent::BATTLE_JOIN, "fight");
    };
    const Deed places[] = {
        {"base", [](Voyage&) {}},
        {"sector, asked about a fight",
         [](Voyage& one) {
             one.begin("fight");
             one.go(StateEvent::GAME_SECTOR);
         }},
        {"battle", join},
        {"report",
         [=](Voyage& one) {
             join(one);
             one.rest();
             one.endBattle();
         }},
        {"recording",
         [](Voyage& one) {
             one.watch(BattleEvent::BATTLE_REPLAY, "old");
             // `await` doesn't answer requests, so the recording's data is sent by hand once the
             // client is ready to enter.
             one.await(StateEvent::GAME_BATTLE_INIT);
             tellFight(one);
         }},
        {"simulation", [](Voyage& one) { one.start(); }},
    };
    // The silent server leaves the mission's request in the queue, so the event strikes while the
    // client still waits. A player who already fights starts nothing.
    auto start = [](int wait) {
        return [=](Voyage& one) {
            one.silent = true;
            if (!one.fights()) one.start();
            one.spend(wait);
        };
    };
    // Goes to the sector, or home if the player is in the sector. The time is split into turns of
    // 100 ms so that a server that isn't silent can answer several times: a wait of 1000 gives ten
    // turns, a wait of 0 none.
    auto leave = [](int wait, bool silent) {
        return [=](Voyage& one) {
            one.silent = silent;
            one.go(isInSector() ? StateEvent::GAME_STARBASE : StateEvent::GAME_SECTOR);
            for (int spent = 0; spent < wait; spent += 100) one.spend(100);
        };
    };
    // "leaves" strikes right after the click, "enters" 500 ms later without an answer, and
    // "arrives" after 1000 ms with answers.
    const Deed moments[] = {{"rests", [](Voyage&) {}},  {"starts", start(0)},         {"waits", start(500)},
                            {"leaves", leave(0, true)}, {"enters", leave(500, true)}, {"arrives", leave(1000, false)}};
    const Deed events[] = {
        {"siege", [](Voyage& one) { one.begin("siege"); }},
        {"fight", [](Voyage& one) { one.begin("fight"); }},
        {"battle over", [](Voyage& one) { one.endBattle(); }},
        {"server lost", [](Voyage& one) { one.loseServer(); }},
        {"login",
         [](Voyage& one) {
             // The new login may take the player to a place he hasn't chosen, so the check of
             // `wanted` is waived.
             one.isLed = true;
             one.context.events.dispatch(ServerEvent(ServerEvent::LOGIN_TO_ACCOUNT));
             one.logIn();
         }},
        {"TO BATTLE", join},
        {"TO BATTLE, too late",
         [=](Voyage& one) {
             join(one);
             // The silence keeps the request to connect unanswered until the battle is over. The
             // client then hears of the end and the loss before it has seen the battle.
             one.silent = one.isLed = true;
             one.spend(500);
             one.going.clear();
             tellEnd(one);
             tellLoss(one);
         }},
        {"VIEW MAP", [](Voyage& one) { one.go(StateEvent::GAME_SECTOR); }},
        {"VIEW BASE", [](Voyage& one) { one.go(StateEvent::GAME_STARBASE); }},
    };
    // Six places, six moments and nine events make 324 journeys, each with its own client.
    for (const auto& place : places)
        for (const auto& moment : moments)
            for (const auto& event : events) {
                INFO(place.name, ", ", moment.name, ", ", event.name);
                Voyage one;
                place.act(one);
                // The place must be reached before the moment begins; only the event is meant to
                // strike on the way.
                one.rest();
                moment.act(one);
                event.act(one);
                one.rest();
                // A running battle is accepted instead of the wanted place, because a siege or a
                // mission may rightly take the player there.
                CHECK((application->STATE == one.wanted || one.fights() || one.isLed));
                // Giving up a way is allowed only if a lost server or a new login has forced it.
                CHECK((one.isLed || !one.ear->gaveUp));
                // A siege draws the player out of his base, so he can't rest there while it goes
                // on.
                CHECK_FALSE((isInStarbase() && one.going.contains("siege")));
                CHECK_FALSE((one.fights() && one.shows<AttackAlert>()));
                // Comes last, since it ends battles and moves the player, which would spoil the
                // checks above.
                checkAnnouncements(one);
            }
}
