#include <doctest/doctest.h>

#include <fstream>

#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "platform/Network.h"
#include "service/server/MessageTable.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/ProxyResponses.h"
#include "service/server/incoming/UniverseResponses.h"
#include "tests/server/Commander.h"

namespace {

// Any program that connects to the game's port.
struct Stranger : Object {
    // The handlers set the flags below while the event loop runs. A close and an error both count
    // as the end, so a test needn't know by which of them the server's refusal shows.
    explicit Stranger(int port) : socket(network().connect("127.0.0.1", port)) {
        socket->onConnect.add(on<&Stranger::onOpen>(this));
        socket->onData.add(on<&Stranger::onAnswer>(this));
        socket->onClose.add(on<&Stranger::onEnd>(this));
        socket->onError.add(on<&Stranger::onEnd>(this));
    }
    void onOpen() { open = true; }
    void onAnswer() { answered = true; }
    void onEnd() { over = true; }

    std::shared_ptr<Socket> socket;
    bool open = false;
    bool answered = false;
    bool over = false;
};

// Returns once the connection is open, so that the caller can send at once.
std::shared_ptr<Stranger> visit(int port) {
    auto stranger = make<Stranger>(port);
    runUntil([&] { return stranger->open; });
    return stranger;
}

// The port is learned as a client learns it, from the answer to an HTTP login. That opens no
// connection on the game port, so it doesn't disturb a test that counts them.
int gamePort(PracticeServer& practice) {
    auto answer = askLogin(practice, "/login/guest", {{"guest-user-id", "g"}});
    return Value::parse(answer.body)["proxy-port"].integer();
}

}  // namespace

TEST_CASE("login: players of every platform can sign in, and a refusal names its reason") {
    ManualClock clock;
    PracticeServer practice;
    struct Case {
        const char* path;
        std::vector<std::pair<std::string, std::string>> fields;
        const char* body;
        int platform;
    };
    const Case cases[] = {
        {"/login/token", {}, "a-token", 1},
        {"/login/kongregate", {{"kongregate-user-id", "5"}, {"language", "de"}}, "", 36},
        {"/login/steam", {{"steam-session-ticket", "t"}}, "", 48},
        {"/login/facebook", {{"facebook-user-id", "8"}}, "", 0},
        {"/login/xsolla", {{"xsolla-token", "x"}}, "", 53},
        {"/login/guest", {{"guest-user-id", ""}}, "", 54},
    };
    // Each account signs in twice: it must lead to the same player both times, but with a fresh
    // token.
    for (const Case& each : cases) {
        CAPTURE(each.path);
        auto first = Value::parse(askLogin(practice, each.path, each.fields, each.body).body);
        auto again = Value::parse(askLogin(practice, each.path, each.fields, each.body).body);
        CHECK(first["play-platform"].integer() == each.platform);
        CHECK(first["proxy-port"].integer() > 0);
        bool guest = each.platform == 54;  // a guest without an id is a new player each time
        CHECK((first["player-key"].text() == again["player-key"].text()) != guest);
        CHECK(first["player-token"].text() != again["player-token"].text());
    }
    // There are no fields and no body here, so askLogin() sends a GET with the id in the address.
    CHECK(Value::parse(askLogin(practice, "/fakeloginflashdev?fakeid=7", {}).body)["player-key"].text() != "");

    for (auto [reason, status, word] : {std::tuple{"banned", 403, "banned"},
                                        {"suspension", 403, "suspension"},
                                        {"maintenance", 503, "Castovar maintenance"},
                                        {"forbidden", 403, "Forbidden"}}) {
        // start() builds a new server from the options, so a reason takes effect only after it.
        practice.options.refuse = reason;
        practice.start();
        LoginAnswer answer = askLogin(practice, "/login/guest", {{"guest-user-id", ""}});
        CHECK(answer.status == status);
        CHECK(answer.body.find(word) != std::string::npos);
    }
}

