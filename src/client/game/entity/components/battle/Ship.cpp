/*
 * Computes module cooldowns from the time of the last activation, without a timer.
 */
#include "game/entity/components/battle/Ship.h"

#include <algorithm>

#include "base/Clock.h"

void Modules::activateModule(int index) {
    // Unknown indices are ignored, so no cooldown starts for them.
    if (activatedModules.contains(index)) _activated[index] = Clock::now();
}

double Modules::getModuleReloadTime(int index) const {
    constexpr double MILLISECONDS = 1000;
    auto module = activatedModules.find(index);
    return module == activatedModules.end() ? 0 : module->second->getUnsafeValue("reloadTime").number() * MILLISECONDS;
}

double Modules::moduleCooldownTimeRemaining(int index) const {
    auto activated = _activated.find(index);
    if (activated == _activated.end()) return 0;
    // With 5 s of reload time, 2000 ms after activation, 3000 remain.
    return std::max(0.0, getModuleReloadTime(index) - double(Clock::now() - activated->second));
}
