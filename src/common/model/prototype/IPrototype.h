#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "base/Value.h"
#include "enum/TypeEnum.h"
#include "model/prototype/Resources.h"

// A record of the game's data: a building at one level, a hull, a weapon, a mission. Things that the player owns
// implement it, too, so that screens and calculators treat both alike.
class IPrototype {
public:
    virtual ~IPrototype() = default;

    virtual const Value& getValue(std::string_view field) const = 0;        // throws if the record lacks the field
    virtual const Value& getUnsafeValue(std::string_view field) const = 0;  // ABSENT if the record lacks the field

    virtual std::string asset() const { return getUnsafeValue("asset").text(); }
    virtual std::string uiAsset() const { return getUnsafeValue("uiAsset").text(); }
    virtual std::string name() const { return getValue("key").text(); }
    virtual std::string itemClass() const { return getValue("itemClass").text(); }
    virtual int buildTimeSeconds() const { return getUnsafeValue("buildTimeSeconds").integer(); }
    virtual Resources costs() const = 0;
    TypeEnum::TooltipKind tooltipKind() const { return TypeEnum::TooltipKind(getUnsafeValue("type").integer()); }
};

using PrototypePtr = std::shared_ptr<IPrototype>;
