/*
 * Tests what the player is told and shown when the server or a web page sends news: achievements,
 * daily messages and rewards, scan results, offers and battle logs. Messages go in through the
 * proxy, which also hands over the requests the client has sent. The recorder appends what comes
 * out to one string, each entry ending with a semicolon, and recorded() returns and empties it.
 * Web files don't travel at all: the recorder notes the wanted address, and arrive() puts the
 * answer into the asset cache.
 */
#include "Application.h"
#include "base/Clock.h"
#include "controller/BattleLogController.h"
#include "controller/PlayerController.h"
#include "controller/RewardController.h"
#include "controller/StarbaseBaselineController.h"
#include "enum/BattleLogFilterEnum.h"
#include "enum/CurrencyEnum.h"
#include "enum/ToastEnum.h"
#include "event/PaywallEvent.h"
#include "event/ToastEvent.h"
#include "model/achievement/AchievementModel.h"
#include "model/asset/AssetModel.h"
#include "model/battle/BattleModel.h"
#include "model/battle/BattleRerollVO.h"
#include "model/battlelog/BattleLogModel.h"
#include "model/mission/BlueprintModel.h"
#include "model/motd/MotDDailyRewardModel.h"
#include "model/motd/MotDModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "pack/texts/Texts.h"
#include "service/loading/RequestLoadEvent.h"
#include "service/server/incoming/StarbaseBaselineResponse.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/incoming/data/StarbaseRecords.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/model/GameData.h"

namespace {

struct PlayerFixture : GameData {
    // Besides the text, it keeps the kind of the last toast and its ended function, so that a test
    // can ask later whether that toast is still of use.
    struct Recorder : Object {
        std::string recorded;
        const ToastKind* kind = nullptr;
        std::function<bool()> ended;
        // Prefers the name of the prototype, if the toast has one, to its text. Even a toast that
        // has ended is recorded here.
        void onToast(ToastEvent& event) {
            kind = event.toastType;
            ended = event.ended;
            recorded += (event.prototype ? event.prototype->name() : event.nextString()) + ";";
        }
        void onPaywall(PaywallEvent& event) { recorded += event.paywallData + ";"; }
        void onLoad(RequestLoadEvent& event) { recorded += event.url + ";"; }
        // Marks a battle as "known" if its details are there already. The list is kept, so that
        // tests can look into the battles after later updates.
        void onList(const BattleLogModel::BattleLogs& battles) {
            battleLogs = battles;
            for (const auto& battle : battles) recorded += battle->battleKey + (battle->hasDetails() ? " known;" : ";");
        }
        void onDetail(BattleLogVO& battle) { recorded += "more of " + battle.battleKey + ";"; }
        BattleLogModel::BattleLogs battleLogs;
    };
    std::shared_ptr<Recorder> recorder = make<Recorder>();

    PlayerFixture() {
        // The returned controller isn't needed here; asking for it makes sure that it exists
        // before the first message.
        context.get<PlayerController>();
        context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Recorder::onToast>(recorder.get()));
        context.events.add<PaywallEvent>(PaywallEvent::OPEN_PAYWALL, on<&Recorder::onPaywall>(recorder.get()));
        context.events.add<RequestLoadEvent>(RequestLoadEvent::REQUEST, on<&Recorder::onLoad>(recorder.get()));
        context.get<BattleLogModel>().battleLogListUpdated.add(on<&Recorder::onList>(recorder.get()));
        context.get<BattleLogModel>().battleLogDetailUpdated.add(on<&Recorder::onDetail>(recorder.get()));
        // This id appears in the web addresses of the player's own battle lists, as in "?p=7", and
        // marks the player's side in the results.
        currentUser().id = "7";
        proxy.connect(context);
    }
    BattleLogController& logs() { return context.get<BattleLogController>(); }
    std::string recorded() { return std::exchange(recorder->recorded, ""); }
    // Plays the arrival of a web file: with json it is parsed and cached under the full address,
    // and a null pointer stands for a failed download.
    void arrive(const std::string& url, const char* json) {
        LoadedFile file;
        file.failed = !json;
        if (json) file.json = Value::parse(json);
        context.get<AssetModel>().cache("http://web/" + url, file);
    }
    Proxy proxy;
};

}  // namespace

