/*
 * Drives the client from the web page's login request to a signed-in session, over a network,
 * page, window and clock that the tests move by hand. In the login cases a test answers the HTTP
 * login, accepts the socket that this opens, feeds server frames into it, and compares the bytes
 * sent and the states reached. Several of them then break the connection and check what the new
 * session keeps and what it drops. The remaining cases bind a Context to a Proxy, without the
 * whole program, and look at time syncs, ticks and recorded battles. Messages that come before the
 * preload is complete are held back, so the order of calls within a test matters.
 */
#include <doctest/doctest.h>

#include "Application.h"
#include "Castovar.h"
#include "base/Clock.h"
#include "base/Error.h"
#include "base/Loop.h"
#include "controller/ServerController.h"
#include "controller/command/Bindings.h"
#include "controller/transaction/TransactionController.h"
#include "enum/server/ProtocolEnum.h"
#include "event/ServerEvent.h"
#include "event/StateEvent.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/warfront/WarfrontModel.h"
#include "pavrel/View.h"
#include "presenter/shared/IPreloadPresenter.h"
#include "presenter/shared/ITransitionPresenter.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/ProxyResponses.h"
#include "service/server/incoming/SectorResponses.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/incoming/UniverseResponses.h"
#include "service/server/incoming/data/StarbaseRecords.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/platform/Display.h"
#include "tests/service/server/Bytes.h"
#include "ui/alert/ConfirmationView.h"
#include "ui/start/ErrorViews.h"
#include "ui/start/FactionSelectView.h"

namespace {

using Bytes = std::vector<std::uint8_t>;

// The whole client, on a web page that names the login server. Its files are never loaded.
struct Client {
    // The page's parameters and answers must be set before startCastovar(), because the login
    // request is built from them: protocol, host and port make up the address that answerLogin()
    // looks for, and the login token becomes the request's body.
    Client() {
        page.given = Value::Map{{"play-platform", "1"}, {"login-token", "ticket"}};
        page.answers = {{"Castovar.getLoginProtocol", "https"},
                        {"Castovar.getLoginHostname", "login.example"},
                        {"Castovar.getLoginPort", 443}};
        startCastovar(context);
        context.get<StarbaseModel>().importBaseData(BaseData());  // a login is complete only with the player's base
    }
    // The body runs before any member is destroyed, so the context and the fakes still exist
    // during this call.
    ~Client() { takeErrors(nullptr); }

    // Answers the first transfer that goes to the login address and returns at once, so FAIL is
    // reached only if there is none. The proxy's address and the player's key and token in this
    // answer are what the socket checks and LOGIN expect.
    void answerLogin() {
        for (auto& transfer : network.transfers) {
            if (transfer->request.url != "https://login.example:443/login/token") continue;
            CHECK(transfer->request.body == "ticket");
            return transfer->answer(R"({"proxy-ip": "10.0.0.7", "proxy-port": "20000", "player-key": "7",
                                        "player-token": "secret", "play-platform": "1"})");
        }
        FAIL("Nobody logs in");
    }
    // Stands in for the loading of files: the event alone tells the client that the preload is
    // over.
    void finishLoading() { context.events.dispatch(StateEvent(StateEvent::PRELOAD_COMPLETE)); }
    // Refers to the newest socket. After a reconnect, call it again instead of keeping the
    // reference, or the test goes on talking to the old connection.
    FakeSocket& socket() { return *network.sockets.back(); }
    // Hands over the bytes written since the last call and empties the buffer, so each check sees
    // only what is new.
    Bytes sent() { return std::exchange(socket().sent, {}); }
    // Moves the clock first, so that the loop and the frame after it see the new time. One call
    // gives one turn and one frame, however long the time is; steps that follow one another need
    // several calls.
    void pass(double milliseconds) {
        display.clock.advance(milliseconds);
        Loop::turn();
        display.window.frame();
    }

    // The context is declared last, so it is built after the display, network and page, and
    // destroyed before them.
    Display display;
    FakeNetwork network;
    FakePage page;
    Context context;
};

// The key and token are the ones that answerLogin() hands out. Each text is preceded by its length
// in two bytes, such as 0006 for the token.
const Bytes LOGIN = bytesOf(
    "001C  00 02 04 ["
    "0001 37  0006 736563726574  00000001"  // key, token, version
    "]");

