/*
 * Tests how the game controller and its commands react to alerts, sign-ins, sieges, lost servers,
 * rewards and slow frames. Most cases use GameFixture, which passes responses straight to the
 * controllers and collects the resulting alerts, transitions and toasts as strings, in the order
 * they came. take() returns that list and empties it, so leftovers have to be taken before the
 * next step is checked. The tests set application->STATE by hand, because it decides how an alert
 * is treated. SlowScreen drives the loop with a manual clock and counts the updates in a frame.
 */
#include <doctest/doctest.h>

#include "Application.h"
#include "base/Clock.h"
#include "base/Loop.h"
#include "controller/ChatController.h"
#include "controller/GameController.h"
#include "controller/RewardController.h"
#include "controller/command/AlertCommands.h"
#include "controller/command/ConnectionCommands.h"
#include "controller/command/TransitionCommands.h"
#include "controller/sound/SoundController.h"
#include "controller/transaction/TransactionController.h"
#include "enum/FactionEnum.h"
#include "enum/server/BattleEntityTypeEnum.h"
#include "event/ServerEvent.h"
#include "event/ToastEvent.h"
#include "event/TransactionEvent.h"
#include "model/Simulation.h"
#include "model/battle/BattleEntityVO.h"
#include "model/battle/BattleModel.h"
#include "model/battle/BattleRerollVO.h"
#include "model/chat/ChatModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SceneModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "orv/FrameTickProvider.h"
#include "orv/Game.h"
#include "service/server/incoming/SectorResponses.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/incoming/data/BattleRecords.h"
#include "tests/controller/Proxy.h"
#include "tests/model/Captain.h"
#include "tests/ui/Work.h"

namespace {

// A player with two fleets, who declines to watch any battle. take() returns the alerts and other events since the last
// call.
struct GameFixture : Captain {
    // Turns what it hears into one string per event, so that a test can compare a whole sequence
    // at once. The listeners get a plain pointer to it; the fixture's shared pointer keeps it
    // alive.
    struct Recorder : Object {
        std::vector<std::string> recorded;
        // Joins type, fleet and address without separators: Lance's battle f2 becomes
        // "alertFleetBattle7.base1.fleet0f2", and for a base the part in the middle is empty. The
        // answer follows at once, as from a player who closes the alert and stays where they are.
        void onAlert(StarbaseEvent& event) {
            recorded.push_back(event.type + event.fleetID + event.battleServerAddress);
            Context::latest().get<GameController>().onAnswer(event.battleServerAddress);
        }
        // Records where the transition leads, not the type of the transition event itself, which
        // is the same each time.
        void onTransition(TransitionEvent& event) { recorded.push_back(event.initEvent->type); }
        void onSignIn(ServerEvent& event) { recorded.push_back(event.type); }
        // A toast whose ended() already returns true is left out; one without such a function is
        // recorded.
        void onToast(ToastEvent& event) {
            if (!event.ended || !event.ended()) recorded.push_back(event.nextString());
        }
    };
    std::shared_ptr<Recorder> recorder = make<Recorder>();

    GameFixture() {
        // These commands run when a test dispatches their events. StarbaseCommand and SiegeCommand
        // aren't mapped, so the tests that need them execute them directly.
        auto& events = context.events;
        events.map<BattleEvent, BattleCoreCommand>(BattleEvent::BATTLE_JOIN);
        events.map<SectorEvent, SectorCoreCommand>(SectorEvent::CHANGE_SECTOR);
        events.map<StarbaseEvent, StarbaseCoreCommand>(StarbaseEvent::ENTER_BASE);
        for (const char* type : {StarbaseEvent::ALERT_FLEET_BATTLE, StarbaseEvent::ALERT_STARBASE_BATTLE,
                                 StarbaseEvent::ALERT_INSTANCED_MISSION_BATTLE})
            events.add<StarbaseEvent>(type, on<&Recorder::onAlert>(recorder.get()));
        events.add<TransitionEvent>(TransitionEvent::TRANSITION_BEGIN, on<&Recorder::onTransition>(recorder.get()));
        events.add<ServerEvent>(ServerEvent::AUTHORIZED, on<&Recorder::onSignIn>(recorder.get()));
        events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Recorder::onToast>(recorder.get()));
        // The data has to be complete before apply() brings it to the models. Lance gets the id
        // 7.base1.fleet0 and no sector, Shield gets 7.base1.fleet1 and is away in "far".
        baseline.bases[0]->sector->id = "home";
        fleet("Lance");
        fleet("Shield").sector = "far";
        apply();
        application->STATE.clear();
    }
    GameController& game() { return context.get<GameController>(); }
    BattleModel& battles() { return context.get<BattleModel>(); }
    SectorModel& sectors() { return context.get<SectorModel>(); }
    std::vector<std::string> take() { return std::exchange(recorder->recorded, {}); }
    // Sends one message with the battles of the home base, the center base and the fleets, and
    // returns what it caused. The message is the full picture: a battle that an earlier one named
    // and this one leaves out is over. An empty address means no battle, and so does "0" for the
    // center base.
    std::vector<std::string> alert(const std::string& home, std::map<std::string, std::string> fleetBattles = {},
                                   const std::string& center = "") {
        StarbaseBattleAlertResponse message;
        message.homeBaseBattle = home;
        message.centerSpaceBaseBattle = center;
        message.fleetBattles = std::move(fleetBattles);
        game().starbaseBattleAlert(message);
        return take();
    }
};

