/*
 * Unpacks a deflate stream chunk by chunk with one zlib state, which lives as long as the object
 * and remembers the earlier output that later chunks refer to. add() feeds it the chunk and then
 * the end of the flush.
 */
#include "base/InflateStream.h"

#include <zlib.h>

#include <algorithm>

struct InflateStream::State : z_stream {};

InflateStream::InflateStream() : _state(std::make_unique<State>()) {
    inflateInit2(_state.get(), -MAX_WBITS);
}

InflateStream::~InflateStream() {
    inflateEnd(_state.get());
}

void InflateStream::reset() {
    inflateReset(_state.get());
}

bool InflateStream::add(std::span<const std::uint8_t> chunk, std::vector<std::uint8_t>& bytes, std::size_t most) {
    constexpr std::uint8_t END_OF_FLUSH[] = {0, 0, 0xFF, 0xFF};
    constexpr std::size_t LEAST_ROOM = 4096;
    constexpr std::size_t USUAL_RATIO = 4;
    std::size_t length = bytes.size();
    for (std::span<const std::uint8_t> input : {chunk, std::span<const std::uint8_t>(END_OF_FLUSH)}) {
        _state->next_in = const_cast<Bytef*>(input.data());
        _state->avail_in = unsigned(input.size());
        do {
            // resize() fills the new bytes with zeros, which costs time: add only about as many as will be needed.
            if (bytes.size() - length < LEAST_ROOM / 4)
                bytes.resize(length + std::max(LEAST_ROOM, USUAL_RATIO * _state->avail_in));
            _state->next_out = bytes.data() + length;
            _state->avail_out = unsigned(bytes.size() - length);
            int result = inflate(_state.get(), Z_SYNC_FLUSH);
            length = bytes.size() - _state->avail_out;
            // Z_BUF_ERROR only means that there was nothing left to do, as when the last call had
            // exactly filled the room.
            if (length > most || (result != Z_OK && result != Z_BUF_ERROR)) return false;
        } while (_state->avail_in > 0 || _state->avail_out == 0);
    }
    bytes.resize(length);
    return true;
}
