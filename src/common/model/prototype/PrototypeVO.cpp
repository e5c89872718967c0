/*
 * Reads fields from the overrides first and from the loaded data second. getUnsafeValue() passes
 * on an absent value, while getValue() throws an Error naming field and record. Each change of an
 * override also invalidates the cached RecordStats.
 */
#include "model/prototype/PrototypeVO.h"

#include "base/Error.h"
#include "model/prototype/RecordStats.h"

namespace {
constexpr int MISSING_FIELD = 3001;
}

const Value& PrototypeVO::getUnsafeValue(std::string_view field) const {
    for (auto& [name, value] : _overriddenData)
        if (name == field) return value;
    return _data[field];
}

const Value& PrototypeVO::getValue(std::string_view field) const {
    const Value& value = getUnsafeValue(field);
    if (!value.is(Value::ABSENT)) return value;
    std::string key = _data["key"].text();
    throw Error(MISSING_FIELD, "Parameter " + std::string(field) + " not found on [PrototypeVO " + key + "]");
}

void PrototypeVO::overrideValue(const std::string& field, Value value) {
    // Removing the old entry first keeps one entry per field, which the search for the first match
    // relies on. It also calls forget().
    removeOverridenValue(field);
    _overriddenData.emplace_back(field, std::move(value));
}

void PrototypeVO::removeOverridenValue(std::string_view field) {
    std::erase_if(_overriddenData, [&](auto& entry) { return entry.first == field; });
    // Counts as a change for all records, even if nothing was erased.
    RecordStats::forget();
}

// A cost that the record itself lacks is 0, even if a split test defines it.
Resources PrototypeVO::costs() const {
    // With creditsCost 100 in the data and 80 as override the cost is 80; without creditsCost in
    // the data it is 0.
    auto cost = [this](const char* field) -> double {
        return _data[field].is(Value::ABSENT) ? 0 : getValue(field).integer();
    };
    return {.credits = cost("creditsCost"),
            .alloy = cost("alloyCost"),
            .energy = cost("energyCost"),
            .synthetic = cost("syntheticCost")};
}
