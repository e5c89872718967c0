#pragma once
#include <span>

#include "base/BinaryInputStream.h"
#include "base/InflateStream.h"
#include "base/Signal.h"

class IResponse;

// Decodes the server's frames into messages, from the connection or a recording. A frame consists of its length in four
// bytes (which count, too), one byte each for protocol, sender, message id and encoding, and the message.
class FrameReader : public Object {
public:
    int protocolListener = -1;  // protocol whose messages are decoded, besides important messages; -1: all

    Signal<const std::shared_ptr<IResponse>&> onResponse;
    Signal<const std::string&> onUnknownMessage;  // the text is meant for a crash report

protected:
    static constexpr std::size_t LENGTH_BYTES = 4;
    static constexpr std::size_t HEAD_BYTES = 4;

    explicit FrameReader(const char* name) : _name(name) {}

    // The length of the next frame without its length field; 0 if that field isn't complete yet. Throws for an
    // impossible length.
    static std::size_t bodyLength(std::span<const std::uint8_t> bytes);
    void read(std::span<const std::uint8_t> body);
    void reset();  // prepares for a new stream

    std::size_t _unpacked = 0;  // bytes of content since the last reset, after inflating

private:
    const char* _name;
    BinaryInputStream _buffer;
    InflateStream _inflater;
};
