/*
 * Gives the int codes that tell how an alliance request ended or how a player's membership
 * changed.
 */
#pragma once

// Result codes of alliance requests. The server never sends INVITED: the client uses it itself.
struct AllianceResponseEnum {
    static constexpr int ALLIANCE_CREATED = 1;
    static constexpr int ALLIANCE_CREATION_FAILED_NAMEINUSE = 2;
    static constexpr int ALLIANCE_CREATION_FAILED_BADNAME = 3;
    static constexpr int ALLIANCE_CREATION_FAILED_UNKNOWN = 4;
    static constexpr int SET_SUCCESS = 5;
    static constexpr int SET_FAILED_TOOLONG = 6;
    static constexpr int SET_FAILED_LACKINGRANK = 7;
    static constexpr int SET_FAILED_UNKNOWN = 8;
    static constexpr int INVITE_FAILED_IGNORED = 9;
    static constexpr int INVITE_FAILED_OFFLINE = 10;
    static constexpr int INVITE_FAILED_INALLIANCE = 11;
    static constexpr int JOIN_FAILED_TOOMANYPLAYERS = 12;
    static constexpr int JOIN_FAILED_NOALLIANCE = 13;
    static constexpr int KICKED = 14;
    static constexpr int LEFT = 15;
    static constexpr int JOINED = 16;
    static constexpr int YOUGOTDEMOTED = 17;
    // Kept well above the unbroken run from 1 to 17, so the next code that the server gains, 18,
    // can't collide with this one of the client's own.
    static constexpr int INVITED = 100;
};
