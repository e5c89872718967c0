/*
 * Holds the current sector and the lists of destinations, filled from server records, and tells
 * listeners when the sector or the selected fleet is set. New destinations send no signal.
 */
#include "model/sector/SectorModel.h"

#include "service/language/Localization.h"
#include "service/server/incoming/data/SectorRecords.h"

namespace {

SectorModel::Sectors import(const std::vector<std::shared_ptr<SectorData>>& sectors) {
    SectorModel::Sectors list;
    for (const auto& data : sectors) {
        list.push_back(std::make_shared<SectorVO>());
        list.back()->importData(*data);
    }
    return list;
}

}  // namespace

void SectorModel::setFocusFleetID(const std::string& fleetID) {
    _focusFleetID = fleetID;
    _selectedFleetIDChanged.dispatch();
}

void SectorModel::updateSector(const SectorData& data) {
    // The sector is filled before the signal, so listeners can already read its new values from
    // this model.
    _sector.importData(data);
    _sectorChangeSignal.dispatch(data.id);
}

void SectorModel::addDestinations(const std::vector<std::shared_ptr<SectorData>>& sectors) {
    _destinations = import(sectors);
}

void SectorModel::addPrivateDestinations(const std::vector<std::shared_ptr<SectorData>>& sectors) {
    _privateDestinations = import(sectors);
}

// Private destinations are searched first and win if both lists have the id. An unknown id gives
// an empty text.
std::string SectorModel::getSectorNameFromID(const std::string& id) const {
    for (const Sectors* list : {&_privateDestinations, &_destinations})
        for (const auto& sector : *list)
            if (sector->id == id)
                return Localization::getString(sector->sectorName()) + " " +
                       Localization::getString(sector->sectorEnum());
    return "";
}