TEST_CASE("page file: only its owner can read it, also if a readable file was left under its temporary name") {
    ManualClock clock;
    PracticeServer practice;
    const std::string fresh = practice.options.page + ".new";
    // The constructor has already started a server once. This puts a leftover with mode 0644 in
    // the way of the next start: if the server wrote into it and then renamed it, the page would
    // keep the wide permissions and fail the check for 0600.
    std::ofstream(fresh) << "half a page";
    std::filesystem::permissions(fresh, std::filesystem::perms(0644));
    practice.start();
    CHECK(std::filesystem::status(practice.options.page).permissions() == std::filesystem::perms(0600));
    CHECK_FALSE(std::filesystem::exists(fresh));
    CHECK(practice.loginPort() > 0);
}

TEST_CASE("connections: an invalid request ends its own connection only") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    player->enter("Dee");
    player->next<WarfrontUpdateResponse>();
    int port = gamePort(practice);
    const std::vector<std::vector<std::uint8_t>> nonsense = {
        {0, 0},                                    // a frame without its own length
        {0, 3, 9},                                 // cut in the head
        {0, 6, 99, 2, 1, 0},                       // a protocol that nobody knows
        {0, 13, 0, 2, 4, 0, 0, 0, 0, 0, 0, 0, 0},  // a token out of turn
        {'G', 'E', 'T', ' ', '/', '\r', '\n'},     // a long frame that never ends: cut off when it has come
        {0, 15, 0, 2, 4, 59, 154, 202, 0, 255, 255, 0, 0, 0, 0},  // a text longer than its frame
    };
    for (auto& bytes : nonsense) {
        auto stranger = visit(port);
        stranger->socket->send(bytes);
        // The long frame has to arrive in full before the server can refuse it, so plenty of bytes
        // follow its beginning.
        if (bytes[0] == 'G') stranger->socket->send(std::vector<std::uint8_t>(70000, 'x'));
        runUntil([&] { return stranger->over; });
    }

    // A player who has signed in stays connected, whatever request comes and whatever it contains.
    for (auto& entry : outgoingMessages()) {
        if (entry.protocolID == 0 && entry.header == 4) continue;
        CAPTURE(entry.protocolID);
        CAPTURE(entry.header);
        auto request = entry.make();
        player->send(*request);
        // The answer to this request is a barrier: once it is there, the server has got past the
        // request before it and still serves the connection. next() also drops whatever that
        // request was answered with.
        player->send(TimeSyncRequest());
        player->next<TimeSyncResponse>();
        CHECK(player->connected());
    }
}

TEST_CASE("login server: a request with an empty language header is answered") {
    ManualClock clock;
    PracticeServer practice;
    auto browser = visit(practice.loginPort());
    const std::string request = "GET /battles HTTP/1.1\r\nAccept-Language:\r\n\r\n";
    // Any data that comes back counts as an answer; what it says isn't tested.
    browser->socket->send({request.begin(), request.end()});
    runUntil([&] { return browser->answered; });
}

