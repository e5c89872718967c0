#pragma once

struct LeaderboardEnum {
    // Scopes.
    static constexpr int UNKNOWN = 0;
    static constexpr int PLAYER_GLOBAL = 1;
    static constexpr int PLAYER_PERSONAL = 2;
    static constexpr int PLAYER_SECTOR = 3;
    static constexpr int PLAYER_ALLIANCE = 4;
    static constexpr int ALLIANCE_GLOBAL = 5;
    static constexpr int ALLIANCE_PERSONAL = 6;

    // Types. UNKNOWN (0) is also a type.
    static constexpr int BASE_RATING = 1;
    static constexpr int EXPERIENCE = 2;
    static constexpr int COMMENDATION_COMBINED = 3;
    static constexpr int WINS = 4;
    static constexpr int KILL_DEATH_RATIO = 5;
    static constexpr int HIGHEST_FLEET_RATING = 6;
    static constexpr int BLUEPRINT_PARTS = 7;
    static constexpr int ALLIANCE_NUM_MEMBERS = 8;
    static constexpr int ALLIANCE_TOTAL_RATING = 9;
    static constexpr int ALLIANCE_AVERAGE_HIGHEST_FLEET_RATING = 10;
    static constexpr int QUALIFIED_WINS = 11;
    static constexpr int BUBBLE_HOUR_GRANTED = 12;
    static constexpr int PVP_EVENT = 13;
    static constexpr int PVP_EVENT_QUARTER = 14;
    static constexpr int CREDITS_TRADE_ROUTE = 15;
    static constexpr int RESOURCE_TRADE_ROUTE = 16;
    static constexpr int RESOURCE_SALVAGED = 17;
    static constexpr int CREDITS_BOUNTY = 18;
    static constexpr int WINS_VS_BASES = 19;
};
