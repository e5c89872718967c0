#pragma once
#include "base/Numbers.h"
#include "model/sector/SectorPrototypes.h"

struct SectorData;

// A sector of the galaxy: its names, its background, and the look of its objects.
class SectorVO : public SectorPrototypes {
public:
    std::string id;
    static int numberOf(const std::string& id);  // 12 for "sector.12", 0 if the id has no number
    int appearanceSeed = 0;
    int neighborhood = 0;  // below 0: starbases can't be moved within the sector
    PrototypeVOPtr splitTestCohortPrototype;

    void importData(const SectorData& data);

    double width() const { return number("width"); }
    double height() const { return number("height"); }
    int numBackgroundSprites() const { return toInt(number("numBackgrounds")); }
    int numPlanetSprites() const { return toInt(number("numPlanets")); }
    std::string sectorFaction() const { return text("factionPrototype"); }
    std::string depotAsset() const { return text("depotAsset"); }
    std::string outpostAsset() const { return text("outpostAsset"); }
    std::string starbaseAsset() const { return text("baseAsset"); }
    std::string starbaseShieldAsset() const { return text("shieldAsset"); }
    std::string transgateAsset() const { return text("transgateAsset"); }

private:
    double number(const char* field) const {
        return sectorPrototype ? sectorPrototype->getUnsafeValue(field).number() : 0;
    }
    std::string text(const char* field) const {
        return sectorPrototype ? sectorPrototype->getUnsafeValue(field).text() : "";
    }
};
