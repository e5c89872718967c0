/*
 * Supplies the numbers that identify outgoing messages, each meaningful only together with a
 * protocol from ProtocolEnum. The groups restart at 1, so 1 is a time sync for the proxy, a view
 * location for the sector and a new ship for the starbase. As all of them are plain int constants,
 * the compiler accepts an id of the wrong group, so protocol and id have to be chosen together
 * wherever a message is built.
 */
#pragma once

// Ids of outgoing messages, grouped by protocol.
struct RequestEnum {
    // The proxy's ids run from 1 to 7, although the protocol itself, PROXY_CLIENT, has the number
    // 0.
    static constexpr int PROXY_TIME_SYNC = 1;
    static constexpr int PROXY_CONNECT_TO_BATTLE = 2;
    static constexpr int PROXY_CONNECT_TO_SECTOR = 3;
    static constexpr int PROXY_LOGIN = 4;
    static constexpr int PROXY_REPORT_CRASH = 5;
    static constexpr int PROXY_REPORT_LOGIN_DATA = 6;
    static constexpr int PROXY_TUTORIAL_STEP_COMPLETED = 7;

    // The values jump from 2 to 5, so an id can't be worked out from a constant's place in the
    // list.
    static constexpr int SECTOR_SET_VIEW_LOCATION = 1;
    static constexpr int SECTOR_ISSUE_ORDER = 2;
    static constexpr int SECTOR_REQUEST_BASELINE = 5;

    // Moving and attacking have an id each in a battle, whereas the sector group has the single
    // SECTOR_ISSUE_ORDER.
    static constexpr int BATTLE_MOVE_ORDER = 1;
    static constexpr int BATTLE_ATTACK_ORDER = 2;
    static constexpr int BATTLE_TOGGLE_MODULE_ORDER = 3;
    static constexpr int BATTLE_PAUSE = 4;
    static constexpr int BATTLE_RETREAT = 5;

    // This group runs to 54 and leaves out 8, 31 and 48. Keep the values as written: closing the
    // first gap would turn STARBASE_SET_CLIENT_SETTINGS from 9 into 8 and shift every later id as
    // well.
    static constexpr int STARBASE_BUILD_SHIP = 1;
    static constexpr int STARBASE_UPDATE_FLEET = 2;
    static constexpr int STARBASE_LAUNCH_FLEET = 3;
    static constexpr int STARBASE_RECALL_FLEET = 4;
    static constexpr int STARBASE_REPAIR_FLEET = 5;
    static constexpr int STARBASE_RENAME_FLEET = 6;
    static constexpr int STARBASE_BUILD_NEW_BUILDING = 7;
    static constexpr int STARBASE_SET_CLIENT_SETTINGS = 9;
    static constexpr int STARBASE_UPGRADE_BUILDING = 10;
    static constexpr int STARBASE_RECYCLE_BUILDING = 11;
    static constexpr int STARBASE_REFIT_BUILDING = 12;
    static constexpr int STARBASE_REPAIR_BASE = 13;
    static constexpr int STARBASE_SPEED_UP_TRANSACTION = 14;
    static constexpr int STARBASE_CANCEL_TRANSACTION = 15;
    static constexpr int STARBASE_MOVE_BUILDING = 16;
    static constexpr int STARBASE_RESEARCH = 17;
    static constexpr int STARBASE_BUY_RESOURCE = 18;
    static constexpr int STARBASE_BUY_STORE_ITEM = 19;
    static constexpr int STARBASE_RECYCLE_SHIP = 20;
    static constexpr int STARBASE_REFIT_SHIP = 21;
    static constexpr int STARBASE_NEGOTIATE_CONTRACT = 22;
    static constexpr int STARBASE_BRIBE_CONTRACT = 23;
    static constexpr int STARBASE_CANCEL_CONTRACT = 24;
    static constexpr int STARBASE_EXTEND_CONTRACT = 25;
    static constexpr int STARBASE_RESECURE_CONTRACT = 26;
    static constexpr int STARBASE_MISSION_STEP = 27;
    static constexpr int STARBASE_MISSION_ACCEPT = 28;
    static constexpr int STARBASE_MISSION_ACCEPT_REWARDS = 29;
    static constexpr int STARBASE_BUYOUT_BLUEPRINT = 30;
    static constexpr int STARBASE_BATTLELOG_LIST = 32;
    static constexpr int STARBASE_BATTLELOG_DETAILS = 33;
    static constexpr int STARBASE_BOOKMARK_SAVE = 34;
    static constexpr int STARBASE_BOOKMARK_DELETE = 35;
    static constexpr int STARBASE_BOOKMARK_UPDATE = 36;
    static constexpr int STARBASE_MARK_MOTD_READ_MESSAGE = 37;
    static constexpr int STARBASE_CLAIM_DAILY_MESSAGE = 38;
    static constexpr int STARBASE_SKIP_TRAINING_MESSAGE = 39;
    static constexpr int STARBASE_REROLL_BLUEPRINT_CHANCE_MESSAGE = 40;
    static constexpr int STARBASE_REROLL_BLUEPRINT_RECEIVED_MESSAGE = 41;
    static constexpr int STARBASE_RENAME_PLAYER = 42;
    static constexpr int STARBASE_MOVE_STARBASE = 43;
    static constexpr int STARBASE_REQUEST_ACHIEVEMENTS = 44;
    static constexpr int STARBASE_CLAIM_ACHIEVEMENT_REWARD = 45;
    static constexpr int STARBASE_GET_PAYWALL_PAYOUTS = 46;
    static constexpr int STARBASE_VERIFY_PAYMENT = 47;
    // Not interchangeable with STARBASE_BUY_STORE_ITEM, which is 19: the two purchases also have
    // different transaction types in TransactionEvent.
    static constexpr int STARBASE_BUY_OTHER_STORE_ITEM = 49;
    static constexpr int STARBASE_INSTANCED_MISSION_START = 50;
    static constexpr int STARBASE_MOVE_STARBASE_TO_TRANSGATE = 51;
    static constexpr int STARBASE_COMPLETE_BLUEPRINT_RESEARCH = 52;
    static constexpr int STARBASE_REQUEST_ALL_SCORES = 53;
    static constexpr int STARBASE_MINT_NFT = 54;

