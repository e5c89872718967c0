/*
 * Numbers the chat channels from 1, leaving 0 for unknown.
 */
#pragma once

enum class ChatChannelEnum : int {
    UNKNOWN = 0,
    SYSTEM = 1,
    WHISPER = 2,
    SECTOR = 3,
    ALLIANCE = 4,
    GROUP = 5,
    BROADCAST = 6,
    EVENT = 7,
    GLOBAL = 8,
    FACTION = 9,
    MEMBERS = 10,
};
