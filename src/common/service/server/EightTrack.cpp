/*
 * Feeds an uncompressed recording to FrameReader frame by frame. Each onReceive() starts at the
 * first byte but doesn't reset the inflater, so init() has to precede each pass.
 */
#include "service/server/EightTrack.h"

#include "base/Error.h"

void EightTrack::init(std::shared_ptr<const std::string> recording) {
    _recording = std::move(recording);
    reset();
}

bool EightTrack::onReceive() {
    constexpr int TOO_LARGE = 2009;
    constexpr std::size_t LARGEST_RECORDING = std::size_t(1) << 30;
    // A listener may release the last other reference to this object during read().
    auto kept = shared_from_this();
    std::size_t position = 0;
    while (auto recording = _recording) {  // a listener may stop the recording
        std::span<const std::uint8_t> left(reinterpret_cast<const std::uint8_t*>(recording->data()), recording->size());
        left = left.subspan(position);
        std::size_t length = bodyLength(left);
        // A length field of 20 gives a body of 16 and needs 20 bytes here.
        if (!length || left.size() < LENGTH_BYTES + length)
            return position > 0;  // the recording ends here, perhaps within a frame
        read(left.subspan(LENGTH_BYTES, length));
        position += LENGTH_BYTES + length;
        // Limits the sum over all frames, which the limit for a single message doesn't bound.
        if (_unpacked > LARGEST_RECORDING) throw Error(TOO_LARGE, "A recording that does not end");
    }
    return true;
}

void EightTrack::destroy() {
    _recording = nullptr;
    onResponse.removeAll();
    onUnknownMessage.removeAll();
}
