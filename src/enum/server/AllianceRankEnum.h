#pragma once

// A member's rank in an alliance. Higher numbers may do more.
struct AllianceRankEnum {
    static constexpr int UNAFFILIATED = 0;
    static constexpr int RECRUIT = 50;
    static constexpr int MEMBER = 100;
    static constexpr int OFFICER = 200;
    static constexpr int LEADER = 300;
};
