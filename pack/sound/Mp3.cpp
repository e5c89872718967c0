/*
 * Encodes stereo samples with LAME in one pass and returns the MP3 as a string. For a loop it
 * first pads each channel with samples from its other end, so that the encoder crosses the seam
 * with real sound, and then has the first frame tell players to skip that padding. The first frame
 * can only be filled in at the end, when the encoder knows its totals. Failures of the encoder are
 * thrown.
 */
#include "pack/sound/Mp3.h"

#include <lame/lame.h>

#include <cstdint>
#include <memory>
#include <stdexcept>

namespace sound {

namespace {

constexpr int OVERLAP = 1152;  // one frame

// A bitwise CRC with the polynomial 0xA001, starting from 0. The bytes go through uint8_t because
// a negative char would also change the upper half of the sum.
std::uint16_t check(const std::string& bytes, std::size_t count) {
    std::uint16_t sum = 0;
    for (std::size_t i = 0; i < count; ++i) {
        sum = std::uint16_t(sum ^ std::uint8_t(bytes[i]));
        for (int bit = 0; bit < 8; ++bit) sum = std::uint16_t(sum & 1 ? sum >> 1 ^ 0xA001 : sum >> 1);
    }
    return sum;
}

// Adds to the first frame's count of samples that players skip at either end.
void skipMore(std::string& frame, int samples) {
    std::size_t tag = frame.find("Info");
    if (tag == std::string::npos) tag = frame.find("Xing");
    if (tag == std::string::npos) throw std::runtime_error("MP3 without its first frame");
    constexpr std::size_t SKIP = 141;
    constexpr std::size_t SUM = 154;
    auto byte = [&](std::size_t i) -> std::uint32_t { return std::uint8_t(frame.at(tag + i)); };
    // Three bytes hold two counts of 12 bits, front and back. Counts of 576 and 1000 become 1728
    // and 2152, stored as 6C 08 68. A count above 4095 would spill out of its 12 bits.
    std::uint32_t both = byte(SKIP) << 16 | byte(SKIP + 1) << 8 | byte(SKIP + 2);
    std::uint32_t before = (both >> 12) + std::uint32_t(samples);
    std::uint32_t after = (both & 0xFFF) + std::uint32_t(samples);
    if (before > 0xFFF || after > 0xFFF) throw std::runtime_error("MP3 with too much to skip");
    both = before << 12 | after;
    for (int i = 0; i < 3; ++i) frame[tag + SKIP + i] = char(both >> (16 - 8 * i));
    // The checksum covers the bytes before its own place, so it has to be taken after the counts
    // have changed.
    std::uint16_t sum = check(frame, tag + SUM);
    frame[tag + SUM] = char(sum >> 8);
    frame[tag + SUM + 1] = char(sum);
}

}  // namespace

std::string mp3(const Stereo& sound, int channels, Ending ending) {
    Stereo whole = sound;
    if (ending == Ending::GOES_ROUND) {
        for (Signal* channel : {&whole.left, &whole.right}) {
            // Both ends are copied before the first insertion moves the samples. A channel must
            // have at least OVERLAP samples.
            Signal before(channel->end() - OVERLAP, channel->end());
            Signal after(channel->begin(), channel->begin() + OVERLAP);
            channel->insert(channel->begin(), before.begin(), before.end());
            channel->insert(channel->end(), after.begin(), after.end());
        }
    }
    std::unique_ptr<lame_global_flags, int (*)(lame_global_flags*)> lame(lame_init(), lame_close);
    lame_set_in_samplerate(lame.get(), RATE);
    lame_set_out_samplerate(lame.get(), RATE);
    lame_set_num_channels(lame.get(), 2);
    lame_set_mode(lame.get(), channels == 1 ? MONO : JOINT_STEREO);
    lame_set_VBR(lame.get(), vbr_default);
    lame_set_VBR_quality(lame.get(), 5);
    if (lame_init_params(lame.get()) < 0) throw std::runtime_error("The MP3 encoder does not start");

    std::string bytes(whole.size() * 5 / 4 + 20000, '\0');
    auto* to = reinterpret_cast<unsigned char*>(bytes.data());
    int room = int(bytes.size());
    int written =
        lame_encode_buffer_ieee_float(lame.get(), whole.left.data(), whole.right.data(), int(whole.size()), to, room);
    if (written < 0) throw std::runtime_error("The MP3 encoder failed");
    int rest = lame_encode_flush(lame.get(), to + written, room - written);
    if (rest < 0) throw std::runtime_error("The MP3 encoder failed at the end");
    bytes.resize(std::size_t(written + rest));

    std::string first(lame_get_lametag_frame(lame.get(), nullptr, 0), '\0');
    lame_get_lametag_frame(lame.get(), reinterpret_cast<unsigned char*>(first.data()), first.size());
    if (ending == Ending::GOES_ROUND) skipMore(first, OVERLAP);
    return bytes.replace(0, first.size(), first);
}

}  // namespace sound
