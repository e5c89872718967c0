/*
 * Drives the login and payment connections from end to end against a fake page, a fake network and
 * a clock moved by hand. A Client gathers what they announce, proxy addresses as well as failure
 * events, in one string, so that a single comparison checks content, order and number. A typical
 * login test makes the network, then the client, adjusts the page or settings, calls start(),
 * answers the transfers and reads the result with take(). Retries and delayed reports come when a
 * test advances the clock and turns the loop. One test talks to a real local server instead.
 */
#include <doctest/doctest.h>

#include <algorithm>

#include "Application.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "controller/command/Bindings.h"
#include "event/PaywallEvent.h"
#include "event/ServerEvent.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "service/facebook/FacebookAPI.h"
#include "service/kongregate/KongregateAPI.h"
#include "service/language/Localization.h"
#include "service/server/connections/PlatformConnections.h"
#include "tests/platform/Fakes.h"
#include "tests/platform/TestServer.h"

namespace {

// The player key is a bare number above 2^53: read through a double it would end in 0 instead of
// 1. The port is a string here, while another test sends it as a number.
const char* const ANSWER =
    R"({"proxy-ip": "10.0.0.7", "proxy-port": "20000", "player-key": 7000000000000000001, "play-platform": 0,
    "pelgo-naid": "n", "player-token": "secret-token", "player-oauth-token": "secret-oauth", "language": "fr",
    "country": "FR", "asset-path": "http://assets/"})";

// Members are destroyed in reverse order, so the log outlives the target whose lambda writes to
// it, and the page and clock outlive the context.
struct Client : Object {
    FakePage page;
    ManualClock clock;
    std::vector<std::string> log;
    LogTarget target{[this](const LogLine& line) { log.emplace_back(line.text); }};
    Context context;
    std::string heard;
    std::shared_ptr<Connection> login;

    Client() {
        page.answers = {{"Castovar.getLoginProtocol", "http"},
                        {"Castovar.getLoginHostname", "login"},
                        {"Castovar.getLoginPort", 80},
                        {"Castovar.getLocalizationTag", "de"},
                        {"Castovar.getSteamSessionTicket", "secret-ticket"}};
        bindAll(context);
        for (const char* type :
             {ServerEvent::BANNED, ServerEvent::SUSPENSION, ServerEvent::MAINTENANCE, ServerEvent::FAILED_TO_CONNECT})
            context.events.add<ServerEvent>(type, on<&Client::onEvent>(this));
        context.events.add<PaywallEvent>(PaywallEvent::UNREACHABLE, on<&Client::onEvent>(this));
    }
    void onEvent(Event& event) { heard += event.type + ";"; }
    void onProxy(const std::string& address, int port, bool developer) {
        heard += address + ":" + std::to_string(port) + (developer ? " developer;" : ";");
    }
    void start(Application::PlayPlatform network) {
        application->NETWORK = network;
        // The network must be one for which create() gives a connection, since the result is
        // dereferenced at once. The member keeps the connection alive while its answer is awaited.
        login = Connection::create(network);
        context.inject(*login);
        login->onProxy.add(on<&Client::onProxy>(this));
        login->connect();
    }
    // Empties the string as it reads it, so that each check sees just what was announced since the
    // one before.
    std::string take() { return std::exchange(heard, ""); }
};

// Flattens a request to one comparable string. A raw body appears as it is, while each form field
// ends in "&", even the last: a token sent as a body gives "url login-token", a field gives "url
// name=value&".
std::string form(const HttpRequest& request) {
    std::string text = request.url + " " + request.body;
    for (auto& [name, value] : request.fields) text += name + "=" + value + "&";
    return text;
}

}  // namespace

