/*
 * Follows the game from its first load to its first screens: reading the list of files, moving on
 * according to the state of the connection, sending the new captain, and choosing the text and
 * picture of the loading screen. The fixture binds the commands to a context over a fake network.
 * Its handlers write what they hear into one string, so a check covers the order of events too.
 */
#include <doctest/doctest.h>

#include "Application.h"
#include "base/Chance.h"
#include "base/Error.h"
#include "controller/ServerController.h"
#include "controller/command/Bindings.h"
#include "controller/command/LoadCommands.h"
#include "controller/sound/SoundController.h"
#include "event/LoadEvent.h"
#include "event/ServerEvent.h"
#include "event/TransitionEvent.h"
#include "model/player/CurrentUser.h"
#include "presenter/shared/LoadingScreenHelper.h"
#include "presenter/shared/PreloadPresenter.h"
#include "presenter/shared/TransitionPresenter.h"
#include "service/language/Localization.h"
#include "service/loading/LoadService.h"
#include "service/loading/RequestLoadEvent.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/UniverseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/platform/TestServer.h"

namespace {

struct Start : Object {
    Proxy proxy;
    FakeNetwork& network = proxy.network;
    Context context;
    std::string heard;
    int allComplete = 0;
    // The list has two groups with three files in all. "missing" has no entry here, so finish()
    // answers it with 404.
    std::map<std::string, std::string> files = {
        {"LoadMaster.xml",
         "<files><ui><file>a</file></ui><asset_data><file>b</file><file>missing</file></asset_data></files>"},
        {"a", "{}"},
        {"b", "{}"}};

    Start() {
        bindAll(context);
        context.events.map<RequestLoadEvent, RequestLoadCommand>(RequestLoadEvent::REQUEST);
        context.events.map<LoadEvent, LoadCompleteCommand>(LoadEvent::COMPLETE);
        context.events.add<AllCompleteEvent>(AllCompleteEvent::ALL_COMPLETE, on<&Start::onAllComplete>(this));
        context.events.add<TransitionEvent>(TransitionEvent::TRANSITION_BEGIN, on<&Start::onTransition>(this));
        context.events.add<ServerEvent>(ServerEvent::CONNECT_TO_PROXY, on<&Start::onConnect>(this));
    }
    void onAllComplete() { ++allComplete; }
    void onTransition(TransitionEvent& event) {
        // An absent cleanup event is written as "wait;", an absent init event as nothing. With
        // both, the text reads like "preloadComplete;createCharacter;".
        heard += event.cleanupEvent ? event.cleanupEvent->type + ";" : "wait;";
        if (event.initEvent) heard += event.initEvent->type + ";";
    }
    void onConnect() { heard += "connect;"; }
    void onBegin(int groups) { heard += std::to_string(groups) + " groups;"; }
    void onProgress(int loaded, int total) { heard += std::to_string(loaded) + "/" + std::to_string(total) + ";"; }
    void onLoaded() { heard += "loaded;"; }
    // Answers all requests until the loading is complete. Files that aren't in `files` fail.
    void finish() {
        // `before` is taken at the call, so the call waits for a further completion; one that came
        // earlier doesn't count.
        runUntil([&, before = allComplete] {
            // The size is read anew at each step, because an answer can lead to new requests,
            // which are then answered in the same pass.
            for (; _answered < network.transfers.size(); ++_answered) {
                FakeTransfer& transfer = *network.transfers[_answered];
                auto file = files.find(transfer.request.url);
                file == files.end() ? transfer.answer("", 404) : transfer.answer(file->second);
            }
            return allComplete != before;
        });
    }
    std::string take() { return std::exchange(heard, ""); }

private:
    // Index of the first transfer without an answer. It is kept between calls, so finish() answers
    // none of them twice.
    std::size_t _answered = 0;
};

}  // namespace

TEST_CASE_FIXTURE(Start, "first loading: loads the files of the list, skips a missing one, and goes on") {
    auto presenter = context.presenter<IPreloadPresenter>();
    presenter->beginSignal().add(on<&Start::onBegin>(this));
    presenter->progressSignal().add(on<&Start::onProgress>(this));
    presenter->loadCompleteSignal().add(on<&Start::onLoaded>(this));
    presenter->beginLoad();
    finish();
    // A second completion is awaited, since finish() returns after one and the list itself is
    // loaded before the files it names.
    finish();
    // The total is 2 although the list names three files, and the missing one doesn't stop the
    // count from getting there.
    CHECK(take() == "2 groups;0/2;1/2;2/2;loaded;");

    presenter->transitionToLoad();
    CHECK(take() == "preloadComplete;");
    application->CONNECTION_STATE = ServerEvent::NEED_CHARACTER_CREATE;
    presenter->transitionToLoad();
    CHECK(take() == "preloadComplete;createCharacter;");
    application->CONNECTION_STATE = ServerEvent::NOT_CONNECTED;
    presenter->transitionToLoad();
    CHECK(take() == "preloadComplete;connect;");
}