using Recorded = std::vector<std::string>;

}  // namespace

TEST_CASE_FIXTURE(
    GameFixture,
    "battle alerts: the first completes the login, then each battle is announced once, none during a battle") {
    // The login is still open, so this alert brings the sign-in event and no announcement,
    // although the base gets its battle's address already.
    CHECK(alert("h1") == Recorded{"Authorized"});
    CHECK(base().battleServerAddress == "h1");
    CHECK(alert("").empty());

    application->STATE = StateEvent::GAME_SECTOR;
    // Base and fleet are both in new battles, but the message brings one announcement, and the
    // base comes first. Repeating it in the next line brings none, as it holds nothing new.
    CHECK(alert("h2", {{"7.base1.fleet1", "f1"}}, "0") == Recorded{"alertStarbaseBattleh2"});
    CHECK(alert("h2", {{"7.base1.fleet1", "f1"}}).empty());
    CHECK(fleets().getFleetByBattleAddress("f1")->name() == "Shield");
    // The base's battle is over and f1 is no longer named, so Shield is free again, while Lance's
    // battle f2 is new.
    CHECK(alert("", {{"7.base1.fleet0", "f2"}}) == Recorded{"alertFleetBattle7.base1.fleet0f2"});
    CHECK(!fleets().getFleetByBattleAddress("f1"));
    CHECK(alert("h4") == Recorded{"alertStarbaseBattleh4"});
    CHECK(alert("h4", {{"7.base1.fleet1", "h4"}}).empty());  // the fleet only helps the base
    CHECK(alert("").empty());

    // While players are in a battle of their own, no other one is announced.
    application->STATE = StateEvent::GAME_BATTLE;
    CHECK(alert("h3", {{"7.base1.fleet1", "f3"}}).empty());
    battles().isReplay = true;  // a replay isn't the player's own battle
    // Ends h3 and f3, which were first named during the battle, so that they count as new in the
    // next two checks.
    alert("");
    CHECK(alert("h3") == Recorded{"alertStarbaseBattleh3"});
    CHECK(alert("h3", {{"7.base1.fleet1", "f3"}}) == Recorded{"alertFleetBattle7.base1.fleet1f3"});
    // STATE is still GAME_BATTLE, but a finished battle holds nothing back. Only f4 is new here;
    // h3 has been announced before.
    battles().isReplay = false;
    battles().finished = true;
    battles().battleServerAddress = "f3";
    CHECK(alert("h3", {{"7.base1.fleet1", "f4"}}) == Recorded{"alertFleetBattle7.base1.fleet1f4"});

    StarbaseInstancedMissionAlertResponse mission;
    mission.instancedMissionBattle = "m1";
    game().starbaseInstancedMissionAlert(mission);
    // The repeated message must not call the player a second time.
    game().starbaseInstancedMissionAlert(mission);
    CHECK(take() == Recorded{"alertInstancedMissionBattlem1"});
}

