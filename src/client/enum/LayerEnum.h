#pragma once

// Draw layers, the lowest first. Each faction's ships have a layer of their own, SHIP to SHIP + 3.
enum class LayerEnum : int {
    BACKGROUND,
    STARBSE_SECTOR,
    RANGE,
    MISC,
    BUILDING,
    SHIP,
    SHIELD = SHIP + 4,
    ACTIVE_DEFENSE,
    ATTACK,
    VFX,
    HIT,
    EXPLOSION,
    TEXT,
    LAYERS  // their number
};
