#pragma once
#include "model/prototype/PrototypeVO.h"

// What a player owns of the game's data: it answers like the record that it stands for.
class OwnedVO : public Object, public IPrototype {
public:
    const PrototypeVOPtr& prototype() const { return _prototype; }
    virtual void setPrototype(PrototypeVOPtr prototype) { _prototype = std::move(prototype); }

    const Value& getValue(std::string_view field) const override;  // throws also while there is no record
    const Value& getUnsafeValue(std::string_view field) const override;
    Resources costs() const override { return _prototype ? _prototype->costs() : Resources(); }

private:
    PrototypeVOPtr _prototype;
};
