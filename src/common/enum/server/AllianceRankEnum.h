#pragma once

// A member's rank in an alliance. Members with higher ranks have more rights.
struct AllianceRankEnum {
    static constexpr int UNAFFILIATED = 0;
    static constexpr int RECRUIT = 50;
    static constexpr int MEMBER = 100;
    static constexpr int OFFICER = 200;
    static constexpr int LEADER = 300;
};