TEST_CASE_FIXTURE(PlayerFixture, "achievements: new ones show a toast, and scores stay until they change") {
    StarbaseAchievementsResponse response;
    // "Nobody_1" brings no toast below, and it must not keep "Scholar_2" after it from having one.
    for (const char* name : {"Victor_1", "Nobody_1", "Scholar_2"}) {
        response.achievements.push_back(make<AchievementData>());
        response.achievements.back()->key = response.achievements.back()->achievementPrototype = name;
    }
    response.scores = {make<ScoreData>()};
    response.scores[0]->scoreKey = "Wins";
    response.scores[0]->value = 12;
    proxy.tell(response);
    CHECK(recorded().empty());
    // The same list brings toasts only with this flag. The response now has no scores, yet "Wins"
    // has to keep its 12.
    response.unlockToast = true;
    response.scores.clear();
    proxy.tell(response);
    CHECK(recorded() == "Victor_1;Scholar_2;");
    auto& model = context.get<AchievementModel>();
    CHECK(model.getScoreValueByName("Wins") == 12);
    CHECK(model.getScoreValueByName("Losses") == 0);
    // The category is the part before the underscore; a name without one has none.
    CHECK(AchievementVO{"", "Victor_1"}.category() == "Victor");
    CHECK(AchievementVO{"", "V"}.category().empty());
}

TEST_CASE_FIXTURE(PlayerFixture,
                  "daily messages: each is kept once, later ones show a toast, and the daily reward counts down") {
    StarbaseMotdListResponse messages;
    messages.motds = {make<MotdData>(), make<MotdData>()};
    messages.motds[1]->key = "another";
    proxy.tell(messages);  // withdraws what only an earlier client has shown
    CHECK_FALSE(context.get<MotDModel>().hasMessage());
    // With a text the same two messages are kept. Sending them twice must neither double them nor
    // show a toast.
    for (const auto& message : messages.motds) message->text = "Welcome";
    proxy.tell(messages);
    proxy.tell(messages);  // a second login
    CHECK(context.get<MotDModel>().motd().size() == 2);
    CHECK(recorded().empty());
    messages.motds = {make<MotdData>()};
    messages.motds[0]->key = messages.motds[0]->title = "an enemy";
    proxy.tell(messages);
    CHECK(recorded() == "an enemy;");
    CHECK(recorder->kind == &ToastEnum::NEWS);  // any number of these can wait, unlike WRONG
    // The toast stays of use until the message has been read.
    CHECK_FALSE(recorder->ended());
    // The known key makes this a change of the stored message, not a new one. As it has been read
    // by now, there is no new toast, and the old one ends.
    messages.motds[0]->title = "an enemy who has gone";
    messages.motds[0]->imageURL = "Peace.png";
    messages.motds[0]->isRead = true;
    proxy.tell(messages);
    CHECK(recorded().empty());
    CHECK(recorder->ended());
    // The reference is read again after the next message, so updates have to change the entry in
    // place.
    const MotDVO& changed = *context.get<MotDModel>().motd().back();
    CHECK(changed.title == "an enemy who has gone");
    CHECK(changed.imageURL == "Peace.png");
    messages.motds[0]->isRead = false;  // the server doesn't know yet that the player has read it
    proxy.tell(messages);
    CHECK(changed.isRead);
    // Without title and text a message is withdrawn, so the count goes from three back to two. The
    // reference above must not be used from here on.
    messages.motds[0]->title.clear();
    proxy.tell(messages);
    CHECK(recorded().empty());
    CHECK(context.get<MotDModel>().motd().size() == 2);

    // Checks that the titles exist among the game's texts, since the kind of toast depends on the
    // exact title and a renamed text would go unnoticed.
    const Texts texts = allTexts("en");
    for (const auto& [title, kind] : {std::pair{"CodeString.News.Patrol.Title", &ToastEnum::RAIDERS},
                                      {"CodeString.News.Enemy.Title", &ToastEnum::RAIDERS},
                                      {"CodeString.News.Won.Title", &ToastEnum::GOOD_NEWS},
                                      {"CodeString.News.Defended.Title", &ToastEnum::GOOD_NEWS},
                                      {"CodeString.News.Crate.Title", &ToastEnum::GOOD_NEWS},
                                      {"CodeString.News.Saved.Title", &ToastEnum::GOOD_NEWS},
                                      {"CodeString.News.Beaten.Title", &ToastEnum::NEWS}}) {
        CAPTURE(title);
        CHECK(texts.contains(title));
        // A new key for each title makes it a new message, which is what brings the toast.
        messages.motds[0]->key = messages.motds[0]->title = title;
        proxy.tell(messages);
        CHECK(recorded() == title + std::string(";"));
        CHECK(recorder->kind == kind);
    }

    ManualClock clock;
    auto& reward = context.get<MotDDailyRewardModel>();
    // Before the server has said anything, the reward must not look ready to be claimed.
    CHECK(reward.canClaimDelta() > 0);
    StarbaseDailyResponse daily;
    daily.escalation = 3;
    daily.canNextClaimDelta = 1500;
    daily.dailyResetsDelta = 5000;
    proxy.tell(daily);
    // After 2000 of 1500 ms the wait stops at 0 and doesn't become negative, while 5000 - 2000 =
    // 3000 are left until the reset. canClaimDelta() still returns the figure that was sent.
    clock.advance(2000);
    CHECK(reward.escalation() == 3);
    CHECK(reward.canClaimDelta() == 1500);
    CHECK(reward.timeRemainingMS() == 0);
    CHECK(reward.resetTimeRemainingMS() == 3000);
}

