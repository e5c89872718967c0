/*
 * Plays a user in front of the war front, mail, settings, alert and toast windows and checks what
 * he gets to see. The helpers at the top fill the models of the latest context with long names and
 * large numbers and open a window, either at once or through an opener that is called later. Two
 * tests hand such openers to lookThrough. The others act through a Player, let time pass and
 * compare the visible texts, the calls to the fake page or the requests that reached the Proxy.
 * The application's state and language are global, so tests set what they depend on.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <algorithm>

#include "Application.h"
#include "controller/SocialController.h"
#include "controller/command/AlertCommands.h"
#include "controller/command/ToastCommand.h"
#include "controller/sound/SoundController.h"
#include "controller/toast/ToastController.h"
#include "enum/CurrencyEnum.h"
#include "enum/FactionEnum.h"
#include "event/BattleEvent.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "event/TransactionEvent.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/mail/MailModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/mission/MissionInfoVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/transaction/TransactionVO.h"
#include "model/warfront/WarfrontModel.h"
#include "pack/texts/Texts.h"
#include "service/language/Localization.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/MailResponses.h"
#include "service/server/outgoing/MailRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/platform/Fakes.h"
#include "tests/ui/Windows.h"
#include "ui/alert/AttackAlert.h"
#include "ui/alert/DropBubbleView.h"
#include "ui/alert/GuestRestrictionView.h"
#include "ui/kit/Participant.h"
#include "ui/modal/information/FullScreenPromptModal.h"
#include "ui/modal/mail/MailBoxView.h"
#include "ui/modal/mail/MailView.h"
#include "ui/modal/mail/NewMailView.h"
#include "ui/modal/settings/SettingsView.h"
#include "ui/modal/warfront/WarfrontView.h"
#include "ui/toast/ToastView.h"
#include "util/CommonFunctionUtil.h"

namespace {

using Strings = std::vector<std::string>;
// Long enough to strain narrow fields, and not plain ASCII: its 22 letters and spaces take 24
// bytes in UTF-8.
constexpr const char* LONG_NAME = "Großadmiral Weißenfels";

// The server reports a new battle, whose id is the attacker's name, and the ids of those that are over.
void reportBattle(const std::string& attacker, const std::string& defender, int defendingFleet,
                  const Strings& over = {}) {
    WarfrontUpdateResponse news;
    auto battle = make<WarfrontData>();
    battle->id = attacker;
    // The address is derived from the attacker, so that a test can tell from a recorded address
    // which battle was clicked: "Skarn" is fought "at Skarn".
    battle->battleServerAddress = "at " + attacker;
    battle->attackerName = attacker;
    battle->attackerRace = "AresMagna_Male1";
    battle->attackerFleetRating = 1234;
    battle->defenderName = defender;
    battle->defenderRace = "Sototh_Female2";
    battle->defenderFleetRating = defendingFleet;
    battle->defenderBaseRating = 48;
    news.warfronts = {battle};
    news.removed = over;
    // The news goes to the model of whichever context is the latest, so the player of a test must
    // exist before this is called.
    Context::latest().get<WarfrontModel>().importData(news);
}

// Fills the war front before opening it. Only Tannis meets no defending fleet, so one of the five
// rows has to show the base rating and the other four a six-digit fleet rating.
std::shared_ptr<View> warfront() {
    for (const char* name : {"Skarn", LONG_NAME, "Tannis", "Quickhand", "Wilhelmina van Wolkenstein"})
        reportBattle(name, "Großadmiral Wolkenstein", name[0] == 'T' ? 0 : 123456);
    return showView<WarfrontView>();
}

// The key follows from the subject, so a test that sees "eleven" knows that requests must name
// "mail.eleven". The hour only orders the mails: times are in milliseconds, so hour 2 lies
// 7,200,000 after hour 0.
std::shared_ptr<MailInboxData> mail(const std::string& subject, double hour, bool isRead = false) {
    constexpr double HOUR = 3600'000, MORNING = 1767259800'000;
    auto mail = make<MailInboxData>();
    mail->key = "mail." + subject;
    mail->sender = LONG_NAME;
    mail->subject = subject;
    mail->isRead = isRead;
    mail->timeSent = MORNING + hour * HOUR;
    return mail;
}

// Twelve mails, each an hour later than the one before. Numbers 0, 3, 6 and 9 are read and the
// other eight unread, so both looks of a row appear.
std::shared_ptr<View> mailBox() {
    std::vector<std::shared_ptr<MailInboxData>> mails;
    for (int i = 0; i < 12; ++i)
        mails.push_back(mail("Join Sternenbund alliance, number " + std::to_string(i), i, i % 3 == 0));
    Context::latest().get<MailModel>().addMailHeaders(mails);
    return showView<MailBoxView>();
}

// Opens a letter with a long body. The sentence has 24 characters, so the loop stops after 100
// rounds at exactly 2400.
std::shared_ptr<View> letter() {
    std::string text;
    while (text.size() < 2400) text += "Wir treffen uns am Tor. ";
    auto mail = std::make_shared<MailVO>();
    mail->sender = LONG_NAME;
    mail->subject = "Versammlung aller Gouverneure vor dem Tor";
    mail->hasDetails = true;
    mail->senderKey = "8";
    mail->body = text;
    mail->sendersRace = "Veil_Female1";
    return showView<MailView>([&](auto& view) { view.setMail(mail, [](auto&) {}); });
}

// Opens a letter to a named recipient with the key "8". An empty subject leaves that field for the
// user to fill, while a given one has to fit in it.
std::shared_ptr<View> newMail(const std::string& subject) {
    return showView<NewMailView>([&](auto& view) { view.setMessageInfo(LONG_NAME, "8", subject); });
}

// Puts the application into the state that this kind of toast names, then runs the command
// directly, so no event mapping is needed. The toast before it is removed first, as a new one
// would otherwise have to wait for its turn. The view is looked up after the command has run.
std::shared_ptr<View> showToast(ToastEvent event) {
    Context& context = Context::latest();
    context.get<ToastController>().killCurrentToast();
    application->STATE = event.toastType->state;
    ToastCommand{context}.execute(event);
    return ViewController::instance().getView<ToastView>();
}

// Returns an opener; no toast appears until it is called. The strings are copied into it, but the
// kind is held by reference and must outlive it, as the constants of ToastEnum do.
Open toast(const ToastKind& kind, const Strings& strings = {}) {
    return [&kind, strings] {
        ToastEvent event(kind);
        event.strings = strings;
        event.picture = "WASD_Keys.png";
        event.mission = make<MissionInfoVO>();
        // Seven digits for each resource make the reward line wide. The event gets this mission
        // whatever its kind, so one helper serves toasts with and without a reward.
        event.mission->reward = {.credits = 1234567, .alloy = 1234567};
        event.mission->palladiumCurrencyReward = 10;
        event.mission->blueprintReward = true;
        return showToast(event);
    };
}

// Like toast, but for a toast about a named thing. The name is looked up when the opener runs and
// not when it is made, because the list for lookThrough is built before any player of that test
// exists.
Open toastOf(const ToastKind& kind, const std::string& thing, const Strings& strings = {}) {
    return [&kind, thing, strings] {
        const auto& prototypes = PrototypeModel::instance();
        ToastEvent event(kind);
        event.strings = strings;
        event.prototype = prototypes.getAchievementPrototypeByName(thing);
        // Achievements are asked for first and the general prototypes only if that finds nothing,
        // so a name known to both means the achievement. A name known to neither ends the test and
        // is printed.
        if (!event.prototype) event.prototype = prototypes.getPrototypeByName(thing);
        REQUIRE_MESSAGE(event.prototype, thing);
        return showToast(event);
    };
}

// The notice that an attacked base will be protected after the battle, as the damage has reached this threshold.
Open thresholdToast(const std::string& threshold) {
    // "First" leads to the keys CodeString.Toast.BattleBubbleFirstThresholdTitle and
    // CodeString.Toast.BattleBubbleFirstThresholdBody, so the argument must be spelt as in the
    // keys.
    const std::string text = "CodeString.Toast.BattleBubble" + threshold + "Threshold";
    return toastOf(ToastEnum::BUBBLE_ALERT, "Bubble_28d", {text + "Title", text + "Body"});
}

// Makes the opener of a toast about finished work. Only the pointer to the kind of work is copied,
// not its text, so it has to be a constant; the name of the thing is copied whole.
Open workToast(const char* work, const std::string& thing) {
    return [work, thing] {
        ToastEvent event(ToastEnum::TRANSACTION_COMPLETE);
        event.prototype = PrototypeModel::instance().getPrototypeByName(thing);
        event.transaction = make<TransactionVO>();
        event.transaction->type = work;
        REQUIRE_MESSAGE(event.prototype, thing);
        return showToast(event);
    };
}

// Builds the found blueprint from default data and the record of a rare weapon. The text is
// translated here and handed over finished, where other toasts get a key, so the language must be
// set before the call.
std::shared_ptr<View> blueprint() {
    auto record = PrototypeModel::instance().getBlueprintPrototype("Tech_ParticleBlaster_Rare");
    BlueprintData data;
    auto found = make<BlueprintVO>();
    found->importData(data, record);
    ToastEvent event(ToastEnum::BLUEPRINT);
    event.prototype = found;
    event.strings = {Localization::getString("CodeString.Toast.BlueprintComplete")};
    return showToast(event);
}

// Opens the alert that one of the player's fleets is attacked.
std::shared_ptr<View> openAttackAlert(std::size_t number) {
    // The number must be below the count of the player's fleets, as the index isn't checked. Fleet
    // and alert get the same address, and tests end the attack by clearing the one in the fleet:
    // fleet 0 is attacked at "battle 7.base1.fleet0".
    FleetVO& fleet = *Context::latest().get<FleetModel>().fleets()[number];
    fleet.battleServerAddress = "battle " + fleet.id;
    return showView<AttackAlert>([&](auto& alert) {
        alert.battleServerAddress = fleet.battleServerAddress;
        alert.fleetID = fleet.id;
    });
}

// Keeps the addresses of the battles it hears of in their order, each closed by a semicolon. One
// comparison thus shows both which battles were joined and that none was reported twice.
struct Recorder : Object {
    void onBattle(BattleEvent& event) { recorded += event.battleServerAddress + ";"; }
    std::string recorded;
};

}  // namespace

TEST_CASE("toasts: one disappears at once when the next appears, as overlapping texts can't be read") {
    Player player;
    application->STATE = StateEvent::GAME_SECTOR;
    // Both toasts are asked for in the same moment, so the second has to wait until the first has
    // had its full time.
    for (auto* kind : {&ToastEnum::LEVEL_UP, &ToastEnum::MISSION_NEW}) {
        ToastEvent event(*kind);
        ToastCommand{player.context}.execute(event);
    }
    const char *before = "CONGRATULATIONS", *after = "A new mission is waiting";
    // The first look comes 50 ms before the first toast's time is up and the second 100 ms after
    // it. Within these 150 ms one text must go and the other come, with no moment in which both
    // are checked as visible.
    player.pass(millis(ToastEnum::LEVEL_UP.duration) - 50);
    CHECK(player.sees(before));
    CHECK(!player.sees(after));
    player.pass(150);
    CHECK(!player.sees(before));
    CHECK(player.sees(after));
}

TEST_CASE("toasts: a refitted ship is called by her own name") {
    Player player;
    application->STATE = StateEvent::GAME_STARBASE;
    // The ship stands in the event where a prototype is expected. Her name is changed beforehand,
    // so the toast passes only if it asks the ship herself and not the design she was built from.
    auto ship = player.fleets().getShip("7.base1.ship7");
    ship->shipName = "Old Betty";
    ToastEvent event(ToastEnum::TRANSACTION_COMPLETE);
    event.prototype = ship;
    event.transaction = make<TransactionVO>();
    event.transaction->type = TransactionEvent::STARBASE_REFIT_SHIP;
    ToastCommand{player.context}.execute(event);
    player.pass(400);
    CHECK(player.sees("Old Betty"));
}

TEST_CASE("toasts: they name the blueprint, and the blueprint part that a mission brings") {
    Player player;
    blueprint();
    player.pass(400);
    CHECK(player.sees("Elite Particle Blaster\nAll parts found. RESEARCH shows what else it takes."));
    // The first pair of brackets makes the opener, the second calls it. The blueprint's toast is
    // removed on the way, so the 400 ms are enough for the reward to appear.
    toast(ToastEnum::MISSION_REWARD)();
    player.pass(400);
    CHECK(player.sees("10 palladium, a blueprint part and:"));
}

TEST_CASE("war front, mail and settings windows: texts fit in every language, and a double click acts once") {
    // The war front and the mailbox come both empty and filled, as an empty list shows a text of
    // its own. The new letter comes without and with a subject.
    lookThrough({
        [] { return showView<WarfrontView>(); },
        [] { return warfront(); },
        [] { return showView<MailBoxView>(); },
        [] { return mailBox(); },
        [] { return letter(); },
        [] { return newMail(""); },
        [] { return newMail("Versammlung aller Gouverneure vor dem Tor"); },
        [] { return showView<SettingsView>(); },
        [] { return showView<FullScreenPromptModal>(); },
        [] { return showView<GuestRestrictionView>(); },
        [] { return showView<DropBubbleView>(); },
        [] { return openAttackAlert(0); },
    });
}

TEST_CASE("toasts: texts fit in every language, and a double click acts once") {
    // Each entry is an opener, so a toast can be opened anew whenever lookThrough needs it. Names
    // and numbers are long on purpose, since short ones would fit anywhere.
    lookThrough({
        toast(ToastEnum::FLEET_DOCKED,
              {LONG_NAME, "CodeString.Toast.HasDocked", "1234567", "CodeString.Toast.AlreadyReceived", "1234567", "0"}),
        toast(ToastEnum::REFUND, {"WORK STOPPED", "CodeString.BuildRecycle.Refund", "1234567", "1,234,567", "0", "0"}),
        toast(ToastEnum::FTE_REWARD),
        toast(ToastEnum::LEVEL_UP),
        toast(ToastEnum::MISSION_NEW),
        toast(ToastEnum::MISSION_REWARD),
        toast(ToastEnum::WRONG, {"CodeString.Toast.AllianceInviteFailedAlreadyInAnAlliance"}),
        toast(ToastEnum::WRONG, {"CodeString.Toast.NoRoom"}),
        toast(ToastEnum::WRONG, {"CodeString.Toast.PlatformLimit"}),
        toast(ToastEnum::WRONG, {"CodeString.Toast.OpenSpace"}),
        toast(ToastEnum::WRONG, {"CodeString.Agent.Agent_AcmeUniversal1.Reject1"}),
        toast(ToastEnum::GOOD_NEWS, {"CodeString.News.Saved.Title"}),
        toast(ToastEnum::RAIDERS, {"CodeString.News.Patrol.Title"}),
        toast(ToastEnum::SIEGE_ADVICE, {"CodeString.Toast.SendHelp"}),
        toast(ToastEnum::SIEGE_ADVICE, {"CodeString.Toast.BringFleet"}),
        [] {
            // The token is filled in while the toast opens and not while the list is built, so the
            // sentence is in the language that is set at that time.
            return toast(ToastEnum::SIEGE_ADVICE, {Localization::getStringWithTokens("CodeString.Toast.TakeBase",
                                                                                     {{"[[Number.Minutes]]", "5"}})})();
        },
        [] {
            // The deposit comes before the toast and is made at each opening, so the wallet
            // already holds the new palladium when the toast appears.
            currentUser().wallet.deposit(1200, CurrencyEnum::PREMIUM);
            return toast(ToastEnum::PALLADIUM_ADDED)();
        },
        toast(ToastEnum::ALLIANCE, {"CodeString.Toast.AllianceRankTooLow"}),
        toast(ToastEnum::BASE_RELOCATED,
              {"CodeString.Toast.BaseRelocated.Title", "CodeString.Toast.BaseRelocated.Body"}),
        thresholdToast("First"),
        thresholdToast("Second"),
        thresholdToast("Third"),
        toastOf(ToastEnum::ACHIEVEMENT, "Shipwright_5"),
        [] { return blueprint(); },
        workToast(TransactionEvent::STARBASE_BUILDING_BUILD, "ShieldGenerator1"),
        workToast(TransactionEvent::STARBASE_BUILDING_UPGRADE, "CommandCenter8"),
        workToast(TransactionEvent::STARBASE_RESEARCH, "Tech_ParticleBlaster_Rare"),
    });
}

TEST_CASE("guest: REGISTER calls the web page, or explains that registration isn't possible") {
    for (const bool possible : {true, false}) {
        FakePage page;
        // The answer must be in place before the button is clicked. In the second round the page
        // gives none, which stands for a page where registration isn't possible.
        if (possible) page.answers["Castovar.onRegisterGuest"] = "https://accounts.example";
        Player player;
        player.open<GuestRestrictionView>();
        player.click("REGISTER");
        // The page is asked once in both rounds, as only its answer tells whether registration is
        // possible. The brackets hold the arguments, here none.
        CHECK(std::ranges::count(page.calls, "Castovar.onRegisterGuest[]") == 1);
        CHECK(player.sees("You cannot register here. You can go on playing as a guest.") == !possible);
        // The window stays open in both cases, so the player can try again.
        CHECK(player.sees("REGISTER"));
    }
}

TEST_CASE("participants: their colour is that of their faction, or of their race's faction if none is named") {
    GameData data;
    const auto orange = CommonFunctionUtil::getFactionColor(FactionEnum::ZIRIRAZA);
    // Race and faction contradict each other here, which shows that a named faction wins. Without
    // it the same race leads to another faction's colour.
    CHECK(colorOf({.name = "", .race = "Terran_Female2", .faction = FactionEnum::ZIRIRAZA}) == orange);
    CHECK(colorOf({.name = "", .race = "Terran_Female2"}) == CommonFunctionUtil::getFactionColor(FactionEnum::VUR));
}

TEST_CASE("war front: the open window follows the battles, and a click on one leads there") {
    Player player;
    auto recorder = make<Recorder>();
    // The listener is added before the first click, so the record covers the whole test and grows
    // from check to check.
    player.context.events.add<BattleEvent>(BattleEvent::BATTLE_JOIN, on<&Recorder::onBattle>(recorder.get()));
    player.open<WarfrontView>();
    const std::string quiet = "All quiet. No battle is being fought.";
    CHECK(player.sees(quiet));
    reportBattle("Skarn", "Harrow", 990);
    reportBattle("Tannis", "Vane", 0);
    player.pass(20);
    CHECK_FALSE(player.sees(quiet));
    // Tannis was reported last and meets no fleet, yet has to stand above Skarn.
    CHECK(player.find("Tannis")->y < player.find("Skarn")->y);
    // Both defenders have a base rating of 48. Harrow's fleet of 990 takes its place in the row,
    // while Vane has no fleet and so shows the base.
    CHECK(player.sees("Fleet rating 990"));
    CHECK(player.sees("Base rating 48"));
    // A click on the defender's name counts as well as one on the attacker's: it leads to the
    // battle that Skarn began.
    player.click("Harrow");
    CHECK(recorder->recorded == "at Skarn;");
    // One message brings a new battle and ends another. The id "nobody" belongs to no battle and
    // must not disturb the rest.
    reportBattle("Kadra", "Zido", 0, {"Skarn", "nobody"});
    player.pass(20);
    CHECK_FALSE(player.sees("Skarn"));
    player.click("Kadra");
    CHECK(recorder->recorded == "at Skarn;at Kadra;");
}

TEST_CASE("attack alerts: they appear one after the other, and only while the attack lasts") {
    Player player;
    auto& fleets = player.fleets();
    // Both are opened at once, but only the first can be seen; the second waits for it to go.
    auto first = openAttackAlert(0), second = openAttackAlert(1);
    player.pass(600);
    CHECK(player.sees("TO BATTLE"));
    // The second attack ends while its alert still waits, and no update is announced. The alert
    // has to notice this by itself when its turn comes, and close instead of appearing.
    fleets.fleets()[1]->battleServerAddress.clear();
    first->destroy();
    player.pass(600);
    CHECK(second->closing());
    openAttackAlert(1);
    player.pass(600);
    CHECK(player.sees("TO BATTLE"));
    fleets.fleets()[1]->battleServerAddress.clear();
    // This time the alert is already visible, so the news that the fleet is free again has to
    // close it.
    fleets.updateFleet();
    player.pass(600);
    CHECK(!player.sees("TO BATTLE"));

    // Two of the three alerts concern the same fleet. Once no fleet is attacked, the visible one
    // and both waiting ones must go, or a window would keep the focus.
    for (std::size_t number : {0, 1, 0}) openAttackAlert(number);
    for (auto& fleet : fleets.fleets()) fleet->battleServerAddress.clear();
    fleets.updateFleet();
    player.pass(600);
    CHECK(!ViewController::instance().modalHasFocus());
    auto recorder = make<Recorder>();
    player.context.events.add<BattleEvent>(BattleEvent::BATTLE_JOIN, on<&Recorder::onBattle>(recorder.get()));
    openAttackAlert(0);
    player.pass(600);
    player.click("TO BATTLE");  // ignored, as the alert has only just appeared
    CHECK(recorder->recorded.empty());
    // The same click counts now, about 1200 ms after the opening. The record then holds one
    // address, so the first click has left no trace.
    player.pass(600);
    player.click("TO BATTLE");
    CHECK(recorder->recorded == "battle 7.base1.fleet0;");
    player.pass(600);

    // The connection is made only now, so that quiet() speaks of what LATER causes and not of the
    // alerts before it.
    Proxy proxy;
    proxy.connect(player.context);
    application->STATE = StateEvent::GAME_BATTLE;  // the player has entered a battle meanwhile
    openAttackAlert(1);
    // Twice the usual wait, since a click after 600 ms would be ignored and the check below would
    // then prove nothing.
    player.pass(1200);
    player.click("LATER");
    CHECK(proxy.quiet());  // the player stays in the battle
}

TEST_CASE("attack alerts: a player who joins the battle at his base from the map is told how to send help") {
    for (const bool defends : {false, true}) {  // whether all his fleets have joined the battle when he arrives
        CAPTURE(defends);
        Player player;
        // Here the game itself asks for the toast, and without this mapping its event would lead
        // to nothing. Tests that run ToastCommand directly don't need it.
        player.context.events.map<ToastEvent, ToastCommand>(ToastEvent::SHOW_TOAST);
        // Base and alert name the same battle, which is how the battle that the player enters can
        // be known as the one at his base.
        player.base().battleServerAddress = "siege";
        application->STATE = StateEvent::GAME_SECTOR;
        StarbaseEvent siege(StarbaseEvent::ALERT_STARBASE_BATTLE, player.base().id);
        siege.battleServerAddress = "siege";
        StarbaseCommand{player.context}.execute(siege);
        player.pass(1200);
        player.click("TO BATTLE");
        // Has to be settled before the state event below, as the advice is chosen on arrival. With
        // all fleets in the battle there is none left to send, so the advice must not appear.
        for (const auto& fleet : player.fleets().fleets()) fleet->inBattle = defends;
        application->STATE = StateEvent::GAME_BATTLE;
        player.context.events.dispatch(StateEvent(StateEvent::GAME_BATTLE));
        player.pass(600);
        CHECK(player.sees(Localization::getString("CodeString.Toast.SendHelp")) != defends);
    }
}

TEST_CASE("mailbox: letters are read, answered and deleted") {
    Player player;
    Proxy proxy;
    proxy.connect(player.context);
    player.context.events.map<ToastEvent, ToastCommand>(ToastEvent::SHOW_TOAST);
    player.context.get<SocialController>();
    player.open<MailBoxView>();
    // Each request is taken as soon as it is due, since one left lying would spoil the later
    // checks with quiet().
    proxy.take<MailRequestInboxRequest>();
    MailInboxResponse inbox;
    // The mails arrive in the order of hours 0, 2 and 1, which is sorted neither way. The window
    // has to show them as 2, 1 and 0, the newest on top.
    inbox.mailData = {mail("ten", 0), mail("twelve", 2), mail("eleven", 1)};
    proxy.tell(inbox);
    player.pass(20);
    CHECK(player.find("twelve")->y < player.find("eleven")->y);
    CHECK(player.find("eleven")->y < player.find("ten")->y);

    player.click("eleven");
    player.pass(600);
    CHECK(proxy.take<MailReadMailRequest>()->mail == "mail.eleven");
    CHECK_FALSE(player.sees("REPLY"));  // the sender isn't known yet
    MailDetailResponse detail;
    detail.key = "mail.eleven";
    detail.sender = "8";
    // The tags have to appear as written, since a letter is another player's text and not markup.
    detail.body = "<b>Hello</b>";
    proxy.tell(detail);
    player.pass(20);
    CHECK(player.sees("<b>Hello</b>"));

    player.click("REPLY");
    player.pass(600);
    CHECK(player.sees("RE: eleven"));
    player.click("SEND");
    CHECK(proxy.quiet());  // an empty letter isn't sent, but the input has the focus
    player.pass(600);
    CHECK(player.sees("A message needs a subject and a text."));
    // No field was clicked, so the word lands in the letter's text only because the refused
    // sending left the focus there.
    player.type("Coming");
    player.click("SEND");
    auto answer = proxy.take<MailSendMailRequest>();
    CHECK(answer->recipient == "8");
    CHECK(answer->subject == "RE: eleven");
    CHECK(answer->body == "Coming");
    player.pass(600);

    // The letter is still open after the answer. The button is given by its place in the view,
    // which holds wherever the window stands, but has to follow a change of the layout.
    auto open = ViewController::instance().getView<MailView>();
    player.click(open->toGlobal({684, 70}));  // the letter's delete button
    CHECK(proxy.take<MailDeleteMailRequest>()->mail == Strings{"mail.eleven"});
    player.pass(600);
    CHECK_FALSE(player.sees("eleven"));

    auto box = ViewController::instance().getView<MailBoxView>();
    player.click(box->toGlobal({45, 74}));  // tick all
    player.click(box->toGlobal({684, 72}));
    // The keys come with ten before twelve, though the rows stand the other way round. The list is
    // empty at once, before the server has said a word.
    CHECK(proxy.take<MailDeleteMailRequest>()->mail == Strings{"mail.ten", "mail.twelve"});
    CHECK(player.sees("No mail"));
    MailUnreadResponse counts;
    // News about unread letters makes the open mailbox ask for its list again, which the last line
    // takes.
    proxy.tell(counts);
    proxy.take<MailRequestInboxRequest>();
}

TEST_CASE("letter to the alliance: it needs a subject, and its draft is kept when the window closes") {
    Player player;
    Proxy proxy;
    proxy.connect(player.context);
    player.context.events.map<ToastEvent, ToastCommand>(ToastEvent::SHOW_TOAST);
    auto write = [&] { player.open<NewMailView>([](auto& view) { view.setMessageInfo("Alliance"); }); };
    write();
    // A blank alone counts as no subject, yet it stays in the field: together with "Gate" it is
    // sent as " Gate".
    player.type(" ");
    player.press(SDLK_RETURN);  // Enter doesn't leave the empty subject
    player.pass(600);
    const std::string refusal = "A message needs a subject and a text.";
    CHECK(player.sees(refusal));
    while (player.sees(refusal)) player.pass(600);
    player.type("Gate");
    player.press(SDLK_RETURN);
    player.pass(600);
    CHECK_FALSE(player.sees(refusal));
    CHECK(proxy.quiet());
    player.type("We meet");
    ViewController::instance().closeWindows();
    player.pass(600);
    write();
    // The window comes back with the draft and with the focus in the text, so Enter starts a new
    // line there. Were the focus in the subject, the two halves would follow each other without a
    // break.
    player.press(SDLK_RETURN);
    player.type("at the gate");
    CHECK(proxy.quiet());
    player.press(SDLK_RETURN, KMOD_CTRL);
    auto sent = proxy.take<MailSendAllianceMailRequest>();
    CHECK(sent->subject == " Gate");
    CHECK(sent->body == "We meet\nat the gate");
    player.pass(600);
    // A sent letter leaves no draft behind.
    write();
    CHECK(!player.sees("Gate"));
    player.type("Secrets");
    ViewController::instance().closeWindows();
    player.pass(600);
    // A draft belongs to the alliance it was written for. After a change of alliance it must not
    // turn up in a letter to the new one.
    currentUser().setAlliance("alliance.their_enemies");
    write();
    CHECK(!player.sees("Secrets"));
}

TEST_CASE("settings: the game ends or restarts at once, but asks first during the player's battle") {
    // The language is global and is put back at the end. It must be English here, so that the
    // click on "English" below meets the present language.
    const std::string before = std::exchange(application->LANGUAGE, "en");
    for (const bool fights : {false, true}) {
        CAPTURE(fights);
        FakePage page;
        Player player;
        application->STATE = fights ? StateEvent::GAME_BATTLE : StateEvent::GAME_STARBASE;
        // A battle counts as the player's own only if he takes part in it. Without his id here,
        // the second round would show that of a spectator.
        player.context.get<BattleModel>().participants = {currentUser().id};
        player.open<SettingsView>();
        auto count = [&](const char* call) { return std::ranges::count(page.calls, call); };
        player.click("English");  // the present language
        CHECK(count("Castovar.reloadSwf[]") == 0);
        for (const auto& [button, call] : {std::pair{"LOG OUT", "Castovar.onLogOut[]"},
                                           {"RELOAD", "Castovar.onRefresh[]"},
                                           {"Français", "Castovar.reloadSwf[]"}}) {
            CAPTURE(button);
            player.click(button);
            player.pass(600);
            // Compares a count with a truth value: outside a battle the call has been made once,
            // during one not at all until YES is clicked. Afterwards it is one in both rounds.
            CHECK(count(call) == !fights);
            if (fights) player.click("YES");
            player.pass(600);
            CHECK(count(call) == 1);
        }
        player.click("RELOAD");
        player.pass(600);
        CHECK(player.sees("YES") == fights);
        // The question is left unanswered. When the battle ends it has lost its reason and must
        // close by itself within two seconds.
        player.context.get<BattleModel>().finished = true;
        player.pass(2000);
        CHECK_FALSE(player.sees("YES"));
        application->STATE.clear();
    }
    application->LANGUAGE = before;
}

TEST_CASE("settings: every language of the game can be chosen") {
    FakePage page;
    Player player;
    const std::string before = std::exchange(application->LANGUAGE, "");  // clicks on the present one do nothing
    player.open<SettingsView>();
    Point name = player.find("English").value();
    // The names stand in a row at equal distances, in the order of LANGUAGES with English first
    // and French next. The language with index 3 is therefore clicked at the place of "English"
    // plus three steps.
    const double step = player.find("Français").value().x - name.x;
    for (const Language& language : LANGUAGES) {
        player.click(name);
        name.x += step;
        const std::string choice = "Castovar.saveLocalizationTag[\"" + language.tag + "\"]";
        CHECK_MESSAGE(std::ranges::count(page.calls, choice) == 1, "SettingsView doesn't offer " << language.tag);
    }
    application->LANGUAGE = before;
}

TEST_CASE("settings: changes apply at once") {
    Player player;
    auto& sounds = player.context.get<SoundController>();
    sounds.setMusicVolume(0.5);
    auto view = player.open<SettingsView>();
    CHECK(player.sees("50"));
    player.drag(*player.find("50"), {0, 0});  // the number isn't part of the slider
    // Dragging to the right end must give exactly 1, and the sound controller has to know it
    // without a button that confirms.
    player.drag(view->toGlobal({238, 140}), view->toGlobal({460, 140}));
    CHECK(sounds.musicVolume() == 1);
    const bool muted = sounds.isMusicMuted();
    player.click(view->toGlobal({51, 107}));
    CHECK(sounds.isMusicMuted() != muted);
    // These values fall just short in binary: 0.29 * 100 gives 28.999999999999996. A window that
    // cuts off instead of rounding would show 28, 56 and 57.
    for (int percent : {29, 57, 58}) {
        sounds.setMusicVolume(percent / 100.0);
        // The volume is set behind the window's back, so the window is closed and opened again to
        // read it anew.
        view->destroy();
        player.pass(400);
        view = player.open<SettingsView>();
        CHECK(player.sees(std::to_string(percent)));
    }
}
