/*
 * Stands between the client and the real network and disturbs what passes. Bytes from the server
 * go through Frames, which cuts them into messages and decodes them; a Line then drops, changes or
 * keeps each message, has ProxyLink pack it again into an Outlet, and delivers the bytes in order,
 * possibly late. Requests go the other way and may be spoilt before they reach the real socket.
 * The Line reads the Meddler's settings anew for each message, so a test can change them while
 * connections are open, and the Meddler must outlive its lines.
 */
#include "tests/play/Meddler.h"

#include <array>
#include <cstdlib>
#include <deque>
#include <functional>

#include "base/Fields.h"
#include "base/Loop.h"
#include "base/TcpSocket.h"
#include "enum/server/EncodingEnum.h"
#include "server/ProxyLink.h"
#include "service/server/FrameReader.h"
#include "service/server/IResponse.h"
#include "service/server/PacketFactory.h"
#include "service/server/outgoing/StarbaseRequests.h"

namespace {

class Frames : public FrameReader {
public:
    Frames() : FrameReader("Meddler") {}
    // A call may bring part of a message or several at once. Complete ones are read here, and the
    // rest stays in _received until more bytes arrive.
    void add(const std::vector<std::uint8_t>& bytes) {
        _received.insert(_received.end(), bytes.begin(), bytes.end());
        std::span<const std::uint8_t> left(_received);
        while (std::size_t length = bodyLength(left)) {
            if (left.size() < LENGTH_BYTES + length) break;
            read(left.subspan(LENGTH_BYTES, length));
            left = left.subspan(LENGTH_BYTES + length);
        }
        // `left` looks into _received, so nothing may be erased before the loop is over. Its size
        // tells how many unread bytes at the end must stay.
        _received.erase(_received.begin(), _received.end() - std::ptrdiff_t(left.size()));
    }

private:
    std::vector<std::uint8_t> _received;
};

// The socket on which ProxyLink packs changed messages again. It passes the bytes to a function.
struct Outlet : Socket {
    explicit Outlet(std::function<void(std::vector<std::uint8_t>)> out) : out(std::move(out)) {}
    bool connected() const override { return true; }
    void send(std::vector<std::uint8_t> bytes) override { out(std::move(bytes)); }
    void close() override {}
    std::function<void(std::vector<std::uint8_t>)> out;
};

// Returns a copy of the message with four changed bytes, or the message itself if no changed copy can be decoded.
std::shared_ptr<IResponse> twisted(const std::shared_ptr<IResponse>& response, std::mt19937& chance) {
    constexpr std::array<std::uint32_t, 7> ODD{0, 1, 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF, 0x7FC00000, 0xFF800000};
    constexpr int TRIES = 20;
    // The decoded message is written in binary form first, so that there are bytes to change.
    BinaryInputStream original;
    Fields out = Fields::writing(original);
    response->fields(out);
    for (int i = 0; i < TRIES && original.bytes.size() > sizeof(std::uint32_t); ++i) {
        std::vector<std::uint8_t> bytes = original.bytes;
        // With 10 bytes `at` is 0 to 5, so the four new bytes always fit. The loop's condition
        // keeps the divisor above zero.
        std::size_t at = chance() % (bytes.size() - sizeof(std::uint32_t));
        const std::uint32_t odd = ODD[chance() % ODD.size()];
        for (int shift : {24, 16, 8, 0}) bytes[at++] = std::uint8_t(odd >> shift);
        BinaryInputStream changed(std::move(bytes));
        try {
            return PacketFactory::getResponse(changed, response->protocolID, response->header, EncodingEnum::BINARY);
            // can't be decoded, for example because a length was changed: try another place
        } catch (const std::exception&) {
        }
    }
    return response;
}

// Does nothing if the request is of another type, so spoilt() can list its changes without asking
// which order it has.
template <class Request, class Field, class Text>
void change(IRequest& request, Field Request::*field, const Text& to) {
    if (auto order = dynamic_cast<Request*>(&request)) order->*field = to;
}

// Changes an order so that the server must refuse it: with an unknown id, a place outside the base or a negative price.
// Other requests stay as they are.
std::vector<std::uint8_t> spoilt(const std::vector<std::uint8_t>& frame) {
    // Expects one whole frame: two bytes of length, then the body, whose first and third bytes
    // select the type of request.
    constexpr std::size_t LENGTH = 2;
    BinaryInputStream original, out;
    original.bytes.assign(frame.begin() + LENGTH, frame.end());
    auto request = PacketFactory::getRequest(std::int8_t(original.bytes[0]), std::int8_t(original.bytes[2]));
    auto order = std::dynamic_pointer_cast<TransactionRequest>(request);
    if (!order) return frame;
    Fields in = Fields::reading(original);
    order->message(in);
    // The price is spoilt in every order, the ids and places below only in the types that have
    // them.
    order->purchaseType = PurchaseTypeEnum::INSTANT;
    order->expectedCost.hardCurrencyCost = -1;
    const std::string nobody = "nobody";
    change(*order, &StarbaseMoveBuildingRequest::locationX, 0);
    change(*order, &StarbaseRecycleBuildingRequest::buildingPersistence, nobody);
    change(*order, &StarbaseRecycleShipRequest::shipPersistence, nobody);
    change(*order, &StarbaseUpdateFleetRequest::fleetId, nobody);
    change(*order, &StarbaseRenameFleetRequest::fleetId, nobody);
    change(*order, &StarbaseMissionAcceptRequest::missionPersistence, nobody);
    change(*order, &StarbaseMissionAcceptRewardsRequest::missionPersistence, nobody);
    // Keeps room for the length, which is known only after the order is written. It counts its own
    // two bytes: a frame of 300 bytes starts with 1 and 44.
    out.write(std::uint16_t(0));
    Fields to = Fields::writing(out);
    order->message(to);
    out.bytes[0] = std::uint8_t(out.bytes.size() >> 8);
    out.bytes[1] = std::uint8_t(out.bytes.size());
    return out.bytes;
}

}  // namespace