TEST_CASE_FIXTURE(PlayerFixture,
                  "crates, scans and palladium: a notice tells what the player gets unless a window shows it") {
    context.get<RewardController>();
    StarbaseDailyRewardResponse crate;
    crate.reward.credits = 4200;
    StarbaseRerollChanceResultResponse goods, part;
    goods.battleKey = "one";
    goods.reward.alloy = 70;
    part.battleKey = "two";
    part.blueprintPrototype = "Tech_Railgun_Epic";
    // Offers both scans, then sends the crate and the two results, and returns the notices. The
    // casts give the three different messages one common type for the loop.
    auto hear = [&](int timeout = 1000) {
        for (const std::string& battle : {goods.battleKey, part.battleKey}) {
            StarbaseAvailableRerollResponse offer;
            offer.battleKey = battle;
            offer.timeoutDelta = timeout;
            proxy.tell(offer);
        }
        for (IResponse* message : {(IResponse*)&crate, (IResponse*)&goods, (IResponse*)&part}) proxy.tell(*message);
        return recorded();
    };
    CHECK(hear() == "DAILY CRATE;DEEP SCAN;Tech_Railgun_Epic;");
    struct Window : Object {
        // Does nothing, but having a listener is enough for the crate's notice to be left out.
        void showReward() {}
        // Marks only its own battle as shown, so the result of the other one still needs a notice.
        void showResult(const BattleModel::Reroll& offer) { offer->isShown = offer->battleKey == battle; }
        std::string battle;
    };
    auto window = make<Window>();
    context.get<MotDDailyRewardModel>().rewardResponse.add(on<&Window::showReward>(window.get()));
    context.get<BattleModel>().onRerollUpdated.add(on<&Window::showResult>(window.get()));
    window->battle = "two";
    CHECK(hear() == "DEEP SCAN;");
    CHECK(hear(0) == "DEEP SCAN;");  // the offers expire before their results arrive
    window->battle = "one";
    CHECK(hear() == "Tech_Railgun_Epic;");

    // Each part is announced once, although the player's blueprint arrives, too.
    const auto blueprint = PrototypeModel::instance().getBlueprintPrototype(part.blueprintPrototype);
    BlueprintData owned;
    owned.blueprintPrototype = part.blueprintPrototype;
    // Covers the first part, a later one and the complete blueprint. The import and the result
    // both tell of the part, but the player must read of it once.
    for (int parts : {1, 2, blueprint->getValue("parts").integer()}) {
        CAPTURE(parts);
        owned.partsCollected = owned.partsCollectedBank = parts;
        context.get<BlueprintModel>().importPlayerBlueprints(owned, true);
        proxy.tell(part);
        CHECK(recorded() == "Tech_Railgun_Epic;");
    }

    currentUser().wallet.deposit(5, CurrencyEnum::PREMIUM);
    CHECK(recorder->kind == &ToastEnum::PALLADIUM_ADDED);
}

