#pragma once

struct ChatResponseCodeEnum {
    static constexpr int UNKNOWN = 0;
    static constexpr int OK = 1;
    static constexpr int ROOM_JOINED = 2;
    static constexpr int ROOM_LEFT = 3;
    static constexpr int NO_SUCH_PLAYER = 4;
    static constexpr int NO_SUCH_CHAT_ROOM = 5;
    static constexpr int YOU_ARE_MUTED = 6;
    static constexpr int SPAM_DELAY = 7;
};
