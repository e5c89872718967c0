#pragma once
#include <string>

#include "base/Countdown.h"
#include "model/prototype/Resources.h"

// An offer after a battle: to exchange the blueprint that was found for another one, or, if none was found, to scan the
// wrecks. It can be used once.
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

    static constexpr double LONGEST = millis(5min);
    double timeRemaining() const { return _countdown.left(); }  // milliseconds

    void rerolled(const std::string& blueprint) { scanned(blueprint, {}); }
    void scanned(const std::string& blueprint, const Resources& reward) {
        if (_hasPaid) return;
        _hasPaid = true;
        _blueprintPrototype = blueprint;
        _reward = reward;
    }
    bool hasPaid() const { return _hasPaid; }
    const std::string& blueprintPrototype() const { return _blueprintPrototype; }
    const Resources& reward() const { return _reward; }
    bool isShown = false;  // an open window shows the result

private:
    Countdown _countdown;
    bool _hasPaid = false;
    std::string _blueprintPrototype;
    Resources _reward;
};
