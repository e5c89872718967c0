/*
 * Looks up a sector's prototypes by name. Until find() has run, all three are null and the text
 * keys empty; each call replaces all three.
 */
#include "model/sector/SectorPrototypes.h"

#include "model/prototype/PrototypeModel.h"

void SectorPrototypes::find(const std::string& sector, const std::string& sectorName, const std::string& sectorEnum) {
    const PrototypeModel& prototypes = PrototypeModel::instance();
    sectorPrototype = prototypes.getSectorPrototypeByName(sector);
    sectorNamePrototype = prototypes.getSectorNamePrototypeByName(sectorName);
    sectorEnumPrototype = prototypes.getSectorNamePrototypeByName(sectorEnum);
}