// Starts from Captain, since the constructor of GameFixture applies the baseline and the base
// would exist before the first alert.
TEST_CASE_FIXTURE(Captain,
                  "login: an alert that comes before the player's base completes the login when that arrives") {
    struct Ear : Object {
        void hear() { ++logins; }
        int logins = 0;
    };
    auto ear = make<Ear>();
    context.events.add<ServerEvent>(ServerEvent::AUTHORIZED, on<&Ear::hear>(ear.get()));
    application->STATE.clear();
    auto siege = make<StarbaseBattleAlertResponse>();
    siege->homeBaseBattle = "h1";
    context.get<GameController>().starbaseBattleAlert(*siege);
    CHECK(ear->logins == 0);
    apply();
    // A new object leaves the first message as it was, so "h2" can only come from the second one,
    // even if the controller has kept the first.
    siege = make<StarbaseBattleAlertResponse>();
    siege->homeBaseBattle = "h2";
    context.get<GameController>().starbaseBattleAlert(*siege);
    // A turn of the loop lets postponed work run, so that a second login would show in the count,
    // too.
    Loop::turn();
    CHECK(ear->logins == 1);
    CHECK(base().battleServerAddress == "h2");  // the latest
}

TEST_CASE_FIXTURE(
    GameFixture,
    "battle alerts: each attacked base is announced, and keeps its battle's address until the battle ends") {
    baseline.bases.push_back(make<BaseData>());
    // One assignment gives the new base and the player's reference to it the same id.
    baseline.bases[1]->id = baseline.players[0]->centerSpaceBase = "7.base2";
    apply();
    // The reference is read again after later alerts, so these have to change this base in place.
    const auto& center = *context.get<StarbaseModel>().centerSpaceBase();
    // Uses up the first alert, which completes the login and announces nothing.
    alert("");
    application->STATE = StateEvent::GAME_SECTOR;
    // The fleet fights in the battle of the attacked base, so one announcement serves for both.
    CHECK(alert("", {{"7.base1.fleet1", "c1"}}, "c1") == Recorded{"alertStarbaseBattlec1"});
    CHECK(center.battleServerAddress == "c1");
    // c1 goes on and has been announced already, so only h1 is news.
    CHECK(alert("h1", {}, "c1") == Recorded{"alertStarbaseBattleh1"});
    CHECK(alert("h1", {}, "0").empty());
    CHECK(center.battleServerAddress.empty());
    CHECK(alert("", {}, "c2") == Recorded{"alertStarbaseBattlec2"});
    CHECK(alert("").empty());
    // Both bases are attacked at once. The center's battle is told first, and the home base's
    // waits for the next call of announceBattle().
    CHECK(alert("h3", {}, "c3") == Recorded{"alertStarbaseBattlec3"});
    game().announceBattle();  // the player has answered
    CHECK(take() == Recorded{"alertStarbaseBattleh3"});
}

TEST_CASE_FIXTURE(GameFixture,
                  "battle alerts: battles that began during another one are announced on arrival, joined ones aren't") {
    const std::string fleet = "7.base1.fleet1";
    alert("");
    application->STATE = StateEvent::GAME_BATTLE;
    // The player joins f1: the first event runs the command, the second stands for the beginning
    // of the battle. What they record is of no interest and is dropped by take().
    context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, "f1"));
    context.events.dispatch(StateEvent(StateEvent::GAME_BATTLE_INIT));
    take();
    CHECK(alert("h1", {{"7.base1.fleet0", "f1"}, {fleet, "f2"}}).empty());
    // Meanwhile the fleet has moved from f2 to f3. Later only f3 is announced, so the latest
    // message counts, not a queue of all that came during the battle.
    CHECK(alert("h1", {{"7.base1.fleet0", "f1"}, {fleet, "f3"}}).empty());
    application->STATE = StateEvent::GAME_SECTOR;
    // Each call announces one battle, the base's first. f1 is missing because the player has
    // joined it, and the third call finds nothing left.
    for (const Recorded& told :
         {Recorded{"alertStarbaseBattleh1"}, Recorded{"alertFleetBattle" + fleet + "f3"}, Recorded{}}) {
        game().announceBattle();
        CHECK(take() == told);
    }
    game().disconnect();  // a new login: the player is called again, once it is complete
    game().announceBattle();
    CHECK(take().empty());
    // The alert that completes the login doesn't announce its battle. f3 comes with the next call,
    // although the player was told of it before the disconnect.
    CHECK(alert("", {{fleet, "f3"}}) == Recorded{"Authorized"});
    game().announceBattle();
    CHECK(take() == Recorded{"alertFleetBattle" + fleet + "f3"});
}

