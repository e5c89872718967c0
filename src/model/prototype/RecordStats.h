#pragma once
#include <string>
#include <vector>

#include "model/prototype/PrototypeVO.h"

// The numbers of a record as the stat calculator reads them: what the record has itself, and the modifiers that it
// grants. Stats go by number instead of name, so that a stat costs little more than summing it.
struct RecordStats {
    // As the record is now; the reference holds until records change.
    static const RecordStats& of(const PrototypeVO& record) {
        if (!record._stats || record._stats->_changes != _allChanges) read(record);
        return *record._stats;
    }
    static void forget() { ++_allChanges; }  // records have changed
    static unsigned changes() { return _allChanges; }

    static int number(std::string_view stat);  // from 1 on
    static const std::string& name(int stat);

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
        double conditionValue;
        bool ifLess;  // how the stat may compare with that value
        bool ifEqual;
        bool ifGreater;

        bool holds(double value) const {
            return value < conditionValue ? ifLess : value > conditionValue ? ifGreater : ifEqual;
        }
    };
    std::vector<Own> values;
    std::vector<Mod> mods;

    double own(int stat) const {  // 0 when it has none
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
