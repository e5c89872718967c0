/*
 * Plays the game from login to battle through its windows and checks what the player sees, hears
 * and sends while places change, the connection drops or errors occur. The tests dispatch events,
 * press keys and click, then let time run with pass(), whose argument is in milliseconds, before
 * they look at the result. Traveller records the places entered or left, while Connected adds a
 * server connection whose outgoing requests a test takes one at a time with next(). The order of
 * steps matters: a change of places stays open until a test reports its completion or failure, and
 * application->STATE must be set before the step that depends on it.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include "Application.h"
#include "base/Error.h"
#include "controller/BattleController.h"
#include "controller/GameController.h"
#include "controller/ServerController.h"
#include "controller/command/GameCommands.h"
#include "controller/command/ToastCommand.h"
#include "controller/command/TransitionCommands.h"
#include "controller/sound/SoundController.h"
#include "enum/FactionEnum.h"
#include "enum/server/AllianceRankEnum.h"
#include "event/ServerEvent.h"
#include "event/StarbaseEvent.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "model/asset/AssetModel.h"
#include "model/battle/BattleModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/transaction/TransactionVO.h"
#include "presenter/shared/IMissionPresenter.h"
#include "presenter/shared/PreloadPresenter.h"
#include "service/server/incoming/BattleResponses.h"
#include "service/server/outgoing/MailRequests.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/platform/Fakes.h"
#include "tests/ui/Player.h"
#include "tests/ui/Work.h"
#include "ui/alert/ConfirmationView.h"
#include "ui/alert/InputAlertView.h"
#include "ui/modal/alliances/AllianceEditInfoView.h"
#include "ui/modal/mail/NewMailView.h"
#include "ui/start/ErrorViews.h"
#include "ui/start/FactionSelectView.h"
#include "ui/start/PreloadView.h"
#include "ui/start/TransitionView.h"

namespace {

// A player who changes places. take() returns the places entered or left since the last call.
struct Traveller : Player {
    // Joins the event types with semicolons, so that one string comparison checks which events
    // came and in which order.
    struct Recorder : Object {
        std::string recorded;
        void onState(StateEvent& event) { recorded += event.type + ";"; }
    };
    std::shared_ptr<Recorder> recorder = make<Recorder>();

    // Connects the transition events to the commands under test and listens for three types of
    // StateEvent. A change to another place, such as GAME_BATTLE_INIT, leaves no trace in take().
    Traveller() {
        auto& events = context.events;
        for (const char* type : {TransitionEvent::TRANSITION_BEGIN, TransitionEvent::TRANSITION_FAILED,
                                 TransitionEvent::TRANSITION_COMPLETE})
            events.map<TransitionEvent, TransitionCoreCommand>(type);
        events.map<TransitionEvent, TransitionCommand>(TransitionEvent::TRANSITION_BEGIN);
        for (const char* type : {StateEvent::GAME_STARBASE, StateEvent::GAME_SECTOR, StateEvent::GAME_SECTOR_CLEANUP})
            events.add<StateEvent>(type, on<&Recorder::onState>(recorder.get()));
        // Starts without a name, so that a name found later was set during the test.
        currentUser().name.clear();
    }
    // Begins a change of places but doesn't end it: the test must follow with tell() for
    // TRANSITION_COMPLETE or TRANSITION_FAILED. The event for leaving the old place is the second
    // argument of addEvents(), yet it is sent first. An empty string stands for no event worth
    // recording on that side.
    void changePlace(const char* from, const char* to) {
        TransitionEvent begin(TransitionEvent::TRANSITION_BEGIN);
        begin.addEvents(std::make_shared<StateEvent>(to), std::make_shared<StateEvent>(from));
        context.events.dispatch(begin);
    }
    void tell(const char* type) { context.events.dispatch(TransitionEvent(type)); }
    std::string take() { return std::exchange(recorder->recorded, ""); }
    // Counts the screens instead of looking for one, so that a second screen on top of the first
    // makes a check for 1 fail.
    int loadingScreens() {
        auto& views = context.get<ViewController>().currentViews();
        return int(std::ranges::count_if(views, [](auto& view) { return view->type() == ViewEnum::LOADING; }));
    }
};

}  // namespace

TEST_CASE_FIXTURE(Traveller, "loading screen: it covers the change of places, and stays until the new place is ready") {
    changePlace("", StateEvent::GAME_SECTOR);
    tell(TransitionEvent::TRANSITION_COMPLETE);  // a late event of the old place
    // The new place must not be entered before the screen covers the old one. That happens between
    // 200 and 400 ms after the change begins, so the first check finds nothing and the second
    // finds the sector.
    pass(200);
    CHECK(take().empty());
    pass(200);
    CHECK(take() == "gameSector;");
    settle();
    CHECK(faults() == std::vector<std::string>{});
    const std::string silence = "The server has not answered yet. The game goes on as soon as it does.";
    CHECK(!sees(silence));
    // The message about the silent server needs a longer wait. It appears on the loading screen
    // that is already open, so the count stays at 1.
    pass(10'000);
    CHECK(loadingScreens() == 1);
    CHECK(sees(silence));

    // Another change of places begins before the first has ended.
    changePlace(StateEvent::GAME_SECTOR_CLEANUP, StateEvent::GAME_STARBASE);
    // The screen already covers everything, so there is nothing to wait for: the old place is left
    // and the new one entered at once, in this order.
    CHECK(take() == "gameSectorCleanup;gameStarbase;");
    // Escape closes other windows, but the loading screen has to stay until the place is ready.
    press(SDLK_ESCAPE);
    CHECK(loadingScreens() == 1);
    tell(TransitionEvent::TRANSITION_COMPLETE);
    pass(1000);
    // The screen outlasts the completion by at least a second. The loop below therefore advances
    // in steps of 20 ms, to stop soon after the screen has begun to close.
    CHECK(loadingScreens() == 1);
    while (context.get<ViewController>().getView<TransitionView>()) pass(20);

    // The loading screen is already closing: the next change of places gets a new one.
    changePlace("", StateEvent::GAME_SECTOR);
    // The closing screen can't be used again, so the sector has to wait until a new one has
    // opened. This takes longer than a moment but less than 700 ms.
    CHECK(take().empty());
    pass(700);
    CHECK(take() == "gameSector;");
    // A failure also ends the change, and the screen closes without a further event.
    tell(TransitionEvent::TRANSITION_FAILED);
    pass(400);
    CHECK(loadingScreens() == 0);
}

// An empty STATE means that the player hasn't been in any place yet. That round comes first, so
// the check for silence runs before the other round plays the sound.
TEST_CASE_FIXTURE(Traveller, "loading screen: it opens silently before the first place") {
    auto heard = [this] { return bool(context.get<SoundController>().getSoundItem(AudioEnum::AFX_UI_WINDOW_OPEN)); };
    for (const char* place : {"", StateEvent::GAME_STARBASE}) {
        CAPTURE(place);
        application->STATE = place;
        changePlace("", StateEvent::GAME_SECTOR);
        pass(400);
        CHECK(loadingScreens() == 1);
        CHECK(heard() == !application->STATE.empty());
        // Ends the change, so that the next round starts without a loading screen.
        tell(TransitionEvent::TRANSITION_FAILED);
        pass(400);
    }
}

TEST_CASE_FIXTURE(Traveller, "loading screen: it shows the first picture if its own is missing") {
    // Every group gets a missing file, so the outcome doesn't depend on which group the screen
    // picks. The first picture can then reach the cache only as the replacement.
    for (const auto& record : PrototypeModel::instance().getLoadingScreenGroupPrototypes())
        context.get<AssetModel>().getEntityData(*record)->largeImage = "loading/Missing.png";
    auto& files = context.get<AssetModel>();
    changePlace("", StateEvent::GAME_SECTOR);
    settle();
    CHECK(files.getFromCache("assets/loading/LS_1.png"));
}

TEST_CASE_FIXTURE(Traveller, "loading screen: it draws a background if its pictures are missing") {
    network().folder = "tests";  // a folder without pictures
    changePlace("", StateEvent::GAME_SECTOR);
    settle();
    const std::uint32_t middle = stage().picture()->pixel(640, 400);
    // Takes one colour byte out of the pixel; the shift is done before the mask. For 0x00203050,
    // part(0) is 0x50 = 80 and part(16) is 0x20 = 32, which would pass as blue.
    const auto part = [&](int shift) { return middle >> shift & 0xFF; };
    CHECK(part(0) > part(16));  // blue; the placeholder for missing pictures is red
}

namespace {

// Takes the place of the real presenter: it loads nothing and keeps the chosen character instead
// of sending it. The test itself dispatches whatever the loading or the server would have
// reported.
struct Accepted : CastovarPresenter<IPreloadPresenter> {
    // Static, so that a test can read it without holding the presenter. Nothing clears it between
    // tests: another test that expects it to be empty has to clear it first.
    static inline std::string sent;
    void beginLoad() override {}
    void transitionToLoad() override {}
    Signal<int>& beginSignal() override { return _begin; }
    Signal<int, int>& progressSignal() override { return _progress; }
    Signal<>& loadCompleteSignal() override { return _signal; }
    Signal<>& completeSignal() override { return _complete; }
    // The name isn't an argument but is read from the current user, so the view must store it
    // there before it calls this.
    void sendCharacterToServer(const std::string& faction, const std::string& race) override {
        sent = faction + ", " + race + ", " + currentUser().name;
    }
    void trackPlayerProgress(int) override {}

    // The accessors return references to these members, so a signal dispatched by a test reaches
    // the listeners that a view added through the same accessor.
    Signal<int> _begin;
    Signal<int, int> _progress;
    Signal<> _signal, _complete;
};

}  // namespace

TEST_CASE_FIXTURE(Traveller, "login: a developer is asked for an account until one is entered") {
    context.presenter<IPreloadPresenter, Accepted>();
    application->CONNECTION_STATE = ServerEvent::NOT_CONNECTED;
    open<PreloadView>();
    // Accepted::beginLoad() does nothing, so the end of loading has to be reported by hand.
    context.presenter<IPreloadPresenter>()->loadCompleteSignal().dispatch();
    pass(600);
    // This first Enter must not log in. The account has to be exactly "12" at the end, so nothing
    // of this attempt may remain in the field.
    press(SDLK_BACKSPACE);
    press(SDLK_RETURN);
    pass(1200);
    type("12");
    press(SDLK_RETURN);
    pass(600);
    CHECK(currentUser().naid == "12");
    CHECK(!sees("LOGIN"));
}

TEST_CASE_FIXTURE(Traveller, "character creation: the player chooses a faction, a portrait and a name") {
    const auto faces = PrototypeModel::instance().getRacePrototypesByFaction(FactionEnum::VUR, "Thanerian");
    context.get<AssetModel>().removeGameAssetData(faces.at(0)->uiAsset());  // a face without a picture
    context.presenter<IPreloadPresenter, Accepted>();
    context.events.map<StateEvent, CreateCharacterCommand>(StateEvent::CREATE_CHARACTER);
    open<FactionSelectView>();
    press(SDLK_ESCAPE);
    context.events.dispatch(StateEvent(StateEvent::CREATE_CHARACTER));  // the server asks again after each login
    pass(400);
    // Neither Escape nor the repeated request may change anything: the window stays open, and no
    // second one is added.
    CHECK(context.get<ViewController>().currentViews().size() == 1);
    Point name = *find("Ziriraza");
    click(Point{name.x, name.y - 150});  // the faction's picture
    pass(600);
    CHECK(currentUser().faction == FactionEnum::ZIRIRAZA);

    // The position is kept because the hint disappears once the field has a name, and then it
    // could no longer be found by its text.
    const Point field = *find("Your name");
    // Nothing, only spaces and only digits are all refused. Ctrl+A selects the previous attempt,
    // so that the next one replaces it instead of being added to it.
    for (const char* name : {"", "   ", "1001"}) {
        click(field);
        press(SDLK_a, KMOD_LCTRL);
        type(name);
        click("ACCEPT");
        pass(600);
        click("OK");  // closes the message that the name isn't valid
        pass(600);
        CHECK(Accepted::sent.empty());
    }
    click(field);
    press(SDLK_a, KMOD_LCTRL);
    // Mixes Cyrillic, an accented letter, quotes, spaces and something that looks like markup, all
    // of which a name may contain.
    type("Жук 'n' Ôscar <b>");
    press(SDLK_RETURN);  // ends the input, as the choice of a face is final
    CHECK(Accepted::sent.empty());
    CHECK(!stage().focus());
    // Looks at one faction and goes back to choose another. What is sent later must carry the last
    // choice, VUR.
    click("LACERTA");
    click("BACK");
    pass(600);
    click(*find("VUR"));
    pass(600);
    click("RANDOM");
    // The hint is gone, which shows that RANDOM has filled the field.
    CHECK(!sees("Your name"));
    // This is the race whose first face lost its picture above; a face must still be selected and
    // sent.
    click("THANERIAN");
    click("ACCEPT");
    CHECK(Accepted::sent.starts_with("VUR, Thanerian_"));
    CHECK(Accepted::sent.ends_with(", " + currentUser().name));
    CHECK(currentUser().name.size() > 2);

    // The server refuses the name.
    context.events.dispatch(StateEvent(StateEvent::CREATE_CHARACTER));
    pass(600);
    // The event is the same as after a login, but a character has been sent by now, so it counts
    // as a refusal and brings the message.
    CHECK(sees("This name belongs to another captain. Choose one of your own."));
    click("OK");
    pass(400);
    click("VUR");
    pass(600);
    // The refused name is still in the field, so the player can change it instead of starting
    // anew.
    CHECK(sees(currentUser().name));
}

TEST_CASE_FIXTURE(Traveller, "lost connection: one message is shown until the connection is back") {
    FakePage page;
    auto& server = context.get<ServerController>();
    // Called so that the controller exists before the signal is dispatched; its result isn't
    // needed here.
    context.get<GameController>();
    server.onConnectionLost.dispatch();
    server.onConnectionLost.dispatch();
    pass(400);
    CHECK(sees("CONNECTION LOST"));
    CHECK(faults() == std::vector<std::string>{});
    // This window opens after the message, yet it must lie beneath it.
    auto late = open<ConfirmationView>(
        [](auto& view) { view.setup("MAINTENANCE", "MAINTENANCE", {{"CodeString.Shared.OkBtn"}}); });
    click("OK");
    CHECK(!late->closing());  // windows beneath the message get no clicks
    late->destroy();
    click("RELOAD");
    CHECK(page.calls.back() == "Castovar.reloadSwf[]");
    context.get<ViewController>().getView<DisconnectedView>()->destroy();
    pass(100);
    server.onConnectionLost.dispatch();  // lost again while the last message still fades
    pass(400);
    // A message that is fading must not count as shown, or the second loss would pass without one.
    CHECK(sees("CONNECTION LOST"));
    context.get<ViewController>().getView<DisconnectedView>()->destroy();
    pass(400);
    CHECK(!sees("CONNECTION LOST"));
}

namespace {

// Adds a connected server to Traveller. The controller is fetched before connect(), so it is there
// for whatever the connection reports. The using lines choose Traveller's take() and tell() where
// both bases could offer one.
struct Connected : Proxy, Traveller {
    Connected() {
        context.get<GameController>();
        connect(context);
    }
    using Traveller::take;
    using Traveller::tell;
    // Raises an uncaught error and gives its window 400 ms to open.
    void fail(const char* text) {
        application->onError.dispatch(text);
        pass(400);
    }
    // Counts the reloads since the last call and empties the list, so a test can also call it just
    // to drop earlier ones.
    auto takeReloads() { return std::ranges::count(std::exchange(page.calls, {}), "Castovar.reloadSwf[]"); }
    FakePage page;
};

}  // namespace

TEST_CASE_FIXTURE(Connected, "lost connection: Enter keeps what was typed, and sends it when the connection is back") {
    currentUser().allianceRank = AllianceRankEnum::OFFICER;
    std::string sent;
    auto text = [&](const std::string& given) { sent = given; };
    // Each entry holds a function that opens a window and the key that must be held with Enter to
    // send its text.
    const std::pair<std::function<void()>, int> windows[] = {
        {[&] { open<NewMailView>([](auto& view) { view.setMessageInfo("Ann", "8", "RE: Truce"); }); }, KMOD_LCTRL},
        {[&] {
             open<AllianceEditInfoView>([&](auto& view) {
                 view.maxChars = 100;
                 view.callback = text;
             });
         },
         KMOD_LCTRL},
        {[&] { open<InputAlertView>([&](auto& view) { view.setUp("Ship", "Her name", {}, text); }); }, KMOD_NONE}};
    for (const auto& [open, held] : windows) {
        open();
        type("Agreed");
        context.get<ServerController>().onConnectionLost.dispatch();
        pass(400);
        press(SDLK_RETURN, held);
        pass(600);
        // The window and the message above it are both still open, so Enter didn't reach the
        // window. After the message is gone, the same keys send the text and close the window.
        CHECK(context.get<ViewController>().currentViews().size() == 2);
        context.get<ViewController>().getView<DisconnectedView>()->destroy();
        press(SDLK_RETURN, held);
        pass(600);
        CHECK(context.get<ViewController>().currentViews().empty());
        // The letter goes out as a request, while the other two windows use the callback; both
        // ways end in the same variable. Emptying it after the check keeps a later window that
        // sends nothing from passing with the old text.
        if (auto letter = next<MailSendMailRequest>()) sent = letter->body;
        CHECK(std::exchange(sent, "") == "Agreed");
    }
}

TEST_CASE_FIXTURE(Connected,
                  "loading screen: if the server refuses or doesn't answer, the player returns and reads why") {
    constexpr const char* WHY = "Order refused:\nit is not possible at the moment.";
    context.events.map<ToastEvent, ToastCommand>(ToastEvent::SHOW_TOAST);
    context.events.map<StarbaseEvent, StarbaseCoreCommand>(StarbaseEvent::ENTER_BASE);
    application->STATE = StateEvent::GAME_STARBASE;
    auto missions = context.presenter<IMissionPresenter>();
    // Starts a mission, waits for its loading screen and returns the order, which the server
    // hasn't answered yet.
    auto setOut = [&] {
        missions->startInstancedMission("M1");
        pass(600);
        CHECK(loadingScreens() == 1);
        return next<StarbaseInstancedMissionStartRequest>();
    };
    // Answers as the server would, with the token and header of the order, so that the failure is
    // matched to it.
    auto refuse = [](const ITransactionRequest& order) {
        hearOfWork(order.token, order.header, "", 0, StarbaseTransactionStateEnum::FAILED);
    };
    for (bool answers : {true, false}) {
        auto order = setOut();
        if (answers)
            refuse(*order);
        else
            pass(64'000);
        // Without an answer, the screen has now waited 600 + 64,000 + 600 = 65,200 ms, which is
        // past the limit; a refusal closes it without that wait.
        pass(600);
        CHECK(loadingScreens() == 0);
        CHECK(sees(WHY));
        // Lets the message disappear, so that the next round can't pass by reading the old one.
        pass(10'000);
    }
    refuse(*setOut());
    missions->startInstancedMission("M1");  // its loading screen waits until the last one has closed
    // The refusal comes before the second screen has opened. That screen must not be left behind,
    // and no place may have been entered or left.
    refuse(*next<StarbaseInstancedMissionStartRequest>());
    pass(2000);
    CHECK(loadingScreens() == 0);
    CHECK(take().empty());

    auto order = setOut();
    changePlace("", StateEvent::GAME_SECTOR);  // another change of places follows
    // The refused order no longer owns the loading screen. It has to stay for the sector, which is
    // entered as usual.
    refuse(*order);
    pass(600);
    CHECK(loadingScreens() == 1);
    CHECK(take() == "gameSector;");

    application->STATE = StateEvent::GAME_BATTLE_INIT;
    context.get<BattleModel>().oldGameState = StateEvent::GAME_STARBASE;
    changePlace("", StateEvent::GAME_BATTLE_INIT);
    // The limit lies between 60 and 65 seconds: nothing happens before it, and then the player
    // returns to the state kept in oldGameState.
    pass(60'000);
    CHECK(take().empty());
    pass(5000);
    CHECK(take() == "gameStarbase;");
    // The return is a change of places itself, so its loading screen also waits for a completion.
    // The reason is checked after that screen has closed.
    tell(TransitionEvent::TRANSITION_COMPLETE);
    while (loadingScreens()) pass(100);
    pass(600);
    CHECK(sees("Your battle was terminated."));
}

// Each round uses a different error number, since a number that comes back doesn't restart the
// game.
TEST_CASE_FIXTURE(Connected, "uncaught error: the game restarts, wherever the player is") {
    for (const auto& [state, text] : {std::pair{"", "Error #2901: on the way in\nwhere it was"},
                                      std::pair{StateEvent::GAME_STARBASE, "Error #2902: at home"},
                                      std::pair{StateEvent::GAME_BATTLE, "Error #2903: in a battle"}}) {
        CAPTURE(text);
        application->STATE = state;
        takeReloads();
        fail(text);
        // The report carries the whole text with its line break, while the player sees only the
        // number: substr(6, 5) skips "Error " and takes "#2901" from the first text.
        CHECK(next<ProxyReportCrashRequest>()->dataStr == text);
        CHECK(sees("Error " + std::string(text).substr(6, 5) + ". The game will reload in a moment."));
        // A second error is reported too, but it must not cause a second reload: there is none
        // yet, and exactly one 2.5 seconds later.
        fail("Error #2904: another one on top of it");
        CHECK(next<ProxyReportCrashRequest>());
        CHECK(takeReloads() == 0);
        pass(2500);
        CHECK(takeReloads() == 1);
        context.get<ViewController>().getView<ClientCrashView>()->destroy();
        pass(400);
    }
}

TEST_CASE_FIXTURE(Connected, "recurring error: the game doesn't restart, but offers it if the player can only wait") {
    application->STATE = StateEvent::GAME_STARBASE;
    // The texts differ after the number, so an error is recognised as recurring by "#2911" alone.
    // This first one still shows the crash window.
    fail("Error #2911: building 7.base1 fails");
    context.get<ViewController>().getView<ClientCrashView>()->destroy();
    pass(400);
    takeReloads();
    const std::string question =
        "Error #2911 has come back.\nPress RELOAD to try again. If that does not help, contact support.";
    // At home the player can go on playing, so a recurring error opens no window.
    fail("Error #2911: building 8.base2 fails");
    pass(20'000);
    CHECK(context.get<ViewController>().currentViews().empty());
    changePlace("", StateEvent::GAME_SECTOR);  // the sector takes long to load
    pass(20'000);
    // The error came 20 seconds before this change of places, so the long wait isn't put down to
    // it.
    CHECK(!sees(question));
    tell(TransitionEvent::TRANSITION_COMPLETE);
    pass(4000);

    // This time the error comes right before the change. The question appears between 4 and 6.5
    // seconds after the change begins, and goes away by itself once the sector answers.
    fail("Error #2911: building 9.base3 fails");
    changePlace("", StateEvent::GAME_SECTOR);  // the sector doesn't answer
    pass(4000);
    CHECK(!sees(question));
    pass(2500);
    CHECK(sees(question));
    CHECK(faults() == std::vector<std::string>{});
    tell(TransitionEvent::TRANSITION_COMPLETE);  // the sector answers after all
    pass(4000);
    CHECK(!sees(question));
    CHECK(takeReloads() == 0);

    // A message that can't be read ends the connection.
    auto reloadsAfterNonsense = [&] {
        // takeErrors() also forgets which kinds of errors have been sent.
        takeErrors([](const std::string& text) { application->onError.dispatch(text); });
        // Uses the newest socket, which after the second connect() is the new one.
        network.sockets.back()->accept();
        network.sockets.back()->receive({0, 0, 0, 7, 1, 1, 1});
        pass(6000);
        return sees("Error #2011. The game will reload in a moment.");
    };
    CHECK(reloadsAfterNonsense());
    context.get<ViewController>().getView<ClientCrashView>()->destroy();
    context.get<ServerController>().connect("proxy", 1, false);
    // The same error has come back, so the game doesn't reload by itself. The connection is gone,
    // though, and the player can only wait, so RELOAD is offered.
    CHECK(!reloadsAfterNonsense());
    takeReloads();
    click("RELOAD");
    CHECK(takeReloads() == 1);
    // Takes the handler back, as it was made for this test and must not outlive it.
    takeErrors(nullptr);
}

TEST_CASE_FIXTURE(Connected,
                  "loading screen: the player returns if the new battle has ended; the old one's end is ignored") {
    auto& events = context.events;
    events.map<BattleEvent, BattleCoreCommand>(BattleEvent::BATTLE_JOIN);
    events.map<StarbaseEvent, StarbaseCoreCommand>(StarbaseEvent::ENTER_BASE);
    events.map<StateEvent, GameCoreCommand>(StateEvent::GAME_BATTLE_INIT);
    auto& game = context.get<GameController>();
    auto& battles = context.get<BattleController>();
    // One response is for the battle left behind, battle0, and one for the battle being joined,
    // battle1. The key tells them apart.
    auto last = make<BattleHasEndedResponse>(), next = make<BattleHasEndedResponse>();
    last->battleKey = "battle0";
    next->battleKey = "battle1";
    for (const char* from : {StateEvent::GAME_STARBASE, StateEvent::GAME_BATTLE}) {
        CAPTURE(from);
        application->STATE = from;
        events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, next->battleKey));
        // Both reports arrive while the loading screen is still opening, so they belong to the old
        // battle and must not stop the change.
        game.handleProxyBattleDisconnected();
        battles.handleBattleEnded(*last);
        pass(400);
        CHECK(application->STATE == StateEvent::GAME_BATTLE_INIT);
        battles.handleBattleEnded(*last);
        CHECK(take().empty());
        // Once the new battle is being entered, either its own end or a lost battle connection
        // sends the player home. Each round tries one of the two.
        from == StateEvent::GAME_BATTLE ? battles.handleBattleEnded(*next) : game.handleProxyBattleDisconnected();
        CHECK(take() == "gameStarbase;");
        tell(TransitionEvent::TRANSITION_COMPLETE);
        settle();
        pass(4000);
        CHECK(loadingScreens() == 0);
    }
}

TEST_CASE_FIXTURE(Connected, "login: if the server accepts it and then stays silent, RECONNECT is offered") {
    for (const char* type : {StateEvent::SHUTDOWN_START, StateEvent::SHUTDOWN_FINISH})
        context.events.map<StateEvent, ShutdownCommand>(type);
    application->STATE.clear();
    changePlace(StateEvent::PRELOAD_COMPLETE, "");
    // The limit again lies past 60 seconds: the screen is still there now and gone 6 seconds
    // later, when RECONNECT takes its place.
    pass(60'000);
    CHECK(loadingScreens() == 1);
    pass(6000);
    CHECK(loadingScreens() == 0);
    click("RECONNECT");
    CHECK(takeReloads() == 1);
}

TEST_CASE_FIXTURE(Traveller, "lost connection: after a minute the game closes, and RECONNECT reloads it") {
    FakePage page;
    for (const char* type : {StateEvent::SHUTDOWN_START, StateEvent::SHUTDOWN_FINISH})
        context.events.map<StateEvent, ShutdownCommand>(type);
    application->STATE = StateEvent::GAME_SECTOR;
    context.get<GameController>();
    auto& server = context.get<ServerController>();
    server.onConnectionLost.dispatch();
    // The game waits between 59 and 61 seconds for the connection before it leaves the sector.
    pass(59'000);
    CHECK(take().empty());
    pass(2000);
    CHECK(take() == "gameSectorCleanup;");
    settle();
    CHECK(context.get<ViewController>().currentViews().size() == 1);
    click("RECONNECT");
    // The second click must not ask the page for another reload.
    click("RECONNECT");
    CHECK(std::ranges::count(page.calls, "Castovar.reloadSwf[]") == 1);
}