TEST_CASE("login: each platform sends the data of its page, and stores the answer") {
    const std::string place = "language=en&country=US&entry-tag=&";
    struct Case {
        Application::PlayPlatform network;
        std::string request;
        const char* assetPath;
        bool developer;
    };
    // Xsolla and guest expect an empty asset path although ANSWER names one. A path left over from
    // an earlier case would make these two fail.
    const Case cases[] = {
        {Application::NETWORK_PELGO, "http://login:80/login/token login-token", "http://assets/", false},
        {Application::NETWORK_STEAM, "http://login:80/login/steam steam-session-ticket=secret-ticket&" + place,
         "http://assets/", false},
        {Application::NETWORK_KONGREGATE,
         "http://login:80/login/kongregate kongregate-user-id=0&kongregate-user-auth-token=&" + place, "http://assets/",
         false},
        {Application::NETWORK_FACEBOOK, "http://login:80/login/facebook facebook-user-id=&facebook-access-token=&",
         "http://assets/", false},
        {Application::NETWORK_XSOLLA, "http://login:80/login/xsolla xsolla-token=&" + place, "", false},
        {Application::NETWORK_GUEST, "http://login:80/login/guest guest-user-id=&" + place, "", true},
    };
    for (const Case& each : cases) {
        CAPTURE(each.request);
        // Network and client are made anew for each case. The network is declared first, so it is
        // still there while the client is destroyed.
        FakeNetwork network;
        auto client = make<Client>();
        application->LOGIN_TOKEN = "login-token";
        client->start(each.network);
        REQUIRE(network.transfers.size() == 1);
        CHECK(form(network.transfers[0]->request) == each.request);
        network.transfers[0]->answer(ANSWER);
        CHECK(client->take() == (each.developer ? "10.0.0.7:20000 developer;" : "10.0.0.7:20000;"));
        CHECK(application->ASSET_PATH == each.assetPath);
        // The "play-platform" of the answer replaces the network that start() had set, whichever
        // case is running.
        CHECK(application->NETWORK == Application::NETWORK_FACEBOOK);
        CHECK(application->LANGUAGE == "de");  // the page's language, not that of the answer
        CHECK(currentUser().authID == "secret-token");
        CHECK(currentUser().id == "7000000000000000001");  // some servers send it as a number
        bool guest = each.network == Application::NETWORK_GUEST;
        // For a guest the "player-oauth-token" is his user id: it goes to the page to be kept, and
        // oAuthID stays empty.
        CHECK(currentUser().oAuthID == (guest ? "" : "secret-oauth"));
        bool kept = std::ranges::count(client->page.calls, "Castovar.setGuestUserId[\"secret-oauth\"]");
        CHECK(kept == guest);
        // The session ticket and both tokens contain "secret", so one search shows whether any of
        // them got into the log.
        for (const std::string& line : client->log) CHECK(line.find("secret") == std::string::npos);
    }
}

TEST_CASE("login: a guest keeps his id if the server doesn't repeat it") {
    FakeNetwork network;
    auto client = make<Client>();
    client->start(Application::NETWORK_GUEST);
    // Without "player-oauth-token" there is no new id. Passing an empty one to the page would
    // overwrite the id that the guest already has.
    network.transfers[0]->answer(R"({"proxy-ip": "10.0.0.7", "proxy-port": 20000, "player-key": "k"})");
    CHECK(client->take() == "10.0.0.7:20000 developer;");
    for (const std::string& call : client->page.calls) CHECK(!call.starts_with("Castovar.setGuestUserId"));
}

TEST_CASE("login: a developer uses his account id") {
    FakeNetwork network;
    auto client = make<Client>();
    // With neither an account id nor settings there is no connection to make. Both are supplied
    // below, before start().
    CHECK(!Connection::create(Application::NETWORK_UNKNOWN));
    currentUser().naid = "123";
    LoadedFile settings;
    settings.json = Value::parse(R"({"server": "dev", "assetPath": "art/"})");
    client->context.get<AssetModel>().cache("data/DefaultConnection.txt", settings);
    client->start(Application::NETWORK_UNKNOWN);
    CHECK(form(network.transfers[0]->request).starts_with("http://dev:4000/fakeloginflashdev fakeid=123&cache"));
    // "auto" stands for the login server's own host, here "dev" from the settings, and "unknown"
    // leads to port 20000.
    network.transfers[0]->answer(R"({"proxy-ip": "auto", "proxy-port": "unknown", "player-key": "k"})");
    CHECK(client->take() == "dev:20000 developer;");
    CHECK(application->ASSET_PATH == "art/");
}

