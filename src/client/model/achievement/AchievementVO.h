#pragma once
#include <string>

// One step of an achievement.
struct AchievementVO {
    std::string key;
    std::string achievementPrototype;
    bool claimedFlag = false;

    // The name without its last two characters: "Victor" for the steps "Victor_1", "Victor_2" and so on.
    std::string category() const {
        constexpr std::size_t STEP = 2;
        std::size_t length = achievementPrototype.size();
        return achievementPrototype.substr(0, length < STEP ? 0 : length - STEP);
    }
};
