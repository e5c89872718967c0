/*
 * Passes field lookups on to the prototype. Without one, getValue() throws, while getUnsafeValue()
 * returns a static absent value, so the reference stays valid.
 */
#include "model/prototype/OwnedVO.h"

#include "base/Error.h"

namespace {
constexpr int NO_RECORD = 3002;
}

const Value& OwnedVO::getValue(std::string_view field) const {
    if (!_prototype) throw Error(NO_RECORD, "There is no record to ask for " + std::string(field));
    return _prototype->getValue(field);
}

const Value& OwnedVO::getUnsafeValue(std::string_view field) const {
    static const Value absent;
    return _prototype ? _prototype->getUnsafeValue(field) : absent;
}