TEST_CASE_FIXTURE(PlayerFixture, "daily reward: a server may answer with the reward alone") {
    context.get<RewardController>();
    context.get<StarbaseBaselineController>();
    // Sends a baseline update with one part of the blueprint, as the server does when the player
    // gets it, and returns the notice, if there was one.
    auto find = [&](const char* blueprint) {
        StarbaseBaselineResponse update;
        update.update = true;
        update.blueprints = {make<BlueprintData>()};
        update.blueprints[0]->id = update.blueprints[0]->blueprintPrototype = blueprint;
        update.blueprints[0]->partsCollected = update.blueprints[0]->partsCollectedBank = 1;
        proxy.tell(update);
        return recorded();
    };
    struct Window : Object {
        void showReward() {}
    };
    auto window = make<Window>();
    auto& model = context.get<MotDDailyRewardModel>();
    model.rewardResponse.add(on<&Window::showReward>(window.get()));

    ManualClock clock;
    StarbaseDailyResponse today;
    today.escalation = 6;
    proxy.tell(today);
    context.get<PlayerController>().requestDailyClaim();
    proxy.take<StarbaseClaimDailyRequest>();
    // While the claim is waiting for its answer, a part that arrives brings no notice.
    CHECK(find("Tech_Railgun_Rare") == "");
    StarbaseDailyRewardResponse reward;
    reward.blueprintPrototype = "Tech_Railgun_Epic";
    proxy.tell(reward);
    CHECK(find("Tech_Railgun_Epic") == "");  // the window shows it
    // This blueprint has nothing to do with the reward, so the silence must have ended with the
    // claim.
    CHECK(find("Tech_VUR_Fighter3") == "Tech_VUR_Fighter3;");

    constexpr double DAY = millis(24h);
    // The reward came without a new daily state, so the client itself counts a day from the claim.
    // One millisecond before its end is still too early.
    clock.advance(DAY - 1);
    CHECK_FALSE(model.claimable());
    clock.advance(1);
    CHECK(model.claimable());
    // The client has also moved on the day itself, and after 6 it starts again at 0.
    CHECK(model.nextDay() == 0);
    context.get<PlayerController>().requestDailyClaim();
    proxy.take<StarbaseClaimDailyRequest>();

    today.escalation = 4;  // the server's own state counts, also if it comes first
    today.canNextClaimDelta = 1000;
    today.dailyResetsDelta = 5000;
    proxy.tell(today);
    // The daily state is already that after the claim, so the reward that follows must not move
    // the day again: it stays at 4, and the wait is the 1000 from the server, not a whole day.
    proxy.tell(reward);
    clock.advance(1000);
    CHECK(model.claimable());
    CHECK(model.nextDay() == 4);
}

TEST_CASE_FIXTURE(PlayerFixture, "paywall: the offers come from the server, or from the platform's web page") {
    auto& player = context.get<PlayerController>();
    player.requestPaywallPayouts();
    proxy.take<StarbaseGetPaywallPayoutsRequest>();
    StarbaseGetPaywallPayoutsResponse payouts;
    payouts.data = "offers";
    proxy.tell(payouts);
    CHECK(recorded() == "offers;");
    // On this network no request may go to the server for the offers. The verification of a
    // payment still does, as the last lines show.
    application->NETWORK = Application::NETWORK_FACEBOOK;
    player.requestPaywallPayouts();
    CHECK(proxy.quiet());
    CHECK(recorded() == ";");  // empty, as there is no web page
    player.requestPaymentVerification("track", "payout", "data", "signature");
    auto verify = proxy.take<StarbaseVerifyPaymentRequest>();
    CHECK(verify->externalTrkid == "track");
    CHECK(verify->responseSignature == "signature");
}

