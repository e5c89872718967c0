#pragma once
#include <string>

class BaseVO;
class BuildingVO;
class EquippedVO;
class IPrototype;

// Computes the final value of costs, caps, incomes, damage, speed and so on. Flat bonuses are added first, then the sum
// of all percentages is applied, then all factors are multiplied in.
struct StatCalcUtil {
    // For a whole base, with its buildings and buffs. With a building's id, the building's own value and the modifiers
    // for it alone are included.
    static double baseStatCalc(const BaseVO& base, std::string_view stat, double baseValue = 0,
                               const std::string& buildingID = "");
    // An empty `baseID` stands for the client's current base.
    static double baseStatCalc(std::string_view stat, double baseValue = 0, const std::string& buildingID = "",
                               const std::string& baseID = "");

    // Applies only the modifiers that the building itself grants: in their order, each to the result of the previous
    // modifier.
    static double buildingStatCalc(std::string_view stat, const BuildingVO& building);

    // For a ship or building, or (with a slot) for the module in that slot. Modules of a pending refit count as
    // installed.
    static double entityStatCalc(const EquippedVO& entity, std::string_view stat, double baseValue = 0,
                                 std::string_view slot = "");

    // Damage per second of the module in a slot, also of a drone bay; 0 if it does none.
    static double moduleDps(const EquippedVO& entity, std::string_view slot);

    // Whether a module counts when the damage per second of its ship or building is computed. Drone bays don't.
    static bool isWeapon(const IPrototype& module);

    // Whether a module counts when a ship's range is computed.
    static bool hasRange(const IPrototype& module);
};
