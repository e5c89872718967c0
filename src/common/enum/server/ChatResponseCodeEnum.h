/*
 * Numbers the outcomes of chat requests; only OK reports plain success.
 */
#pragma once

enum class ChatResponseCodeEnum : int {
    UNKNOWN = 0,
    OK = 1,
    ROOM_JOINED = 2,
    ROOM_LEFT = 3,
    NO_SUCH_PLAYER = 4,
    NO_SUCH_CHAT_ROOM = 5,
    YOU_ARE_MUTED = 6,
    SPAM_DELAY = 7,
};
