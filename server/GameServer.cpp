/*
 * Ties the parts of the server together and drives them by connections and a clock. A Guest stands
 * for each game connection: it signs a captain in, then passes requests to the desk, where the
 * parts have registered their handlers. A captain who has signed in goes through enter(), which
 * sends the state of the game; new ones first have to create a character. A timer calls
 * everySecond() for events, deliveries and, once a minute, income. All of this works on the
 * captains in the one World, which is touched when they change here.
 */
#include "server/GameServer.h"

#include "Application.h"
#include "base/Clock.h"
#include "base/Error.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "base/TcpSocket.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/StarbaseModel.h"
#include "pack/texts/Texts.h"
#include "server/CaptainLoader.h"
#include "server/Galaxy.h"
#include "server/ProxyLink.h"
#include "service/server/incoming/ProxyResponses.h"
#include "service/server/incoming/UniverseResponses.h"
#include "util/PlayerText.h"

namespace {

const Logger theLog("Server");
constexpr double INCOME_INTERVAL = millis(1min);
constexpr auto LOGIN_TIMEOUT = 30s;
constexpr std::size_t MOST_GUESTS = 100;
constexpr int NO_PAGE = 8005;

}  // namespace

// A connection to the game proxy, and the captain who has signed in on it.
class GameServer::Guest : public Object {
public:
    // The timeout runs from the moment of connection, so a client that doesn't sign in within 30
    // seconds is cut off.
    Guest(GameServer& server, const std::shared_ptr<Socket>& socket) : _server(server), _link(make<ProxyLink>(socket)) {
        _link->onRequest.add(on<&Guest::onRequest>(this));
        _link->onEnd.add(on<&Guest::onEnd>(this));
        _loginTimeout->tick.add(on<&Guest::sendAway>(this));
        _loginTimeout->start();
    }

private:
    void onRequest(IRequest& request) {
        if (auto* login = dynamic_cast<ClientLoginRequest*>(&request)) return signIn(*login);
        if (!_captain) return;  // a client's reports may come before the login: they are ignored
        Account& captain = *_captain;
        // Before the captain is founded, only these two kinds of request get through.
        bool creates =
            dynamic_cast<UniverseCreateCharacterRequest*>(&request) || dynamic_cast<TimeSyncRequest*>(&request);
        if (!captain.founded() && !creates) return;
        // Comes after the checks above, so a request ignored there doesn't use up its token.
        if (isRepeated(request)) return;
        if (!_server._desk.answer(captain, request))
            theLog.info("Nobody answers request {0}/{1} yet", request.protocolID, request.header);
        // Asks again whether the captain is founded, since the request just answered may have
        // created the character.
        if (captain.founded()) _server._missions->check(captain);
    }

    // Whether the request has the token of an earlier one: each transaction takes a higher token.
    bool isRepeated(const IRequest& request) {
        const auto* transaction = dynamic_cast<const ITransactionRequest*>(&request);
        // Requests without a token can't be recognised as repeated, so they pass each time.
        if (!transaction) return false;
        if (transaction->token <= _lastToken) return true;
        _lastToken = transaction->token;
        return false;
    }

    void signIn(ClientLoginRequest& request) {
        auto captain = _server._login.signIn(request.name, request.challengeToken);
        // A second login on the same connection ends it too, even with a valid token.
        if (!captain || _captain) return _link->cutOff("nobody may sign in like this");
        // The link is taken from the captain before it is cut off. Thus the older guest's onEnd()
        // finds that the captain no longer has its link, and leaves the new connection alone. As
        // it then doesn't note the time either, that happens here.
        if (auto other = std::exchange(captain->link, nullptr)) {
            other->cutOff("the same player has come again");
            _server.noteLastOnline(*captain);
        }
        _loginTimeout->stop();
        _captain = captain;
        // Must be set before enter(), which sends its messages to the captain through this link.
        captain->link = _link;
        theLog.info("Player {} is here", captain->key());
        _server.enter(*captain);
    }

    void sendAway() { _link->cutOff("nobody signs in"); }

    void onEnd() {
        // After a second login of the same player, the captain has the link of the newer guest and
        // must stay online.
        if (_captain && _captain->link == _link) {
            _captain->link = nullptr;
            _server.noteLastOnline(*_captain);
            theLog.info("Player {} has gone", _captain->key());
        }
        // Has to be last: the map holds the guest, so this object may be gone afterwards.
        _server._guests.erase(this);
    }

    GameServer& _server;
    std::shared_ptr<ProxyLink> _link;
    std::shared_ptr<Account> _captain;
    // Below the lowest token, so that 0 is accepted: of the tokens 0, 1, 1, 2, just the second 1
    // counts as repeated.
    int _lastToken = -1;
    std::shared_ptr<Timer> _loginTimeout = make<Timer>(LOGIN_TIMEOUT, 1);
};

