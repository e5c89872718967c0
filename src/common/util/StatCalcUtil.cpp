/*
 * Combines a stat's base value with its modifiers, for whole bases, single buildings, ships and
 * modules. The stat's name becomes a number first; matching modifiers are then gathered in a
 * `Stat`, so that their order doesn't matter, except in `buildingStatCalc`, which applies them one
 * after the other. Ships and modules go through `EntityStats`, which also tests the modifiers'
 * conditions and may compute further stats of the same entity for that. `moduleDps` asks one such
 * object for several stats, so a condition looked up for one serves the next.
 */
#include "util/StatCalcUtil.h"

#include <algorithm>

#include "base/Log.h"
#include "enum/AttackMethodEnum.h"
#include "enum/SlotComponentEnum.h"
#include "enum/StatModScopeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/prototype/EquippedVO.h"
#include "model/prototype/RecordStats.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuffVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"

namespace {

using Slot = SlotComponentEnum;

const Logger logger("StatCalcUtil");

struct Stat {
    double baseValue = 0;
    double flatBonus = 0;
    double additivePercent = 0;
    double multiplier = 1;

    void add(const RecordStats::Mod& mod) {
        flatBonus += mod.flatBonus;
        additivePercent += mod.additivePercent;
        multiplier *= mod.multiplier;
    }
    // With a base of 100, a flat bonus of 20, 50 percent and a factor of 2, this gives 120 + 60 =
    // 180, then 360.
    double calculate() const {
        double sum = baseValue + flatBonus;
        double part = sum * (additivePercent / 100);
        return (sum + part) * multiplier;
    }
};

// Computes the stats of a ship or building, or of one of its modules. The values that modifiers' conditions need are
// looked up once.
class EntityStats {
public:
    // Keeps a reference, so the entity has to outlive this object. An empty slot selects the
    // entity itself; a slot that isn't found leaves `_selected` null, and `calculate` then starts
    // from the base value alone.
    EntityStats(const EquippedVO& entity, std::string_view slot) : _entity(entity) {
        if (slot.empty()) {
            _selected = entity.prototype().get();
            return;
        }
        auto fitted = std::ranges::find(entity.fitted(), slot, &EquippedVO::Fitted::slot);
        if (fitted != entity.fitted().end()) _selected = fitted->module.get();
    }

    double calculate(int stat, double baseValue = 0) {
        Stat sum;
        sum.baseValue = baseValue;
        if (_selected) sum.baseValue += RecordStats::of(*_selected).own(stat);
        for (const RecordStats::Mod& mod : _entity.mods())
            if (mod.stat == stat && holds(mod)) sum.add(mod);
        return sum.calculate();
    }

    const PrototypeVO* selected() const { return _selected; }

private:
    // `known` is false while the value is still being computed, which is how `holds` notices a
    // circle.
    struct Condition {
        int stat;
        bool known;
        double value;
    };

    // Calls `calculate` for the stat that the condition needs, which may lead back here for other
    // modifiers.
    bool holds(const RecordStats::Mod& mod) {
        if (mod.conditionStat == 0) return true;
        auto found = std::ranges::find(_conditions, mod.conditionStat, &Condition::stat);
        if (found == _conditions.end()) {
            std::size_t index = _conditions.size();
            // Entered before the value is computed: if the computation needs the same stat again,
            // it finds this entry unfinished and leaves that modifier out instead of recursing
            // without end.
            _conditions.push_back({mod.conditionStat, false, 0});
            double value = calculate(mod.conditionStat);
            // Looked up again by index, as nested calls may have added conditions and moved the
            // vector's elements.
            found = _conditions.begin() + index;
            *found = {mod.conditionStat, true, value};
        } else if (!found->known) {
            logger.warn("A modifier of {} depends on itself.", RecordStats::name(mod.stat));
            return false;
        }
        return mod.holds(found->value);
    }

    const EquippedVO& _entity;
    const PrototypeVO* _selected = nullptr;
    std::vector<Condition> _conditions;
};

}  // namespace

double StatCalcUtil::baseStatCalc(std::string_view stat, double baseValue, const std::string& buildingID,
                                  const std::string& baseID) {
    const StarbaseModel& model = StarbaseModel::instance();
    const auto base = baseID.empty() ? model.currentBase() : model.getBaseByID(baseID);
    // Without a base there is nothing to apply, and the caller gets its own value back.
    return base ? baseStatCalc(*base, stat, baseValue, buildingID) : baseValue;
}