TEST_CASE_FIXTURE(
    PlayerFixture,
    "battle log: lists come from the web path if there is one, and the player's own are always requested anew") {
    // Without a web path, lists and details are requested from the game server.
    logs().battleLogGetBattleList(BattleLogFilterEnum::SELFALL);
    proxy.take<BattleLogListRequest>();
    logs().battleLogGetBattleDetail("key");
    CHECK(proxy.take<BattleLogDetailRequest>()->battleLogID == "key");

    application->BATTLE_WEB_PATH = "http://web/";
    // Lists of the player's own battles carry the id, the public ones don't. SELFALL has to stay
    // last, as it is then the selected list when "?p=7" arrives.
    for (auto [filter, url] : {std::pair{BattleLogFilterEnum::SELFPVP, "?p=7&pvp=true"},
                               {BattleLogFilterEnum::SELFPVE, "?p=7&pve=true"},
                               {BattleLogFilterEnum::BASEPVP, "?pvpbase"},
                               {BattleLogFilterEnum::FLEETPVP, "?pvpfleet"},
                               {BattleLogFilterEnum::BESTPVE, "?bestpve"},
                               {BattleLogFilterEnum::SELFALL, "?p=7"}}) {
        logs().battleLogGetBattleList(filter);
        CHECK(recorded() == std::string("http://web/") + url + ";");
    }
    // The entry without an id is skipped, and an end time that isn't a number becomes 0. The
    // loser's rating is the 30 of the base, not the fleet's 20 or their sum.
    arrive("?p=7", R"([{"_id": "a", "endTime": 5, "playerResults": [{"playerId": "7", "victor": true},
                       {"playerId": "8", "baseResult": {"rating": 30}, "fleetResult": {"rating": 20}}]},
                       {"endTime": "never"}, {"_id": "b", "endTime": "never"}])");
    CHECK(recorded() == "a;b;");
    CHECK(recorder->battleLogs[1]->endTime == 0);
    CHECK(recorder->battleLogs[0]->winners().size() == 1);
    CHECK(recorder->battleLogs[0]->losers()[0].rating == 30);

    logs().battleLogGetBattleDetail("a");
    CHECK(recorded() == "http://web/?detail=a;");
    arrive("?detail=a", nullptr);
    logs().battleLogGetBattleDetail("a");
    CHECK(recorded() == "http://web/?detail=a;");  // requested again after the failure
    arrive("?detail=a", R"({"_id": "a", "playerResults": [
        {"playerId": "7", "victor": true, "fleetResult": {"alloyCargoChange": 5, "shipResults": [{"health": "x"}]}},
        {"playerId": "8", "credits": 9}, {"playerId": "9"}]})");
    CHECK(recorded() == "more of a;");
    // The details go into the battle that the list has delivered, so the kept list shows them
    // without being sent again. The reference is read once more below, so later results have to
    // change this entry in place.
    const BattleLogPlayerInfoVO& winner = recorder->battleLogs[0]->winners()[0];
    CHECK(winner.gained().alloy == 5);
    CHECK(winner.fleet->ships[0]->health == 0);
    CHECK(recorder->battleLogs[0]->losers()[0].creditsGained == 9);
    // The result of an exchanged scan also goes into the battle's log, as the winner is the
    // player. That is why the log reports a change besides the toast.
    context.get<RewardController>();
    StarbaseRerollReceivedResultResponse exchanged;
    exchanged.battleKey = "a";
    exchanged.blueprintPrototype = "Tech_Railgun_Epic";
    proxy.tell(exchanged);
    CHECK(recorded() == "more of a;Tech_Railgun_Epic;");
    CHECK(winner.blueprintGained == exchanged.blueprintPrototype);

    arrive("?pvpbase", R"([{"_id": "a"}, {"_id": "c"}])");
    CHECK(recorded().empty());  // the player has selected another list since
    // The list that arrived unnoticed is now shown from the cache, without a new request. "a"
    // keeps the details loaded by way of the other list; "c" has none yet.
    logs().battleLogGetBattleList(BattleLogFilterEnum::BASEPVP);
    CHECK(recorded() == "a known;c;");
    // A cached list exists here, too, but it may lack the battles the player has fought since, so
    // it is requested again.
    logs().battleLogGetBattleList(BattleLogFilterEnum::SELFALL);
    CHECK(recorded() == "http://web/?p=7;");
}
