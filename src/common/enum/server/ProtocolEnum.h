#pragma once

// The protocols that share one connection. Each protocol numbers its requests and its responses from 1.
struct ProtocolEnum {
    static constexpr int PROXY_CLIENT = 0;
    static constexpr int SECTOR_CLIENT = 1;
    static constexpr int BATTLE_CLIENT = 2;
    static constexpr int STARBASE_CLIENT = 3;
    static constexpr int MAIL_CLIENT = 4;
    static constexpr int ALLIANCE_CLIENT = 5;
    static constexpr int CHAT_CLIENT = 6;
    static constexpr int LEADERBOARD_CLIENT = 7;
    static constexpr int UNIVERSE_CLIENT = 8;
};
