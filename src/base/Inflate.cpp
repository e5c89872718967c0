/*
 * Unpacks a buffer that is wholly in memory, letting the result grow piece by piece until zlib
 * reports the end of the stream. Both public functions share one loop and differ only in the
 * window bits.
 */
#include "base/Inflate.h"

#include <zlib.h>

#include "base/Error.h"

namespace {

constexpr int DAMAGED = 1101;
constexpr int TOO_LARGE = 1102;
constexpr std::size_t PIECE = 256 * 1024;

std::string unpack(std::string_view packed, std::size_t most, int windowBits) {
    z_stream stream{};
    inflateInit2(&stream, windowBits);
    struct End {
        z_stream& stream;
        ~End() { inflateEnd(&stream); }
    } end{stream};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = unsigned(packed.size());
    std::string out;
    int result = Z_OK;
    while (result == Z_OK) {
        std::size_t size = out.size();
        out.resize(size + PIECE);
        stream.next_out = reinterpret_cast<Bytef*>(out.data() + size);
        stream.avail_out = unsigned(PIECE);
        // When the input runs out before the stream's end mark, inflate() can't go on and returns
        // Z_BUF_ERROR. That ends the loop, too, so a buffer cut short counts as damaged.
        result = inflate(&stream, Z_NO_FLUSH);
        out.resize(size + (PIECE - stream.avail_out));
        if (out.size() > most) throw Error(TOO_LARGE, "A packed file is larger than any that the game has.");
    }
    if (result != Z_STREAM_END) throw Error(DAMAGED, "A packed file is damaged.");
    return out;
}

}  // namespace

std::string inflateRaw(std::string_view packed, std::size_t most) {
    // Negative window bits tell zlib to expect neither header nor checksum.
    return unpack(packed, most, -MAX_WBITS);
}

std::string inflateZlib(std::string_view packed, std::size_t most) {
    return unpack(packed, most, MAX_WBITS);
}
