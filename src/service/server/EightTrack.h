#pragma once
#include <string>

#include "service/server/FrameReader.h"

// Plays the recording of a battle: all its messages at once, each viewing from the start. The simulation clock gives
// them their time.
class EightTrack : public FrameReader {
public:
    EightTrack() : FrameReader("EightTrack") {}

    void init(std::shared_ptr<const std::string> recording);  // unpacked
    bool onReceive();                                         // false: it holds no whole message
    void destroy() override;

private:
    std::shared_ptr<const std::string> _recording;
};
