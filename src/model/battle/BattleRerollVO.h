#pragma once
#include <string>

#include "base/Countdown.h"

// The chance to try one's luck once more after a battle: for another blueprint than the one that was found, or, where
// none was found, for whatever the wrecks still hold. The first result counts.
class BattleRerollVO {
public:
    BattleRerollVO(std::string battleKey, std::string recievedBlueprint, double timeRemaining)
        : battleKey(std::move(battleKey)),
          recievedBlueprintPrototype(std::move(recievedBlueprint)),
          isReroll(!recievedBlueprintPrototype.empty()),
          _countdown(timeRemaining) {}

    const std::string battleKey;
    const std::string recievedBlueprintPrototype;
    const bool isReroll;

    double timeRemaining() const { return _countdown.left(); }  // milliseconds

    void rerolled(const std::string& blueprint) { scanned(blueprint, 0, 0, 0, 0); }
    void scanned(const std::string& blueprint, double alloy, double credits, double energy, double synthetic) {
        if (_hasPaid) return;
        _hasPaid = true;
        _blueprintPrototype = blueprint;
        _alloyReward = alloy;
        _creditsReward = credits;
        _energyReward = energy;
        _syntheticReward = synthetic;
    }
    bool hasPaid() const { return _hasPaid; }
    const std::string& blueprintPrototype() const { return _blueprintPrototype; }
    double alloyReward() const { return _alloyReward; }
    double creditsReward() const { return _creditsReward; }
    double energyReward() const { return _energyReward; }
    double syntheticReward() const { return _syntheticReward; }

private:
    Countdown _countdown;
    bool _hasPaid = false;
    std::string _blueprintPrototype;
    double _alloyReward = 0;
    double _creditsReward = 0;
    double _energyReward = 0;
    double _syntheticReward = 0;
};
