/*
 * Builds the sector records from the rule tables and puts captains' bases into them. allSectors()
 * makes new records at each call, homeSector() picks one of these by its prototype, and
 * placeBase() writes a sector and a point into the captain's base. The captain's bookmarks of the
 * base must move in the same step, because they are recognised by its old position.
 */
#include "server/Galaxy.h"

#include <algorithm>

#include "base/Numbers.h"
#include "enum/FactionEnum.h"
#include "model/prototype/PrototypeModel.h"

namespace {

constexpr int FIRST_PLAYER = 1000;

std::shared_ptr<SectorData> makeSector(int number, const std::string& kind, const std::string& name, int part) {
    constexpr int SEED_STEP = 39250;  // chosen so that each faction's home sector gets a planet in its sky
    auto sector = make<SectorData>();
    sector->id = "sector." + std::to_string(number);
    sector->prototype = kind;
    sector->sectorName = name;
    sector->sectorEnum = "Number" + std::to_string(part);
    sector->neighborhood = part;
    sector->appearanceSeed = number * SEED_STEP;
    return sector;
}

// Key 1003 gives 3, from which placeBase() derives the spot on the spiral.
int numberOf(const Account& captain) {
    return int(textNumber(captain.key())) - FIRST_PLAYER;
}

}  // namespace

std::vector<std::shared_ptr<SectorData>> allSectors(const Rules& rules) {
    constexpr std::size_t OF_EACH_KIND = 2;
    const auto& places = rules.texts.records("_Place");
    std::vector<std::shared_ptr<SectorData>> sectors;
    // The first sectors of all kinds come before the second ones, so the search in homeSector()
    // finds the first of the two with the same prototype.
    for (std::size_t part = 0; part < OF_EACH_KIND; ++part)
        for (const Value& kind : rules.texts.records("_Sector")) {
            const Value::List& numbers = kind["_numbers"].list();
            // Both sectors of a kind take their name from the kind's first number, counted from 1,
            // and differ in sectorEnum: Number1 or Number2.
            const std::string& name = places.at(std::size_t(numbers.at(0).integer()) - 1)["key"].text();
            sectors.push_back(makeSector(numbers.at(part).integer(), kind["key"].text(), name, int(part) + 1));
        }
    return sectors;
}

std::shared_ptr<SectorData> homeSector(const std::string& faction, const Rules& rules) {
    const auto sectors = allSectors(rules);
    const std::string home = std::string(FactionEnum::getFactionShort(faction)) + "_Home";
    const auto found = std::ranges::find(sectors, home, [](auto& sector) { return sector->prototype; });
    return found == sectors.end() ? sectors.front() : *found;
}

bool isOfEmpire(const SectorData& sector, const Rules& rules) {
    return rules.tables.getSectorPrototypeByName(sector.prototype)->getValue("factionPrototype").text() ==
           FactionEnum::CASTOVAR;
}

// Bases stand on a spiral around the sector's centre, far enough apart for the battles between them.
void placeBase(Account& captain, const SectorData& sector) {
    constexpr double CENTER = 4000;
    constexpr double FIRST = 900;
    constexpr double STEP = 60;
    constexpr double TURN = 2.4;  // radians
    double number = numberOf(captain);
    // The distance repeats after 40 captains, but the angle doesn't: numbers 1 and 41 both get
    // 960, at 2.4 and 98.4 radians. The largest distance is 900 + 60 * 39 = 3240, less than
    // CENTER, so coordinates stay positive.
    double distance = FIRST + STEP * std::fmod(number, 40);
    placeBase(captain, sector,
              {CENTER + distance * std::cos(number * TURN), CENTER + distance * std::sin(number * TURN)});
}

void placeBase(Account& captain, const SectorData& sector, Point place) {
    BaseData& base = captain.base();
    auto bookmarks = make<BookmarksData>();
    // Works on copies and has to run before the base's fields change below, as it compares each
    // bookmark with the old position. A base without a sector has no bookmarks to move.
    for (BookmarkData bookmark : captain.player().bookmarks->bookmarks) {
        if (base.sector && bookmark.sector == base.sector->id && bookmark.x == base.sectorLocationX &&
            bookmark.y == base.sectorLocationY)
            markPlace(bookmark, sector, place);
        bookmarks->bookmarks.push_back(bookmark);
    }
    captain.player().bookmarks = bookmarks;
    auto home = make<SectorData>();  // a new record, as messages may share the old one
    home->id = sector.id;
    home->prototype = sector.prototype;
    home->appearanceSeed = sector.appearanceSeed;
    base.sector = home;
    base.sectorLocationX = int(place.x);
    base.sectorLocationY = std::floor(place.y);
    captain.stockChanged();
}

void markPlace(BookmarkData& bookmark, const SectorData& sector, Point place) {
    bookmark.sector = sector.id;
    bookmark.sectorNamePrototype = sector.sectorName;
    bookmark.sectorEnumPrototype = sector.sectorEnum;
    bookmark.sectorPrototype = sector.prototype;
    bookmark.x = int(place.x);
    bookmark.y = int(place.y);
}
