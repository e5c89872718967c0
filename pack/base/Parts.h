#pragma once

// Where the parts that move or change on their own belong: the building is drawn without them, and the client lays them
// over it at places of its own. Lengths are in units of the building's model unless they say pixels.

// The depot's ten canisters stand in a ring around the middle, on a floor that is raised so far. In pixels.
constexpr double depotRing = 50.5;
constexpr double depotFloor = 7.5;

constexpr double reactorRadius(int level) {
    return 19 + level;
}
constexpr double reactorCrown(int level) {
    return 14 + reactorRadius(level) * 0.87 + 3;
}

// The client draws one dish for all levels and makes it smaller about the middle of the picture, so the mount has to
// come down with it.
constexpr double dishSize(int level) {
    return level == 5 ? 1 : 0.4 + 0.1 * level;
}
constexpr double dishMount(int level) {
    return 27 * dishSize(level);
}

constexpr double shieldBall = 33;
constexpr double turretMount = 12;
constexpr double pylonBall(int level) {
    return 34 + level * 4 + 8;
}

// The picture of a turret's platform is so large, and its mount stands there in it. In pixels.
constexpr int turretWidth = 208, turretHeight = 108;
constexpr double turretMountX = 104, turretMountY = turretHeight / 2.0 - turretMount * 2.25 * 0.866;
