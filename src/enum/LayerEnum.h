#pragma once

// Draw layers, the lowest first. Each faction's ships have a layer of their own, SHIP to SHIP + 3.
struct LayerEnum {
    static constexpr int BACKGROUND = 0;
    static constexpr int STARBSE_SECTOR = 1;
    static constexpr int RANGE = 2;
    static constexpr int MISC = 3;
    static constexpr int BUILDING = 4;
    static constexpr int SHIP = 5;
    static constexpr int SHIELD = 9;
    static constexpr int ACTIVE_DEFENSE = 10;
    static constexpr int ATTACK = 11;
    static constexpr int VFX = 12;
    static constexpr int HIT = 13;
    static constexpr int EXPLOSION = 14;
    static constexpr int TEXT = 15;
};
