#pragma once
#include <string>
#include <vector>

#include "enum/StatModScopeEnum.h"
#include "model/prototype/PrototypeVO.h"

// The stats of a record in the form that the stat calculator needs: the record's own values, and the modifiers that it
// grants. Stats have numbers instead of names, which makes summing them fast.
struct RecordStats {
    // Returns a record's stats. The reference is valid until records change.
    static const RecordStats& of(const PrototypeVO& record) {
        if (!record._stats || record._stats->_changes != _allChanges) read(record);
        return *record._stats;
    }
    static void forget() { ++_allChanges; }  // must be called when records have changed
    static unsigned changes() { return _allChanges; }

    static int number(std::string_view stat);  // the number of a stat, from 1 on
    static const std::string& name(int stat);

    struct Own {
        int stat;
        double value;
    };
    struct Mod {
        int stat;
        StatModScopeEnum scope;
        double flatBonus;
        double additivePercent;
        double multiplier;
        bool affectsShips;
        bool affectsBuildings;
        int conditionStat;  // stat whose value decides whether the modifier applies; 0: it always does
        double conditionValue;
        bool ifLess;  // whether it applies if the stat is less than conditionValue
        bool ifEqual;
        bool ifGreater;

        bool holds(double value) const {
            if (value < conditionValue) return ifLess;
            return value > conditionValue ? ifGreater : ifEqual;
        }
    };
    std::vector<Own> values;
    std::vector<Mod> mods;

    double own(int stat) const {  // 0 if the record has no such stat
        for (const Own& value : values)
            if (value.stat == stat) return value.value;
        return 0;
    }

private:
    static void read(const PrototypeVO& record);
    void addMod(const PrototypeVO& record);

    unsigned _changes = _allChanges;
    static inline unsigned _allChanges = 1;
};
