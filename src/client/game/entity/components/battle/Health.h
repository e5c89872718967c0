#pragma once
#include "base/Signal.h"

class Animation;
struct BattleEntityVO;

// The health of a battle's ship or building.
class Health : public Object {
public:
    Signal<double, double> onChange;  // new health from 0 to 1, and lost points

    void init(int currentHealth, int maxHealth, std::shared_ptr<BattleEntityVO> entity = nullptr,
              double damageThreshold = -1);

    int currentHealth() const { return _currentHealth; }
    void setCurrentHealth(int health);  // servers may send less than 0, which counts as 0
    int maxHealth() const { return _maxHealth; }
    double percent() const { return double(_currentHealth) / _maxHealth; }  // 0 to 1

    double damageThreshold = -1;           // health from 0 to 1 below which a ship smokes
    std::shared_ptr<Animation> animation;  // of the entity's health bar; null while the bar isn't visible

private:
    void updateRecord() const;

    int _currentHealth = 0;
    int _maxHealth = 1;
    std::shared_ptr<BattleEntityVO> _entity;  // the entity's record in BattleModel, for screens
};
