#pragma once
#include "base/Signal.h"
#include "model/prototype/EquippedVO.h"

class Entity;
struct BuildingData;

// A building of a starbase. A finished one costs what its refit costs, any other what building it costs.
class BuildingVO : public EquippedVO {
public:
    std::string id;  // the client's own, with "clientside" in it, until the server has saved the building
    std::string baseID;
    std::string playerOwnerID;
    int baseX = 0;  // the first cell of its footprint on the build grid
    int baseY = 0;
    bool inHand = false;  // the player is moving it: it takes up no cells
    int homeX = 0;        // meanwhile: where it goes back to
    int homeY = 0;
    int buildState = 0;        // StarbaseBuildStateEnum
    double percentFilled = 0;  // of a resource depot, in quarters
    bool damaged = false;      // as its picture shows it
    bool destroyed = false;

    void importData(const BuildingData& data, PrototypeVOPtr prototype);
    void place(int x, int y);  // one in hand is seen there when the player lets go of it
    void popuplateFromEntity(const Entity& entity);
    bool built() const;  // the server knows it

    void equipModule(PrototypeVOPtr module, const std::string& slot);
    void equipRefitModule(PrototypeVOPtr module, const std::string& slot);  // without module, the slot is emptied
    void calculateCosts();
    PrototypeVOPtr firstModule() const;  // a turret's gun, a generator's shield; none while its slot is empty

    bool isShip() const override { return false; }
    int buildTimeSeconds() const override;
    int refitBuildTimeSeconds() const { return _refitBuildTime; }
    Resources costs() const override;
    Resources scrapCosts() const { return prototype()->costs() * SCRAP_VALUE; }  // what it gives back
    const std::string& constructionCategory() const { return getUnsafeValue("constructionCategory").text(); }
    int level() const { return getValue("level").integer(); }
    int sizeX() const { return getUnsafeValue("sizeX").integer(); }  // in cells
    int sizeY() const { return getUnsafeValue("sizeY").integer(); }

    double currentHealth() const { return _currentHealth; }  // 0 to 1
    void setCurrentHealth(double health);
    int currentRepairTime() const;          // seconds
    Signal<double, double> onHealthChange;  // the new health, and what was lost

    int buildingDps() const { return _buildingDps; }
    int forceShielding() const { return _forceShielding; }
    int explosiveShielding() const { return _explosiveShielding; }
    int energyShielding() const { return _energyShielding; }
    int shieldRadius() const;  // of a shield generator in units of the world, of a pylon's walls in coarse cells

private:
    double _currentHealth = 1;
    Resources _refitCosts;
    int _refitBuildTime = 0;
    int _buildingDps = 0;
    int _forceShielding = 0;
    int _explosiveShielding = 0;
    int _energyShielding = 0;
};
