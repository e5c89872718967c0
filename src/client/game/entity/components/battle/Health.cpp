/*
 * Keeps health at 0 or more and copies its share to the battle record on each change.
 */
#include "game/entity/components/battle/Health.h"

#include <algorithm>

#include "model/battle/BattleEntityVO.h"

void Health::init(int currentHealth, int maxHealth, std::shared_ptr<BattleEntityVO> entity, double damageThreshold) {
    _currentHealth = std::max(0, currentHealth);
    // At least 1, because percent() divides by it.
    _maxHealth = maxHealth > 0 ? maxHealth : 1;
    _entity = std::move(entity);
    this->damageThreshold = damageThreshold;
    updateRecord();
}

void Health::setCurrentHealth(int health) {
    health = std::max(0, health);
    // Negative when health rises.
    int lost = _currentHealth - health;
    _currentHealth = health;
    // Updated first, so listeners find the record current.
    updateRecord();
    onChange.dispatch(percent(), lost);
}

void Health::updateRecord() const {
    if (_entity) _entity->healthPercent = percent();
}
