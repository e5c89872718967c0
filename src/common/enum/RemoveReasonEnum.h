#pragma once

// Why the server removed an object from the sector or battle.
struct RemoveReasonEnum {
    static constexpr int Unknown = 0;
    static constexpr int Disconnect = 1;
    static constexpr int Logout = 2;
    static constexpr int Expired = 3;
    static constexpr int Destroyed = 4;
    static constexpr int OutOfBounds = 5;
    static constexpr int BattleEnded = 6;
    static constexpr int ParentRemoved = 7;
    static constexpr int AttackComplete = 8;
    static constexpr int Interrupted = 9;
    static constexpr int Docked = 10;
    static constexpr int TransgateTravel = 11;
    static constexpr int ShieldComplete = 12;
    static constexpr int Cloaked = 13;
    static constexpr int Intercepted = 14;
};