// Members are initialised in the order of their declaration in the class, and many take references
// to earlier ones, or use what those point to. A new part therefore belongs after all the parts
// that it is given.
GameServer::GameServer(const ServerOptions& options)
    : _world(options.state),
      _works(make<Works>(_desk, _rules, _world)),
      _buildings(_desk, _rules, *_works),
      _docks(_desk, _rules, *_works),
      _mailroom(_desk, _world),
      _alliances(_desk, _world),
      _shop(_desk, _rules, *_works, _world, _alliances),
      _trade(_desk, _rules, *_works),
      _missions(make<Missions>(_desk, _rules, *_works, _world)),
      _scans(_desk, _rules, *_works, _world),
      _events(_rules),
      _chatRooms(_desk, _world),
      _rankings(_desk, _rules, _world),
      _archive(options.state + ".battles"),
      _rewards(_desk, _rules, *_works, _world, _archive),
      _newsroom(_desk, _world),
      _notebook(_desk, _world),
      _founding(_rules, *_works, _world, *_missions, _alliances, options.beginners),
      _battles(make<Battles>(_desk, _rules, *_works, _world, *_missions, _archive)),
      _sectors(make<Sectors>(_desk, _rules, *_works, _world, *_missions, *_battles)),
      _journeys(make<Journeys>(_desk, _rules, *_works, _world, *_missions, *_battles, *_sectors)),
      _raids(make<Raids>(_rules, _world, *_battles, *_sectors, *_journeys)),
      _sectorClock(make<SectorClock>(*_sectors, *_journeys, *_raids)),
      _login(_world, _rewards, options.refuse),
      _web(make<WebServer>([this](const WebRequest& request) { return _login.answer(request); })),
      _second(make<Timer>(1s)),
      _untilIncome(INCOME_INTERVAL) {
    _desk.take(this, &GameServer::createCharacter);
    _desk.take(this, &GameServer::syncTime);
    openDoors(options.port);
    // Depends on the list of captains being empty, so a restart with a stored world adds no second
    // set of neighbours.
    if (_world.captains.empty()) _founding.settleNeighbours();
    loadCaptains(_world, _rules, *_works, *_missions);
    everySecond();  // sets the current event: scores of fleets whose orders end during the start count for it
    _sectorClock->start();
    _works->resume();  // last: Battles has marked the besieged bases, on which no work ends
    _second->tick.add(on<&GameServer::everySecond>(this));
    _second->start();
    // Needs the doors to be open, because the page contains the port that the web door really got.
    if (!options.page.empty()) writePage(options.page);
}

GameServer::~GameServer() = default;

// Uses the same ports as before the restart if they are free, so that running clients find the server again.
void GameServer::openDoors(int port) {
    // Tries the given port and, if that fails, port 0, with which the system picks a free one. If
    // the given port was 0 already, there is nothing else to try and the error goes on to the
    // caller.
    auto open = [](int last) {
        try {
            return openTcpDoor(last);
        } catch (const Error& error) {
            if (last == 0) throw;
            theLog.warn("{}. Another one is taken", error.what());
            return openTcpDoor(0);
        }
    };
    // A port from the options has no substitute: if it is taken, the start fails. Without one, the
    // port of the last run is tried first, as for the proxy.
    _webDoor = port ? openTcpDoor(port) : open(_world.webPort);
    _proxyDoor = open(_world.proxyPort);
    _webDoor->onVisitor.add(on<&GameServer::onWebVisitor>(this));
    _proxyDoor->onVisitor.add(on<&GameServer::onPlayer>(this));
    // Stores the ports in use, which may differ from those asked for, as the first choice for the
    // next start.
    _world.webPort = _webDoor->port;
    _world.proxyPort = _proxyDoor->port;
    _world.touch();
    theLog.info("The login is at http://127.0.0.1:{0}, the game at port {1}", _webDoor->port, _proxyDoor->port);
}

void GameServer::writePage(const std::string& path) const {
    const std::string address = "http://127.0.0.1:" + std::to_string(_webDoor->port);
    Value::Map answers = {
        {"Castovar.getLoginProtocol", "http"},
        {"Castovar.getLoginHostname", "127.0.0.1"},
        {"Castovar.getLoginPort", _webDoor->port},
        {"Castovar.getPaymentProtocol", "http"},
        {"Castovar.getPaymentHostname", "127.0.0.1"},
        {"Castovar.getPaymentPort", _webDoor->port},
        {"Castovar.getBattleWebPath", address + "/battles"},
        {"Castovar.getFont", Value::List{"Agency FB", "Open Sans"}},
    };
    // Maps each language's tag to its folder. Both localization functions get the same map.
    Value::Map folders;
    for (const Language& language : LANGUAGES) folders.emplace_back(language.tag, language.folder);
    for (const char* function : {"Castovar.getLocalizationFolder", "Castovar.getLocalizationVOFolder"})
        answers.emplace_back(function, folders);
    const Value parameters =
        Value::Map{{"play-platform", std::to_string(Application::NETWORK_PELGO)}, {"login-token", _world.homeToken}};
    const std::string page = Value(Value::Map{{"parameters", parameters}, {"answers", answers}}).json() + "\n";
    // replaceFile() returns the reason of a failure, or an empty text if the file was written.
    const std::string why = replaceFile(path, {page.begin(), page.end()});
    if (!why.empty()) throw Error(NO_PAGE, "The page file can't be written: " + path + ": " + why);
}

