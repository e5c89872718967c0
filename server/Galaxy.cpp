#include "server/Galaxy.h"

#include "base/Numbers.h"
#include "model/prototype/PrototypeModel.h"

std::vector<std::shared_ptr<SectorData>> allSectors(const Rules& rules) {
    constexpr int OF_EACH_KIND = 2;
    constexpr int SEED_STEP = 7919;
    const auto& kinds = rules.texts.records("Sector");
    const auto& places = rules.texts.records("_Place");
    std::vector<std::shared_ptr<SectorData>> sectors;
    for (int part = 1; part <= OF_EACH_KIND; ++part) {
        for (const Value& kind : kinds) {
            int number = int(sectors.size()) + 1;
            auto sector = make<SectorData>();
            sector->id = "sector." + std::to_string(number);
            sector->prototype = kind["key"].text();
            sector->sectorName = places[std::size_t(number - 1) % kinds.size()]["key"].text();
            sector->sectorEnum = "Number" + std::to_string(part);
            sector->neighborhood = part;
            sector->appearanceSeed = number * SEED_STEP;
            sectors.push_back(sector);
        }
    }
    return sectors;
}

// Bases stand on a spiral around the sector's centre, far enough apart for the battles between them.
void placeBase(Account& captain, const SectorData& sector) {
    constexpr double CENTER = 4000;
    constexpr double FIRST = 900;
    constexpr double STEP = 60;
    constexpr double TURN = 2.4;  // radians
    double number = textNumber(captain.key()) - 1000;
    double distance = FIRST + STEP * std::fmod(number, 40);
    BaseData& base = captain.base();
    auto place = make<SectorData>();  // records are shared between messages: never changed in place
    place->id = sector.id;
    place->prototype = sector.prototype;
    place->appearanceSeed = sector.appearanceSeed;
    base.sector = place;
    base.sectorLocationX = int(CENTER + distance * std::cos(number * TURN));
    base.sectorLocationY = std::floor(CENTER + distance * std::sin(number * TURN));
    captain.stockChanged();
}