TEST_CASE_FIXTURE(GameFixture,
                  "recall: a fleet can be recalled again after a battle or a baseline has ended its return") {
    // The reference is used after apply(), which therefore has to update this fleet and not
    // replace it.
    auto& shield = *fleets().fleets()[1];
    alert("");
    application->STATE = StateEvent::GAME_STARBASE;
    // Two things end a return: an alert that puts the fleet into a battle, and a new baseline.
    // Both passes use the same fleet, so the second one also shows that a recall works again after
    // the first was cut short.
    const std::function<void()> hindrances[] = {[&] { alert("", {{shield.id, "f1"}}); }, [&] { apply(); }};
    for (const auto& hold : hindrances) {
        context.get<TransactionController>().dockRecallFleet(shield);
        // An alert that names no battle leaves the return alone.
        alert("");
        CHECK(shield.state == FleetStateEnum::DOCKING);
        hold();
        CHECK(shield.state == FleetStateEnum::OUT);
        // The end of the battle doesn't resume the return; that takes a new recall.
        alert("");
        CHECK(shield.state == FleetStateEnum::OUT);
    }
}

TEST_CASE_FIXTURE(GameFixture,
                  "siege: repairs of the base pause if the server's rules say so, and other work goes on") {
    workEverywhere();
    // The order matters: the first pass relies on the rule as it was loaded, and the second
    // overrides it with 0 for the rest of the test.
    for (const bool stops : {true, false}) {
        if (!stops)
            prototypes().addPrototypeData(Value::parse(R"({"ConstantPrototypes": {"siegesStopWork": {"value": 0}}})"));
        // The states are before, during and after a siege. The repeated "h1" must not make the
        // repairs go on again.
        for (const char* siege : {"", "h1", "h1", ""}) {
            alert(siege);
            for (const auto& [token, work] : context.get<TransactionController>().transactions()) {
                CAPTURE(work->type);
                // *siege is the first character, so it is false for an empty address. A negative
                // remaining time marks work that is paused.
                const bool waits = stops && *siege && work->type == TransactionEvent::STARBASE_REPAIR_BASE;
                CHECK((work->timeRemainingMS() < 0) == waits);
            }
        }
    }
}

TEST_CASE_FIXTURE(GameFixture, "battle alerts: a battle is announced though its address was that of an earlier one") {
    alert("");
    application->STATE = StateEvent::GAME_SECTOR;
    // The second round uses the same address. The alert without battles at the end of the first
    // one is what makes h1 new again.
    for (int i = 0; i < 2; ++i) {
        CHECK(alert("h1", {{"7.base1.fleet1", "h1"}}) == Recorded{"alertStarbaseBattleh1"});
        // The fleet has left, but the base's battle goes on, which is no news.
        CHECK(alert("h1").empty());
        CHECK(alert("").empty());
    }
    // not if another fleet joins in, but after the player has watched a battle of strangers
    alert("", {{"7.base1.fleet0", "f1"}});
    CHECK(alert("", {{"7.base1.fleet1", "f1"}}).empty());
    // None of the player's fleets is in f2 yet. Having watched it must not count as having been
    // called there when a fleet joins it later.
    context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, "f2"));
    context.events.dispatch(StateEvent(StateEvent::GAME_BATTLE_INIT));
    application->STATE = StateEvent::GAME_SECTOR;
    battles().finished = true;
    take();
    CHECK(alert("", {{"7.base1.fleet1", "f2"}}) == Recorded{"alertFleetBattle7.base1.fleet1f2"});
}

TEST_CASE_FIXTURE(
    GameFixture,
    "lost server: after a battle's the player returns to the previous place, after a sector's to the base") {
    application->STATE = StateEvent::GAME_SECTOR;
    // Tells the model which sector the player is in, so that joining a battle can remember "home"
    // as the place to return to.
    sectors().updateSector(*baseline.bases[0]->sector);
    context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, "b1"));
    CHECK(take() == Recorded{StateEvent::GAME_BATTLE_INIT});
    CHECK(battles().oldGameState == StateEvent::GAME_SECTOR);
    CHECK(battles().oldSector == "home");
    // Going from one battle to another must not overwrite that place, or the player would be sent
    // back into a battle.
    for (const char* state : {StateEvent::GAME_BATTLE_INIT, StateEvent::GAME_BATTLE}) {
        application->STATE = state;
        context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, "b2"));
        CHECK(battles().battleServerAddress == "b2");
        CHECK(battles().oldGameState == StateEvent::GAME_SECTOR);
    }
    take();
    // The loss of the sector's server has no effect while a battle is on the screen.
    game().handleProxySectorDisconnected();
    CHECK(take().empty());
    game().handleProxyBattleDisconnected();
    CHECK(take() == Recorded{StateEvent::GAME_SECTOR_INIT});
    constexpr unsigned SECTOR_PANEL = 2;
    CHECK(context.get<ChatModel>().getPanelLogs(SECTOR_PANEL).find("terminated") != std::string::npos);
    // A battle that is over no longer needs its server, so losing it begins no transition.
    battles().finished = true;
    game().handleProxyBattleDisconnected();
    CHECK(take().empty());
    application->STATE = StateEvent::GAME_SECTOR;
    game().handleProxySectorDisconnected();
    CHECK(take() == Recorded{StateEvent::GAME_STARBASE});
}

