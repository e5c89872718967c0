#pragma once
#include "base/Geometry.h"
#include "base/Signal.h"
#include "model/Model.h"
#include "model/sector/SectorVO.h"

// The sector that the player sees or is about to enter, and the sectors to which he may travel.
class SectorModel : public Model {
public:
    using Sectors = std::vector<std::shared_ptr<SectorVO>>;

    // Destination of the next sector change, and what to show there.
    std::string targetSector;  // id of the sector; kept until the player chooses another one
    bool viewBase = false;     // show the player's base instead of a fleet
    bool viewMission = false;
    Point focusLocation;
    std::string launchedFleet;  // id of a fleet that is leaving the base, and may come out later; empty for none

    // The selected fleet, which the view follows. Setting it always tells the listeners, even if it stays the same.
    const std::string& focusFleetID() const { return _focusFleetID; }
    void setFocusFleetID(const std::string& fleetID);
    void addSelectedFleetIDChangedListener(const Listener<>& listener) { _selectedFleetIDChanged.add(listener); }

    // The last choice in the menu of destinations, by the faction that holds the sector; -1 for none.
    int vurContextMenuDefaultIndex = -1;
    int rozContextMenuDefaultIndex = -1;
    int sovContextMenuDefaultIndex = -1;
    int csContextMenuDefaultIndex = -1;

    void updateSector(const SectorData& data);
    void addSectorChangeListener(const Listener<const std::string&>& listener) { _sectorChangeSignal.add(listener); }
    const SectorVO& currentSectorVO() const { return _sector; }
    const std::string& sectorID() const { return _sector.id; }
    std::string sectorName() const { return _sector.sectorName(); }
    std::string sectorEnum() const { return _sector.sectorEnum(); }
    std::string sectorFaction() const { return _sector.sectorFaction(); }
    const PrototypeVOPtr& sectorPrototype() const { return _sector.sectorPrototype; }
    int appearanceSeed() const { return _sector.appearanceSeed; }
    int neighborhood() const { return _sector.neighborhood; }
    int numBackgroundSprites() const { return _sector.numBackgroundSprites(); }
    int numPlanetSprites() const { return _sector.numPlanetSprites(); }
    std::string depotAsset() const { return _sector.depotAsset(); }
    std::string outpostAsset() const { return _sector.outpostAsset(); }
    std::string starbaseAsset() const { return _sector.starbaseAsset(); }
    std::string starbaseShieldAsset() const { return _sector.starbaseShieldAsset(); }
    std::string transgateAsset() const { return _sector.transgateAsset(); }
    double width() const { return _sector.width(); }
    double height() const { return _sector.height(); }

    // These two replace the previous list.
    void addDestinations(const std::vector<std::shared_ptr<SectorData>>& sectors);
    void addPrivateDestinations(const std::vector<std::shared_ptr<SectorData>>& sectors);
    const Sectors& destinations() const { return _destinations; }
    const Sectors& privateDestinations() const { return _privateDestinations; }
    std::string getSectorNameFromID(const std::string& id) const;  // display name of a destination

private:
    SectorVO _sector;
    std::string _focusFleetID;
    Sectors _destinations;
    Sectors _privateDestinations;
    Signal<const std::string&> _sectorChangeSignal;
    Signal<> _selectedFleetIDChanged;
};
