/*
 * Runs a GameServer in the test process and plays clients against it. PracticeServer owns the
 * server and a folder with its state and page file; the page tells askLogin() the port for HTTP
 * logins. TestPlayer logs in that way, opens the game connection with the port and token from the
 * answer, and collects messages in a queue. Waiting for one kind of message drops those before it,
 * so tests must wait in the order in which messages come.
 */
#include "tests/server/PracticeServer.h"

#include <algorithm>
#include <fstream>
#include <iterator>

#include "model/prototype/Constant.h"
#include "platform/Network.h"
#include "server/World.h"
#include "service/server/incoming/UniverseResponses.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "tests/platform/TestServer.h"

// secret() keeps the folders of several servers apart. The paths must be set before start(), which
// hands the options to the server.
PracticeServer::PracticeServer() : folder(std::filesystem::temp_directory_path() / ("castovar-" + secret())) {
    std::filesystem::create_directory(folder);
    options.state = folder / "state";
    options.page = folder / "page.json";
    start();
}

PracticeServer::~PracticeServer() {
    // The server ends first, while its files are still there.
    server = nullptr;
    std::filesystem::remove_all(folder);
}

void PracticeServer::start() {
    // Without this line the new server would be made while the old one still lives, since the
    // assignment below drops the old one only afterwards, and both would use the same state file.
    server = nullptr;
    server = make<GameServer>(options);
    wire.leadTo(server->door());
    server->save();
}

void PracticeServer::stop(const std::function<void(World&)>& change) {
    server->save();
    server = nullptr;
    if (!change) return;
    // The server is gone by now, so it can't write over the change.
    World world(options.state);
    change(world);
    world.touch();
    world.save();
}

std::vector<std::string> PracticeServer::copies() const {
    std::vector<std::string> paths;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (file.path().string().starts_with(options.state + ".before")) paths.push_back(file.path());
    // A directory is listed in no fixed order.
    std::ranges::sort(paths);
    return paths;
}

int PracticeServer::loginPort() const {
    // Read anew for each call, because a restarted server may have another port.
    std::ifstream page(options.page);
    return Value::parse(std::string(std::istreambuf_iterator<char>(page), {}))["answers"]["Castovar.getLoginPort"]
        .integer();
}

Beginner::Beginner() {
    practice.options.beginners = true;
    practice.start();
    player->enter("Bo");
    baseline = player->next<StarbaseBaselineResponse>();
}

std::string classOf(const std::string& building) {
    // For Dock3 the last character that isn't a digit stands at 3, so the first 4 stay: Dock. With
    // digits only, npos + 1 wraps to 0 and the result is empty.
    return building.substr(0, building.find_last_not_of("0123456789") + 1);
}

std::shared_ptr<BuildingData> buildingOf(const StarbaseBaselineResponse& baseline, std::string_view itemClass) {
    auto found = std::ranges::find_if(baseline.buildings, [=](auto& one) { return classOf(one->type) == itemClass; });
    return found == baseline.buildings.end() ? nullptr : *found;
}

void makeUsual(StarbaseNegotiateContractRequest& contract, const std::string& faction) {
    contract.productivity = constant("contractProductivityDefault");
    contract.payout = constant("contractPayoutDefault");
    contract.duration = constant("contractDurationDefault");
    contract.frequency = constant("contractFrequencyDefault");
    contract.security = constant("contractSecurityDefault");
    contract.factionPrototype = faction;
    contract.contractPrototype = faction + "_Balanced";
}

LoginAnswer askLogin(PracticeServer& practice, const std::string& path,
                     const std::vector<std::pair<std::string, std::string>>& fields, const std::string& body) {
    const std::string port = std::to_string(practice.loginPort());
    struct Ear : Object {
        bool over = false;
        void onEnd() { over = true; }
    };
    auto ear = make<Ear>();
    // Without fields and body this is a GET, otherwise a POST.
    auto transfer = network().load({.url = "http://127.0.0.1:" + port + path,
                                    .post = !fields.empty() || !body.empty(),
                                    .fields = fields,
                                    .body = body});
    transfer->onComplete.add(on<&Ear::onEnd>(ear.get()));
    transfer->onError.add(on<&Ear::onEnd>(ear.get()));
    runUntil([&] { return ear->over; });
    return {transfer->status, transfer->body};
}

TestPlayer::~TestPlayer() {
    // The link reports to this object, so it has to end before the object does.
    if (_link) _link->destroy();
}

void TestPlayer::connect(int port) {
    if (_link) _link->destroy();
    // Messages of an old connection must not pass for answers on the new one.
    _heard.clear();
    _link = make<TinCan>();
    _link->onResponse.add(on<&TestPlayer::onResponse>(this));
    _link->init("127.0.0.1", port);
    runUntil([&] { return _link->active(); });
}

void TestPlayer::enter(const std::string& name, const std::string& guest) {
    Value answer = Value::parse(askLogin(_practice, "/login/guest", {{"guest-user-id", guest}}).body);
    id = answer["player-key"].text();
    guestID = answer["player-oauth-token"].text();
    _port = answer["proxy-port"].integer();
    _playerToken = answer["player-token"].text();
    signIn();
    // signIn() has waited for a first message, so front() exists. Unless that message belongs to
    // UNIVERSE_CLIENT, no character is created and the name goes unused.
    if (name.empty() || _heard.front()->protocolID != ProtocolEnum::UNIVERSE_CLIENT) return;
    UniverseCreateCharacterRequest character;
    character.factionPrototype = faction;
    character.racePrototype = race;
    character.name = name;
    send(character);
}

void TestPlayer::signIn() {
    connect(_port);
    ClientLoginRequest login;
    login.name = id;
    login.challengeToken = _playerToken;
    send(login);
    runUntil([&] { return !_heard.empty(); });
}

std::shared_ptr<StarbaseBaselineResponse> TestPlayer::settle(const std::string& name) {
    enter(name);
    auto baseline = next<StarbaseBaselineResponse>();
    next<StarbaseBattleAlertResponse>();
    return baseline;
}

void TestPlayer::begin(ITransactionRequest& request) {
    // Counts from 1 and writes into the caller's request, so that a test can compare it with the
    // token of an answer.
    request.token = ++_token;
    send(request);
}

std::shared_ptr<TransactionVO> TestPlayer::answer() {
    return next<StarbaseTransactionResponse>()->data;
}

std::shared_ptr<IResponse> TestPlayer::take() {
    if (_heard.empty()) return nullptr;
    auto first = _heard.front();
    _heard.pop_front();
    return first;
}

bool TestPlayer::heard(int protocol, int header) const {
    return std::ranges::any_of(
        _heard, [=](auto& message) { return message->protocolID == protocol && message->header == header; });
}

std::shared_ptr<IResponse> TestPlayer::await(int protocol, int header) {
    runUntil([&] { return heard(protocol, header); });
    // The queue holds such a message by now, so take() can't return null before reaching it.
    for (;;)
        if (auto first = take(); first->protocolID == protocol && first->header == header) return first;
}
