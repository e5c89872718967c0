#pragma once

// Why the server removed an object from the sector or battle.
enum class RemoveReasonEnum : int {
    Unknown = 0,
    Disconnect = 1,
    Logout = 2,
    Expired = 3,
    Destroyed = 4,
    OutOfBounds = 5,
    BattleEnded = 6,
    ParentRemoved = 7,
    AttackComplete = 8,
    Interrupted = 9,
    Docked = 10,
    TransgateTravel = 11,
    ShieldComplete = 12,
    Cloaked = 13,
    Intercepted = 14,
};
