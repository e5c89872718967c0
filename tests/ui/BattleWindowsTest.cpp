/*
 * Checks with doctest what the windows around a battle show and send: its start and end, the scans
 * of wreckage, the battle log and the related toasts. The helpers build one small world from
 * SIDES. finishBattle, receiveBlueprint and offer write it into the models of the latest context,
 * while logs and details build server answers that a test can alter before it passes them on. A
 * typical case creates a player, fills the models, opens a window, lets time pass, and then
 * compares visible texts or takes the requests that were sent. As the models belong to the latest
 * context, the player has to exist before the helpers that fill them run.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <optional>

#include "Application.h"
#include "base/Chance.h"
#include "base/Clock.h"
#include "controller/command/AlertCommands.h"
#include "controller/command/ToastCommand.h"
#include "enum/server/BattleEntityTypeEnum.h"
#include "enum/server/UnavailableRerollEnum.h"
#include "event/BattleEvent.h"
#include "event/StarbaseEvent.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "model/Simulation.h"
#include "model/battle/BattleModel.h"
#include "model/battle/BattleRerollVO.h"
#include "model/battlelog/BattleLogModel.h"
#include "model/mission/BlueprintModel.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "pack/texts/Texts.h"
#include "service/language/Localization.h"
#include "service/server/incoming/BattleResponses.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/incoming/data/BattleRecords.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/ui/Windows.h"
#include "tests/ui/Work.h"
#include "ui/modal/battle/BattleEndView.h"
#include "ui/modal/battle/BattleStartView.h"
#include "ui/modal/battle/GameOfChanceListView.h"
#include "ui/modal/battlelog/BattleLogDetailView.h"
#include "ui/modal/battlelog/BattleLogListView.h"
#include "ui/toast/ToastView.h"
#include "util/CommonFunctionUtil.h"

namespace {

// The default battle key: offers, refusals and the battle end window have to carry the same one,
// or the window wouldn't find the scan that belongs to its battle.
constexpr const char* BATTLE = "battle1";
constexpr const char* BLUEPRINT = "Tech_Railgun_Epic";

// A participant's position in SIDES serves as its number in summary and logs, so the order of the
// entries is part of the test data.
struct Participant {
    const char *id, *name, *race, *faction;
    std::vector<const char*> fleet;  // hulls; empty if a base fights
};
// The first entry is the player himself: finishBattle and report make "7" the current user. The
// first two are enemies, so a count of 2 gives a duel. Entries 0 and 2 share a faction, which the
// case about the retreating captain requires, and entry 3 has no hulls and so stands for a base.
const std::vector<Participant> SIDES = {
    {"7",
     "Harrow",
     "Terran_Male1",
     "VUR",
     {"VUR_Battleship1", "VUR_Destroyer2", "VUR_Destroyer2", "VUR_Corvette1", "VUR_Corvette1", "VUR_HeavyFighter1"}},
    {"12",
     "Skarn Quickhand",
     "Lacerta_Male2",
     "Ziriraza",
     {"ROZ_Dreadnought1", "ROZ_Battleship1", "ROZ_Destroyer1", "ROZ_Corvette2", "ROZ_Fighter1", "ROZ_Fighter1"}},
    {"14", "Großadmiral Weißenfels", "Thanerian_Male1", "VUR", {"VUR_Dreadnought1"}},
    {"13", "Ysmira", "Veil_Female1", "Zavovovudiv", {}},
};

// Looks the model up afresh at each call. Cases that loop create a new player per round, and a
// reference kept from an earlier round would belong to that player's context.
template <class Model>
Model& model() {
    return Context::latest().get<Model>();
}

// Fills the battle model with the first `count` SIDES after their battle. Defeated fleets keep one damaged ship.
void finishBattle(const std::set<std::string>& victors, std::size_t count = SIDES.size()) {
    // SCRATCHES holds the health of a victor's ships by slot, and has six values because the
    // longest fleet in SIDES has six ships. A longer fleet needs more values here, or the index
    // runs past the end. The 0 in the fifth place means that even a victor has lost a ship.
    constexpr int WHOLE = 100, SCRATCHES[] = {83, 100, 55, 30, 0, 92};
    // This overwrites the current user, so a test that wants a different one has to set it after
    // this call, as the one with the watcher does.
    currentUser().id = "7";
    auto& battle = model<BattleModel>();
    // Comes before the participants are added, so that the model holds just this battle.
    battle.cleanup();
    for (std::size_t i = 0; i < count; ++i) {
        const Participant& one = SIDES[i];
        auto player = make<PlayerVO>();
        player->id = one.id;
        player->name = one.name;
        player->avatarName = one.race;
        player->faction = one.faction;
        model<PlayerModel>().addPlayer(player);
        battle.participantRatings[one.id] = 1180;
        battle.addParticipant(one.id);
        for (std::size_t slot = 0; slot < one.fleet.size(); ++slot) {
            BattleEntityData ship;
            // Joins the owner's id and the slot: the ships of "7" become "70" to "75", those of
            // "12" become "120" to "125". With the present ids no two ships share an id.
            ship.id = one.id + std::to_string(slot);
            ship.ownerId = one.id;
            ship.type = BattleEntityTypeEnum::SHIP;
            ship.shipPrototype = one.fleet[slot];
            ship.maxHealth = WHOLE;
            // Applies to the defeated: slot 0 keeps 12 of 100 health, and the other slots get 0.
            const double left = slot ? 0 : 12;
            ship.currentHealth = victors.contains(one.id) ? SCRATCHES[slot] : left;
            battle.addBattleEntity(ship);
        }
    }
}

// The record's id is the same in each call, while its prototype comes from the caller. A test can
// therefore refer to the blueprint in two ways: by "7.blueprint1" or by the prototype's name.
void receiveBlueprint(const std::string& blueprint, int parts) {
    BlueprintData data;
    data.id = "7.blueprint1";
    data.blueprintPrototype = blueprint;
    data.partsCollected = data.partsCollectedBank = parts;
    model<BlueprintModel>().importPlayerBlueprints(data);
}

// The server offers to scan a wreck: again if `blueprint` has been found there, otherwise for the first time.
void offer(const std::string& battle, const std::string& blueprint = "") {
    StarbaseAvailableRerollResponse chance;
    chance.battleKey = battle;
    chance.blueprintPrototype = blueprint;
    // In milliseconds: 262 seconds, or 4 minutes 22 seconds. The test of the offer's end relies on
    // this number for both its countdown text and its waiting time.
    chance.timeoutDelta = 262'000;
    model<BattleModel>().addAvailableReroll(chance);
}

// Sets up the window alone. The participants and offers come from the battle model, so
// finishBattle and offer are called first, with the same victors as here.
std::shared_ptr<View> openBattleEnd(const std::set<std::string>& victors, const std::string& blueprint = "") {
    return showView<BattleEndView>([&](auto& view) {
        view.battleID = BATTLE;
        view.victors = victors;
        // Tests look for these amounts as formatted text, such as "21,700" and "112,400 (full)",
        // so a change here has to be repeated there.
        view.looted = {.credits = 21'700, .alloy = 112'400, .energy = 3'150, .synthetic = 5'080};
        view.cargoFull = true;
        view.blueprintProtoName = blueprint;
    });
}

// Turns an entry of SIDES into its line in the battle log. The number must be a valid index of
// SIDES.
std::shared_ptr<BattleLogPlayerSummaryInfo> summary(std::size_t number) {
    auto one = make<BattleLogPlayerSummaryInfo>();
    one->playerKey = SIDES[number].id;
    one->name = SIDES[number].name;
    one->race = SIDES[number].race;
    one->faction = SIDES[number].faction;
    one->wasBase = SIDES[number].fleet.empty();
    // Gives each side a rating of its own: number 0 gets 900, number 2 gets 900 + 300 * 2 = 1500.
    // The test of the log's details recognizes the player's fleet by the 900.
    one->rating = 900 + 300 * int(number);
    return one;
}

// The battle log, newest first: a victory, a defeat, a draw, a battle of other players, and a victory over a base.
std::shared_ptr<BattleLogListResponse> logs() {
    constexpr double DAY = 86'400'000;
    // Pairs of winners and losers, as indices of SIDES. In the first battle 2 and 0 beat 1, and
    // the player stands last among the winners, which the test with the unknown hull relies on. A
    // draw has no winners, and lists both sides as losers.
    const std::pair<std::vector<std::size_t>, std::vector<std::size_t>> ALL[] = {
        {{2, 0}, {1}}, {{1}, {0}}, {{}, {3, 0}}, {{3}, {1}}, {{0}, {3}}};
    auto list = make<BattleLogListResponse>();
    for (int number = 0; const auto& [winners, losers] : ALL) {
        auto battle = make<BattleLogSummaryInfo>();
        battle->battleKey = "battle" + std::to_string(number) + ".battleLog";
        // The times are in milliseconds: battle 0 ended 50 minutes ago, battle 1 a day before
        // that, and so on. The number rises here, after the key has been made from it; an earlier
        // increment would shift the keys against the indices that tests use.
        battle->endTime = Clock::epoch() - 3'000'000 - DAY * number++;
        battle->hasReplay = true;
        for (std::size_t one : winners) battle->winners.push_back(summary(one));
        for (std::size_t one : losers) battle->losers.push_back(summary(one));
        list->battles.push_back(battle);
    }
    return list;
}

// Answers for one summary made by logs, with the same key and the same order of winners and
// losers, so that both can be matched afterwards.
std::shared_ptr<BattleLogDetailsResponse> details(const BattleLogSummaryInfo& battle) {
    auto answer = make<BattleLogDetailsResponse>();
    answer->battleKey = battle.battleKey;
    auto tell = [](const BattleLogPlayerSummaryInfo& who, double health) {
        auto one = make<BattleLogPlayerDetailInfo>();
        one->playerKey = who.playerKey;
        one->creditsGained = 21'700;
        one->blueprintGained = BLUEPRINT;
        // A base has no fleet record, so the lambda returns before it makes one. A test that wants
        // a base with ships beside it adds the base to a fleet's owner itself.
        if (who.wasBase) {
            one->base = make<BattleLogBaseDetailInfo>();
            one->base->baseHealth = health;
            return one;
        }
        one->fleet = make<BattleLogFleetDetailInfo>();
        one->fleet->fleetRating = who.rating;
        one->fleet->alloyGained = 2'500;
        one->fleet->energyGained = 3'150;
        one->fleet->syntheticGained = 5'080;
        // The summary carries no hulls, so they are found in SIDES through the player's key.
        // Someone who isn't listed there gets a fleet without ships.
        for (const Participant& someone : SIDES) {
            if (someone.id != who.playerKey) continue;
            for (const char* hull : someone.fleet) {
                auto ship = make<BattleLogEntityDetailInfo>();
                ship->protoName = hull;
                ship->health = health;
                one->fleet->ships.push_back(ship);
            }
        }
        return one;
    };
    // Health is a fraction of 1 here, unlike the 0 to 100 in finishBattle. The victors' ships keep
    // 74.9 percent, the losers' 10 percent.
    for (const auto& one : battle.winners) answer->winners.push_back(tell(*one, 0.749));
    for (const auto& one : battle.losers) answer->losers.push_back(tell(*one, 0.1));
    return answer;
}

// Opens the details of one battle from logs directly, without the list window or a request: 0 is a
// victory for the player, 1 a defeat, 2 a draw. The details are merged into the record before the
// window receives it.
std::shared_ptr<View> report(std::size_t number) {
    const auto list = logs();
    currentUser().id = "7";
    model<BattleLogModel>().addBattleLogList(*list);
    auto record = std::make_shared<BattleLogVO>(*list->battles[number]);
    record->updateWithDetails(*details(*list->battles[number]));
    return showView<BattleLogDetailView>([&](auto& view) { view.battleLog = record; });
}

// Joins the events into one string, so that a single comparison checks their type, their address,
// their number and their order.
struct Recorder : Object {
    void onBattle(BattleEvent& event) { recorded += event.type + " " + event.battleServerAddress + ";"; }
    std::string recorded;
};

}  // namespace

TEST_CASE("battle windows: texts fit in every language, and a double click acts once") {
    FixedChance same({});  // the same music and texts in each run
    // Each function prepares one scene and returns the window to look at. Together they cover the
    // outcomes and the states of a scan: offered, offered again, refused, and none at all.
    lookThrough({
        [] {
            auto view = showView<BattleStartView>([](auto& one) { one.update(0, 95); });
            return view;
        },
        [] {
            finishBattle({"7", "14"});
            // The offer below names this record by its id, so both have to agree on
            // "7.blueprint1".
            receiveBlueprint(BLUEPRINT, 5);
            offer(BATTLE, "7.blueprint1");
            return openBattleEnd({"7", "14"}, BLUEPRINT);
        },
        [] {
            finishBattle({"7"}, 2);
            offer(BATTLE);
            return openBattleEnd({"7"});
        },
        [] {
            finishBattle({"12"}, 2);
            StarbaseUnavailableRerollResponse refusal;
            refusal.battleKey = BATTLE;
            refusal.reason = UnavailableRerollEnum::FARM_PENALTY;
            model<BattleModel>().addUnavailableReroll(refusal);
            return openBattleEnd({"12"});
        },
        [] {
            // A draw with all four participants, the base among them, and with no offer or refusal
            // of a scan.
            finishBattle({});
            return openBattleEnd({});
        },
        [] { return showView<GameOfChanceListView>(); },
        [] {
            receiveBlueprint(BLUEPRINT, 5);
            offer("one", "7.blueprint1");
            offer("other");
            return showView<GameOfChanceListView>();
        },
        [] { return showView<BattleLogListView>(); },
        [] {
            currentUser().id = "7";
            auto view = showView<BattleLogListView>();
            // The list arrives after the window has opened, so this scene also needs the window to
            // take up a change of the model. The scene before it shows the list while it is empty.
            model<BattleLogModel>().addBattleLogList(*logs());
            return view;
        },
        [] { return report(0); },
        [] { return report(1); },
        [] { return report(2); },
    });
}

namespace {

// A player with a connection whose server side the test plays.
struct ConnectedPlayer : Proxy, Player {
    // The recorder's initializer runs before this body although it is declared below, so the
    // pointer handed to the event is already valid. The shared pointer in the player then keeps
    // the recorder alive for the test.
    ConnectedPlayer() {
        connect(context);
        context.get<CommonFunctionUtil>();  // opens the palladium shop
        context.events.add<BattleEvent>(BattleEvent::BATTLE_REPLAY, on<&Recorder::onBattle>(recorder.get()));
    }
    std::shared_ptr<Recorder> recorder = make<Recorder>();
};

}  // namespace

TEST_CASE("battle end: the window says why the wreckage holds nothing") {
    // The server's reason is the same in both rounds, yet the text differs: it depends on whether
    // anyone has won.
    for (auto& [victors, why] : {std::pair{std::set<std::string>{"12"}, "This wreckage holds no blueprints."},
                                 {std::set<std::string>{}, "Nobody has won: there is no wreckage to share out."}}) {
        Player player;
        finishBattle(victors, 2);
        StarbaseUnavailableRerollResponse refusal;
        refusal.battleKey = BATTLE;
        refusal.reason = UnavailableRerollEnum::BAD_ENCOUNTER;
        model<BattleModel>().addUnavailableReroll(refusal);
        openBattleEnd(victors);
        player.pass(1000);
        CHECK(player.sees(why));
    }
}

TEST_CASE("battle start: the countdown runs, and follows the server's updates") {
    Player player;
    // The window receives the current tick and the tick of the start, at ten ticks per second, and
    // drops the remainder: 95 - 0 ticks show as 9 seconds. The last two rows are a start that is
    // due and one that has passed by 30 ticks; both show zero, not a negative time.
    for (auto [tick, start, shown] : {std::tuple{0, 95, "00:00:09"},
                                      {0, 100, "00:00:10"},
                                      {0, 1'000, "00:00:100"},
                                      {50, 50, "00:00:00"},
                                      {50, 20, "00:00:00"}}) {
        auto view = player.open<BattleStartView>([=](auto& one) { one.update(tick, start); });
        // Repeats the numbers the window was opened with: an update that brings nothing new
        // mustn't disturb the display.
        view->update(tick, start);
        player.pass(20);
        CHECK_MESSAGE(player.sees(shown), shown);
        // The window gets time to close before the next row, or its text could still be in sight
        // and satisfy the wrong check.
        view->destroy();
        player.pass(600);
    }
    auto view = player.open<BattleStartView>([](auto& one) { one.update(0, 95); });
    player.pass(500);
    CHECK(player.sees("00:00:08"));
    // Now 95 - 30 = 65 ticks are left, which is 6 seconds. Left to itself the countdown would
    // still be above that after the next 900 ms, so the 6 shows that the update has been applied.
    view->update(30, 95);
    player.pass(900);
    CHECK(player.sees("00:00:06"));
    player.pass(200);
    CHECK(player.sees("00:00:05"));
}

TEST_CASE("battle end: the window names the player's outcome, and both OK and Escape lead to the base") {
    // Hides the recorder above within this test, where it is enough to count the events.
    struct Recorder : Object {
        void hear() { ++times; }
        int times = 0;
    };
    // The first round needs more than two participants, since the victor "14" is the third entry
    // of SIDES. The other rounds are duels between "7" and "12".
    for (const auto& [victors, count, outcome] :
         {std::tuple{std::set<std::string>{"7", "14"}, 4, "VICTORY"}, {{"12"}, 2, "DEFEAT"}, {{}, 2, "DRAW"}}) {
        Player player;
        finishBattle(victors, std::size_t(count));
        openBattleEnd(victors);
        player.pass(600);
        CHECK_MESSAGE(player.sees(outcome), outcome);
        // The heading for the victors depends on whether anyone has won, not on the player's own
        // outcome, so it is expected in the defeat too.
        CHECK(player.sees("VICTOR") == !victors.empty());
        // The cargo is marked as full in all three rounds, but the note belongs to the loot of a
        // victor and mustn't appear for a loser or in a draw.
        CHECK(player.sees("112,400 (full)") == (std::string(outcome) == "VICTORY"));
        CHECK(player.sees("21,700"));
        auto recorder = make<Recorder>();
        player.context.events.add<StarbaseEvent>(StarbaseEvent::ENTER_BASE, on<&Recorder::hear>(recorder.get()));
        // The draw is closed with Escape, the victory and the defeat with the button. The credits
        // were visible before, so their absence afterwards shows that the window has gone.
        if (victors.empty())
            player.press(SDLK_ESCAPE);
        else
            player.click("OK");
        player.pass(600);
        CHECK_FALSE(player.sees("21,700"));
        CHECK(recorder->times == 1);
    }
    Player watcher;
    finishBattle({"12"});
    // Has to follow finishBattle, which makes "7" the current user. "99" took no part in the
    // battle, so neither victory nor defeat applies to this player.
    currentUser().id = "99";
    openBattleEnd({"12"});
    watcher.pass(600);
    CHECK(watcher.sees("THE BATTLE IS OVER"));
}

TEST_CASE("siege: its rules are explained in the server's own words, or not at all") {
    for (const bool hasWords : {true, false}) {
        CAPTURE(hasWords);
        // The bare tables are in place before the player is created and, as locals are destroyed
        // in reverse order, outlast the player in each round. The optional limits them to the
        // round without words.
        std::optional<BareTables> other;
        if (!hasWords) other.emplace();
        Player player;
        player.context.events.map<ToastEvent, ToastCommand>(ToastEvent::SHOW_TOAST);
        application->STATE = StateEvent::GAME_BATTLE;
        finishBattle({"7"}, 2);
        auto& battle = model<BattleModel>();
        battle.battleServerAddress = BATTLE;
        battle.isBaseCombat = true;
        // The base belongs to the loser "12", hence the later text that it has been taken.
        battle.baseOwnerID = "12";
        StateEvent arrival(StateEvent::GAME_BATTLE);
        SiegeCommand{player.context}.execute(arrival);
        player.pass(600);
        CHECK(bool(ViewController::instance().getView<ToastView>()) == hasWords);
        openBattleEnd({"7"});
        player.pass(600);
        CHECK(player.sees("The command center has fallen: the base is taken.") == hasWords);
        // Holds in both rounds: where a text doesn't exist, the player mustn't see its key
        // instead.
        CHECK(player.sight().find("CodeString") == std::string::npos);
    }
}

TEST_CASE("battle end: amounts that a victor has lost are red") {
    Player player;
    finishBattle({"7"}, 2);
    player.open<BattleEndView>([](auto& view) {
        view.battleID = BATTLE;
        view.victors = {"7"};
        // The same digits with opposite signs, so the two amounts differ in nothing but what the
        // test is about.
        view.looted = {.credits = 8'888, .alloy = -8'888};
    });
    // Judges the color from the rendered picture, in an area of 40 by 60 pixels around the middle
    // of the text. The amount has to be visible, since the result of find is used unchecked.
    auto isRed = [&](const char* amount) {
        constexpr int WIDTH = 40, HEIGHT = 60;
        const Point middle = *player.find(amount);
        const auto picture = stage().picture();
        int most = -0xFF;  // of red over green in any pixel of the amount
        for (int x = 0; x < WIDTH; ++x)
            for (int y = 0; y < HEIGHT; ++y) {
                const std::uint32_t pixel =
                    picture->pixel(int(middle.x) - WIDTH / 2 + x, int(middle.y) - HEIGHT / 2 + y);
                // Red lies in bits 16 to 23 and green in bits 8 to 15. Grey or white gives a
                // difference of 0, a pixel with red 0xE0 and green 0x30 gives 0xB0, which is above
                // the limit of 0x40. The largest difference counts, because much of the area is
                // background.
                most = std::max(most, int(pixel >> 16 & 0xFF) - int(pixel >> 8 & 0xFF));
            }
        return most > 0x40;
    };
    CHECK_FALSE(isRed("8,888"));
    CHECK(isRed("-8,888"));
}

TEST_CASE("battle end: the notice that the base is under attack closes") {
    Player player;
    finishBattle({"7"});
    application->STATE = StateEvent::GAME_BATTLE;
    ToastEvent notice(ToastEnum::SIEGE_ADVICE);
    notice.strings = {"CodeString.Toast.SendHelp"};
    ToastCommand{player.context}.execute(notice);
    player.pass(500);
    CHECK(player.sees(Localization::getString("CodeString.Toast.SendHelp")));
    BattleEvent end(BattleEvent::BATTLE_ENDED);
    // The result is left at its defaults: the end of the battle alone has to close the notice,
    // whoever has won.
    end.result = make<BattleHasEndedResponse>();
    BattleAlertCommand{player.context}.execute(end);
    player.pass(500);
    CHECK_FALSE(player.sees(Localization::getString("CodeString.Toast.SendHelp")));
}

TEST_CASE("scans: each is paid once, and its find is shown when the server answers") {
    ConnectedPlayer player;
    // Starts without premium currency, so that the first click tests the refusal to send a request
    // that the player can't afford.
    currentUser().wallet.overridePremium(0);
    offer(BATTLE);
    offer("other");
    auto window = player.open<GameOfChanceListView>();
    for (const char* battle : {BATTLE, "other"}) offer(battle);  // the server repeats the offers at each login
    player.click("DEEP SCAN");
    CHECK(player.quiet());  // the player can't pay
    currentUser().wallet.overridePremium(1000);
    player.click("DEEP SCAN");
    // Either of the two offers may be the one clicked, so the key is read from the request and
    // used for the answer.
    const std::string battle = player.take<StarbaseRerollBlueprintChanceRequest>()->battleKey;
    player.pass(20);
    StarbaseRerollChanceResultResponse gained;
    gained.battleKey = battle;
    gained.reward.alloy = 4321;
    model<BattleModel>().updateRerollFromScan(gained);
    player.pass(20);
    CHECK(player.sees("4,321"));

    receiveBlueprint(BLUEPRINT, 5);
    // The position is kept because the later click has to hit the same spot after the button has
    // given way to the result.
    const Point scan = *player.find("DEEP SCAN");
    player.click(scan);
    StarbaseRerollChanceResultResponse found;
    found.battleKey = player.take<StarbaseRerollBlueprintChanceRequest>()->battleKey;
    found.blueprintPrototype = BLUEPRINT;
    model<BattleModel>().updateRerollFromScan(found);
    player.pass(20);
    CHECK(player.sees("5 / 15"));
    player.pass(1000);
    player.click(scan);  // a second click, as the answer took long
    CHECK(player.quiet());
    player.click("COMPLETE");
    player.settle();
    // Completing costs currency, so it asks first. No request may leave before the player says
    // yes.
    CHECK(player.sight().find("Before you can research it, you still need:") != std::string::npos);
    CHECK(player.quiet());
    player.click("YES");
    // The blueprint takes 15 parts and the player has 5, so 10 are bought. The full count is then
    // expected although the test has sent no answer to the purchase.
    CHECK(player.take<StarbaseBuyoutBlueprintRequest>()->partsPurchased == 10);
    player.settle();
    CHECK(player.sees("15 / 15"));
    CHECK_FALSE(player.sees("COMPLETE"));

    window->destroy();
    offer("third", "7.blueprint1");
    player.open<GameOfChanceListView>();
    player.click("SCAN AGAIN");
    // Scanning again sends a different type of request from a first scan, because here a find is
    // given back.
    CHECK(player.take<StarbaseRerollBlueprintReceivedRequest>()->battleKey == "third");
    player.pass(20);
    CHECK(player.sees("5 / 15"));  // the old find is shown until the result comes
    CHECK_FALSE(player.sees("COMPLETE"));
}

TEST_CASE("scans: the first click scans again, even if the found part arrives after the offer") {
    ConnectedPlayer player;
    currentUser().wallet.overridePremium(1000);
    // The offer names a blueprint of which the player has no record yet. The record follows when
    // the window is already open, and the change mustn't swallow the next click.
    offer(BATTLE, BLUEPRINT);
    player.open<GameOfChanceListView>();
    receiveBlueprint(BLUEPRINT, 1);
    player.point(*player.find("SCAN AGAIN"));
    player.pass(1000);
    CHECK(player.sees("Gives back what was found, and looks for something else"));
    player.click("SCAN AGAIN");
    CHECK(player.take<StarbaseRerollBlueprintReceivedRequest>()->battleKey == BATTLE);
}

TEST_CASE("scans: after a refusal the find is shown as before, and the player can try again") {
    for (const char* button : {"SCAN AGAIN", "COMPLETE"}) {
        CAPTURE(button);
        ConnectedPlayer player;
        currentUser().wallet.overridePremium(1000);
        receiveBlueprint(BLUEPRINT, 5);
        offer(BATTLE, BLUEPRINT);
        auto window = player.open<GameOfChanceListView>();
        // Makes one purchase with either button. Completing needs a confirmation as well, scanning
        // again doesn't. The comparison goes through std::string, as two const char pointers would
        // be compared by address.
        auto buy = [&] {
            player.click(button);
            player.settle();
            if (button == std::string("COMPLETE")) player.click("YES");
        };
        // Two rounds, because the button has to come back after each refusal and work again. The
        // first argument of hearOfWork counts this player's purchases from 0, so the third one
        // below is refused with 2.
        for (int tries = 0; tries < 2; ++tries) {
            buy();
            player.pass(1000);
            CHECK_FALSE(player.sees(button));
            hearOfWork(tries, 0, BATTLE, 0, StarbaseTransactionStateEnum::FAILED);
            player.pass(1000);
            CHECK(player.sees("5 / 15"));
        }
        buy();
        // With the window closed, the refusal has to restore the find in the model, from which the
        // next window is filled.
        window->destroy();  // closed before the answer
        player.pass(600);
        hearOfWork(2, 0, BATTLE, 0, StarbaseTransactionStateEnum::FAILED);
        player.open<GameOfChanceListView>();
        CHECK(player.sees("5 / 15"));
        CHECK(player.sees(button));
    }
}

TEST_CASE("scans: after a refused scan, another find of the same blueprint still shows all its parts") {
    ConnectedPlayer player;
    currentUser().wallet.overridePremium(1000);
    receiveBlueprint(BLUEPRINT, 5);
    // Both finds point to one blueprint record with 5 parts, so a refusal for one of them must
    // leave the count of the other intact.
    for (const char* battle : {BATTLE, "other"}) offer(battle, BLUEPRINT);
    player.open<GameOfChanceListView>();
    player.click("SCAN AGAIN");
    player.pass(1000);
    player.click("COMPLETE");  // the first scan is still under way
    // Refuses the scan, which was the first purchase, while the other find is being completed.
    hearOfWork(0, 0, BATTLE, 0, StarbaseTransactionStateEnum::FAILED);
    player.pass(1000);
    CHECK_FALSE(player.sees("1 / 15"));
}

TEST_CASE("scans: a find shows its parts even if they arrive after the offer or the result") {
    // An offer may name its find by prototype or by the id of the player's record. Both have to
    // lead to the same 5 parts once the record arrives.
    for (const char* named : {BLUEPRINT, "7.blueprint1"}) {
        ConnectedPlayer player;
        offer(BATTLE, named);
        player.open<GameOfChanceListView>();
        CHECK_FALSE(player.sees("COMPLETE"));
        receiveBlueprint(BLUEPRINT, 5);
        player.pass(20);
        CHECK(player.sees("5 / 15"));
        CHECK(player.sees("COMPLETE"));
    }
    ConnectedPlayer player;
    currentUser().wallet.overridePremium(1000);
    offer(BATTLE);
    player.open<GameOfChanceListView>();
    player.click("DEEP SCAN");
    StarbaseRerollChanceResultResponse found;
    found.battleKey = BATTLE;
    found.blueprintPrototype = BLUEPRINT;
    model<BattleModel>().updateRerollFromScan(found);
    player.pass(20);
    // The result names the blueprint, but the player's record hasn't come yet. Without its count
    // of parts there is nothing to complete.
    CHECK_FALSE(player.sees("COMPLETE"));
    receiveBlueprint(BLUEPRINT, 5);
    player.pass(20);
    CHECK(player.sees("5 / 15"));
    CHECK(player.sees("COMPLETE"));
}

TEST_CASE("scans: a declined offer is shown again when the server repeats it") {
    ConnectedPlayer player;
    currentUser().wallet.overridePremium(1000);
    offer(BATTLE);
    auto window = player.open<GameOfChanceListView>();
    // Aims by position instead of by text: x is 25 + 483 - 34 + 8 = 482 and y is 64 + 12 + 8 = 84
    // in the window's own coordinates. These numbers follow the layout of the list and have to
    // change with it.
    player.click(window->toGlobal({25 + 483 - 34 + 8, 64 + 12 + 8}));
    player.pass(20);
    CHECK(!player.sees("DEEP SCAN"));
    const std::string empty = Localization::getString("CodeString.PendingScans.Empty");
    CHECK(player.sees(empty));
    // The same offer as before: declining removes it from the list, but mustn't block it when the
    // server sends it again.
    offer(BATTLE);
    player.pass(1000);
    CHECK(!player.sees(empty));
    player.click("DEEP SCAN");
    CHECK(player.take<StarbaseRerollBlueprintChanceRequest>()->battleKey == BATTLE);
}

TEST_CASE("battle end: a click just after the window has opened buys no scan") {
    ConnectedPlayer player;
    finishBattle({"7"});
    currentUser().wallet.overridePremium(1000);
    offer(BATTLE);
    openBattleEnd({"7"});
    // At 600 ms the button is already there but must ignore the click; after another 600 ms the
    // same click has to send the request.
    player.pass(600);
    player.click("DEEP SCAN");
    CHECK(player.quiet());
    player.pass(600);
    player.click("DEEP SCAN");
    player.take<StarbaseRerollBlueprintChanceRequest>();
}

TEST_CASE("scans: an offer ends when its time is over") {
    Player player;
    offer(BATTLE);
    player.open<GameOfChanceListView>();
    player.pass(1000);
    CHECK(player.sees("04m 21s"));
    // One second has passed already, so this goes a second beyond the 262 of the offer. The entry
    // stays in sight with its note, but its button is gone.
    player.pass(262'000);
    CHECK_FALSE(player.sees("DEEP SCAN"));
    CHECK(player.sees("FADING SIGNAL"));
}

TEST_CASE("battle log: the newest battle comes first, each with its details and a replay") {
    ConnectedPlayer player;
    currentUser().id = "7";
    player.open<BattleLogListView>();
    player.take<BattleLogListRequest>();
    CHECK(player.sees("No battles yet"));
    auto list = logs();
    list->battles.resize(2);
    // Leaves a single battle with a replay among the two, so the click on the button below can't
    // hit the wrong one.
    list->battles[1]->hasReplay = false;
    list->battles.push_back(list->battles.front());  // a duplicate
    std::ranges::reverse(list->battles);
    list->battles.push_back(make<BattleLogSummaryInfo>());  // a damaged record without participants
    list->battles.back()->battleKey = "torn";
    model<BattleLogModel>().addBattleLogList(*list);
    player.pass(20);
    CHECK_FALSE(player.sees("No battles yet"));
    CHECK(player.find("VICTORY")->y < player.find("DEFEAT")->y);
    player.click("REPLAY");
    // The address of the replay is the battle's key without its ending: "battle0.battleLog"
    // becomes "battle0".
    CHECK(player.recorder->recorded == "replay battle0;");
    CHECK(player.take<BattleLogDetailRequest>()->battleLogID == "battle0.battleLog");  // recordings contain no loot
    player.click("VICTORY");
    CHECK(player.take<BattleLogDetailRequest>()->battleLogID == "battle0.battleLog");
    player.pass(600);
    model<BattleLogModel>().addBattleLogDetail(*details(*logs()->battles[1]));  // a late answer to an earlier request
    player.pass(20);
    CHECK_FALSE(player.sees("DEFEATED"));
    auto answer = details(*logs()->battles[0]);
    // The last winner is the player, whose first ship gets a hull that the client doesn't know.
    // Its raw name mustn't be shown, and the rest of the details must still appear.
    answer->winners.back()->fleet->ships[0]->protoName = "HullOfTomorrow";
    model<BattleLogModel>().addBattleLogDetail(*answer);
    player.pass(20);
    CHECK_FALSE(player.sees("HullOfTomorrow"));
    CHECK(player.sees("DEFEATED"));
    CHECK(player.sees("Fleet rating 900"));

    // This is the player's ally in battle 0. The button needs to know where the base is, so it may
    // appear only after the record with a sector has been added.
    auto other = make<PlayerVO>();
    other->id = SIDES[2].id;
    model<PlayerModel>().addPlayer(other);  // a record without the sector of the base
    CHECK_FALSE(player.sees("VIEW BASE"));
    other->baseSector = "sector1";
    model<PlayerModel>().addPlayer(other);
    CHECK(player.sees("VIEW BASE"));
}

TEST_CASE("battle log: the player's side stands alone if the other isn't listed") {
    // The player is either the sole winner with no losers, or the sole loser with no winners,
    // which counts as a draw.
    for (const char* decision : {"VICTORY", "DRAW"}) {
        ConnectedPlayer player;
        currentUser().id = "7";
        player.open<BattleLogListView>();
        auto list = logs();
        list->battles.resize(1);
        // A reference into the list, so the changes below reach the summary that the model
        // receives and the one that details answers for.
        BattleLogSummaryInfo& battle = *list->battles[0];
        (*decision == 'V' ? battle.winners : battle.losers).assign(1, summary(0));
        (*decision == 'V' ? battle.losers : battle.winners).clear();
        model<BattleLogModel>().addBattleLogList(*list);
        player.pass(600);
        player.click(decision);
        // Uses next instead of take, as the request for the list, sent when the window opened,
        // hasn't been taken here.
        CHECK(player.next<BattleLogDetailRequest>()->battleLogID == "battle0.battleLog");
        model<BattleLogModel>().addBattleLogDetail(*details(battle));
        player.pass(600);
        CHECK_MESSAGE(player.sees("BATTLE LOG"), player.sight());
    }
}

TEST_CASE("battle log: a captain who has retreated isn't the opponent of the friends who then win") {
    constexpr std::size_t ME = 0, FRIEND = 2, ENEMY = 1;
    // The case makes sense only while both are in one faction; this stops it if SIDES is changed.
    REQUIRE(SIDES[ME].faction == SIDES[FRIEND].faction);
    for (const std::size_t retreats : {ME, FRIEND}) {
        Player player;
        currentUser().id = SIDES[ME].id;
        player.open<BattleLogListView>();
        auto list = logs();
        list->battles.resize(1);
        // The sum picks the other of the two friends: if 0 retreats, 0 + 2 - 0 = 2 wins; if 2
        // retreats, 0 + 2 - 2 = 0 wins. The one who retreats is listed beside the enemy among the
        // losers.
        list->battles[0]->winners = {summary(ME + FRIEND - retreats)};
        list->battles[0]->losers = {summary(retreats), summary(ENEMY)};
        model<BattleLogModel>().addBattleLogList(*list);
        player.pass(600);
        CHECK(player.sees(SIDES[ENEMY].name));
        CHECK_FALSE(player.sees(SIDES[FRIEND].name));
        CHECK(player.sees("(Victory)") == (retreats == FRIEND));  // the enemy hasn't won
    }
}

TEST_CASE("battle log: a loser sees the lost cargo, or the victors' loot if the loss isn't recorded") {
    // A recorded loss of 0 isn't the same as no record: with 0 neither amount may appear, whereas
    // an empty object falls back to the victors' 2,500 alloy, shown as a loss.
    for (const auto& [cargo, shown] : {std::pair{R"({"alloyCargoChange": -1234})", "-1,234"},
                                       {R"({"alloyCargoChange": 0})", "0"},
                                       {"{}", "-2,500"}}) {
        Player player;
        currentUser().id = "7";
        auto summary = logs()->battles[1];
        auto told = details(*summary);
        for (auto& loser : told->losers) {
            loser->creditsGained = 0;
            // Replaces the fleet made by details, whose gains would otherwise stand beside the
            // loss under test.
            loser->fleet = make<BattleLogFleetDetailInfo>();
            Fields in = Fields::json(Value::parse(cargo));
            loser->fleet->fields(in);
        }
        auto record = std::make_shared<BattleLogVO>(*summary);
        record->updateWithDetails(*told);
        player.open<BattleLogDetailView>([&](auto& view) { view.battleLog = record; });
        player.pass(600);
        for (const char* alloy : {"-1,234", "-2,500"})
            CHECK_MESSAGE(player.sees(alloy) == (shown == std::string(alloy)), player.sight());
    }
}

TEST_CASE("battle log: a base's health is shown, however many ships fought beside it") {
    // The winner of battle 1 has six ships in SIDES. The counts lie on both sides of that, down to
    // a base without ships.
    for (std::size_t ships : {0, 5, 6, 7, 12}) {
        CAPTURE(ships);
        Player player;
        const auto list = logs();
        auto answer = details(*list->battles[1]);
        auto& owner = *answer->winners[0];
        owner.base = make<BattleLogBaseDetailInfo>();
        owner.base->baseHealth = 0.5;
        // Shortens the fleet or fills it up with copies of its first ship, so that a count of 12
        // needs no further test data.
        owner.fleet->ships.resize(ships, owner.fleet->ships[0]);
        BattleLogVO record(*list->battles[1]);
        record.updateWithDetails(*answer);
        player.open<BattleLogDetailView>([&](auto& view) { view.battleLog = std::make_shared<BattleLogVO>(record); });
        CHECK(player.sees("50% Base"));
    }
}

TEST_CASE("battle log: each filter requests its own list") {
    for (const Language& language : LANGUAGES) {
        // Created before the player, so that it is there for the first request and is destroyed
        // after the player.
        FakeNetwork network;
        Player player(language.tag);
        currentUser().id = "7";
        // Has to be set before the window opens, because opening it already requests the player's
        // own list.
        application->BATTLE_WEB_PATH = "http://battles";
        player.open<BattleLogListView>();
        // Searches all transfers so far, not just the latest, so other requests in between don't
        // matter.
        auto asked = [&](const char* url) {
            return std::ranges::any_of(network.transfers, [&](auto& one) { return one->request.url == url; });
        };
        CHECK(asked("http://battles?p=7"));
        for (const std::string& fault : player.faults()) FAIL_CHECK(language.tag << ": " << fault);
        player.click(Localization::getString("CodeString.BattleLog.ShowBestPvE"));
        player.pass(20);
        CHECK(asked("http://battles?bestpve"));
        // The application object outlives this round, so the path is cleared to keep later cases
        // from requesting their lists from the web.
        application->BATTLE_WEB_PATH.clear();
    }
}