// Text that isn't a number counts as 0, not as `usual`.
double setting(const char* name, double usual) {
    const char* given = std::getenv(name);
    return given ? std::atof(given) : usual;
}

// The socket that the client gets instead of the real one. It passes on the real socket's events,
// but data only after Frames and _packer have handled it.
class Meddler::Line : public Socket {
public:
    Line(Meddler& meddler, std::shared_ptr<Socket> real) : _meddler(meddler), _real(std::move(real)) {
        _real->onConnect.add(on<&Line::tellOpen>(this));
        _real->onClose.add(on<&Line::tellClosed>(this));
        _real->onError.add(on<&Line::tellError>(this));
        _real->onData.add(on<&Frames::add>(_frames.get()));
        _frames->onResponse.add(on<&Line::onResponse>(this));
    }
    bool connected() const override { return !_broken && _real->connected(); }
    void send(std::vector<std::uint8_t> bytes) override {
        // chance() is at least 0 and below 1, so a share of 0 never spoils an order.
        _real->send(chance() < _meddler.refuses ? spoilt(bytes) : std::move(bytes));
    }
    void close() override { _real->close(); }
    void breakOff(bool orderly) {
        if (!connected()) return;
        // Set before closing, so that messages still waiting in _late are thrown away and a second
        // call has no effect.
        _broken = true;
        _real->close();
        orderly ? tellClosed() : tellError("cut");
    }

private:
    double chance() { return std::uniform_real_distribution<>()(_meddler._chance); }
    void tellOpen() { onConnect.dispatch(); }
    void tellClosed() { onClose.dispatch(); }
    void tellError(const std::string& error) { onError.dispatch(error); }
    void onResponse(const std::shared_ptr<IResponse>& response) {
        if (_meddler.stalls) return;
        const bool lies = chance() < _meddler.lies;
        _packer->send(lies ? *twisted(response, _meddler._chance) : *response);
    }
    // Every message that isn't delivered at once starts one timer, and every timer delivers one
    // message, so the queue can't be empty when a timer fires. If `slow` falls from 300 to 0 while
    // two messages wait, the third one's timer fires first but delivers the first message.
    void deliver(const std::vector<std::uint8_t>& bytes) {
        _late.push_back(bytes);
        if (_meddler.slow == 0 && _late.size() == 1) return deliverNext();
        Loop::after(Milliseconds(_meddler.slow), whileAlive(this, [this] { deliverNext(); }));
    }
    void deliverNext() {  // delivers the oldest message, so that their order stays
        const auto bytes = std::move(_late.front());
        // Removed even if the line is broken, so that timers and messages stay equal in number.
        _late.pop_front();
        if (connected()) onData.dispatch(bytes);
    }

    Meddler& _meddler;
    std::shared_ptr<Socket> _real;
    std::shared_ptr<Frames> _frames = make<Frames>();
    std::shared_ptr<ProxyLink> _packer =
        make<ProxyLink>(make<Outlet>([this](const std::vector<std::uint8_t>& bytes) { deliver(bytes); }));
    std::deque<std::vector<std::uint8_t>> _late;
    bool _broken = false;
};

std::shared_ptr<Socket> Meddler::connect(const std::string& host, int port) {
    constexpr int CLOSED_PORT = 1;
    // While `down` is set a real socket is still opened, so the client learns of the failure in
    // the usual way.
    auto line = make<Line>(*this, openTcpSocket(host, down ? CLOSED_PORT : port));
    _lines.push_back(line);
    return line;
}

std::shared_ptr<Transfer> Meddler::load(HttpRequest request) {
    // Callers set the folder on this object, so it is handed on before each request.
    _real.folder = folder;
    return _real.load(std::move(request));
}

void Meddler::breakLines(bool orderly) {
    // The list is emptied first: a line that the client opens in answer to the cut goes into the
    // new list and is neither cut nor able to disturb this loop.
    for (auto& line : std::exchange(_lines, {}))
        if (auto open = line.lock()) open->breakOff(orderly);
}
