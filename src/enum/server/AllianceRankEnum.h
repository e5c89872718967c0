#pragma once

// Ranks compare by value.
struct AllianceRankEnum {
    static constexpr int UNAFFILIATED = 0;
    static constexpr int RECRUIT = 50;
    static constexpr int MEMBER = 100;
    static constexpr int OFFICER = 200;
    static constexpr int LEADER = 300;
};