TEST_CASE("connections: those without a login are limited in number and time") {
    ManualClock clock;
    PracticeServer practice;
    std::vector<std::shared_ptr<Stranger>> strangers;
    int port = gamePort(practice);
    // Opens connections until the server ends the newest one, so the test needn't know the limit.
    // The five short turns give the refusal time to arrive before the next connection is opened.
    while (strangers.empty() || !strangers.back()->over) {
        strangers.push_back(visit(port));
        for (int turn = 0; turn < 5; ++turn) {
            Loop::turn();
            Loop::wait(1);
        }
    }
    CHECK(strangers.size() > 20);
    // After a minute without a login the others must be gone as well, and a player must find room
    // again.
    clock.advance(60'000);
    runUntil([&] { return std::ranges::all_of(strangers, &Stranger::over); });
    auto player = make<TestPlayer>(practice);
    player->enter("Gil");
    player->next<StarbaseBaselineResponse>();
}

TEST_CASE("orders: one with the token of an earlier order is ignored") {
    ManualClock clock;
    PracticeServer practice;
    Commander captain(practice, clock);
    captain.enter("Ada");
    StarbaseUpgradeBuildingRequest upgrade;
    upgrade.buildingPersistence = captain.building("Academy")->id;
    upgrade.expectedCost.hardCurrencyCost = 5;
    for (const int token : {0, 1}) {  // 0 is a client's first one, but also stands for none
        CAPTURE(token);
        upgrade.token = token;
        const std::string before = captain.building("Academy")->type;
        // The order must still count as new after this request, even with the token 0.
        captain.player->send(StarbaseSetClientSettingsRequest());
        captain.player->send(upgrade);
        captain.keepPace();
        const std::string type = captain.building("Academy")->type;
        CHECK(type != before);
        // The same order with the same token again: had it been obeyed, the Academy would have
        // changed its type once more.
        captain.player->send(upgrade);
        captain.keepPace();
        CHECK(captain.building("Academy")->type == type);
    }
}

TEST_CASE("income: it comes every minute, whenever the captain has signed in") {
    ManualClock clock;
    PracticeServer practice;
    Commander captain(practice, clock);
    captain.enter("Ada");
    // The captain signs in again at different points of a minute. Wherever a minute began, one
    // must end within 61 seconds, so the credits have to rise each time.
    for (int seconds : {20, 50}) {
        captain.play(seconds);
        captain.enter("", captain.player->guestID);
        const double before = captain.own->bases[0]->stock.credits;
        captain.play(61);
        CHECK(captain.own->bases[0]->stock.credits > before);
    }

    // Minutes don't lose fractions: together they bring what the base promises for that time.
    constexpr int MINUTES = 30;
    const double income = StarbaseModel::instance().getBaseByID(captain.own->bases[0]->id)->baseResourceIncome();
    // What trade contracts brought in is taken off, so that the base's own income is left.
    auto earned = [&] { return captain.own->bases[0]->stock.goods() - captain.score("ResourcesTradeRoute"); };
    captain.rest(60);
    const double before = earned();
    for (int minute = 0; minute < MINUTES; ++minute) captain.rest(60);
    // The income is per hour and counts three times in the goods: with 1000 an hour, 30 minutes
    // must bring 3 * 1000 * 30 / 60 = 1500. The tolerance is then about 1.5, so cutting off
    // fractions every minute would soon show.
    CHECK(earned() - before == doctest::Approx(3 * income * MINUTES / 60).epsilon(0.001));
}

TEST_CASE("login: a player's second one gets no updates of the sector that the first one watched") {
    ManualClock clock;
    PracticeServer practice;
    Commander captain(practice, clock);
    captain.enter("Ada");
    captain.watchSector(captain.own->bases[0]->sector->id);
    captain.play(2);
    auto second = make<TestPlayer>(practice);
    second->enter("", captain.player->guestID);
    // Takes everything up to this message out of the queue, so the check at the end sees only what
    // arrives later.
    second->next<WarfrontUpdateResponse>();
    // Twenty steps of 100 ms are two seconds of game time, enough for a watched sector to send
    // updates.
    for (int ticks = 0; ticks < 20; ++ticks) {
        clock.advance(100);
        Loop::turn();
    }
    CHECK_FALSE(second->heard(SectorUpdateResponse::PROTOCOL, SectorUpdateResponse::HEADER));
}

TEST_CASE("names: the server takes what the client's input fields would have taken") {
    ManualClock clock;
    PracticeServer practice;
    const std::string longest(20, 'x'), endless(5000, 'x');
    auto captain = make<Commander>(practice, clock);
    captain->enter(endless);
    CHECK(captain->own->players[0]->name == longest);

    constexpr struct {
        const char* wanted;
        const char* name;  // nullptr: refused
    } CASES[] = {{"Zoë\n<Ann>", "ZoëAnn"}, {"1001", nullptr}, {"\u200B \u200B", nullptr}, {"Z", nullptr}};
    for (const auto& [wanted, name] : CASES) {
        CAPTURE(wanted);
        StarbaseRenamePlayerRequest rename;
        rename.newName = wanted;
        CHECK(captain->ask(rename) == (name != nullptr));
        if (name) CHECK(captain->own->players[0]->name == name);
    }
    StarbaseRenameFleetRequest rename;
    rename.fleetId = captain->fleet()->id;
    rename.newName = "&lt;" + endless;  // clients escape it
    CHECK(captain->ask(rename));
    // The escaped sign counts as one of the 20 letters, so 19 x follow it: the stored text has 4 +
    // 19 = 23 characters.
    CHECK(captain->fleet()->name == "&lt;" + longest.substr(1));
}