TEST_CASE("login: a failure is reported once, by the server's answer, and tried again after a pause") {
    struct Case {
        const char* answer;
        int status;
        const char* event;
        bool again;
    };
    const Case cases[] = {
        {"Sorry: castovar maintenance", 503, ServerEvent::MAINTENANCE, false},
        {"account under suspension", 400, ServerEvent::SUSPENSION, false},
        {"Banned", 500, ServerEvent::BANNED, true},  // the case doesn't matter for the event
        {"", 403, ServerEvent::FAILED_TO_CONNECT, false},
        {"", 0, ServerEvent::FAILED_TO_CONNECT, true},
        {"banned", 200, ServerEvent::BANNED, false},
        {"{}", 200, ServerEvent::FAILED_TO_CONNECT, false},  // the answer names no proxy
    };
    for (const Case& each : cases) {
        CAPTURE(each.answer);
        CAPTURE(each.status);
        FakeNetwork network;
        auto client = make<Client>();
        client->start(Application::NETWORK_STEAM);
        network.transfers[0]->answer(each.answer, each.status);
        // A failed status also sends one report to the login host, which counts as a transfer. A
        // 200 with an unusable answer sends none.
        std::size_t beacons = each.status != 200;
        CHECK(network.transfers.size() == 1 + beacons);
        if (beacons)
            CHECK(network.transfers[1]->request.url == "https://login/Reason=Failed-to-Auth&http-Status-Code=" +
                                                           std::to_string(each.status) + "&Security-Error-Fired=false");
        auto pass = [&](double milliseconds) {
            client->clock.advance(milliseconds);
            Loop::turn();
        };
        // If the reason is unknown, the page restarts the client. So it is reported only after a retry has failed, too.
        bool unknown = each.event == ServerEvent::FAILED_TO_CONNECT;
        // This flag comes from comparing addresses, not text, so the table has to name the
        // ServerEvent constant itself and not an equal literal.
        if (unknown) {
            pass(999);
            CHECK(client->take().empty());
        }
        if (unknown && each.again) {
            pass(30'000);
            CHECK(client->take().empty());
            CHECK(network.transfers.size() == 2 + beacons);
            // The retry fails as well, which sends a second report and makes the unknown failure
            // final enough to announce.
            network.transfers.back()->answer("", 500);
            ++beacons;
        }
        pass(60'000);
        CHECK(client->take() == std::string(each.event) + ";");
        // The bools count as 0 or 1. For status 0 that is 1 login + 2 reports + 1 retry + 1
        // further retry = 5; for "Banned" with 500 it is 1 + 1 + 1 + 0 = 3.
        CHECK(network.transfers.size() == 1 + beacons + each.again + (unknown && each.again));
        if (!each.again) continue;
        // Another failure must stay silent, as the event has already been announced, yet trying
        // goes on until a good answer brings the proxy.
        network.transfers.back()->answer("", 500);
        pass(60'000);
        CHECK(client->take().empty());
        network.transfers.back()->answer(ANSWER);
        CHECK(client->take() == "10.0.0.7:20000;");
    }
}

TEST_CASE("payment: a shop that sends no token is reported once") {
    // An empty answer leaves the reason open and is tried once more; an answer that names
    // maintenance is final.
    for (const char* answer : {"", "castovar maintenance"}) {
        CAPTURE(answer);
        FakeNetwork network;
        auto client = make<Client>();
        auto shop = make<XsollaPaymentConnection>();
        client->context.inject(*shop);
        shop->connect();
        for (int minute = 0; minute < 5; ++minute) {
            // Goes by index because answering a transfer can add another to the vector, which
            // would invalidate iterators. Status 0 marks a transfer not yet answered; requests
            // other than posts are left waiting.
            for (std::size_t i = 0; i < network.transfers.size(); ++i)
                if (network.transfers[i]->status == 0 && network.transfers[i]->request.post)
                    network.transfers[i]->answer(answer, 503);
            client->clock.advance(60'000);
            Loop::turn();
        }
        // The client listens for server events too, so this equality also shows that none of them
        // accompanied the paywall event.
        CHECK(client->take() == std::string(PaywallEvent::UNREACHABLE) + ";");
        CHECK(std::ranges::count(network.transfers, true, [](auto& one) { return one->request.post; }) ==
              (*answer ? 1 : 2));
    }
}

TEST_CASE("login: works over real HTTP") {
    std::string request;
    TestServer server([&](TestServer::Peer& peer) {
        request = peer.readRequest();
        peer.write(answer("200 OK", ANSWER));
    });
    // No FakeNetwork exists here, so the request goes through the real transport. The page's
    // answers can still be changed after the client is made, because the login address is read
    // later.
    auto client = make<Client>();
    client->page.answers["Castovar.getLoginHostname"] = "127.0.0.1";
    client->page.answers["Castovar.getLoginPort"] = server.port;
    client->start(Application::NETWORK_GUEST);
    runUntil([&] { return !client->heard.empty(); });
    CHECK(client->take() == "10.0.0.7:20000 developer;");
    // On the wire the fields are joined by "&" with none at the end, unlike in form(). The blank
    // line before them shows that they are the whole body.
    CHECK(request.ends_with("\r\n\r\nguest-user-id=&language=en&country=US&entry-tag="));
}

TEST_CASE("payment: the result goes to the last purchase alone, and only once") {
    FakePage page;
    page.answers["Castovar.openFacebookPaywall"] = Value::Map{{"status", "completed"}};
    auto shop = make<FacebookAPI>();
    std::string heard;
    shop->purchaseCurrency(100, [&](const Value&) { heard += "first;"; });
    shop->purchaseCurrency(200, [&](const Value& result) { heard += result["status"].text() + ";"; });
    // Even though the fake page has its answer ready, the callback waits for a turn of the loop.
    // By then the second purchase has replaced the first.
    CHECK(heard.empty());
    Loop::turn();
    CHECK(heard == "completed;");
    // A late result finds no purchase waiting and must not call the finished one again.
    shop->onFacebookItemsPurchased({});
    CHECK(heard == "completed;");
}
