/*
 * Turns a record's fields and the modifiers it names into the compact lists of RecordStats. read()
 * collects the finite, nonzero numbers, then has addMod() translate each modifier found in
 * PrototypeModel, and finally stores the result in the record. Names become numbers through two
 * tables shared by all records.
 */
#include "model/prototype/RecordStats.h"

#include <cmath>
#include <unordered_map>

#include "base/Log.h"
#include "enum/StatModConditionalEnum.h"
#include "model/prototype/PrototypeModel.h"

namespace {

const Logger logger("RecordStats");

// Lets the map be searched with a string_view without building a std::string first.
struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
};
std::unordered_map<std::string, int, Hash, std::equal_to<>> numbers;
// Points at the keys of the map above, which stay in place when it grows; entries must not be
// erased. The null at index 0 makes real numbers start at 1, so 0 can mean "no stat".
std::vector<const std::string*> names{nullptr};

const std::string& keyOf(const PrototypeVO& record) {
    return record.getUnsafeValue("key").text();
}

// Replaces a missing or invalid number, so that broken data does little harm.
double numberOr(const PrototypeVO& record, std::string_view field, double fallback) {
    const Value& value = record.getUnsafeValue(field);
    if (value.is(Value::ABSENT)) return fallback;
    if (std::isfinite(value.number())) return value.number();
    logger.warn("{} has no number for {}.", keyOf(record), field);
    return fallback;
}

}  // namespace

// Numbers follow the order of first use and may differ between runs, so don't store them.
int RecordStats::number(std::string_view stat) {
    auto found = numbers.find(stat);
    if (found != numbers.end()) return found->second;
    auto added = numbers.emplace(stat, int(names.size())).first;
    names.push_back(&added->first);
    return added->second;
}

// Accepts only results of number(); 0 would dereference the null entry.
const std::string& RecordStats::name(int stat) {
    return *names[stat];
}

void RecordStats::read(const PrototypeVO& record) {
    auto stats = std::make_shared<RecordStats>();
    for (const Value::Map* fields : {&record._data.map(), &record._overriddenData}) {
        for (auto& [field, unused] : *fields) {
            double value = record.getUnsafeValue(field).number();
            int stat = number(field);
            if (std::isfinite(value) && value != 0 && stats->own(stat) == 0) stats->values.push_back({stat, value});
        }
    }
    // A modifier named twice is added twice. Modifiers named by a modifier's own record are not
    // followed.
    for (const Value& name : record.getUnsafeValue("statMods").list()) {
        auto mod = PrototypeModel::instance().getStatModPrototypeByName(name.text());
        if (mod)
            stats->addMod(*mod);
        else
            logger.warn("{} names the modifier {}, which nobody knows.", keyOf(record), name.text());
    }
    record._stats = std::move(stats);
}

void RecordStats::addMod(const PrototypeVO& record) {
    const std::string& conditionStat = record.getUnsafeValue("conditionStat").text();
    // A missing flag or NONE counts as yes; only an explicit false value excludes the target.
    auto affects = [&](const char* field) {
        const Value& value = record.getUnsafeValue(field);
        return value.is(Value::ABSENT) || value.is(Value::NONE) || value;
    };
    using Condition = StatModConditionalEnum;
    const std::string& comparison = record.getUnsafeValue("conditionComp").text();
    auto is = [&](const char* one) { return comparison == one; };
    // The fallbacks 0, 0 and 1 leave a stat unchanged. The comparison is stored as three flags: ge
    // gives false, true, true, so with conditionValue 5 a stat of 5 passes and 4 doesn't. An empty
    // or unknown comparison sets all three, and the modifier applies at any value.
    mods.push_back({.stat = number(record.getUnsafeValue("stat").text()),
                    .scope = StatModScopeEnum(record.getUnsafeValue("scope").integer()),
                    .flatBonus = numberOr(record, "flatBonus", 0),
                    .additivePercent = numberOr(record, "additivePercent", 0),
                    .multiplier = numberOr(record, "multiplier", 1),
                    .affectsShips = affects("affectsShips"),
                    .affectsBuildings = affects("affectsBuildings"),
                    .conditionStat = conditionStat.empty() ? 0 : number(conditionStat),
                    .conditionValue = numberOr(record, "conditionValue", 0),
                    .ifLess = !is(Condition::eq) && !is(Condition::gt) && !is(Condition::ge),
                    .ifEqual = !is(Condition::ne) && !is(Condition::lt) && !is(Condition::gt),
                    .ifGreater = !is(Condition::eq) && !is(Condition::lt) && !is(Condition::le)});
}