TEST_CASE_FIXTURE(GameFixture,
                  "lost battle server: a besieged base isn't entered, as that would join its battle again") {
    alert("h1");
    sectors().targetSector = "far";  // visited before
    // In both passes the player comes from the base, which is besieged in battle h1. After h1
    // itself is lost, returning there would lead straight back to the same server, so the sector
    // is opened. After f1, the player does go back to the base, and that leads to the battle.
    for (const auto& [battle, target] :
         {std::pair{"h1", StateEvent::GAME_SECTOR_INIT}, {"f1", StateEvent::GAME_BATTLE_INIT}}) {
        application->STATE = StateEvent::GAME_STARBASE;
        context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, battle));
        take();
        application->STATE = StateEvent::GAME_BATTLE;
        game().handleProxyBattleDisconnected();
        CHECK(take() == Recorded{target});
    }
    // The sector opened is the base's own, not "far", which was the last target.
    CHECK(sectors().targetSector == "home");
}

// onArrival is what the player wants to do in the base. Without it the battle is shown without a
// word; with it, a toast after the transition gives the reason why that has to wait.
TEST_CASE_FIXTURE(GameFixture, "siege: who wants to open a window of the base sees its battle, and why") {
    alert("h1");
    for (const auto& [onArrival, seen] :
         {std::pair<std::function<void()>, Recorded>{{}, {StateEvent::GAME_BATTLE_INIT}},
          {[] {}, {StateEvent::GAME_BATTLE_INIT, "CodeString.Refusal.under fire"}}}) {
        application->STATE = StateEvent::GAME_SECTOR;
        StarbaseEvent event(StarbaseEvent::ENTER_BASE);
        event.onArrival = onArrival;
        context.events.dispatch(event);
        CHECK(take() == seen);
    }
}

