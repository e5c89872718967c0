#include "server/battle/Recording.h"

#include <zlib.h>

#include "base/Fields.h"
#include "enum/server/EncodingEnum.h"
#include "server/ProxyLink.h"
#include "service/server/incoming/BattleResponses.h"

class Recording::Packer {
public:
    explicit Packer(std::string& out) : _out(out) { deflateInit(&_stream, Z_BEST_SPEED); }
    ~Packer() { deflateEnd(&_stream); }

    void pack(std::vector<std::uint8_t>& bytes, int flush) {
        std::uint8_t room[16384];
        _stream.next_in = bytes.data();
        _stream.avail_in = unsigned(bytes.size());
        do {
            _stream.next_out = room;
            _stream.avail_out = sizeof room;
            deflate(&_stream, flush);
            _out.append(reinterpret_cast<const char*>(room), sizeof room - _stream.avail_out);
        } while (_stream.avail_out == 0);
    }

private:
    std::string& _out;
    z_stream _stream{};
};

Recording::Recording() : _packer(std::make_unique<Packer>(_bytes)) {}

Recording::~Recording() = default;

void Recording::add(IResponse& message) {
    BinaryInputStream stream;
    Fields out = Fields::writing(stream);
    message.fields(out);
    write(message, EncodingEnum::BINARY, stream.bytes);
}

void Recording::write(const IResponse& message, int encoding, const std::vector<std::uint8_t>& payload) {
    BinaryInputStream frame;
    writeFrame(frame, message, encoding, payload);
    _packer->pack(frame.bytes, Z_NO_FLUSH);
}

// In a live battle clients apply all waiting ticks at once when the last message comes. In a recording that message is
// written as JSON, with the tick and the time step of the end, so that the battle is played until then.
void Recording::finish(const std::vector<std::string>& victors, int tick, int timeStep) {
    Value::Map winners;
    for (const std::string& victor : victors) winners.emplace_back(victor, true);
    const std::string json =
        Value(Value::Map{{"victors", winners}, {"battleEndTick", tick}, {"tickTimeMillis", timeStep}}).json();
    write(BattleHasEndedResponse(), EncodingEnum::JSON, {json.begin(), json.end()});
    std::vector<std::uint8_t> nothing;
    _packer->pack(nothing, Z_FINISH);
    _packer = nullptr;
}
