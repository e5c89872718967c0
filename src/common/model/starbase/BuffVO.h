#pragma once
#include "base/Countdown.h"
#include "model/prototype/OwnedVO.h"

struct BuffData;

// An effect that helps a base for a limited time.
class BuffVO : public OwnedVO {
public:
    std::string id;  // an id of the client's own until the server has saved the purchase
    std::string baseID;
    std::string playerOwnerID;
    double began = 0;  // milliseconds by the server's clock, like `ends`
    double ends = 0;

    void importData(const BuffData& data, PrototypeVOPtr prototype);
    double timeRemainingMS() const { return _countdown.left(); }
    // whether two buffs have the same effect: then buying one extends the other
    static bool doTheSame(const IPrototype& one, const IPrototype& other);
    const std::string& buffType() const { return getUnsafeValue("buffType").text(); }

    Resources costs() const override { return {}; }

private:
    Countdown _countdown;
};
