/*
 * Numbers the scopes and types of leaderboards. Both enums are unscoped, so their values convert
 * to int without a cast and their names share the struct: a name used in one can't be used in the
 * other.
 */
#pragma once

struct LeaderboardEnum {
    enum Scope : int {
        UNKNOWN = 0,
        PLAYER_GLOBAL = 1,
        PLAYER_PERSONAL = 2,
        PLAYER_SECTOR = 3,
        PLAYER_ALLIANCE = 4,
        ALLIANCE_GLOBAL = 5,
        ALLIANCE_PERSONAL = 6,
    };

    // 0 is unknown, too.
    enum Type : int {
        BASE_RATING = 1,
        EXPERIENCE = 2,
        COMMENDATION_COMBINED = 3,
        WINS = 4,
        KILL_DEATH_RATIO = 5,
        HIGHEST_FLEET_RATING = 6,
        BLUEPRINT_PARTS = 7,
        ALLIANCE_NUM_MEMBERS = 8,
        ALLIANCE_TOTAL_RATING = 9,
        ALLIANCE_AVERAGE_HIGHEST_FLEET_RATING = 10,
        QUALIFIED_WINS = 11,
        BUBBLE_HOUR_GRANTED = 12,
        PVP_EVENT = 13,
        PVP_EVENT_QUARTER = 14,
        CREDITS_TRADE_ROUTE = 15,
        RESOURCE_TRADE_ROUTE = 16,
        RESOURCE_SALVAGED = 17,
        CREDITS_BOUNTY = 18,
        WINS_VS_BASES = 19,
        // Follows from the last type, 19 + 1 = 20, so an array of this size can be indexed by
        // type. New types go above it.
        TYPES  // their number, with 0
    };
};
