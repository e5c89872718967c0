#pragma once

// Where the moving parts belong. Buildings are drawn without them, and the client lays them over the picture by fixed
// offsets. Lengths are in units of the building's model unless they say pixels.

// In pixels: the radius of the ring of ten canisters around the depot's middle, and the height of the floor on which
// they stand.
constexpr double DEPOT_RING = 50.5;
constexpr double DEPOT_FLOOR = 7.5;

constexpr double reactorRadius(int level) {
    return 19 + level;
}
constexpr double reactorCrown(int level) {
    return 14 + reactorRadius(level) * 0.87 + 3;
}

// The client has one picture of the dish for all levels, and shrinks it about the picture's middle for levels below 5.
// The mount is lower by the same factor.
constexpr double dishSize(int level) {
    return level == 5 ? 1 : 0.4 + 0.1 * level;
}
constexpr double dishMount(int level) {
    return 27 * dishSize(level);
}

constexpr double SHIELD_BALL = 33;
constexpr double TURRET_MOUNT = 12;
constexpr double pylonBall(int level) {
    return 34 + level * 4 + 8;
}

// In pixels: the size of the picture of a turret's platform, and where the mount stands in it.
constexpr int TURRET_WIDTH = 208, TURRET_HEIGHT = 108;
constexpr double TURRET_MOUNT_X = 104, TURRET_MOUNT_Y = TURRET_HEIGHT / 2.0 - TURRET_MOUNT * 2.25 * 0.866;
