/*
 * Holds the text names of entity categories as compile-time constants. They are plain character
 * pointers, so compare them by content, for example through std::string_view, not by address.
 */
#pragma once

// The category of an entity.
struct CategoryEnum {
    static constexpr const char* ATTACK = "Attack";
    static constexpr const char* BACKGROUND = "Background";
    static constexpr const char* BUILDING = "Building";
    static constexpr const char* EXPLOSION = "Explosion";
    static constexpr const char* SECTOR = "Sector";
    static constexpr const char* SHIP = "Ship";
    static constexpr const char* STARBASE = "Starbase";
    static constexpr const char* VFX = "VFX";
    static constexpr const char* DEBUFF = "Debufff";
};
