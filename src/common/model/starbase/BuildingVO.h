#pragma once
#include "base/Signal.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/prototype/EquippedVO.h"

struct BuildingData;

// A building of a starbase. Its costs() are those of its refit if it is finished, otherwise those of its construction.
class BuildingVO : public EquippedVO {
public:
    static constexpr int HIGHEST_LEVEL = 10;

    std::string id;  // a clientID() until the server has saved the building
    std::string baseID;
    std::string playerOwnerID;
    int baseX = 0;  // first cell of its footprint on the build grid
    int baseY = 0;
    bool inHand = false;  // the player is moving it, so it occupies no cells
    int homeX = 0;        // position to which it returns if the move is cancelled
    int homeY = 0;
    StarbaseBuildStateEnum buildState = StarbaseBuildStateEnum::UNKNOWN;
    double percentFilled = 0;  // fill level of a resource depot, in steps of a quarter
    bool damaged = false;      // whether its picture shows damage
    bool destroyed = false;

    void importData(const BuildingData& data, PrototypeVOPtr prototype);
    // Sets the position on the grid. While the player moves the building, sets the position to which it returns if he
    // cancels.
    void place(int x, int y);
    void popuplateFromEntity(const std::string& entityID);
    bool built() const;  // whether the server knows the building

    void equipModule(PrototypeVOPtr module, const std::string& slot);
    void equipRefitModule(PrototypeVOPtr module, const std::string& slot);  // a null module empties the slot
    void calculateCosts();
    PrototypeVOPtr firstModule() const;  // a turret's weapon or a generator's shield; null if the slot is empty

    bool isShip() const override { return false; }
    int buildTimeSeconds() const override;
    int refitBuildTimeSeconds() const { return _refitBuildTime; }
    Resources costs() const override;
    Resources scrapCosts() const;  // resources that recycling returns, also for the modules
    const std::string& constructionCategory() const { return getUnsafeValue("constructionCategory").text(); }
    int level() const { return getValue("level").integer(); }
    int sizeX() const { return getUnsafeValue("sizeX").integer(); }  // in cells
    int sizeY() const { return getUnsafeValue("sizeY").integer(); }

    double currentHealth() const { return _currentHealth; }  // 0 to 1
    void setCurrentHealth(double health);
    int currentRepairTime() const;          // seconds
    Signal<double, double> onHealthChange;  // the new health, and the loss

    int buildingDps() const { return _buildingDps; }
    int forceShielding() const { return _forceShielding; }
    int explosiveShielding() const { return _explosiveShielding; }
    int energyShielding() const { return _energyShielding; }
    int shieldRadius() const;  // for shield generators in world units, for pylons (length of walls) in coarse cells

private:
    double _currentHealth = 1;
    Resources _refitCosts;
    int _refitBuildTime = 0;
    int _buildingDps = 0;
    int _forceShielding = 0;
    int _explosiveShielding = 0;
    int _energyShielding = 0;
};