void GameServer::onPlayer(const std::shared_ptr<Socket>& socket) {
    // Counts connections that haven't signed in yet as well. Beyond 100, no Guest is made for the
    // socket.
    if (_guests.size() >= MOST_GUESTS) return;
    auto guest = make<Guest>(*this, socket);
    // The map keeps the guest alive until its onEnd() removes it, using its own address as the
    // key.
    _guests[guest.get()] = guest;
}

// Sends everything that a client needs after signing in. Clients begin the game when the battle alert comes, so that is
// part of the last step.
void GameServer::enter(Account& captain) {
    // Nothing else is sent yet: createCharacter() calls enter() again once the captain is founded.
    if (!captain.founded()) return captain.send(UniverseNeedCharacterCreateResponse());
    // Comes before tellAll(), so that the client gets amounts that include the income up to now.
    _rules.collect(captain);
    captain.property->offers.clear();  // older servers stored offers, but palladium isn't sold here
    captain.tellAll();
    _events.reward(captain);  // prizes won during an absence: as an update, so that the client announces them
    captain.tell("event");
    _works->announce(captain);
    UniverseSectorListResponse sectors;
    for (const auto& sector : allSectors(_rules))
        (isOfEmpire(*sector, _rules) ? sectors.privateSectors : sectors.sectors).push_back(sector);
    captain.send(sectors);
    _newsroom.greet(captain);
    _rewards.greet(captain);
    // Comes after the greetings of the newsroom and the rewards, which still find the earlier time
    // in lastOnline.
    noteLastOnline(captain);
    _alliances.greet(captain);
    _chatRooms.greet(captain);
    _mailroom.greet(captain);
    _scans.greet(captain);
    _battles->greet(captain);
}

void GameServer::createCharacter(Account& captain, UniverseCreateCharacterRequest& request) {
    if (captain.founded()) return;  // the captain is in the game already
    auto race = _rules.tables.getRacePrototypeByName(request.racePrototype);
    // The race must exist, be open to players and belong to the requested faction. The test for
    // null comes first, as the others read the race.
    bool fits = race && race->getValue("isPc") && race->getValue("faction").text() == request.factionPrototype;
    const std::string name = PlayerText::captainName(request.name);
    // The name is checked in the form that captainName() returns, which is also the one stored.
    // One that is empty or taken is refused.
    if (!fits || name.empty() || _world.findByName(name))
        return captain.send(UniverseNeedCharacterCreateResponse());  // the player may choose again
    _founding.settle(captain, request.factionPrototype, request.racePrototype, name);
    enter(captain);
}

void GameServer::syncTime(Account& captain, TimeSyncRequest&) {
    captain.send(TimeSyncResponse());
}

void GameServer::noteLastOnline(Account& captain) {
    captain.lastOnline = Clock::epoch();
    _world.touch();
}

// Events are celebrated for absent captains too, while news and deliveries are just for those
// online. The state is touched and the client told only if deliver() reports a change.
void GameServer::everySecond() {
    const double now = Clock::epoch();
    const IPrototype* event = _events.at(now);
    for (auto& captain : _world.captains) {
        _events.celebrate(*captain, event);
        if (!captain->online()) continue;
        _newsroom.update(*captain);
        if (!deliver(*captain, _rules, now)) continue;
        _world.touch();
        captain->tell("trade");
    }
    if (_untilIncome.left() == 0) payIncome();
}

// Called each minute, and at once after the machine has slept for longer.
void GameServer::payIncome() {
    // Starts again from now, so a sleep of ten minutes leads to one call and not to ten. Captains
    // who are offline are passed over here: enter() collects their income when they return.
    _untilIncome = Countdown(INCOME_INTERVAL);
    for (auto& captain : _world.captains) {
        if (!captain->online()) continue;
        _world.touch();
        // With 0 as the last argument, collect() doesn't wait until a minute has passed since a purchase has collected
        // income.
        _rules.collect(*captain, Clock::epoch(), 0);
        _events.reward(*captain);
        captain->tell("income");
        _rewards.tellAwards(*captain);
    }
}
