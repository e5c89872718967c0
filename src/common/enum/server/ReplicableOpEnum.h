#pragma once

// Operations by which the battle server changes a value in place. Negative bytes end levels of nesting: -1 ends one, -2
// two, and so on.
struct ReplicableOpEnum {
    static constexpr int EndDeltas = -128;  // ends all levels
    static constexpr int Copy = 127;        // the whole value follows
    static constexpr int Modifychild = 100;
    static constexpr int Insertdefault = 101;
    static constexpr int Set = 102;
    static constexpr int Erase = 103;
    static constexpr int Clear = 104;
    static constexpr int Pushback = 105;
};
