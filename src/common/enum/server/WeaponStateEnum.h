#pragma once

// CHARGING is only for weapons that take time before their first shot.
enum class WeaponStateEnum : int {
    READY = 0,
    CHARGING = 1,
    FIRING = 2,
};
