#pragma once

// How a weapon attacks: its "attackMethod". A plain enumeration, as it is also an index.
struct AttackMethodEnum {
    enum Type : int {
        NONE = 0,
        BEAM = 1,
        PROJECTILE = 2,
        GUIDED = 3,
        AREA = 4,
        DRONE = 5,
        METHODS  // their number
    };
};
