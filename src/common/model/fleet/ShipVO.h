#pragma once
#include "model/prototype/EquippedVO.h"

struct ShipData;

// A ship, or the design of one. As an IPrototype (an item with a price), it stands for its construction, or if it
// exists for its refit.
class ShipVO : public EquippedVO {
public:
    std::string id;  // a clientID() until the server has saved the ship
    std::string ownerID;
    std::string fleetOwner;  // id of its fleet; empty for none
    // The ship's place according to the server. It differs from `fleetOwner` while a change is on its way.
    struct FleetSlot {
        std::string fleet;  // id; empty for none
        int slot = 0;
    } storedSlot;
    double storedHealth = 1;  // 0 to 1; before the last repair was ordered, or in a later record
    std::string shipName;
    std::string refitShipName;  // new name that the next refit gives the ship

    // Call calculateCosts() after changing these.
    bool built = false;
    bool refiting = false;

    void importData(const ShipData& data, PrototypeVOPtr hull);
    std::shared_ptr<ShipVO> clone() const;  // an undamaged copy without an id, for planning a refit

    void setPrototype(PrototypeVOPtr hull) override;  // a new hull has no modules
    void setNewShipName(const std::string& name);
    void equipModule(PrototypeVOPtr module, const std::string& slot);
    void equipRefitModule(PrototypeVOPtr module, const std::string& slot);  // a null module empties the slot
    void calculateCosts();

    bool isShip() const override { return true; }
    int buildTimeSeconds() const override { return _buildTime; }
    Resources costs() const override { return _buildCosts; }

    double currentHealth() const { return _currentHealth; }  // 0 to 1
    void setCurrentHealth(double health);

    // Stats including the effects of all modules.
    double healthAmount() const { return _healthAmount; }
    double mapSpeed() const { return stat("mapSpeed"); }
    double loadSpeed() const { return stat("loadSpeed"); }
    int cargo() const { return toInt(stat("cargo")); }
    int shipDps() const { return _shipDps; }
    int maxRange() const { return _maxRange; }
    int powerUsage() const { return _powerUsage; }
    double accelerationTime() const;  // seconds to full speed, while the stat of this name is the acceleration
    std::string tooltip() const;

    // For the ship's present damage.
    Resources repairCosts() const { return _repairCosts * damage(); }
    double currentRepairTime() const { return _repairTime * damage(); }
    double healthGainedASecond() const { return _healthGainedASecond; }  // during repairs

    const Resources& scrapCosts() const { return _scrapCosts; }  // resources that scrapping returns

    // Stats of the hull without modules.
    double health() const { return number("health"); }
    double rotationSpeed() const { return number("rotationSpeed"); }
    double maxSpeed() const { return number("maxSpeed"); }
    double evasion() const { return number("evasion"); }
    double armor() const { return number("armor"); }
    double profile() const { return number("profile"); }
    double masking() const { return number("masking"); }
    int power() const { return toInt(number("power")); }
    const std::string& rarity() const { return getUnsafeValue("rarity").text(); }
    const Value::List& slots() const { return getUnsafeValue("slots").list(); }

private:
    double number(const char* field) const;
    double stat(const char* name) const;
    double damage() const { return _currentHealth < 1 ? 1 - _currentHealth : 0; }

    double _currentHealth = 1;
    double _healthAmount = 0;
    int _shipDps = 0;
    int _maxRange = 0;
    int _powerUsage = 0;
    Resources _buildCosts;
    int _buildTime = 0;
    Resources _repairCosts;  // cost of a repair from 0 to full health
    double _repairTime = 0;
    double _healthGainedASecond = 0;
    Resources _scrapCosts;
};
