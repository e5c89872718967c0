#pragma once
#include "base/Countdown.h"
#include "model/prototype/OwnedVO.h"

struct BuffData;

// Something that helps a base for a time.
class BuffVO : public OwnedVO {
public:
    std::string id;  // the client's own until the server has saved what was bought
    std::string baseID;
    std::string playerOwnerID;
    double began = 0;  // on the server's clock, as is its end
    double ends = 0;

    void importData(const BuffData& data, PrototypeVOPtr prototype);
    double timeRemainingMS() const { return _countdown.left(); }
    static bool doTheSame(const IPrototype& one, const IPrototype& other);  // the second lengthens the first
    const std::string& buffType() const { return getUnsafeValue("buffType").text(); }

    Resources costs() const override { return {}; }

private:
    Countdown _countdown;
};
