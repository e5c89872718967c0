/*
 * Holds a shield's state and tells listeners when it changes. The setters store the new value
 * before they dispatch, so a listener that reads the shield sees the new state.
 */
#pragma once
#include <utility>

#include "base/Signal.h"

class Animation;

// The shield of a battle's ship or building.
class Shield : public Object {
public:
    Signal<bool> onEnabled;
    Signal<int> onStrength;

    // Sets the state without notifying listeners.
    void init(bool enabled, int strength, bool isBuildingShield = false) {
        _enabled = enabled;
        _strength = strength;
        _isBuildingShield = isBuildingShield;
    }
    void destroy() override {
        // Listeners are dropped here, so they get no signals after the shield's end.
        onEnabled.removeAll();
        onStrength.removeAll();
        animation = nullptr;
    }

    bool enabled() const { return _enabled; }
    void setEnabled(bool enabled) {
        // exchange() returns the old value; setting the same one again sends nothing.
        if (std::exchange(_enabled, enabled) != enabled) onEnabled.dispatch(enabled);
    }
    int currentStrength() const { return _strength; }
    void setCurrentStrength(int strength) {
        if (std::exchange(_strength, strength) != strength) onStrength.dispatch(strength);
    }
    bool isBuildingShield() const { return _isBuildingShield; }

    std::shared_ptr<Animation> animation;  // of a ship's shield; null while the shield isn't visible

private:
    bool _enabled = false;
    int _strength = 0;
    bool _isBuildingShield = false;
};
