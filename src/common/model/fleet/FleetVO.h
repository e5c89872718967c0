#pragma once
#include <array>
#include <map>

#include "base/Object.h"
#include "enum/FleetStateEnum.h"
#include "model/prototype/IPrototype.h"

class BaseVO;
class ShipVO;
struct FleetData;

// Up to six ships that travel and fight together, and their combined stats. As an IPrototype (an item with a price), a
// fleet stands for its own repair.
class FleetVO : public Object, public IPrototype {
public:
    // Places that need the same change, as they don't use SLOTS: the six points of formation() in pack/kit/Panels.cpp,
    // the "six places" in the greeting Ch0_M5 (pack/texts), and the keys F1 to F6 in the README.
    static constexpr int SLOTS = 6;
    using Ships = std::array<std::shared_ptr<ShipVO>, SLOTS>;  // null for an empty slot

    std::string id;
    std::string ownerID;
    std::string starbaseID;
    int level = 0;
    FleetStateEnum state = FleetStateEnum::DOCKED;
    int sectorLocationX = 0;
    int sectorLocationY = 0;
    int currentCargo = 0;
    std::string defendTarget;
    std::string battleServerAddress;  // of the battle in which the fleet fights
    bool inBattle = false;
    std::map<std::string, std::string> fleetGroupData;  // control groups in battles: the slots of each as digits

    void importData(const FleetData& data);
    const std::string& sector() const { return _sector; }  // empty while docked
    void setSector(const std::string& sector);
    void setName(const std::string& name) { _name = name; }

    const Ships& ships() const { return _ships; }
    bool addShip(const std::shared_ptr<ShipVO>& ship,
                 int slot);  // false if the slot already holds this ship, or doesn't exist
    bool removeShip(const ShipVO& ship);
    int getShipIndexByID(const std::string& shipID) const;  // -1 if the ship isn't in this fleet
    std::string getShipIDByIndex(int slot) const;           // empty if the slot is

    // Computes the combined stats again. Must be called after a ship of the fleet has changed.
    void updateFleetStats();
    int numOfShips() const { return _numOfShips; }
    double sectorSpeed() const { return _sectorSpeed; }      // speed of the slowest ship
    double currentHealth() const { return _currentHealth; }  // mean of the ships, 0 to 1
    void setCurrentHealth(double health) { _currentHealth = health; }
    double healthAmount() const { return _healthAmount; }
    int damage() const { return _damage; }  // per second
    double powerUsage() const { return _powerUsage; }
    int maxCargo() const { return _maxCargo; }
    int cargoPercent() const { return cargoPercent(currentCargo); }
    int cargoPercent(int cargo) const { return _maxCargo ? toInt(double(cargo) / _maxCargo * 100) : 0; }
    bool needsRepair() const { return _numOfShips > 0 && _currentHealth < 1; }
    int repairTime(const BaseVO& base) const;  // seconds, at the base's present repair speed
    int repairTime() const;                    // at the client's current base

    // While a fleet is repaired as a whole: the health that corresponds to the remaining time.
    double GetFleetHealthFromRepairTimeRemaining() const;
    // The ship's damage, 0 to 1. During the repair of a whole fleet, the damage falls with the remaining time.
    double shownDamage(const ShipVO& ship) const;

    const Value& getValue(std::string_view field) const override { return getUnsafeValue(field); }
    const Value& getUnsafeValue(std::string_view field) const override;
    std::string name() const override { return _name; }
    std::string asset() const override;  // the first ship's asset; empty without ships
    int buildTimeSeconds() const override { return repairTime(); }
    Resources costs() const override { return _repairCosts; }

private:
    std::string _name;
    std::string _sector;
    Ships _ships;
    int _numOfShips = 0;
    double _sectorSpeed = 0;
    double _currentHealth = 1;
    double _healthAmount = 0;
    int _damage = 0;
    double _powerUsage = 0;
    int _maxCargo = 0;
    Resources _repairCosts;
    int _repairTime = 0;
};
