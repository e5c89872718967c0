#include "server/ProxyLink.h"

#include <zlib.h>

#include "base/Clock.h"
#include "base/Error.h"
#include "base/Fields.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "enum/server/EncodingEnum.h"
#include "enum/server/SpeakerEnum.h"
#include "service/server/IRequest.h"
#include "service/server/IResponse.h"
#include "service/server/PacketFactory.h"
#include "service/server/outgoing/ProxyRequests.h"

namespace {

const Logger theLog("Proxy");
constexpr int LENGTH_BYTES = 2;
constexpr std::uint16_t KNOWN_TEXTS = 4096;
constexpr int NONSENSE = 8002;

// In bytes. Texts from requests are stored, and sent on in larger messages, which have limits of their own. Reports are
// only logged, so they may be longer.
constexpr std::size_t LONGEST_REQUEST = 8192;

bool fits(std::size_t length, const IRequest& request) {
    bool report = dynamic_cast<const ProxyReportCrashRequest*>(&request) ||
                  dynamic_cast<const ProxyReportLoginDataRequest*>(&request);
    return length <= LONGEST_REQUEST || report;
}

}  // namespace

void writeFrame(BinaryInputStream& out, const IResponse& message, int encoding,
                const std::vector<std::uint8_t>& payload) {
    constexpr int HEAD_BYTES = 8;
    out.write(std::uint32_t(HEAD_BYTES + payload.size()));
    for (int byte : {message.protocolID, SpeakerEnum::SECTOR_SPEAKER, message.header, encoding})
        out.write(std::int8_t(byte));
    out.bytes.insert(out.bytes.end(), payload.begin(), payload.end());
}

// Compresses all messages of a connection as one stream, so that repeated content costs little. Each message ends with
// a flush, whose last four bytes are always the same and not sent.
class ProxyLink::Packer {
public:
    Packer() { deflateInit2(&_stream, Z_BEST_SPEED, Z_DEFLATED, -MAX_WBITS, MAX_MEM_LEVEL, Z_DEFAULT_STRATEGY); }
    ~Packer() { deflateEnd(&_stream); }

    std::vector<std::uint8_t> pack(std::vector<std::uint8_t>& bytes) {
        constexpr std::size_t FLUSH_BYTES = 4;
        constexpr std::size_t ROOM = 64;
        std::vector<std::uint8_t> packed(deflateBound(&_stream, bytes.size()) + ROOM);
        _stream.next_in = bytes.data();
        _stream.avail_in = unsigned(bytes.size());
        _stream.next_out = packed.data();
        _stream.avail_out = unsigned(packed.size());
        deflate(&_stream, Z_SYNC_FLUSH);
        packed.resize(packed.size() - _stream.avail_out - FLUSH_BYTES);
        return packed;
    }

private:
    z_stream _stream{};
};

ProxyLink::ProxyLink(std::shared_ptr<Socket> socket) : _socket(std::move(socket)), _lastInput(Clock::lasting()) {
    _out.starbaseBaselineStringInputCache.capacity = KNOWN_TEXTS;
    _out.sectorAlwaysVisibleStringInputCache.capacity = KNOWN_TEXTS;
    _socket->onData.add(on<&ProxyLink::onData>(this));
    _socket->onClose.add(on<&ProxyLink::end>(this));
    _socket->onError.add(on<&ProxyLink::end>(this));
}

ProxyLink::~ProxyLink() = default;

// After a message that has failed, the client's table of texts would differ from the server's: so the connection ends.
void ProxyLink::send(IResponse& message) {
    try {
        write(message);
    } catch (const std::exception& error) {
        Loop::post(whileAlive(this, [this, why = std::string(error.what())] { cutOff(why); }));
    }
}

void ProxyLink::write(IResponse& message) {
    constexpr std::size_t WORTH_PACKING = 128;
    _out.clear();
    Fields fields = Fields::writing(_out);
    message.fields(fields);
    int encoding = EncodingEnum::BINARY;
    std::vector<std::uint8_t> payload = _out.bytes;
    if (payload.size() >= WORTH_PACKING) {
        // The compressor takes 400 KB, so only the first larger answer creates it: connections that never sign in get
        // none.
        if (!_packer) _packer = std::make_unique<Packer>();
        payload = _packer->pack(payload);
        encoding = EncodingEnum::BINARYZLIBCOMPRESSED;
    }
    if (_unsent.bytes.empty()) Loop::post(whileAlive(this, [this] { flush(); }));
    writeFrame(_unsent, message, encoding, payload);
}

void ProxyLink::flush() {
    _socket->send(std::exchange(_unsent.bytes, {}));
}

void ProxyLink::onData(const std::vector<std::uint8_t>& bytes) {
    _received.insert(_received.end(), bytes.begin(), bytes.end());
    // Moves the bytes out of _received first: a request may end the connection, which clears _received.
    std::vector<std::uint8_t> all = std::exchange(_received, {});
    auto at = all.begin();
    try {
        while (_socket->connected() && all.end() - at >= LENGTH_BYTES) {
            int length = at[0] << 8 | at[1];
            if (length <= LENGTH_BYTES) throw Error(NONSENSE, "A frame without content");
            if (all.end() - at < length) break;
            auto body = at + LENGTH_BYTES;
            at += length;
            read({body, at});
        }
    } catch (const std::exception& error) {
        return cutOff(error.what());
    }
    if (_socket->connected()) _received.assign(at, all.end());
}

void ProxyLink::read(std::vector<std::uint8_t> body) {
    constexpr std::size_t HEAD_BYTES = 3;
    BinaryInputStream stream(std::move(body));
    auto request = stream.bytes.size() < HEAD_BYTES
                       ? nullptr
                       : PacketFactory::getRequest(std::int8_t(stream.bytes[0]), std::int8_t(stream.bytes[2]));
    if (!request) throw Error(NONSENSE, "A request that nobody knows");
    if (!fits(stream.bytes.size(), *request)) throw Error(NONSENSE, "A request that is too long");
    Fields fields = Fields::reading(stream);
    request->message(fields);
    if (stream.bytesAvailable()) throw Error(NONSENSE, "A request with more than its fields");
    if (!dynamic_cast<TimeSyncRequest*>(request.get()))
        _lastInput = Clock::lasting();  // clients send time syncs by themselves, without input from the player
    onRequest.dispatch(*request);
}

Milliseconds ProxyLink::idleTime() const {
    return Clock::lasting() - _lastInput;
}

void ProxyLink::cutOff(const std::string& why) {
    theLog.warn("A client is cut off: {}", why);
    end();
}

void ProxyLink::end() {
    auto kept = shared_from_this();
    _socket->close();
    _received.clear();
    onEnd.dispatch();
}
