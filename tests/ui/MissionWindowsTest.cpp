/*
 * Plays through the story dialogues, the captain's log, the news, the daily reward and other
 * windows, with models filled as if by the server. The helpers at the top write into the models of
 * the latest context. Reader joins a Player with a Proxy and maps events to commands; a case then
 * starts a command with tell() or welcome(), clicks its way on, takes out the requests that were
 * sent and uses quiet() to check that there are no more. Requests therefore have to be taken
 * before quiet() is asked. Some cases go through all languages instead and look for texts that
 * don't fit.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <array>

#include "Application.h"
#include "base/Clock.h"
#include "controller/GameController.h"
#include "controller/command/AlertCommands.h"
#include "controller/command/MissionCommand.h"
#include "controller/command/WelcomeBackCommand.h"
#include "enum/FactionEnum.h"
#include "enum/server/ChatChannelEnum.h"
#include "event/SectorEvent.h"
#include "event/StarbaseEvent.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "model/Transition.h"
#include "model/achievement/AchievementModel.h"
#include "model/asset/AssetModel.h"
#include "model/chat/ChatModel.h"
#include "model/event/EventModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/MissionInfoVO.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/motd/MotDDailyRewardModel.h"
#include "model/motd/MotDModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/StarbaseModel.h"
#include "pack/tables/GameTables.h"
#include "pack/texts/Texts.h"
#include "service/language/Localization.h"
#include "service/loading/RequestLoadEvent.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/outgoing/BattleRequests.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/ui/Windows.h"
#include "ui/alert/AttackAlert.h"
#include "ui/hud/BridgeView.h"
#include "ui/hud/ChatView.h"
#include "ui/hud/MiniMapView.h"
#include "ui/modal/construction/ConstructionView.h"
#include "ui/modal/credits/CreditsView.h"
#include "ui/modal/event/EventView.h"
#include "ui/modal/faq/FAQView.h"
#include "ui/modal/information/BaseActionPromptModal.h"
#include "ui/modal/information/FullScreenPromptModal.h"
#include "ui/modal/mission/CaptainsLogView.h"
#include "ui/modal/mission/DialogueView.h"
#include "ui/modal/motd/DailyRewardView.h"
#include "ui/modal/motd/MessageOfTheDayView.h"
#include "ui/modal/offers/OfferView.h"

namespace {

// In milliseconds, like the durations given to pass().
constexpr double HOUR = 3'600'000;
constexpr const char* BLUEPRINT = "Tech_Railgun_Epic";

// Reaches the context that was created last, so the helpers need no parameter for it, but a Player
// has to exist when they run.
template <class Model>
Model& model() {
    return Context::latest().get<Model>();
}

enum Answer { OFFERED, ACCEPTED };

// The server sends this as the current mission of the story.
void receiveMission(const std::string& mission, Answer answer = ACCEPTED, int progress = 0) {
    static const std::map<std::string, std::string> FACTIONS{
        {"VUR", FactionEnum::VUR}, {"SOV", FactionEnum::ZAVOVOVUDIV}, {"ROZ", FactionEnum::ZIRIRAZA}};
    // The mission's first three letters choose the player's faction, "VUR_Ch6_M3" for example VUR.
    // With other letters at() throws.
    currentUser().faction = FACTIONS.at(mission.substr(0, 3));
    MissionData data;
    // Requests about the mission carry this id, not the name of the prototype.
    data.id = "7.mission." + mission;
    data.missionPrototype = mission;
    data.accepted = answer == ACCEPTED;
    data.progress = progress;
    model<MissionModel>().importMissionData(data);
}

// Opens the dialogue directly, without the command that normally does it, so it needs no mapped
// events. The mission is only offered at this point.
std::shared_ptr<View> openDialogue(const std::string& mission, const char* moment) {
    receiveMission(mission, OFFERED);
    auto presenter = Context::latest().presenter<IMissionPresenter>();
    return showView<DialogueView>([&](auto& view) {
        view.info = presenter->getMissionInfo(moment);
        view.state = moment;
    });
}

std::shared_ptr<View> event(const char* name, double score) {
    // Parsed once and used again for later contexts, as the windows are opened many times.
    static const Value tables = Value::parse(GameTables::game().file("data/Event_Castovar_01.txt"));
    const auto& events = model<PrototypeModel>().getEventPrototypes();
    // A new context has no events yet; adding them only then avoids adding them twice. `events` is
    // a reference, so the search below sees the added ones.
    if (events.empty()) model<PrototypeModel>().addPrototypeData(tables);
    auto record = std::ranges::find(events, name, [](auto& event) { return event->name(); });
    REQUIRE(record != events.end());
    auto event = std::make_shared<EventVO>(*record, EventStateEnum::RUNNING, 40 * HOUR);
    model<EventModel>().addEvents(event, {event}, {});
    StarbaseAllScoresResponse scores;
    scores.scores = {make<ScoreData>()};
    // The event finds the player's score by this key.
    scores.scores[0]->scoreKey = event->scoreKey();
    scores.scores[0]->value = score;
    model<AchievementModel>().addAllScoreData(scores);
    return showView<EventView>();
}

void receiveNews(const std::vector<std::string>& texts) {
    StarbaseMotdListResponse news;
    for (const std::string& text : texts) {
        auto message = make<MotdData>();
        // The number is taken before the message is added, so keys start with news0 and the ninth
        // message is news8. Each call starts again at news0.
        message->key = "news" + std::to_string(news.motds.size());
        message->title = "Großadmiral Weißenfels grüßt alle Kapitäne der Randwelten";
        message->text = text;
        message->imageURL = "Banner_1.png";
        news.motds.push_back(message);
    }
    model<MotDModel>().addMessages(news);
}

// Both times count from now: with `untilClaim` 0 the crate can be claimed at once. By default the
// reset is far away and plays no part.
void receiveDailyState(int day, double untilClaim, double untilReset = 100 * HOUR) {
    StarbaseDailyResponse state;
    state.escalation = day;
    state.canNextClaimDelta = untilClaim;
    state.dailyResetsDelta = untilReset;
    model<MotDDailyRewardModel>().addData(state);
}

std::shared_ptr<View> reward(const DailyRewardView::Rewards& rewards) {
    return showView<DailyRewardView>([&](auto& view) { view.rewards = rewards; });
}

}  // namespace

TEST_CASE("mission windows: texts fit in every language, and a double click acts once") {
    // Each function opens one window in a state that is hard on the layout: long lines, large
    // numbers, many pages or hardly any content.
    lookThrough({
        [] { return openDialogue("VUR_Ch6_M3", MissionEvent::MISSION_GREETING); },
        [] { return openDialogue("ROZ_Ch10_M6", MissionEvent::MISSION_VICTORY); },
        [] { return openDialogue("SOV_Ch5_M2", MissionEvent::MISSION_SITUATIONAL); },
        [] {
            receiveMission("ROZ_Ch6_M4");
            return showView<CaptainsLogView>();
        },
        [] {
            receiveMission("VUR_Ch10_M6", ACCEPTED, 1000);
            return showView<CaptainsLogView>();
        },
        [] { return event("LanternNight_2026", 23456); },
        [] { return event("IronFair_2026", 0); },
        [] { return event("GreatAudit_2026", 1e6); },
        [] {
            std::string text;
            // About 1900 characters, far more than a short message, beside pages of a single
            // character in the same window.
            for (int i = 0; i < 40; ++i) text += "Whatever you begin goes on while you are away. ";
            receiveNews({text, "<a href='https://example.org'>Read on</a>", "Short.", "4", "5", "6", "7", "8", "9"});
            receiveDailyState(3, 0);
            return showView<MessageOfTheDayView>();
        },
        [] {
            receiveNews({"Short."});
            receiveDailyState(0, HOUR);
            return showView<MessageOfTheDayView>();
        },
        [] {
            return reward({{.credits = 1234567, .alloy = 234567, .energy = 34567, .synthetic = 4567},
                           "Daily_Salvage",
                           BLUEPRINT});
        },
        [] {
            return reward({{.credits = 100, .energy = 34567}, "", ""});
        },
        [] {
            return showView<BaseActionPromptModal>([](auto& view) {
                // Only two of the possible actions, so the window is also seen with fewer entries
                // than it can have.
                view.actionTypes = BaseActionPromptModal::BUILD_ACTION | BaseActionPromptModal::RESEARCH_DEFENSE_ACTION;
            });
        },
        [] { return showView<FAQView>(); },
    });
}

TEST_CASE("story: each speaker has a picture, and the longest lines fit in every language") {
    constexpr int LONGEST = 20;
    for (const Language& language : LANGUAGES) {
        CAPTURE(language.tag);
        Player player(language.tag);
        currentUser().name = "Großadmiral Weißenfels";
        auto presenter = Context::latest().presenter<IMissionPresenter>();
        std::vector<std::string> lines;
        // 3 factions, 11 chapters and 6 missions make 198 rounds. For i = 100 the faction is the
        // second (100 % 3 = 1), the chapter 5 (100 / 18) and the mission 4 (33 % 6 + 1).
        for (int i = 0; i < 3 * 11 * 6; ++i) {
            currentUser().faction =
                std::array{FactionEnum::VUR, FactionEnum::ZAVOVOVUDIV, FactionEnum::ZIRIRAZA}[i % 3];
            for (const char* moment : {MissionEvent::MISSION_GREETING, MissionEvent::MISSION_SITUATIONAL,
                                       MissionEvent::MISSION_VICTORY, MissionEvent::MISSION_FAILED}) {
                auto info = presenter->getMissionInfo(moment, i / 18, i / 3 % 6 + 1, true);
                // A mission without any line would otherwise pass unnoticed, as the loop below
                // wouldn't run.
                REQUIRE(info->hasDialog());
                while (info->hasDialog()) {
                    // dialog() also moves on to the next line, which is what ends the loop. The
                    // picture checked afterwards belongs to the line just taken.
                    lines.push_back(info->dialog());
                    CAPTURE(lines.back());
                    CHECK(!info->largeImage().empty());
                }
            }
        }
        // Ordered by the number of bytes, in which a letter such as ß counts twice. That is only
        // an estimate of the width, which is why 20 lines are looked at and not just one.
        std::ranges::sort(lines, std::greater(), &std::string::size);
        auto longest = make<MissionInfoVO>();
        for (int i = 0; i < LONGEST; ++i) longest->addDialog(lines[std::size_t(i)]);
        showView<DialogueView>([&](auto& view) { view.info = longest; });
        player.pass(600);
        for (int i = 0; i < LONGEST; ++i) {
            CHECK(player.faults() == std::vector<std::string>());
            // A click anywhere turns to the next line, so each of them is checked for faults while
            // it is shown.
            player.click(Point{640, 300});
        }
    }
}

TEST_CASE("simulations: their page explains them in every language") {
    for (const Language& language : LANGUAGES) {
        Player player(language.tag);
        player.open<CaptainsLogView>();
        player.click(Localization::getString("CodeString.CaptainsLog.InstancedMissions"));
        player.pass(400);
        CHECK(player.sees(Localization::getString("CodeString.CaptainsLog.SimulationText")));
        // Reports a fault and goes on, so one run lists them for all languages.
        for (const std::string& fault : player.faults()) FAIL_CHECK(language.tag << ": " << fault);
    }
}

namespace {

// A player at the base with a connected server, whose mission and arrival events lead to the real
// commands.
struct Reader : Proxy, Player {
    Reader() {
        for (const char* type :
             {MissionEvent::MISSION_GREETING, MissionEvent::MISSION_SITUATIONAL, MissionEvent::MISSION_FAILED,
              MissionEvent::MISSION_VICTORY, MissionEvent::SHOW_REWARDS})
            context.events.map<MissionEvent, MissionCommand>(type);
        context.events.map<StarbaseEvent, WelcomeBackCommand>(StarbaseEvent::WELCOME_BACK);
        context.events.map<StarbaseEvent, StarbaseCommand>(StarbaseEvent::ALERT_FLEET_BATTLE);
        connect(context);
        // The commands and windows ask for this state, and some cases change it to the sector.
        application->STATE = StateEvent::GAME_STARBASE;
    }
    // Sends the event and waits until a window that it opens has appeared.
    void tell(const char* moment) {
        context.events.dispatch(MissionEvent(moment));
        pass(600);
    }
    void welcome() {
        context.events.dispatch(StarbaseEvent(StarbaseEvent::WELCOME_BACK));
        pass(600);
    }
    template <class V>
    bool shows() {
        // A window that is closing may still be visible, but counts as gone here.
        auto view = context.get<ViewController>().getView<V>();
        return view && !view->closing();
    }
    // There has to be a current mission, so call receiveMission() first.
    MissionVO& mission() { return *context.get<MissionModel>().currentMission(); }
};

}  // namespace

TEST_CASE_FIXTURE(
    Reader, "missions: the last line of the greeting accepts one, the last line of the victory claims its reward") {
    tell(MissionEvent::MISSION_GREETING);
    CHECK(!shows<DialogueView>());  // there is no mission
    receiveMission("VUR_Ch1_M1", OFFERED);
    tell(MissionEvent::MISSION_GREETING);
    // The greeting has three lines, and the percentage tells how many are done: 0, then a third
    // and two thirds, rounded up to 34 and 67.
    CHECK(sees("0%"));
    // Escape neither closes the dialogue nor continues it, as the next click still leads only to
    // 34%.
    press(SDLK_ESCAPE);
    click(Point{600, 300});  // a click anywhere continues
    CHECK(sees("34%"));
    click("Click to Continue");
    CHECK(sees("67%"));
    // A letter key doesn't continue either; if it did, this last line would already accept the
    // mission.
    press(SDLK_a);
    CHECK(!mission().accepted);
    // In the corner of the stage, far from the text, and it still counts.
    click(Point{5, 795});
    CHECK(mission().accepted);
    CHECK(take<StarbaseMissionAcceptRequest>()->missionPersistence == mission().id);
    // Hits the dialogue while it closes. The check with quiet() shows that no second request was
    // sent for it.
    click(Point{600, 300});
    pass(600);
    CHECK(!shows<DialogueView>());
    CHECK(quiet());

    tell(MissionEvent::MISSION_VICTORY);
    // Space and Return continue as a click does.
    press(SDLK_SPACE);
    press(SDLK_RETURN);
    CHECK(mission().rewardAccepted);
    CHECK(take<StarbaseMissionAcceptRewardsRequest>()->missionPersistence == mission().id);
    pass(600);
    CHECK(quiet());

    tell(MissionEvent::MISSION_SITUATIONAL);
    // Leaving the base closes the dialogue, and this mustn't count as reading it to its end: no
    // request may follow.
    context.events.dispatch(StateEvent(StateEvent::GAME_STARBASE_CLEANUP));
    pass(600);
    CHECK(!shows<DialogueView>());
    CHECK(quiet());
}

TEST_CASE_FIXTURE(Reader, "mission reward: a blueprint part is announced only to a player who lacks one") {
    struct Recorder : Object {
        // Set anew by each toast, so the second announcement can also clear it.
        void onToast(ToastEvent& event) { hasBlueprint = event.mission && event.mission->blueprintReward; }
        bool hasBlueprint = false;
    };
    auto recorder = make<Recorder>();
    context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Recorder::onToast>(recorder.get()));
    receiveMission("VUR_Ch10_M6", ACCEPTED, 1000);
    tell(MissionEvent::SHOW_REWARDS);
    CHECK(recorder->hasBlueprint);
    // Gives the player plenty of parts for each blueprint that research of this faction, or of no
    // particular one, requires. After that no part is left that the reward could add.
    for (const auto& research : prototypes().getResearchPrototypes()) {
        const std::string& faction = research->getUnsafeValue("requiredFaction").text();
        BlueprintData owned;
        owned.blueprintPrototype = research->getUnsafeValue("requiredBlueprint").text();
        if (owned.blueprintPrototype.empty() || (!faction.empty() && faction != FactionEnum::VUR)) continue;
        owned.partsCollected = owned.partsCollectedBank = 99;
        context.get<BlueprintModel>().importPlayerBlueprints(owned);
    }
    tell(MissionEvent::SHOW_REWARDS);
    CHECK(!recorder->hasBlueprint);
}

TEST_CASE_FIXTURE(Reader, "missions: one without dialogue texts continues with the next click") {
    // Takes the place of the mission's full record and has nothing but a key and a category, so
    // there are no texts to find.
    prototypes().addPrototypeData(Value::parse(R"({"MissionPrototypes": {
        "VUR_Ch1_M1": {"key": "VUR_Ch1_M1", "category": "Faction_Story"}}})"));
    receiveMission("VUR_Ch1_M1", OFFERED);
    for (const char* moment : {MissionEvent::MISSION_GREETING, MissionEvent::MISSION_SITUATIONAL,
                               MissionEvent::MISSION_FAILED, MissionEvent::MISSION_VICTORY}) {
        CAPTURE(moment);
        tell(moment);
        REQUIRE(shows<DialogueView>());
        // Twice, so that the second click could send the request again; quiet() below would
        // notice.
        clickTwice({600, 300});
        // Compared as strings, since two pointers to equal text may differ. MISSION_FAILED has no
        // branch: nothing may be sent for it.
        if (moment == std::string(MissionEvent::MISSION_GREETING))
            take<StarbaseMissionAcceptRequest>();
        else if (moment == std::string(MissionEvent::MISSION_SITUATIONAL))
            take<BattlePauseRequest>();
        else if (moment == std::string(MissionEvent::MISSION_VICTORY))
            take<StarbaseMissionAcceptRewardsRequest>();
        pass(600);
        CHECK(!shows<DialogueView>());
        CHECK(quiet());
    }
}

TEST_CASE_FIXTURE(Reader, "mission dialogue: keys that are typed into the chat don't continue it") {
    receiveMission("VUR_Ch1_M1", OFFERED);
    // Without an active channel there would be nowhere to send the line typed below.
    context.get<ChatModel>().activateChannel(ChatChannelEnum::GLOBAL);
    open<ChatView>();
    // Outside a dialogue, Return begins a chat line, which then takes the keys.
    press(SDLK_RETURN);
    type("we");
    tell(MissionEvent::MISSION_GREETING);
    press(SDLK_SPACE);
    // Sends the chat line, and so gives the keys back to the dialogue, which is still at its first
    // text.
    press(SDLK_RETURN);
    CHECK(sees("0%"));
    press(SDLK_SPACE);  // the chat line has been sent by now
    CHECK(sees("34%"));
    context.get<ViewController>().getView<DialogueView>()->destroy();
    pass(600);

    press(SDLK_RETURN);  // begins a chat line that stays empty, so the dialogue gets the keys
    tell(MissionEvent::MISSION_GREETING);
    press(SDLK_SPACE);
    CHECK(sees("34%"));
    for (int i = 0; i < 4; ++i) press(SDLK_RETURN);  // one more than the dialogue needs
    pass(600);
    // The surplus Return mustn't fall through to the chat and begin a line there.
    CHECK(stage().focus() == nullptr);

    open<ConstructionView>();
    tell(MissionEvent::MISSION_GREETING);  // the dialogue waits until the window is closed
    press(SDLK_ESCAPE);
    // Pressed between the closing of the window and the opening of the dialogue. It mustn't begin
    // a chat line, which would take the keys from the dialogue.
    press(SDLK_RETURN);
    CHECK(stage().focus() == nullptr);
    pass(1200);
    press(SDLK_RETURN);
    CHECK(sees("34%"));
}

TEST_CASE_FIXTURE(Reader, "mission button: shows a picture of its own once the last mission's reward is accepted") {
    struct Recorder : Object {
        // Notes which pictures are asked for, so the case needn't look at the drawn button.
        void hear(RequestLoadEvent& event) { pictures += event.url + ";"; }
        std::string pictures;
    };
    auto recorder = make<Recorder>();
    context.events.add<RequestLoadEvent>(RequestLoadEvent::REQUEST, on<&Recorder::hear>(recorder.get()));
    receiveMission("VUR_Ch10_M6", ACCEPTED, 1);
    open<BridgeView>();
    CHECK(recorder->pictures.find("complete.jpg") == std::string::npos);
    // Changed in the model without any event, so the button has to notice it by itself within the
    // next second.
    mission().rewardAccepted = true;
    pass(1000);
    CHECK(recorder->pictures.find("complete.jpg") != std::string::npos);
}

TEST_CASE_FIXTURE(Reader, "missions: the greeting comes first, even if the goal is already reached") {
    // The button's place in the view's own coordinates; toGlobal() turns it into a point on the
    // stage.
    constexpr Point MISSION{42, 160};
    receiveMission("VUR_Ch4_M1", OFFERED, 4);
    click(open<BridgeView>()->toGlobal(MISSION));
    pass(600);
    // A dialogue at its first line. A reward, or a way to the mission, would show no such number.
    CHECK(sees("0%"));
}

TEST_CASE_FIXTURE(Reader, "GO TO MISSION: for a mission at the base it leads there, and opens no window") {
    struct Recorder : Object {
        void hear() { ++recorded; }
        int recorded = 0;
    };
    auto recorder = make<Recorder>();
    context.events.add<StarbaseEvent>(StarbaseEvent::ENTER_BASE, on<&Recorder::hear>(recorder.get()));
    receiveMission("VUR_Ch0_M5");
    for (const char* state : {StateEvent::GAME_STARBASE, StateEvent::GAME_SECTOR}) {
        application->STATE = state;
        open<CaptainsLogView>();
        click("GO TO MISSION");
        pass(600);
        CHECK(context.get<ViewController>().currentViews().empty());
        // The comparison gives 0 or 1: at the base no event is needed and the count stays 0, from
        // the sector one event leads there.
        CHECK(recorder->recorded == (state == StateEvent::GAME_SECTOR));
    }
    constexpr Point MISSION{187, 101};
    // The state is still the sector, so the button on the small map sends the second event.
    click(open<MiniMapView>()->toGlobal(MISSION));
    CHECK(recorder->recorded == 2);
}

TEST_CASE_FIXTURE(Reader, "GO TO MISSION: it shows a fleet at the mission, unless another fleet in space is selected") {
    struct Recorder : Object {
        void hear(SectorEvent& event) { fleet = event.focusFleetID; }
        std::string fleet;
    };
    auto recorder = make<Recorder>();
    context.events.add<SectorEvent>(SectorEvent::CHANGE_SECTOR, on<&Recorder::hear>(recorder.get()));
    receiveMission("VUR_Ch1_M2");
    mission().sector = "there";
    std::vector<std::string> ids;
    for (const char* sector : {"", "elsewhere", "there"}) {
        FleetData& data = fleet("Watch");
        data.sector = sector;
        ids.push_back(data.id);
    }
    // Passes the three fleets on to the game; until then only the prepared data has changed.
    apply();
    // The fleet in mind wins only if it is in space. With none, or with the first one, the choice
    // falls on the third, which is at the mission; the second is elsewhere in space and is kept.
    for (const auto& [inMind, shown] : {std::pair{std::string(), ids[2]}, {ids[0], ids[2]}, {ids[1], ids[1]}}) {
        context.get<SectorModel>().setFocusFleetID(inMind);
        open<CaptainsLogView>();
        click("GO TO MISSION");
        pass(600);
        CHECK(recorder->fleet == shown);
    }
}

TEST_CASE_FIXTURE(Reader, "captain's log: it says how a mission at home is done, once the mission is accepted") {
    for (const Answer answer : {OFFERED, ACCEPTED}) {
        receiveMission("VUR_Ch3_M4", answer);
        auto log = open<CaptainsLogView>();
        // The text has to be visible if the mission is accepted and absent if it is only offered,
        // so both rounds share one check.
        CHECK(sees(Localization::getString("CodeString.Mission.VUR_Ch3_M4.Situation")) == (answer == ACCEPTED));
        log->destroy();
        pass(600);
    }
}

TEST_CASE_FIXTURE(Reader, "captain's log: a past chapter shows all its missions, also more than six") {
    // Chapter 1 gets one mission more than the usual six; a key is enough for it to be listed.
    Value::Map seventh{{"key", "VUR_Ch1_M7"}};
    prototypes().addPrototypeData(Value::Map{{"MissionPrototypes", Value::Map{{"VUR_Ch1_M7", seventh}}}});
    receiveMission("VUR_Ch3_M4");
    open<CaptainsLogView>();
    click("CHAPTER 1");
    pass(400);
    click("MISSION 1");
    pass(400);
    CHECK(sees("MISSION 7"));
}

TEST_CASE_FIXTURE(Reader, "captain's log: it tells the story so far, and starts simulations by their number") {
    receiveMission("VUR_Ch3_M3", ACCEPTED, 2);
    auto earlier = open<CaptainsLogView>();
    // The progress that the server sent, out of the number that the mission requires.
    CHECK(sees("2 / 5"));
    earlier->destroy();
    pass(600);
    receiveMission("VUR_Ch3_M4");
    open<CaptainsLogView>();
    CHECK(sees("GO TO MISSION"));
    click("MISSION 4");
    pass(400);
    click("MISSION 2");
    pass(400);
    // Mission 2 is over, so its page tells the story but offers no way there.
    CHECK(!sees("GO TO MISSION"));
    click("CHAPTER 9");  // the story hasn't reached it yet
    // The click on a chapter that lies ahead changes nothing, and the page stays.
    CHECK(sees("MISSION 2"));
    click("CHAPTER 1");
    pass(400);
    CHECK(sees("MISSION 1"));
    click("DAILY ORDERS");
    pass(400);
    CHECK(sees("COMING SOON"));
    click("STORY");
    pass(400);
    // Coming back to the story shows the current mission again, not the one that was looked at
    // last.
    CHECK(sees("MISSION 4"));

    click("SIMULATIONS");
    // Opening the page asks for the scores. The request is taken here so that quiet() below speaks
    // only of START.
    take<StarbaseAllScoresRequest>();
    pass(400);
    // Empties the field for the number; without a number START does nothing.
    for (int i = 0; i < 4; ++i) press(SDLK_BACKSPACE);
    click("START");
    CHECK(quiet());
    // The field has no text to look for, so it is found 35 below its caption.
    click(*find("Mission number") + Point{0, 35});
    // The x isn't taken, which leaves 007 and so the id M007.
    type("00x7");
    click("START");
    CHECK(take<StarbaseInstancedMissionStartRequest>()->instancedMissionID == "M007");
    CHECK(!shows<CaptainsLogView>());
}

TEST_CASE_FIXTURE(Reader, "news line: a click opens the shown message, even after many others") {
    // Each message stays for 14 seconds. After 8 of them and 2 more seconds the ninth is shown.
    constexpr double UNTIL_THE_LAST = 8 * 14'000 + 2'000;
    open<ChatView>();
    receiveNews({"1", "2", "3", "4", "5", "6", "7", "8", "9"});
    pass(UNTIL_THE_LAST);
    // All messages have this same title, so the click finds whichever is shown, and the key in the
    // request tells which one it was.
    click("Großadmiral Weißenfels grüßt alle Kapitäne der Randwelten");
    auto read = next<StarbaseMotDReadRequest>();
    REQUIRE(read);
    CHECK(read->key == "news8");
}

TEST_CASE_FIXTURE(Reader,
                  "arrival at the base: a requested window comes first, and a dialogue waits until it is closed") {
    currentUser().setXP(0);
    receiveNews({"Short."});
    receiveMission("VUR_Ch1_M1", OFFERED);
    // The window that the player asked for before the arrival.
    context.get<StarbaseModel>().onArrival = [] { showView<ConstructionView>(); };
    welcome();
    tell(MissionEvent::MISSION_GREETING);
    CHECK(shows<ConstructionView>());
    // The dialogue and the news both have cause to open by now, but neither may lie over the
    // requested window.
    CHECK(ViewController::instance().currentViews().size() == 1);
    press(SDLK_ESCAPE);
    pass(600);
    CHECK(sees("Click to Continue"));
    // Arrives while the dialogue is open, so the greetings have to hold back here too.
    welcome();
    for (int i = 0; i < 3; ++i) click("Click to Continue");
    // The window opens at once, while the dialogue still fades.
    showView<ConstructionView>();
    CHECK(ViewController::instance().currentViews().size() == 2);
    pass(1200);
    // The dialogue has faded, and no news has opened over the new window.
    CHECK(ViewController::instance().currentViews().size() == 1);
    press(SDLK_ESCAPE);
    welcome();
    // Either may come first here. The extra parentheses are needed because doctest can't take an
    // expression with || apart.
    CHECK((shows<MessageOfTheDayView>() || shows<FullScreenPromptModal>()));
}

TEST_CASE_FIXTURE(Reader, "arrival at the base: windows appear one after the other, and a crate is claimed once") {
    FakePage page;
    currentUser().setXP(0);  // a beginner
    receiveNews({"<a href='https://example.org'>Read on</a>", "Another one"});
    receiveDailyState(2, 0);
    StarbaseBattleAlertResponse alert;
    alert.fleetBattles[fleets().fleets()[0]->id] = "battle1";
    auto& way = context.get<Transition>();
    // The way to the base begins, and until it ends no window may open.
    way.begin(nullptr, nullptr);
    context.get<GameController>().starbaseBattleAlert(alert);
    welcome();
    CHECK(ViewController::instance().currentViews().empty());  // the question and the greetings wait for the arrival
    way.end();
    // The question about the battle comes before the news, which waits until it is answered.
    REQUIRE(shows<AttackAlert>());
    CHECK(!shows<MessageOfTheDayView>());
    pass(1200);
    click("LATER");
    CHECK(take<ProxyConnectToBattleRequest>()->key.empty());  // an empty key: the player doesn't join the battle
    pass(600);
    // This window may or may not come before the news; the case accepts both.
    if (shows<FullScreenPromptModal>()) {
        press(SDLK_ESCAPE);
        pass(600);
    }
    REQUIRE(shows<MessageOfTheDayView>());
    CHECK(take<StarbaseMotDReadRequest>()->key == "news0");
    click("Read on");
    CHECK(page.links == std::vector<std::string>{"https://example.org"});
    // The crate is a picture without text, 80 above the caption of its day.
    Point crate = *find("TODAY");
    click(Point{crate.x, crate.y - 80});
    // Before the server has answered, so the crate could still look as if it can be claimed. Only
    // one request may go out.
    click(Point{crate.x, crate.y - 80});
    take<StarbaseClaimDailyRequest>();
    CHECK(quiet());

    StarbaseDailyRewardResponse reward;
    reward.reward.credits = 4200;
    context.get<MotDDailyRewardModel>().addRewardData(reward);
    receiveDailyState(3, 20 * HOUR);
    pass(600);
    CHECK(!shows<MessageOfTheDayView>());
    REQUIRE(shows<DailyRewardView>());
    // The prompt for the next action waits until the reward has been collected.
    CHECK(!shows<BaseActionPromptModal>());
    click("COLLECT REWARDS");
    pass(600);
    REQUIRE(shows<BaseActionPromptModal>());
    click("BUILD");
    pass(600);
    CHECK(shows<ConstructionView>());
    // The greetings have been shown, so a further arrival mustn't repeat them.
    welcome();
    CHECK(!shows<MessageOfTheDayView>());
    CHECK(!shows<BaseActionPromptModal>());
}

TEST_CASE_FIXTURE(Reader, "news: the pages keep their order when one is withdrawn") {
    constexpr Point FORWARD{600, 66};
    receiveNews({"One", "Two", "Three", "Four"});
    const auto view = showView<MessageOfTheDayView>();
    auto turnPage = [&] {
        pass(1200);
        click(view->toGlobal(FORWARD));
        pass(20);
    };
    turnPage();
    CHECK(sees("Two"));
    StarbaseMotdListResponse withdrawal;
    withdrawal.motds = {make<MotdData>()};
    // The message has a key but no content, which withdraws the one known by that key, here "One".
    withdrawal.motds[0]->key = "news0";
    context.get<MotDModel>().addMessages(withdrawal);
    // The shown page moves from the second place to the first. A view that kept only the page's
    // number would jump to "Three" here and skip it at the next turn.
    CHECK(sees("Two"));
    turnPage();
    CHECK(sees("Three"));
}

TEST_CASE_FIXTURE(Reader, "daily reward: the crate that can be claimed is the one that the server names") {
    // Claimable at once, so the day from the server holds, even though no time is left until the
    // reset.
    receiveDailyState(4, 0, 0);
    CHECK(context.get<MotDDailyRewardModel>().nextDay() == 4);
    // This one can be claimed only after a second. By then the reset has passed, and the count
    // begins again at 0 instead of 4.
    receiveDailyState(4, 1000, 0);
    pass(1100);
    CHECK(context.get<MotDDailyRewardModel>().nextDay() == 0);
}

TEST_CASE_FIXTURE(Reader, "action prompt: a faction without its own picture is shown the common one") {
    currentUser().faction = FactionEnum::CASTOVAR;
    open<BaseActionPromptModal>();
    settle();
    // The picture is in the cache only if it was asked for, so this shows which one the window
    // chose.
    CHECK(AssetModel::instance().getFromCache("assets/PromptForAction/Build_Image_NonActive.png"));
}

TEST_CASE_FIXTURE(Reader, "offers: a new player sees none in the first minutes") {
    constexpr double DURATION = 48;
    auto come = [this](double hoursAgo) {
        auto offer = make<OfferVO>();
        offer->offerPrototype = "BeginnerOffer";
        offer->offerDuration = DURATION;
        // The start isn't stored, only the end and the length in hours. For a start 0.1 hours ago
        // the end is 47.9 hours ahead.
        offer->endTimestamp = Clock::epoch() + (DURATION - hoursAgo) * HOUR;
        currentUser().setOffers({offer});
        welcome();
        return shows<OfferView>();
    };
    // doctest runs the case once for each subcase, each time with a new Reader, so the first offer
    // can't affect the second.
    SUBCASE("six minutes after the start") {
        CHECK(!come(0.1));
    }
    SUBCASE("an hour after the start") {
        CHECK(come(1));
    }
}

TEST_CASE_FIXTURE(Reader, "FAQ: one answer is open at a time") {
    open<FAQView>();
    auto answered = [&](const char* question) {
        return sees(Localization::getString(std::string("CodeString.FAQ.") + question + ".Answer"));
    };
    click("HOW DO I EARN MORE?");
    pass(1000);
    CHECK(answered("Resources"));
    click("WHERE DO I GET MORE ROOM?");
    pass(1000);
    // Opening the second answer has closed the first, without a click on its question.
    CHECK(!answered("Resources"));
    CHECK(answered("Platforms"));
}

TEST_CASE_FIXTURE(Player, "credits: they roll to their end, then close") {
    auto credits = open<CreditsView>();
    settle();
    // Far enough for a heading to have rolled into view, which shows that the text moves; the end
    // comes within the next 100 seconds.
    pass(12'000);
    CHECK(sees("- The Crew -"));
    pass(100'000);
    CHECK(credits->closing());
}