    // Mail to an alliance has its own id, 5, apart from the 2 of MAIL_SEND_MAIL.
    static constexpr int MAIL_REQUEST_INBOX = 1;
    static constexpr int MAIL_SEND_MAIL = 2;
    static constexpr int MAIL_DELETE_MAIL = 3;
    static constexpr int MAIL_READ_MAIL = 4;
    static constexpr int MAIL_SEND_ALLIANCE_MAIL = 5;

    // These ids are unrelated to the result codes in AllianceResponseEnum:
    // ALLIANCE_CREATE_ALLIANCE is 3, while the code ALLIANCE_CREATED is 1.
    static constexpr int ALLIANCE_REQUEST_BASELINE = 1;
    static constexpr int ALLIANCE_REQUEST_ROSTER = 2;
    static constexpr int ALLIANCE_CREATE_ALLIANCE = 3;
    static constexpr int ALLIANCE_SET_MOTD = 4;
    static constexpr int ALLIANCE_SET_DESCRIPTION = 5;
    static constexpr int ALLIANCE_SET_PUBLIC = 6;
    static constexpr int ALLIANCE_PROMOTE = 7;
    static constexpr int ALLIANCE_DEMOTE = 8;
    static constexpr int ALLIANCE_KICK = 9;
    static constexpr int ALLIANCE_LEAVE_ALLIANCE = 10;
    static constexpr int ALLIANCE_JOIN_ALLIANCE = 11;
    static constexpr int ALLIANCE_SEND_INVITE = 12;
    static constexpr int ALLIANCE_IGNORE_INVITES = 13;
    static constexpr int ALLIANCE_REQUEST_PUBLICS = 14;

    // Don't mix these up with the values of ChatChannelEnum, where 1 is SYSTEM.
    static constexpr int CHAT_SEND_CHAT = 1;
    static constexpr int CHAT_IGNORE_CHAT = 2;
    static constexpr int CHAT_REPORT_CHAT = 3;
    static constexpr int CHAT_CHANGE_ROOM = 4;

    // Both ids happen to equal those of LEADERBOARD and PLAYER_PROFILE in ResponseEnum. Don't rely
    // on such a match elsewhere, as the starbase group has none for its battle logs.
    static constexpr int LEADERBOARD_REQUEST_LEADERBOARD = 1;
    static constexpr int LEADERBOARD_REQUEST_PLAYER_PROFILE = 2;

    static constexpr int UNIVERSE_CHARACTER_CREATION_REQUEST = 1;
};