double StatCalcUtil::baseStatCalc(const BaseVO& base, std::string_view stat, double baseValue,
                                  const std::string& buildingID) {
    int number = RecordStats::number(stat);
    Stat sum;
    sum.baseValue = baseValue;
    for (const auto& building : base.buildings()) {
        // A building under construction gives nothing, even if it is the one asked for.
        if (building->buildState == StarbaseBuildStateEnum::BUILDING) continue;
        const RecordStats& stats = RecordStats::of(*building->prototype());
        // The named building counts with its own value and modifiers of every scope; the others
        // only with scopes from `Area` upwards. The comparison relies on the order of the enum.
        bool named = !buildingID.empty() && building->id == buildingID;
        if (named) sum.baseValue += stats.own(number);
        for (const RecordStats::Mod& mod : stats.mods)
            if (mod.stat == number && (named || mod.scope >= StatModScopeEnum::Area)) sum.add(mod);
    }
    for (const auto& buff : base.buffs()) {
        for (const RecordStats::Mod& mod : RecordStats::of(*buff->prototype()).mods)
            if (mod.stat == number && mod.scope >= StatModScopeEnum::Area) sum.add(mod);
    }
    return sum.calculate();
}

double StatCalcUtil::buildingStatCalc(std::string_view stat, const BuildingVO& building) {
    int number = RecordStats::number(stat);
    double value = 0;
    for (const RecordStats::Mod& mod : RecordStats::of(*building.prototype()).mods) {
        if (mod.stat != number) continue;
        // Starting from 0, a modifier with +10 and 50 percent gives 15; a second one with +5 and a
        // factor of 2 gives (15 + 5) * 2 = 40. A percentage ahead of the first flat bonus has no
        // effect.
        value += mod.flatBonus;
        value += value * (mod.additivePercent / 100);
        value *= mod.multiplier;
    }
    return value;
}

double StatCalcUtil::entityStatCalc(const EquippedVO& entity, std::string_view stat, double baseValue,
                                    std::string_view slot) {
    return EntityStats(entity, slot).calculate(RecordStats::number(stat), baseValue);
}

double StatCalcUtil::moduleDps(const EquippedVO& entity, std::string_view slot) {
    EntityStats stats(entity, slot);
    if (!stats.selected()) return 0;
    auto stat = [&](const char* name) { return stats.calculate(RecordStats::number(name)); };
    double damage = stat("damage");
    double time = 0;
    const auto method = AttackMethodEnum::Type(stats.selected()->getUnsafeValue("attackMethod").integer());
    if (method >= AttackMethodEnum::BEAM && method <= AttackMethodEnum::AREA) {
        double burstSize = stat("burstSize");
        damage *= std::max(burstSize, 1.0) * std::max(stat("volleySize"), 1.0);
        // Damage 10 with a burst of 3 and a volley of 2 makes 60. With a fire time of 0.5, a
        // reload of 2 and a charge of 0.5, the cycle takes 1.5 + 2 + 0.5 = 4, so the result is 15.
        time = stat("fireTime") * burstSize + stat("reloadTime") + stat("chargeTime");
    }
    if (method == AttackMethodEnum::AREA) {
        double duration = stat("duration");
        // The damage counts once per tick: a duration of 6 at a tick rate of 2 triples it. Short
        // durations still count as one tick.
        damage *= std::max(duration / std::max(stat("tickRate"), 1.0), 1.0);
        time += duration;
    }
    if (method == AttackMethodEnum::DRONE) {
        damage *= std::max(stat("maxDrones"), 1.0);
        // Replaces the time instead of adding to it: bursts and reloading play no part for drones.
        time = stat("damageTime");
    }
    // A method that none of the branches handles has no time and ends up as 0, without a division
    // by zero.
    return time > 0 ? damage / time : 0;
}

bool StatCalcUtil::isWeapon(const IPrototype& module) {
    const std::string& slotType = module.getUnsafeValue("slotType").text();
    return slotType == Slot::SLOT_TYPE_WEAPON || slotType == Slot::SLOT_TYPE_SPINAL ||
           slotType == Slot::SLOT_TYPE_ARC || slotType == "Drone" || slotType == Slot::SLOT_TYPE_TURRET;
}

bool StatCalcUtil::hasRange(const IPrototype& module) {
    const std::string& type = module.getUnsafeValue("slotType").text();
    // Lists what has no range, so a slot type that isn't named here counts as having one.
    return type != Slot::SLOT_TYPE_DEFENSE && type != Slot::SLOT_TYPE_TECH && type != Slot::SLOT_TYPE_STRUCTURE;
}
