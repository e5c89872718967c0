#pragma once

// A member's rank in an alliance. Members with higher ranks have more rights.
enum class AllianceRankEnum : int {
    UNAFFILIATED = 0,
    RECRUIT = 50,
    MEMBER = 100,
    OFFICER = 200,
    LEADER = 300,
};
