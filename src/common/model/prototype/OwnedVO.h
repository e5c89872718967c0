#pragma once
#include "model/prototype/PrototypeVO.h"

// Something that a player owns. It returns the fields of its prototype.
class OwnedVO : public Object, public IPrototype {
public:
    const PrototypeVOPtr& prototype() const { return _prototype; }
    virtual void setPrototype(PrototypeVOPtr prototype) { _prototype = std::move(prototype); }

    const Value& getValue(std::string_view field) const override;  // also throws if there is no prototype
    const Value& getUnsafeValue(std::string_view field) const override;
    Resources costs() const override { return _prototype ? _prototype->costs() : Resources(); }

private:
    PrototypeVOPtr _prototype;
};
