/*
 * Combines the ships of a fleet into common stats and works out what its repair costs and how long
 * it takes. addShip() and removeShip() keep the slots and each ship's fleetOwner in step, then
 * call updateFleetStats(), which computes the stats from scratch. The constant
 * isNewRepairSystemActive chooses between adding up the ships' own repair figures and applying
 * RepairRule to the fleet's level and mean damage.
 */
#include "model/fleet/FleetVO.h"

#include <algorithm>

#include "model/fleet/ShipVO.h"
#include "model/prototype/Constant.h"
#include "service/server/incoming/data/StarbaseRecords.h"
#include "util/StatCalcUtil.h"
#include "util/StringUtil.h"

namespace {

// Cost and time of repairing a whole fleet, from its level and its missing health.
class RepairRule {
public:
    // The kind is part of the constants' names: "Credits" reads RepairCreditsRatingScale and so
    // on. Only the constants of the scale in use are read.
    explicit RepairRule(const std::string& kind)
        : _kind(kind),
          _ratingScale(number("RatingScale")),
          _ratingExponent(number("RatingExponent")),
          _logarithmic(constant("useLogarithmicDamageScale") > 0) {
        if (!_logarithmic) {
            _damageExponent = number("DamageExponent");
            return;
        }
        _damageAmountShift = number("DamageAmountShift");
        _damageScale = number("DamageScale");
        _damageFactorShift = number("DamageFactorShift");
    }

    // Both scales grow exponentially with the level. With level 0, RatingScale 100,
    // DamageAmountShift 1, DamageScale 2 and DamageFactorShift 0, damage 0.5 gives ln(1.5) * 2 *
    // 100, about 81. The logarithm can be negative, hence the lower limit of 0.
    int amount(int level, double damage) const {
        double rating = std::exp(level * _ratingExponent);
        if (!_logarithmic) return toInt(_ratingScale * rating * std::exp(damage * _damageExponent));
        double factor = std::log(damage + _damageAmountShift) * _damageScale + _damageFactorShift;
        return std::max(0, toInt(factor * _ratingScale * rating));
    }

    // Solves amount() for the damage and returns 1 minus it, so a change to one formula needs the
    // same change in the other. With the numbers above, 81 gives exp(81 / 200) - 1, about 0.5, and
    // so a health of about 0.5. Amounts are whole numbers, so the way back is only approximate.
    double health(int level, int amount) const {
        if (!_logarithmic) {
            double damage = (std::log(amount / _ratingScale) - _ratingExponent * level) / _damageExponent;
            return roundHalfUp(100 * (1 - damage)) / 100;
        }
        double factor = amount * std::exp(-level * _ratingExponent) / (_damageScale * _ratingScale);
        return 1 - (std::exp(factor - _damageFactorShift / _damageScale) - _damageAmountShift);
    }

private:
    double number(const char* name) const { return constant("Repair" + _kind + name); }

    // Must stay the first member: number() reads it while the members below are being initialised.
    std::string _kind;
    double _ratingScale;
    double _ratingExponent;
    bool _logarithmic;
    double _damageExponent = 0;
    double _damageAmountShift = 0;
    double _damageScale = 0;
    double _damageFactorShift = 0;
};

}  // namespace

// Leaves the ships alone. The health and cargo capacity from the record hold until
// updateFleetStats() next replaces them by values computed from the ships.
void FleetVO::importData(const FleetData& data) {
    id = data.id;
    ownerID = data.ownerID;
    starbaseID = data.starbaseID;
    level = data.level;
    sectorLocationX = toInt(data.sectorLocationX);
    sectorLocationY = toInt(data.sectorLocationY);
    currentCargo = toInt(data.currentCargo);
    defendTarget = data.defendTarget;
    _name = StringUtil::htmlDecode(data.name);
    _currentHealth = data.currentHealth;
    _maxCargo = toInt(data.cargoCapacity);
    setSector(data.sector);
}

// Only an empty sector sets the state. With any other sector, the state stays as it is.
void FleetVO::setSector(const std::string& sector) {
    _sector = sector;
    if (sector.empty()) state = FleetStateEnum::DOCKED;
}

// Doesn't check for another ship in the slot. That ship would be overwritten and keep its
// fleetOwner, so the slot must be emptied first.
bool FleetVO::addShip(const std::shared_ptr<ShipVO>& ship, int slot) {
    if (slot < 0 || slot >= SLOTS || _ships[slot] == ship) return false;
    _ships[slot] = ship;
    ship->fleetOwner = id;
    updateFleetStats();
    return true;
}