// A complete baseline that contains only the player's record: its other twelve sections are empty.
const Bytes BASELINE = bytesOf(
    "000000C7  03 03 01 01 ["
    "00"                                                     // no update
    "] 00000000 0000 3B9ACA02"                               // no texts that are referred to by index
    "00000000"                                               // split tests
    "0000018BCFE56800  0005 6C6F67696E  0000000000000000"    // time, reason, all sections
    "00000001 0001 37  3B9ACA03 3B9ACA04 0001 37 3B9ACA05"   // one player
    "0003 565552  0000  0003 416E6E"                         // faction, picture, name
    "00000000000003E8 0000000000000032"                      // experience, premium currency
    "0000 0000 0000 0000"                                    // alliance, bases, bookmarks
    "0000000000000000 0000000000000000 0000"                 // commendations, alliance's name
    "0000000000000002 3B9ACA06"                              // ship slots
    "0003 6B6579"                                            // key of the wallet
    "00000000 00000000 00000000 00000000 00000000 00000000"  //
    "00000000 00000000 00000000 00000000 00000000 00000000"  //
    "3B9ACA07");

// An alert without any battles. The first alert after a login also tells that the player is signed in.
const Bytes NO_BATTLE = bytesOf("00000018  03 03 04 01 [ 0000 0000 00000000 ]");

}  // namespace

