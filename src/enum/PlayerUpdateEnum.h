/*
 * Plain int constants, not a scoped enum, so they pass as int without a cast; the values run from
 * 0 to 9 and skip 1.
 */
#pragma once

// Which value of the signed-in player has changed.
struct PlayerUpdateEnum {
    static constexpr int TYPE_LEVEL = 0;
    static constexpr int TYPE_GROUP = 2;
    static constexpr int TYPE_FACTION = 3;
    static constexpr int TYPE_ALLIANCE = 4;
    static constexpr int TYPE_CENTERSPACE = 5;
    static constexpr int TYPE_XP = 6;
    static constexpr int TYPE_BASERATING = 7;
    static constexpr int TYPE_NAME = 8;
    static constexpr int TYPE_PURCHASED_SHIP_SLOTS = 9;
};
