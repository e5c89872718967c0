#pragma once

// Which value of the signed-in player has changed.
enum class PlayerUpdateEnum : int {
    TYPE_LEVEL = 0,
    TYPE_GROUP = 2,
    TYPE_FACTION = 3,
    TYPE_ALLIANCE = 4,
    TYPE_CENTERSPACE = 5,
    TYPE_XP = 6,
    TYPE_BASERATING = 7,
    TYPE_NAME = 8,
    TYPE_PURCHASED_SHIP_SLOTS = 9,
};
