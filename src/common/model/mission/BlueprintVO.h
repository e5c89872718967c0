#pragma once
#include "base/Numbers.h"
#include "model/prototype/OwnedVO.h"

struct BlueprintData;

// The blueprint of a rare item. The player collects its parts; when all are completed, the item can be built.
class BlueprintVO : public OwnedVO {
public:
    std::string id;

    void importData(const BlueprintData& data, PrototypeVOPtr prototype);
    int partsCollected() const { return _partsInBank; }
    int partsCompleted() const { return _partsCompleted; }
    int totalParts() const { return getUnsafeValue("parts").integer(); }
    int partsRemaining() const { return toInt(double(totalParts()) - _partsInBank); }
    bool complete() const { return _partsCompleted >= totalParts(); }
    double costScale() const { return getUnsafeValue("costScale").number(); }  // factor for the price of missing parts

    Resources costs() const override { return {}; }

private:
    int _partsCompleted = 0;
    int _partsInBank = 0;
};
