#pragma once
#include <string>

#include "service/server/FrameReader.h"

// Decodes a recorded battle. onReceive() dispatches all messages at once, from the first; SimulationClock then applies
// them tick by tick.
class EightTrack : public FrameReader {
public:
    EightTrack() : FrameReader("EightTrack") {}

    void init(std::shared_ptr<const std::string> recording);  // the recording must be uncompressed
    bool onReceive();                                         // false if the recording contains no complete message
    void destroy() override;

private:
    std::shared_ptr<const std::string> _recording;
};
