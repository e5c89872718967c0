#pragma once

struct ChatChannelEnum {
    static constexpr int UNKNOWN = 0;
    static constexpr int SYSTEM = 1;
    static constexpr int WHISPER = 2;
    static constexpr int SECTOR = 3;
    static constexpr int ALLIANCE = 4;
    static constexpr int GROUP = 5;
    static constexpr int BROADCAST = 6;
    static constexpr int EVENT = 7;
    static constexpr int GLOBAL = 8;
    static constexpr int FACTION = 9;
    static constexpr int MEMBERS = 10;
};
