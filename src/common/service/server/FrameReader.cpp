/*
 * Turns one frame at a time into a message object and dispatches it. A subclass finds the frame's
 * end with bodyLength(), passes the body to read(), and calls reset() before a new stream. The
 * inflater keeps its state between frames, so they must be read completely and in order.
 */
#include "service/server/FrameReader.h"

#include "base/Error.h"
#include "base/Log.h"
#include "enum/server/EncodingEnum.h"
#include "service/server/PacketFactory.h"

namespace {

constexpr int BAD_LENGTH = 2011;
constexpr int BAD_PACKING = 2008;
constexpr std::size_t LARGEST_MESSAGE = 32 << 20;

}  // namespace

std::size_t FrameReader::bodyLength(std::span<const std::uint8_t> bytes) {
    if (bytes.size() < LENGTH_BYTES) return 0;
    std::size_t length = 0;
    // The highest byte comes first: 00 00 01 02 gives 258.
    for (std::uint8_t byte : bytes.first(LENGTH_BYTES)) length = length << 8 | byte;
    // The smallest valid length is 8, so a complete field never returns 0.
    if (length < LENGTH_BYTES + HEAD_BYTES || length > LARGEST_MESSAGE)
        throw Error(BAD_LENGTH, "A frame of impossible length: " + std::to_string(length));
    return length - LENGTH_BYTES;
}

void FrameReader::reset() {
    _inflater.reset();
    _unpacked = 0;
}

void FrameReader::read(std::span<const std::uint8_t> body) {
    // The head's bytes are signed: 0xFF becomes -1.
    auto head = [&](std::size_t index) { return int(std::int8_t(body[index])); };
    int protocol = head(0);
    int sender = head(1);
    int id = head(2);
    int encoding = head(3);
    std::span<const std::uint8_t> payload = body.subspan(HEAD_BYTES);

    _buffer.clear();
    // inflate ignored frames, too: all frames share one compressed stream
    if (encoding == EncodingEnum::BINARYZLIBCOMPRESSED) {
        if (!_inflater.add(payload, _buffer.bytes, LARGEST_MESSAGE))
            throw Error(BAD_PACKING, "Failed to uncompress network message");
        // Inflated content is decoded like an uncompressed binary message.
        encoding = EncodingEnum::BINARY;
    } else {
        _buffer.bytes.assign(payload.begin(), payload.end());
    }
    // Counted before the filter, so ignored frames add to the total, too.
    _unpacked += _buffer.bytes.size();

    if (protocolListener != -1 && protocolListener != protocol && !PacketFactory::isImportant(protocol, id)) return;
    if (auto response = PacketFactory::getResponse(_buffer, protocol, id, encoding))
        return onResponse.dispatch(response);
    std::string unknown = "Unknown Message Received " + std::to_string(protocol) + ", " + std::to_string(sender) +
                          ", " + std::to_string(id);
    Logger(_name).error("{}", unknown);
    onUnknownMessage.dispatch(unknown);
}
