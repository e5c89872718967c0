/*
 * Supplies the numbers by which incoming messages are told apart once their protocol is known.
 * They are counted separately from RequestEnum, so a request and the response of the same name can
 * differ: STARBASE_BATTLELOG_LIST is 32 when sent and 8 when received. Look up a received id here
 * only, and within the group of its protocol, since 1 occurs in every group.
 */
#pragma once

// Ids of incoming messages, grouped by protocol.
struct ResponseEnum {
    static constexpr int PROXY_TIME_SYNC = 1;
    static constexpr int PROXY_BATTLE_DISCONNECTED = 2;
    static constexpr int PROXY_SECTOR_DISCONNECTED = 3;
    static constexpr int PROXY_STARBASE_DISCONNECTED = 4;

    // The always visible entities have a baseline and an update of their own, 3 and 4, beside the
    // ordinary 1 and 2. The number 5 is left out.
    static constexpr int SECTOR_BASELINE = 1;
    static constexpr int SECTOR_UPDATE = 2;
    static constexpr int SECTOR_ALWAYS_VISIBLE_BASELINE = 3;
    static constexpr int SECTOR_ALWAYS_VISIBLE_UPDATE = 4;
    static constexpr int SECTOR_FLEET_TRAVEL_ALERT = 6;

    static constexpr int BATTLE_BASELINE = 1;
    static constexpr int BATTLE_UPDATE = 2;
    static constexpr int BATTLE_DEBUG_LINES = 3;
    static constexpr int BATTLE_OBJECT_UPDATE = 4;
    static constexpr int BATTLE_START_TIME = 5;
    static constexpr int BATTLE_HAS_BEGUN = 6;
    static constexpr int BATTLE_HAS_ENDED = 7;

    // The group leaves out 3 and otherwise runs to 25, so keep the explicit values when adding or
    // sorting constants.
    static constexpr int STARBASE_BASELINE = 1;
    static constexpr int STARBASE_TRANSACTION_RESPONSE = 2;
    static constexpr int STARBASE_BATTLE_ALERT = 4;
    static constexpr int STARBASE_MISSION_COMPLETE = 5;
    static constexpr int STARBASE_FLEET_DOCKED = 6;
    static constexpr int STARBASE_BOUNTY_REWARD = 7;
    static constexpr int STARBASE_BATTLELOG_LIST = 8;
    static constexpr int STARBASE_BATTLELOG_DETAILS = 9;
    static constexpr int STARBASE_OFFER_REDEEMED = 10;
    static constexpr int STARBASE_MOTD_LIST = 11;
    static constexpr int STARBASE_DAILY = 12;
    static constexpr int STARBASE_DAILY_REWARD = 13;
    static constexpr int STARBASE_AVAILABLE_REROLL = 14;
    static constexpr int STARBASE_REROLL_CHANCE_RESULT = 15;
    static constexpr int STARBASE_REROLL_RECEIVED_RESULT = 16;
    static constexpr int STARBASE_MOVE_STARBASE_RESPONSE = 17;
    static constexpr int STARBASE_ACHIEVEMENTS_RESPONSE = 18;
    static constexpr int STARBASE_GET_PAYWALL_PAYOUTS_RESPONSE = 19;
    static constexpr int STARBASE_UNAVAILABLE_REROLL = 20;
    // The crew member messages 21 to 23 have ids apart from the other reroll messages, 14 to 16
    // and 20.
    static constexpr int STARBASE_AVAILABLE_CREWMEMBER_REROLL = 21;
    static constexpr int STARBASE_UNAVAILABLE_CREWMEMBER_REROLL = 22;
    static constexpr int STARBASE_REROLL_CREWMEMBER_RECEIVED_RESULT = 23;
    static constexpr int STARBASE_INSTANCED_MISSION_ALERT = 24;
    static constexpr int STARBASE_ALL_SCORES_RESPONSE = 25;

    static constexpr int MAIL_UNREAD = 1;
    static constexpr int MAIL_INBOX = 2;
    static constexpr int MAIL_DETAIL = 3;

    static constexpr int ALLIANCE_BASELINE = 1;
    static constexpr int ALLIANCE_ROSTER = 2;
    // Unlike its neighbours, this name doesn't begin with its protocol, but its value still
    // belongs to the alliance group.
    static constexpr int GENERIC_ALLIANCE_RESPONSE = 3;
    static constexpr int PUBLIC_ALLIANCES_RESPONSE = 4;
    static constexpr int ALLIANCE_INVITE = 5;

    static constexpr int CHAT_BASELINE = 1;
    static constexpr int CHAT_RESPONSE = 2;
    static constexpr int CHAT_EVENT = 3;

    static constexpr int LEADERBOARD = 1;
    static constexpr int PLAYER_PROFILE = 2;
    static constexpr int WARFRONT_UPDATE = 3;

    // Equals UNIVERSE_CHARACTER_CREATION_REQUEST, also 1; only the direction of the message tells
    // them apart.
    static constexpr int UNIVERSE_NEED_CHARACTER_CREATE = 1;
    static constexpr int UNIVERSE_SECTOR_LIST = 2;
};
