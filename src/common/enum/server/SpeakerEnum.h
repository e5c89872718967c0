#pragma once

// Who sends a message.
struct SpeakerEnum {
    static constexpr int SECTOR_SPEAKER = 1;
    static constexpr int CLIENT_SPEAKER = 2;
};