TEST_CASE("login: messages that arrive while the files load are handled afterwards") {
    Client client;
    client.answerLogin();
    CHECK(client.socket().host == "10.0.0.7");
    CHECK(client.socket().port == 20000);
    // The login has to wait for the socket: nothing is written before accept(), and LOGIN follows
    // right after it.
    CHECK(client.sent().empty());
    client.pass(1000);
    client.socket().accept();
    CHECK(client.sent() == LOGIN);
    CHECK(application->CONNECTION_STATE == ServerEvent::LOGIN_TO_ACCOUNT);

    client.socket().receive(BASELINE);
    client.socket().receive(NO_BATTLE);
    // Both frames have arrived but are still held back. finishLoading() then handles them in one
    // go, which fills the player's record and completes the login.
    CHECK(currentUser().name.empty());
    client.finishLoading();
    CHECK(currentUser().name == "Ann");
    CHECK(currentUser().wallet.premium() == 50);
    CHECK(application->CONNECTION_STATE == ServerEvent::AUTHORIZED);
    CHECK(application->STATE == "");
    client.pass(1000);  // the loading screen appears first
    CHECK(application->STATE == StateEvent::GAME_STARBASE);

    // Drops whatever the client sent while it entered the starbase, so that the next check sees
    // the time sync alone.
    client.sent();
    // The sync carries the client's clock: the passes of 1,000, 1,000 and 60,000 ms in this test
    // add up to 62,000.
    client.pass(60'000);
    CHECK(client.sent() == bytesOf("0011  00 02 01 [ 0000F230 ]"));  // 62,000 ms
    // This message must not make the client send anything in return.
    client.socket().receive(bytesOf("0000001C  00 03 01 01 [ 00000000 0000000000000000 ]"));
    CHECK(client.sent().empty());
}

TEST_CASE("login: a connection that breaks while the files load is made again") {
    Client client;
    client.answerLogin();
    client.socket().accept();
    // The first login was already sent when the connection breaks, and no server message had come.
    // The client connects again by itself within the second that passes next, and has to send the
    // whole login once more.
    client.socket().fail("reset");
    client.pass(1000);
    client.socket().accept();
    CHECK(client.sent() == LOGIN);
    client.socket().receive(BASELINE);
    client.socket().receive(NO_BATTLE);
    client.finishLoading();
    CHECK(application->CONNECTION_STATE == ServerEvent::AUTHORIZED);
}

TEST_CASE("login: it completes only after the preload, and a new connection begins a new session") {
    Client client;
    client.answerLogin();
    // Here the real transition runs, so finishLoading() isn't called: the five passes further down
    // bring the preload to its end.
    client.context.presenter<IPreloadPresenter>()->transitionToLoad();
    client.socket().accept();  // while the loading screen fades in
    client.socket().receive(BASELINE);
    client.socket().receive(NO_BATTLE);
    // The server has said everything needed, yet the login stays incomplete because the preload
    // isn't over.
    CHECK(application->CONNECTION_STATE == ServerEvent::LOGIN_TO_ACCOUNT);
    for (int i = 0; i < 5; ++i) client.pass(1000);
    CHECK(application->CONNECTION_STATE == ServerEvent::AUTHORIZED);
    CHECK(application->STATE == StateEvent::GAME_STARBASE);

    BaseData base;
    base.sector->id = "sector.12";
    client.context.get<StarbaseModel>().importBaseData(base);
    // Leaves two remains of the old session, a failed transition and a transaction without an
    // answer, to see when the new login clears them.
    client.context.presenter<ITransitionPresenter>()->setFailed(true);
    auto& transactions = client.context.get<TransactionController>();
    transactions.dockRecallFleet(*make<FleetVO>());
    CHECK(!transactions.transactions().empty());
    client.socket().fail("reset");
    client.pass(1000);
    client.socket().accept();
    CHECK(client.sent() == LOGIN);
    // The failure is cleared by the time the login is sent. The open transaction goes later, with
    // the new baseline.
    CHECK(!client.context.presenter<ITransitionPresenter>()->failed());
    client.socket().receive(BASELINE);
    CHECK(transactions.transactions().empty());  // the server won't answer requests of the old connection
    client.socket().receive(NO_BATTLE);
    CHECK(application->CONNECTION_STATE == ServerEvent::AUTHORIZED);
    for (int i = 0; i < 5; ++i) client.pass(1000);
    const std::string room = "sector.3.1";
    Bytes sent = client.sent();
    // The room's name is searched for anywhere in the bytes, so the check doesn't depend on which
    // other requests go out or in what order.
    CHECK(std::search(sent.begin(), sent.end(), room.begin(), room.end()) != sent.end());
}

TEST_CASE("new login: ended battles are forgotten before the server names those that go on") {
    Client client;
    client.answerLogin();
    client.finishLoading();
    client.socket().accept();
    client.socket().receive(BASELINE);
    BaseData data;
    // The base and the player must name the same id, or homeBase() couldn't find the base that is
    // imported next.
    data.id = currentUser().homeBase = "7.base1";
    client.context.get<StarbaseModel>().importBaseData(data);
    WarfrontUpdateResponse front;
    front.warfronts = {make<WarfrontData>()};
    client.socket().receive(frameOf(front));
    StarbaseInstancedMissionAlertResponse simulation;
    simulation.instancedMissionBattle = "m1";
    client.socket().receive(frameOf(simulation));
    // Both names refer to the models' own objects rather than copies, so the checks after the
    // reconnect see the changes made there.
    const auto& battles = client.context.get<WarfrontModel>().battles();
    const auto home = client.context.get<StarbaseModel>().homeBase();
    CHECK(battles.size() == 1);
    CHECK(home->instancedMissionAddress == "m1");
    client.socket().fail("reset");
    client.pass(1000);
    client.socket().accept();
    // Checked right after accept(), before the new connection has delivered any message. Clearing
    // later could wipe out battles that the server has just named.
    CHECK(battles.empty());
    CHECK(home->instancedMissionAddress.empty());
}

TEST_CASE("new login: the faction choice stays open, without the message that the name is taken") {
    Client client;
    const auto& views = client.context.get<ViewController>();
    UniverseNeedCharacterCreateResponse need;
    client.answerLogin();
    client.finishLoading();
    client.socket().accept();
    client.socket().receive(frameOf(need));
    const auto choice = views.getView<FactionSelectView>();
    REQUIRE(choice);
    // An error other than the lost connection, to show that the server's next message closes every
    // open error and not just DisconnectedView.
    struct OtherError : ErrorView {
        void init() override { build("", ""); }
    };
    // The connection breaks once before a choice was made and once after one was sent. In both
    // rounds the server merely repeats its request because the session is new, which says nothing
    // about the name.
    for (const char* sent : {"", "Terran_Male1"}) {
        CAPTURE(sent);
        currentUser().avatarName = sent;
        client.socket().fail("reset");
        CHECK(views.getView<DisconnectedView>());
        showView<OtherError>();
        client.pass(1000);
        client.socket().accept();
        // An accepted socket alone doesn't close the errors; they stay until the server's message
        // arrives.
        CHECK(views.getView<DisconnectedView>());
        client.socket().receive(frameOf(need));
        CHECK(views.errors().empty());
        CHECK(views.getView<FactionSelectView>() == choice);
        CHECK(!views.getView<ConfirmationView>());
    }
    choice->destroy();
    // Now the request comes again within the same session although a name was sent, so this time
    // it does mean that the name is taken.
    currentUser().avatarName = "Terran_Male1";
    client.socket().receive(frameOf(need));
    CHECK(views.getView<ConfirmationView>());
}

TEST_CASE("connection: the client sends a time sync after a minute without other requests") {
    ManualClock clock;
    Context context;
    bindAll(context);
    Proxy proxy;
    proxy.connect(context);
    auto pass = [&](double seconds) {
        clock.advance(seconds * 1000);
        Loop::turn();
    };
    // The request at 30 s restarts the minute, so the first sync is due at 90 s and not at 60.
    // Each sync restarts it too, which puts the next one at 150 s.
    pass(30);
    context.get<ServerController>().send(ProxyConnectToSectorRequest());
    proxy.take<ProxyConnectToSectorRequest>();
    pass(59.9);
    CHECK(proxy.quiet());
    for (int time : {90'000, 150'000}) {
        pass(0.1);
        CHECK(proxy.take<TimeSyncRequest>()->time == time);
        pass(59.9);
        CHECK(proxy.quiet());
    }
}

TEST_CASE("connection: a sector's updates wait for their tick") {
    Context context;
    bindAll(context);
    Proxy proxy;
    proxy.connect(context);
    auto& server = context.get<ServerController>();
    // Counts both kinds of message together: 1 means that only the baseline was applied, 2 that
    // the update followed.
    struct Recorder : Object {
        int recorded = 0;
        void onUpdate() { ++recorded; }
    };
    auto recorder = make<Recorder>();
    server.receive<SectorBaselineResponse>(on<&Recorder::onUpdate>(recorder.get()));
    server.receive<SectorUpdateResponse>(on<&Recorder::onUpdate>(recorder.get()));
    server.setProtocolListener(ProtocolEnum::SECTOR_CLIENT);
    SectorBaselineResponse baseline;
    SectorUpdateResponse update;
    baseline.tick = 10;
    baseline.timeStep = update.timeStep = 100;
    proxy.tell(baseline);
    update.tick = 12;
    proxy.tell(update);
    CHECK(recorder->recorded == 1);
    // Ten frames make one second. The two ticks from 10 to 12 last 0.2 s at full speed, which
    // leaves room for a slower start.
    for (int frame = 0; frame < 10; ++frame) server.updateSimulationTime(0.1);
    CHECK(recorder->recorded == 2);
}

namespace {

// A client that requests the recording of a battle. take() returns the messages applied since the last call.
struct ReplayClient : Object {
    // Must equal what requestReplay("b7") asks for, which is BATTLE_WEB_PATH with the battle's id
    // added; otherwise arrive() and fail() would deliver a file that nobody waits for.
    const std::string url = "https://battles.example/?id=b7.battle";
    Context context;
    Proxy proxy;
    std::string recorded;

    ReplayClient() {
        application->BATTLE_WEB_PATH = "https://battles.example/";
        bindAll(context);
        server().receive<ProxyBattleDisconnectedResponse>(on<&ReplayClient::onGone>(this));
        server().receive<StarbaseFleetDockedResponse>(on<&ReplayClient::onDocked>(this));
        proxy.connect(context);
    }
    ServerController& server() { return context.get<ServerController>(); }
    void onGone() { recorded += "gone;"; }
    void onDocked(StarbaseFleetDockedResponse& message) { recorded += message.fleetPersistence + ";"; }
    std::string take() { return std::exchange(recorded, ""); }
    // Delivers the download, cut to its first bytes if a number is given. The default keeps the
    // whole frame, since substr() stops at the end of the text.
    void arrive(std::size_t bytes = std::string::npos) {
        Bytes frame = bytesOf("0000002B  03 03 06 01 [ 0001 41 0000000000000000 0000000000000000 0000000000000000 ]");
        LoadedFile file;
        file.bytes = std::make_shared<std::string>(std::string(frame.begin(), frame.end()).substr(0, bytes));
        context.get<AssetModel>().cache(url, file);
    }
    void fail() {
        LoadedFile file;
        file.failed = true;
        context.get<AssetModel>().cache(url, file);
    }
};

}  // namespace

TEST_CASE("replay: a recording plays only while it is watched, and a failed download ends it like a lost battle") {
    auto client = make<ReplayClient>();
    auto& server = client->server();
    server.requestReplay("b7");
    client->fail();
    CHECK(client->take() == "gone;");
    // Ends this replay before the next one is requested, as the player does by leaving the battle.
    server.cleanupBattle();

    for (int bytes : {0, 9}) {  // bytes of a file that is cut off before its first message ends
        server.requestReplay("b7");
        client->arrive(std::size_t(bytes));
        CHECK(client->take() == "gone;");
        server.cleanupBattle();
    }

    server.requestReplay("b7");  // requested again
    CHECK(client->take().empty());
    // The late file must not start a battle that nobody watches any more, so arrive() has no
    // effect here.
    server.cleanupBattle();  // the player leaves before the file arrives
    client->arrive();
    CHECK(client->take().empty());

    server.requestReplay("b7");  // recordings aren't cached, as they are large
    CHECK(client->take().empty());
    client->arrive();
    CHECK(client->take() == "A;");
    // Leaving a recording concerns the client alone, so the server is told nothing. The second
    // call finds no replay and leaves as from a live battle, by a request with an empty key.
    server.cleanupBattle();
    CHECK(client->proxy.quiet());
    server.cleanupBattle();
    CHECK(client->proxy.take<ProxyConnectToBattleRequest>()->key.empty());
}