TEST_CASE_FIXTURE(GameFixture,
                  "siege: a player who sees it begin is told how to send a fleet from where it is, if one could help") {
    building("ReactorStation1");  // without its power, no fleet can launch
    ship("VUR_Corvette1", {{"Corvette1_Weapon1", "PulseLaser1"}}, "7.base1.fleet0");
    apply();
    alert("h1");
    FleetVO& fleet = *fleets().fleets()[0];
    // Plays the beginning of a siege and returns the advice, or an empty string if there is none.
    // The command is executed directly, since a dispatched alert would reach the recorder and add
    // an entry of its own.
    auto advice = [&] {
        application->STATE = StateEvent::GAME_STARBASE;
        StarbaseEvent event(StarbaseEvent::ALERT_STARBASE_BATTLE, base().id);
        event.battleServerAddress = "h1";
        StarbaseCommand{context}.execute(event);
        const Recorded seen = take();
        // The transition to the battle comes before any advice. front() relies on it, as it needs
        // at least one entry.
        CHECK(seen.front() == StateEvent::GAME_BATTLE_INIT);
        return seen.size() > 1 ? seen.back() : "";
    };
    // A fleet with health can be sent from the dock or brought from elsewhere in the base's
    // sector. There is no advice for one that has no health, is in a battle already or is in
    // another sector.
    const struct {
        std::string sector;  // empty: in the dock
        bool inBattle;
        double health;
        std::string told;
    } cases[] = {{"", false, 1, "CodeString.Toast.SendHelp"},
                 {"", false, 0, ""},
                 {"home", false, 1, "CodeString.Toast.BringFleet"},
                 {"home", true, 1, ""},
                 {"far", false, 1, ""}};
    for (const auto& [sector, inBattle, health, told] : cases) {
        CAPTURE(sector);
        fleet.setSector(sector);
        fleet.inBattle = inBattle;
        fleet.setCurrentHealth(health);
        CHECK(advice() == told);
    }
    // This is the first case again, but with a repair of the fleet in progress, which rules it
    // out.
    fleet.setSector("");
    hearOfWork(1, RequestEnum::STARBASE_REPAIR_FLEET, fleet.id, 60'000);
    CHECK(advice().empty());
}

TEST_CASE_FIXTURE(GameFixture, "siege: only attackers are told how to take the base, each once in a battle") {
    BattleModel& battle = battles();
    battle.isBaseCombat = true;
    battle.baseOwnerID = "owner";
    currentUser().battleFaction = FactionEnum::VUR;
    auto owner = make<PlayerVO>();
    owner->id = "owner";
    context.get<PlayerModel>().addPlayer(owner);
    BattleEntityData ship;
    ship.id = "ship";
    ship.ownerId = currentUser().id;
    ship.type = BattleEntityTypeEnum::SHIP;
    ship.maxHealth = 10;
    // The order of the rows matters, as they share one battle address. The first three miss one
    // condition each: no replay, a ship with health left, and an owner of another faction than the
    // player's. If one of them used up the only hint, the fourth would fail. The fifth repeats the
    // fourth and has to stay silent.
    const struct {
        const char* faction;  // of the base's owner
        int health;           // of the player's only ship
        bool isReplay;
        bool told;
    } cases[] = {{FactionEnum::ZIRIRAZA, 10, true, false},
                 {FactionEnum::ZIRIRAZA, 0, false, false},
                 {FactionEnum::VUR, 10, false, false},
                 {FactionEnum::ZIRIRAZA, 10, false, true},
                 {FactionEnum::ZIRIRAZA, 10, false, false}};  // the player comes back to the same battle
    battle.battleServerAddress = "siege";
    for (const auto& [faction, health, isReplay, told] : cases) {
        CAPTURE(faction);
        CAPTURE(health);
        // The model was given this same object, so the new faction counts without adding the
        // player again.
        owner->faction = faction;
        ship.currentHealth = health;
        battle.addBattleEntity(ship);
        battle.isReplay = isReplay;
        StateEvent arrival(StateEvent::GAME_BATTLE);
        SiegeCommand{context}.execute(arrival);
        CHECK(take() == (told ? Recorded{"CodeString.Toast.TakeBase"} : Recorded()));
    }
}

TEST_CASE_FIXTURE(GameFixture, "new login: the battle on the screen is joined again if a fleet still fights there") {
    // With this mapping the sign-in leads on to a place. Without it, as in the other tests, just
    // the event itself is recorded.
    context.events.map<ServerEvent, ConnectionCommand>(ServerEvent::AUTHORIZED);
    const struct {
        const char* place;
        std::map<std::string, std::string> fleetBattles;
        const char* joined;
    } cases[] = {{StateEvent::GAME_BATTLE, {{"7.base1.fleet1", "f1"}}, "f1"},
                 {StateEvent::GAME_BATTLE, {{"7.base1.fleet1", "f2"}}, "h1"},
                 {StateEvent::GAME_SECTOR, {{"7.base1.fleet1", "f1"}}, "h1"}};
    for (const auto& [place, fleetBattles, joined] : cases) {
        application->STATE = place;
        // f1 is on the screen before each login. In the first case it has to stay. In the other
        // two the fleet fights elsewhere or the player wasn't watching, so the battle of the
        // besieged base, h1, takes its place.
        battles().battleServerAddress = "f1";
        game().disconnect();
        alert("h1", fleetBattles);
        CHECK(battles().battleServerAddress == joined);
    }
}

TEST_CASE_FIXTURE(GameFixture,
                  "sector change: the target is the named sector, the fleet's, the base's or the last one") {
    // Each row starts from the target that the previous one has left. The first has none and falls
    // back on the base's sector, while the third names nothing and keeps "other" from the second.
    // In the last row a sector is named, so the unknown fleet doesn't matter.
    struct {
        const char* sector;
        const char* fleet;
        const char* target;
    } cases[] = {{"", "", "home"},
                 {"other", "", "other"},
                 {"", "", "other"},
                 {"", "7.base1.fleet1", "far"},
                 {"", "7.base1.fleet0", "home"},
                 {"other", "nobody's", "other"}};
    for (auto& [sector, fleet, target] : cases) {
        context.events.dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, sector, fleet, 5, 6));
        CHECK(sectors().targetSector == target);
    }
    CHECK(sectors().focusFleetID() == "nobody's");
    CHECK(sectors().focusLocation == Point{5, 6});
    // viewBase overrides the named sector for one change: the first event leads to "home", and the
    // next one to "other" again.
    sectors().viewBase = true;
    context.events.dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, "other"));
    CHECK(sectors().targetSector == "home");
    context.events.dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, "other"));  // the last target was never entered
    CHECK(sectors().targetSector == "other");
    // The last event named no place to look at, so {5, 6} must not linger.
    CHECK(sectors().focusLocation == Point());
}

