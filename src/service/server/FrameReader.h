#pragma once
#include <span>

#include "base/BinaryInputStream.h"
#include "base/Signal.h"
#include "platform/InflateStream.h"

class IResponse;

// Makes messages of the server's frames, whether they come from the connection or from a recording. A frame is its
// length in four bytes, itself included; protocol, sender, message id and encoding, a byte each; and the message.
class FrameReader : public Object {
public:
    int protocolListener = -1;  // the protocol whose messages pass; important ones always do, and with -1 all

    Signal<const std::shared_ptr<IResponse>&> onResponse;
    Signal<const std::string&> onUnknownMessage;  // the text for a crash report

protected:
    static constexpr std::size_t LENGTH_BYTES = 4;
    static constexpr std::size_t HEAD_BYTES = 4;

    explicit FrameReader(const char* name) : _name(name) {}

    // Of the next frame, without its length field: 0 as long as that has not come whole. Throws when no frame has such
    // a length.
    static std::size_t bodyLength(std::span<const std::uint8_t> bytes);
    void read(std::span<const std::uint8_t> body);
    void reset();  // the server begins a new stream

    std::size_t _unpacked = 0;  // bytes since then

private:
    const char* _name;
    BinaryInputStream _buffer;
    InflateStream _inflater;
};
