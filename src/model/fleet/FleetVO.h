#pragma once
#include <array>
#include <map>

#include "base/Object.h"
#include "enum/FleetStateEnum.h"
#include "model/prototype/IPrototype.h"

class ShipVO;
struct FleetData;

// Up to six ships that travel and fight together, and what they come to in sum. As an item to buy it is its own repair.
class FleetVO : public Object, public IPrototype {
public:
    static constexpr int SLOTS = 6;
    using Ships = std::array<std::shared_ptr<ShipVO>, SLOTS>;  // empty slots are none

    std::string id;
    std::string ownerID;
    std::string starbaseID;
    int level = 0;
    int state = FleetStateEnum::DOCKED;
    int sectorLocationX = 0;
    int sectorLocationY = 0;
    int currentCargo = 0;
    std::string defendTarget;
    std::string battleServerAddress;  // of the battle that it fights in
    bool inBattle = false;
    std::map<std::string, std::string> fleetGroupData;  // control groups in battle, each as the digits of its slots

    void importData(const FleetData& data);
    const std::string& sector() const { return _sector; }  // empty while docked
    void setSector(const std::string& sector);
    void setName(const std::string& name) { _name = name; }

    const Ships& ships() const { return _ships; }
    bool addShip(const std::shared_ptr<ShipVO>& ship,
                 int slot);  // false: it is there already, or there is no such slot
    bool removeShip(const ShipVO& ship);
    int getShipIndexByID(const std::string& shipID) const;  // -1 for none
    std::string getShipIDByIndex(int slot) const;           // empty for none

    // Sums up the ships anew. Their own changes call for it.
    void updateFleetStats();
    int numOfShips() const { return _numOfShips; }
    double sectorSpeed() const { return _sectorSpeed; }      // the slowest ship's
    double currentHealth() const { return _currentHealth; }  // the ships' mean, 0 to 1
    void setCurrentHealth(double health) { _currentHealth = health; }
    double healthAmount() const { return _healthAmount; }
    int damage() const { return _damage; }  // a second
    double powerUsage() const { return _powerUsage; }
    int maxCargo() const { return _maxCargo; }
    int cargoPercent() const { return cargoPercent(currentCargo); }
    int cargoPercent(int cargo) const { return _maxCargo ? toInt(double(cargo) / _maxCargo * 100) : 0; }
    bool needsRepair() const { return _numOfShips > 0 && _currentHealth < 1; }
    int repairTime() const;  // seconds, as fast as the base works now

    // The health that the repair time stands for, under the rules by which fleets are repaired as a whole.
    double GetFleetHealthFromRepairTimeRemaining() const;
    double shownDamage(const ShipVO& ship) const;  // 0 to 1; under those rules it goes down with the repair time

    const Value& getValue(std::string_view field) const override { return getUnsafeValue(field); }
    const Value& getUnsafeValue(std::string_view field) const override;
    std::string name() const override { return _name; }
    std::string asset() const override;  // of its first ship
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
