#pragma once
#include <string_view>
#include <vector>

class PrototypeVO;

// The numbers of a record as the stat calculator reads them: what the record has itself, and the modifiers that it
// grants. Stats go by number instead of name.
struct RecordStats {
    struct Own {
        int stat;
        double value;
    };
    struct Mod {
        int stat;
        int scope;  // StatModScopeEnum
        double flatBonus;
        double additivePercent;
        double multiplier;
        bool affectsShips;
        bool affectsBuildings;
        int conditionStat;  // 0: it always counts
        char condition;     // '=' equal, '!' not equal, '<', '>', '(' at most, ')' at least, 0 anything
        double conditionValue;
    };

    static int number(std::string_view stat);  // of a stat, from 1 on
    static const char* name(int stat);

    // Records have changed: what was read of them is read anew.
    static void forget();

    explicit RecordStats(const PrototypeVO& record);
    double own(int stat) const;  // 0 when it has none

    std::vector<Own> values;
    std::vector<Mod> mods;
};