TEST_CASE_FIXTURE(GameFixture,
                  "rewards: a completed mission is marked, and a docked fleet is announced if it has cargo") {
    baseline.missions.push_back(make<MissionData>());
    baseline.missions[0]->missionPrototype = "VUR_Ch3_M2";
    apply();
    application->STATE = StateEvent::GAME_STARBASE;
    auto& rewards = context.get<RewardController>();
    StarbaseMissionCompleteResponse complete;
    // The response is left at its defaults and names no mission; the current one is marked.
    rewards.handleStarbaseMissionCompleteResponse(complete);
    CHECK(context.get<MissionModel>().currentMission()->complete());
    StarbaseFleetDockedResponse docked;
    docked.fleetPersistence = "7.base1.fleet0";
    rewards.handleStarbaseFleetDockedResponse(docked);
    CHECK(take().empty());
    // The same message announces the fleet as soon as there is something in its hold.
    docked.cargo.energy = 5;
    rewards.handleStarbaseFleetDockedResponse(docked);
    CHECK(take() == Recorded{"Lance"});
}

TEST_CASE_FIXTURE(GameFixture, "rerolls: an offer expires, and only its first result counts") {
    // Stands before the offers, as their time is measured by this clock.
    ManualClock clock;
    StarbaseAvailableRerollResponse offer;
    offer.timeoutDelta = 60000;
    for (const char* key : {"b1", "b2"}) {
        offer.battleKey = key;
        battles().addAvailableReroll(offer);
    }
    StarbaseRerollChanceResultResponse result;
    result.battleKey = "b1";
    result.reward.alloy = 7;
    battles().updateRerollFromScan(result);
    // A second result for the same battle must not replace the 7 that the player has been given.
    result.reward.alloy = 8;
    battles().updateRerollFromScan(result);
    CHECK(battles().getAvailableRerollByID("b1")->reward().alloy == 7);
    CHECK(!battles().getAvailableRerollByID("b1")->isReroll);
    // Listing the offers drops b1, whose result is there: the line above still finds it, the next
    // one doesn't. Only b2 is left.
    CHECK(battles().getAllAvailableRerolls().size() == 1);
    CHECK(!battles().getAvailableRerollByID("b1"));
    // b2 ends exactly with its timeout of 60000, not a moment later.
    clock.advance(60000);
    CHECK(!battles().getAvailableRerollByID("b2"));

    StarbaseUnavailableRerollResponse refusal;
    refusal.battleKey = "b3";
    refusal.reason = UnavailableRerollEnum::ALL_COMPLETE;
    battles().addUnavailableReroll(refusal);
    CHECK(battles().getUnavailableRerollByID("b3") == UnavailableRerollEnum::ALL_COMPLETE);
    // Reading the reason removes it, so a second query no longer knows it.
    CHECK(battles().getUnavailableRerollByID("b3") == UnavailableRerollEnum::UNKNOWN);
}

namespace {

// A player in a sector, whose server sends ten ticks a second.
struct SlowScreen : Captain {
    // Counts the updates of a frame. With leaves set, it changes the place from within an update,
    // in the middle of the frame.
    struct Counter : System {
        void update(double) override {
            ++updates;
            if (leaves) application->STATE = StateEvent::GAME_STARBASE;
        }
        int updates = 0;
        bool leaves = false;
    };
    ManualClock clock;
    Proxy proxy;
    SectorUpdateResponse update;
    std::shared_ptr<Counter> counter = make<Counter>();