bool FleetVO::removeShip(const ShipVO& ship) {
    auto slot = std::ranges::find(_ships, &ship, [](auto& one) { return one.get(); });
    if (slot == _ships.end()) return false;
    // The pointer that std::exchange returns keeps the ship alive until its fleetOwner is cleared.
    std::exchange(*slot, nullptr)->fleetOwner.clear();
    updateFleetStats();
    return true;
}

int FleetVO::getShipIndexByID(const std::string& shipID) const {
    for (int slot = 0; slot < SLOTS; ++slot)
        if (_ships[slot] && _ships[slot]->id == shipID) return slot;
    return -1;
}

std::string FleetVO::getShipIDByIndex(int slot) const {
    return slot >= 0 && slot < SLOTS && _ships[slot] ? _ships[slot]->id : "";
}

void FleetVO::updateFleetStats() {
    const bool repairedAsWhole = constant("isNewRepairSystemActive") > 0;
    _numOfShips = 0;
    _sectorSpeed = 0;
    _currentHealth = 0;
    _healthAmount = 0;
    _damage = 0;
    _powerUsage = 0;
    _maxCargo = 0;
    _repairCosts = {};
    _repairTime = 0;
    for (const auto& ship : _ships) {
        if (!ship) continue;
        ++_numOfShips;
        // 0 stands for "no ship yet", so the first ship sets the speed and slower ones lower it.
        if (_sectorSpeed == 0 || ship->mapSpeed() < _sectorSpeed) _sectorSpeed = ship->mapSpeed();
        _currentHealth += ship->currentHealth();
        _healthAmount += ship->healthAmount();
        // Added as double, since an int sum could overflow before toInt() sees it.
        _damage = toInt(double(_damage) + ship->shipDps());
        _powerUsage += ship->powerUsage();
        _maxCargo = toInt(double(_maxCargo) + ship->cargo());
        if (repairedAsWhole) continue;
        _repairCosts += ship->repairCosts();
        _repairTime = toInt(_repairTime + ship->currentRepairTime());
    }
    // Each ship weighs the same, whatever its size: healths of 1 and 0.5 give 0.75. An empty fleet
    // counts as whole, which also avoids dividing by zero.
    _currentHealth = _numOfShips > 0 ? _currentHealth / _numOfShips : 1;
    if (repairedAsWhole) {
        double damage = 1 - _currentHealth;
        _repairCosts.credits = RepairRule("Credits").amount(level, damage);
        _repairCosts.alloy = RepairRule("Resource").amount(level, damage);
        // Alloy, energy and synthetic share the "Resource" constants and thus one amount.
        _repairCosts.energy = _repairCosts.synthetic = _repairCosts.alloy;
        _repairTime = RepairRule("Time").amount(level, damage);
    }
}

int FleetVO::repairTime(const BaseVO& base) const {
    return toInt(StatCalcUtil::baseStatCalc(base, "repairSpeed", _repairTime));
}

int FleetVO::repairTime() const {
    return toInt(StatCalcUtil::baseStatCalc("repairSpeed", _repairTime));
}

double FleetVO::GetFleetHealthFromRepairTimeRemaining() const {
    return RepairRule("Time").health(level, repairTime());
}

double FleetVO::shownDamage(const ShipVO& ship) const {
    const double damage = 1 - ship.currentHealth();
    if (damage == 0 || !(constant("isNewRepairSystemActive") > 0)) return damage;
    if (_currentHealth == 1) return 0;  // the ships' healths have changed since _currentHealth was computed
    // Scales the ship's damage by the fleet's: with ship damage 0.4, a stored fleet health of 0.8
    // and 0.9 according to the time, 0.4 * 0.1 / 0.2 gives 0.2. The two healths come from
    // different calculations, so the ratio can leave the range and is clamped.
    return std::clamp(damage * (1 - GetFleetHealthFromRepairTimeRemaining()) / (1 - _currentHealth), 0.0, 1.0);
}

// A fleet has no record with fields, so every field is null. The value is static because the
// caller gets a reference to it.
const Value& FleetVO::getUnsafeValue(std::string_view) const {
    static const Value none(nullptr);
    return none;
}

std::string FleetVO::asset() const {
    auto first = std::ranges::find_if(_ships, [](auto& ship) { return ship != nullptr; });
    return first == _ships.end() ? "" : (*first)->asset();
}
