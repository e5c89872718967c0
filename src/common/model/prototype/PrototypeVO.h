/*
 * Pairs the loaded data of a record with a list of overrides, so that removing an override brings
 * the loaded value back.
 */
#pragma once
#include "base/Object.h"
#include "model/prototype/IPrototype.h"

struct RecordStats;

// A record of a data file. A split test may replace single fields.
class PrototypeVO : public Object, public IPrototype {
public:
    explicit PrototypeVO(Value data) : _data(std::move(data)) {}

    const Value& getValue(std::string_view field) const override;
    const Value& getUnsafeValue(std::string_view field) const override;
    void overrideValue(const std::string& field, Value value);
    void removeOverridenValue(std::string_view field);
    Resources costs() const override;

private:
    friend struct RecordStats;

    Value _data;
    Value::Map _overriddenData;
    // Mutable because RecordStats fills this cache through a const record; it is rebuilt once the
    // global change counter has moved on.
    mutable std::shared_ptr<const RecordStats> _stats;
};

using PrototypeVOPtr = std::shared_ptr<PrototypeVO>;