    SlowScreen() {
        application->STATE = StateEvent::GAME_SECTOR;
        // The returned controller isn't needed here; asking for it makes sure that it exists
        // before the server speaks.
        context.get<GameController>();
        context.get<Game>().addSystem(counter, UPDATE);
        proxy.connect(context);
        context.get<ServerController>().setProtocolListener(ProtocolEnum::SECTOR_CLIENT);
        SectorBaselineResponse baseline;
        baseline.timeStep = update.timeStep = 100;
        proxy.tell(baseline);
        frame(34);  // the first one has no predecessor from which it could last
    }
    // Returns how often the world is updated in a frame that comes so many milliseconds after the last one.
    int frame(double milliseconds) {
        clock.advance(milliseconds);
        // Sends an update for each tick that has passed: with the clock at 250 and the tick at 0,
        // these are ticks 1 and 2. If the tick is ahead of the clock, none is sent.
        for (const int now = int(Clock::now() / 100); update.tick < now; proxy.tell(update)) ++update.tick;
        counter->updates = 0;
        Loop::turn();
        return counter->updates;
    }
};

}  // namespace

TEST_CASE_FIXTURE(SlowScreen, "slow frames: the sector keeps up with the server, also after a stall") {
    for (const double length : {1000, 490, 290, 199, 110, 95, 34}) {
        CAPTURE(length);
        // The stall leaves the sector 50 ticks of 100 ms behind. The 60 frames that follow have to
        // make up for them besides their own time, which is hardest with few updates per tick or
        // many ticks per frame. The lengths run one after another in the same sector.
        frame(5000);
        for (int i = 0; i < 60; ++i) frame(length);
        CHECK(simulation->SERVER_TICK - simulation->SIMULATED_TICK <= 2);
    }
}

TEST_CASE_FIXTURE(SlowScreen, "slow frames: updates are limited after a stall, and end with the place") {
    CHECK(frame(34) == 1);
    CHECK(frame(60) == 1);
    update.tick = 2147483646;  // after the last tick of a battle, the simulation never waits for the server
    // Reaches the largest 32-bit integer. From then on frame() sends no more updates, since the
    // tick is far ahead of the clock.
    ++update.tick;
    proxy.tell(update);
    frame(1000);
    // An hour holds 36000 ticks of 100 ms. Catching up with all of them in one frame would freeze
    // the game.
    CHECK(frame(3'600'000) <= 100);
    counter->leaves = true;
    // The first update leaves the sector, so the others that are due in this frame must not
    // follow.
    CHECK(frame(1000) == 1);
    CHECK(frame(1000) == 1);  // in the starbase
}

TEST_CASE_FIXTURE(GameFixture, "battle model: it knows the remaining time and each player's ships and buildings") {
    battles().battleStartTick = 1000;
    battles().battleEndTick = 4000;
    // A tick lasts 100 ms. Before the start the whole length counts, (4000 - 1000) * 100 = 300000;
    // at 2500 there are 1500 ticks left, so 150000; after the end the result stays at 0.
    for (auto [tick, remaining] : {std::pair{500, 300000}, {2500, 150000}, {5000, 0}}) {
        simulation->SIMULATED_TICK = tick;
        CHECK(battles().timeRemaining() == remaining);
    }
    // A tick this far below the start would count as the whole length, so the finished flag has to
    // decide.
    simulation->SIMULATED_TICK = -2147483647;  // the tick after a battle's last message
    battles().finished = true;
    CHECK(battles().timeRemaining() == 0);
    *simulation = {};

    BattleEntityData entity;
    // The ship has 5 of 10 health. The building has a maximum of 0, which must not upset adding
    // it.
    for (auto type : {BattleEntityTypeEnum::SHIP, BattleEntityTypeEnum::PYLON}) {
        entity.id = "e" + std::to_string(int(type));
        entity.ownerId = "7";
        entity.type = type;
        entity.shipPrototype = "VUR_Corvette1";
        entity.currentHealth = 5;
        entity.maxHealth = type == BattleEntityTypeEnum::SHIP ? 10 : 0;
        battles().addBattleEntity(entity);
    }
    // Stops the test if the list has another size, as the next line reads its first entry. Without
    // a type the query returns ships only, so the building isn't counted.
    REQUIRE(battles().getBattleEntitiesByPlayer("7").size() == 1);
    CHECK(battles().getBattleEntitiesByPlayer("7")[0]->healthPercent == 0.5);
    CHECK(battles().getBattleEntitiesByPlayer("7", "Building").size() == 1);
    battles().participantRatings["7"] = 9;
    CHECK(battles().getParticipantRating("7") == 9);
    // The rating falls back to the default of 1, and the entities go with it, so nothing leaks
    // into the next battle.
    battles().cleanup();
    CHECK(battles().getParticipantRating("7") == 1);
    CHECK(!battles().getBattleEntity("e1"));
}
