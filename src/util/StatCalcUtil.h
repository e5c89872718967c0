#pragma once
#include <string>

class BuildingVO;
class EquippedVO;
class IPrototype;

// What a number of the game comes to once everything that changes it is counted: costs, caps, incomes, damage, speed.
// Bonuses are added first, then the sum of all percentages, then all factors are multiplied in.
struct StatCalcUtil {
    // For a whole base: its buildings and buffs. A named building also counts its own value, and what helps it alone.
    static double baseStatCalc(std::string_view stat, double baseValue = 0, const std::string& buildingID = "",
                               const std::string& baseID = "");

    // What one building grants by itself: here each modifier counts on top of the ones before it.
    static double buildingStatCalc(std::string_view stat, const BuildingVO& building);

    // Of a ship or building; with a slot, of the module in it. Pending refits count as done.
    static double entityStatCalc(const EquippedVO& entity, std::string_view stat, double baseValue = 0,
                                 std::string_view slot = "");

    // Damage a second of the module in a slot. What is no weapon does none.
    static double moduleDps(const EquippedVO& entity, std::string_view slot);

    // Whether a module counts for the range of its ship.
    static bool hasRange(const IPrototype& module);
};