TEST_CASE_FIXTURE(Start, "first loading: the new captain and the player's progress are sent to the server") {
    auto presenter = context.presenter<IPreloadPresenter>();
    proxy.connect(context);
    currentUser().naid = "12";
    currentUser().name = "Ann";
    presenter->trackPlayerProgress(100000);
    auto progress = proxy.take<ProxyTutorialStepCompletedMessage>();
    CHECK(progress->stepId == 100000);
    CHECK(progress->pelgoNaid == "12");
    presenter->sendCharacterToServer("VUR", "Terran_1");
    // The transition begins without a cleanup event. The name in the request below isn't an
    // argument of the call: it comes from the current user.
    CHECK(take() == "wait;");
    auto character = proxy.take<UniverseCreateCharacterRequest>();
    CHECK(character->factionPrototype == "VUR");
    CHECK(character->racePrototype == "Terran_1");
    CHECK(character->name == "Ann");
}

TEST_CASE_FIXTURE(Start, "first loading: an empty list of files is reported once") {
    int errors = 0;
    // The handler refers to the local `errors`, so it has to be removed at the end of the test.
    takeErrors([&](auto&) { ++errors; });
    files["LoadMaster.xml"] = "<files/>";
    context.presenter<IPreloadPresenter>()->beginLoad();
    finish();
    CHECK(errors == 1);
    context.get<LoadService>().lazyLoad("a");
    finish();
    CHECK(errors == 1);
    takeErrors(nullptr);
}

TEST_CASE_FIXTURE(Start, "loading screen: its text follows the state of the connection") {
    auto presenter = context.presenter<ITransitionPresenter>();
    CHECK(presenter->connectingText() == "...");
    context.get<Localization>().load("en");
    // The language file has no strings, so the keys themselves come back as texts and can be
    // compared below.
    network.transfers.back()->answer(R"({"locStrings": []})");
    runUntil([] { return Localization::loaded(); });
    struct {
        const char* connection;
        const char* state;
        const char* text;
    } cases[] = {
        {ServerEvent::CONNECT_TO_PROXY, nullptr, "CodeString.TransitionEvent.ConnectingToProxy"},
        {ServerEvent::LOGIN_TO_ACCOUNT, nullptr, "CodeString.TransitionEvent.LoggingIntoAccount"},
        {ServerEvent::AUTHORIZED, nullptr, "..."},
        {ServerEvent::AUTHORIZED, StateEvent::GAME_BATTLE_INIT, "CodeString.TransitionEvent.ConnectingToBattle"},
        {ServerEvent::AUTHORIZED, StateEvent::GAME_SECTOR_INIT, "CodeString.TransitionEvent.ConnectingToSector"},
        {ServerEvent::AUTHORIZED, StateEvent::CREATE_CHARACTER, "CodeString.TransitionEvent.ConnectingToStarbase"}};
    for (auto& c : cases) {
        application->CONNECTION_STATE = c.connection;
        // One presenter serves all cases, so each call has to replace the events of the one
        // before. With AUTHORIZED the text depends on the state, and without a state it stays
        // "...".
        presenter->addEvents(c.state ? std::make_shared<StateEvent>(c.state) : nullptr, nullptr);
        CHECK(presenter->connectingText() == c.text);
    }
}

TEST_CASE("loading screen: the picture is chosen by weight") {
    PrototypeList records;
    // The weights add up to 4, so the records own the shares 0 to 0.25, 0.25 to 0.5 and 0.5 to 1.
    // A draw of 0.24 gives 0.96, less than the first weight; 0.25 gives 1.0 and already belongs to
    // the second record.
    for (int weight : {1, 1, 2}) records.push_back(make<PrototypeVO>(Value(Value::Map{{"weight", weight}})));
    for (auto [drawn, chosen] : {std::pair{0.0, 0}, {0.24, 0}, {0.25, 1}, {0.5, 2}, {0.99, 2}}) {
        FixedChance chance({drawn});
        CHECK(LoadingScreenHelper::chooseRandomPrototypeByWeight(records) == records[std::size_t(chosen)]);
    }
}
