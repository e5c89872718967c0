/*
 * Fills a sector from a server record and looks up the prototypes from which its getters read.
 */
#include "model/sector/SectorVO.h"

#include "base/Log.h"
#include "model/prototype/PrototypeModel.h"
#include "service/server/incoming/data/SectorRecords.h"
#include "util/StringUtil.h"

namespace {
const Logger logger("SectorVO");
}

int SectorVO::numberOf(const std::string& id) {
    const auto parts = StringUtil::split(id, '.');
    return parts.size() < 2 ? 0 : toInt(textNumber(parts[1]));
}

void SectorVO::importData(const SectorData& data) {
    id = data.id;
    appearanceSeed = data.appearanceSeed;
    neighborhood = toInt(data.neighborhood);
    find(data.prototype, data.sectorName, data.sectorEnum);
    splitTestCohortPrototype =
        PrototypeModel::instance().getSplitTestCohortPrototypeByName(data.splitTestCohortPrototype);
    // An unknown prototype is only logged: the sector stays usable, but width() and height()
    // return 0 and the asset names are empty.
    if (!sectorPrototype) logger.warn("Nobody knows {}, the kind of sector that {} is.", data.prototype, id);
}
