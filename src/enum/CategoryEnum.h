#pragma once

// The category of an entity.
enum class CategoryEnum {
    ATTACK,
    BACKGROUND,
    BUILDING,
    EXPLOSION,
    SECTOR,
    SHIP,
    STARBASE,
    VFX,
    DEBUFF,
};
