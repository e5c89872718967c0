#include "service/server/TinCan.h"

#include <algorithm>

#include "base/Arrival.h"
#include "base/Error.h"
#include "base/Fields.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "model/player/CurrentUser.h"
#include "platform/Network.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/server/IRequest.h"

namespace {

const Logger theLog("TinCan");
constexpr int LAST_DEVELOPER_PORT = 20020;
constexpr Milliseconds SHORTEST_PAUSE = 1s, LONGEST_PAUSE = 5s;  // a minute without a connection ends the session
constexpr std::size_t BACKLOG = 62'000;             // bytes that wait to be read: from here on the log mentions them
constexpr std::size_t LARGEST_BACKLOG = 256 << 20;  // bytes: more than any server sends while the client loads
constexpr int ENDLESS = 2012;

}  // namespace

void TinCan::init(const std::string& address, int port, bool developer) {
    _address = address;
    _port = _givenPort = _laterPort = port;
    _searching = developer && port < LAST_DEVELOPER_PORT;
    _pause = make<Timer>(0s, 1);
    _pause->tick.add(on<&TinCan::connectToServer>(this));
    theLog.info("Connecting to {0}:{1}", _address, _port);
    connectToServer();
}

bool TinCan::active() const {
    return _socket && _socket->connected();
}

void TinCan::connectToServer() {
    reset();
    forget();
    _locks = 0;  // locks were meant for messages of the last connection
    _socket = network().connect(_address, _port);
    _socket->onConnect.add(on<&TinCan::onOpen>(this));
    _socket->onData.add(on<&TinCan::onData>(this));
    _socket->onClose.add(on<&TinCan::onClose>(this));
    _socket->onError.add(on<&TinCan::onError>(this));
}

void TinCan::onOpen() {
    theLog.info("Connected to {0}:{1}", _address, _port);
    onConnection.dispatch(CONNECTED);
}

void TinCan::onClose() {
    theLog.info("Connection to {0}:{1} closed", _address, _port);
    onConnection.dispatch(CONNECTION_LOST);
}

void TinCan::onError(const std::string& error) {
    theLog.error("IOError on connection to {0}:{1} {2}", _address, _port, error);
    bool first = _nextPause == 0s;
    if (_searching) choosePort();
    _pause->reset();
    _pause->delay = std::max(_nextPause, SHORTEST_PAUSE);
    _pause->start();
    _nextPause = std::min(_pause->delay * 2, LONGEST_PAUSE);
    if (!first) return;  // listeners know of the failure already
    sendFailed("Failed-to-connect-to-proxy-ioerror-");
    onConnection.dispatch(CONNECTION_FAILED);
}

// Every other attempt uses the given port: it is the most likely one, and may only have been closed for a moment.
void TinCan::choosePort() {
    bool given = _port == _givenPort;
    if (given) _laterPort = _laterPort < LAST_DEVELOPER_PORT ? _laterPort + 1 : _givenPort + 1;
    _port = given ? _laterPort : _givenPort;
}

void TinCan::sendFailed(const std::string& name) const {
    std::string host = ExternalInterfaceAPI::getLoginHostname();
    network().load({.url = "https://" + host + "/" + name + currentUser().id, .post = true});
    theLog.info("sendFailed - Failed Message Sent To {0} {1}{2}", host, name, currentUser().id);
}

void TinCan::send(IRequest& request) {
    constexpr std::size_t LONGEST = 65535;
    if (!active()) return theLog.error("Cannot send message, not connected to server!");
    BinaryInputStream frame;
    frame.write(std::uint16_t(0));  // placeholder for the length
    Fields out = Fields::writing(frame);
    request.message(out);
    std::size_t length = frame.bytes.size();
    if (length > LONGEST)
        return theLog.error("Message {0}, {1} is too long to be sent", request.protocolID, request.header);
    frame.bytes[0] = std::uint8_t(length >> 8);
    frame.bytes[1] = std::uint8_t(length);
    _socket->send(std::move(frame.bytes));
}

void TinCan::lockRead(bool lock) {
    _locks += lock ? 1 : -1;
    if (_locks != 0 || _reading || !active() || _received.empty()) return;
    if (_received.size() >= BACKLOG) theLog.error("This IO is broken!");
    receive();
}

void TinCan::onData(const std::vector<std::uint8_t>& bytes) {
    if (_reading) return theLog.error("This IO is already in use!");
    if (_received.size() + bytes.size() > LARGEST_BACKLOG) {
        giveUp();
        throw Error(ENDLESS, "The server sends without end");
    }
    _received.insert(_received.end(), bytes.begin(), bytes.end());
    _pieces.push_back({bytes.size(), Clock::lasting()});
    if (_locks <= 0) receive();
}

void TinCan::receive() {
    auto kept = shared_from_this();
    _reading = true;
    // Takes the received bytes out of the member: a listener may end the connection.
    std::vector<std::uint8_t> bytes = std::move(_received);
    _received.clear();
    std::span<const std::uint8_t> left(bytes);
    const bool sound = guarded([&] {
        while (active() && readNext(left)) {
        }
    });
    _reading = false;
    if (!active()) return;
    if (!sound) return giveUp();  // later messages depend on this one's cached texts and compression
    bytes.erase(bytes.begin(), bytes.end() - std::ptrdiff_t(left.size()));
    _received = std::move(bytes);
}

// Returns false if the next message isn't complete yet.
bool TinCan::readNext(std::span<const std::uint8_t>& left) {
    const std::size_t length = bodyLength(left);
    if (!length || left.size() < LENGTH_BYTES + length) return false;
    const auto body = left.subspan(LENGTH_BYTES, length);
    left = left.subspan(LENGTH_BYTES + length);
    _nextPause = 0s;
    _searching = false;
    const Arrival came(take(LENGTH_BYTES + length));
    read(body);
    return true;
}

// Removes bytes from the list of received pieces. Returns when the first of them arrived.
Milliseconds TinCan::take(std::size_t bytes) {
    const Milliseconds came = _pieces.front().came;
    while (bytes > 0) {
        Piece& piece = _pieces.front();
        const std::size_t taken = std::min(bytes, piece.bytes);
        bytes -= taken;
        piece.bytes -= taken;
        if (piece.bytes == 0) _pieces.pop_front();
    }
    return came;
}

void TinCan::giveUp() {
    theLog.error("Connection to {0}:{1} given up", _address, _port);
    _socket->close();
    forget();
}

void TinCan::forget() {
    _received.clear();
    _pieces.clear();
}

void TinCan::destroy() {
    dropListeners();
    _socket = nullptr;
    _pause = nullptr;
    forget();
    onConnection.removeAll();
    onResponse.removeAll();
    onUnknownMessage.removeAll();
}
