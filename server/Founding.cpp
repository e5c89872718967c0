/*
 * Gives new captains their belongings, mostly from records in the text tables. settle runs
 * addCharacter first, since the later steps read the player and the base, and then either
 * startSmall or startGrown. The order within startGrown matters too: buildings decide which
 * research is done, ships are equipped with what the captain may build, and the battles are
 * credited to finished fleets. settleNeighbours adds captains who get a base, a rating and scores,
 * but no buildings or ships; meetNeighbours picks opponents and writers of letters from the
 * world's neighbours.
 */
#include "server/Founding.h"

#include <algorithm>

#include "base/Clock.h"
#include "enum/FactionEnum.h"
#include "enum/server/AllianceRankEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "requirements/Requirements.h"
#include "server/Alliances.h"
#include "server/Docks.h"
#include "server/Galaxy.h"
#include "server/Mailroom.h"
#include "server/Shop.h"
#include "server/Trade.h"

using BuildState = StarbaseBuildStateEnum;

namespace {

// Fits a ship with simple modules (grades 1 and 2) that the captain can build, as many as the hull has power for, and
// each slot with another kind.
void equip(ShipData& ship, const Account& captain, const Rules& rules) {
    auto hull = rules.tables.getShipPrototype(ship.prototype);
    double power = hull->getValue("power").number();
    std::size_t turn = 0;
    PrototypeList parts{hull};  // the hull and the chosen modules
    for (const Value& slot : hull->getValue("slots").list()) {
        const std::string& type = rules.tables.getSlotPrototype(slot.text())->getValue("slotType").text();
        const PrototypeList& modules = rules.tables.getModulesBySlotType(type);
        std::string chosen;
        // Tries each module of the slot's type once, from place turn on and round the end of the
        // list. With 27 modules and turn at 18, that is 18 to 26, then 0 to 17.
        for (std::size_t i = 0; i < modules.size() && chosen.empty(); ++i) {
            const PrototypeVOPtr& module = modules[(i + turn) % modules.size()];
            double draws = module->getValue("powerCost").number();
            bool used = std::ranges::count(parts, module) || !Requirements::fitsBeside(*module, parts);
            bool simple = module->name().ends_with("1") || module->name().ends_with("2");
            // power is what the hull has left: of 100, modules that draw 40 and 35 leave 25, so
            // one that draws 30 is passed over and the search goes on.
            if (!simple || used || draws > power || !rules.met(captain, *module) ||
                !Requirements::helps(*module, parts))
                continue;
            chosen = module->name();
            parts.push_back(module);
            power -= draws;
        }
        constexpr std::size_t NEXT_KIND = 9;  // the list has nine grades of each kind in a row
        // Moves on even if the slot stayed empty, so that the next slot begins its search at
        // another kind.
        turn += NEXT_KIND;
        // A slot for which nothing was found is listed with an empty module name.
        ship.modules.push_back({slot.text(), chosen});
    }
}

}  // namespace

Founding::Founding(Rules& rules, Works& works, World& world, const Missions& missions, const Alliances& alliances,
                   bool beginners)
    : _rules(rules), _works(works), _world(world), _missions(missions), _alliances(alliances), _beginners(beginners) {}

void Founding::addCharacter(Account& captain, const std::string& faction, const std::string& race,
                            const std::string& name) const {
    auto player = make<BaselinePlayerData>();
    player->id = captain.key();
    player->faction = faction;
    player->avatarName = race;
    player->name = name;
    player->homeBase = captain.key() + ".base1";
    captain.property->players = {player};
    auto base = make<BaseData>();
    base->id = player->homeBase;
    base->ownerID = captain.key();
    base->lastUpdateTimeUTCMillis = Clock::epoch();
    captain.property->bases = {base};
    // Needs the base record, and comes before enter and addCaptain, which so receive a captain
    // whose player, base and place are set.
    placeBase(captain, *homeSector(faction, _rules));
    _rules.enter(captain);
    _world.addCaptain(captain);
}

void Founding::settle(Account& captain, const std::string& faction, const std::string& race,
                      const std::string& name) const {
    addCharacter(captain, faction, race, name);
    // Comes before startGrown, whose addContract changes trade routes that exist and creates none.
    meetCorporations(captain, _rules);
    if (_beginners)
        startSmall(captain);
    else
        startGrown(captain);
    auto settings = make<BaselineSettingData>();
    settings->id = captain.key() + ".settings";
    captain.property->settings = {settings};
    _world.touch();
}

void Founding::addBase(Account& captain, const std::string& table) const {
    for (const Value& row : _rules.texts.records(table)) {
        auto building = captain.newBuilding(row["building"].text(), row["x"].integer(), row["y"].integer());
        // Without a health in the row, the building keeps the value it has from newBuilding.
        if (!row["health"].is(Value::ABSENT)) building->currentHealth = row["health"].number();
        auto prototype = _rules.tables.getBuildingPrototype(building->type);
        const std::string& module = row["module"].text();
        // A row names one module at most, which goes into the first slot of the building.
        if (!module.empty()) building->modules = {{prototype->getValue("slots").list()[0].text(), module}};
        captain.property->buildings.push_back(building);
        captain.addScore("BuildingLevels", prototype->getValue("level").integer());
        captain.changed(building);
    }
    // Once is enough, after all buildings of the table are in place.
    _rules.rate(captain);
}

// Adds the resources, palladium and experience of the table's only record.
void Founding::addStock(Account& captain, const std::string& table) const {
    const Value& row = _rules.texts.records(table).front();
    Stock stock;
    stock.credits = row["credits"].number();
    stock.alloy = row["alloy"].number();
    stock.energy = row["energy"].number();
    stock.synthetic = row["synthetic"].number();
    stock.palladium = row["palladium"].number();
    _rules.deposit(captain, stock);
    // Replaces the captain's experience, while the stock above is deposited.
    captain.player().xp = row["experience"].integer();
}

// The ship is finished and undamaged, but has no modules and no fleet: callers fit it and may pass
// it to addFleet. It counts in the scores like a ship that Docks::built completes.
std::shared_ptr<ShipData> Founding::makeShip(Account& captain, const std::string& hull) const {
    auto ship = make<ShipData>();
    ship->id = captain.newID("ship");
    ship->prototype = hull;
    ship->ownerID = captain.key();
    ship->currentHealth = 1;
    ship->buildState = BuildState::DONE;
    captain.property->ships.push_back(ship);
    captain.addScore("ShipsBuilt", 1);
    return ship;
}

void Founding::addFleet(Account& captain, const std::string& name,
                        const std::vector<std::shared_ptr<ShipData>>& ships) const {
    auto fleet = newFleet(captain, captain.text(name));
    // The order of the list gives the places in the fleet. The ships must name their fleet before
    // sumUp, which finds them by fleetOwner.
    for (std::size_t slot = 0; slot < ships.size(); ++slot) {
        ships[slot]->fleetOwner = fleet->id;
        ships[slot]->positionIndex = int(slot);
    }
    sumUp(captain, *fleet, _rules);
}

void Founding::startSmall(Account& captain) const {
    addBase(captain, "_StartBase");
    std::vector<std::shared_ptr<ShipData>> ships;
    const std::string people = FactionEnum::getFactionShort(captain.player().faction);
    for (const Value& row : _rules.texts.records("_StartFleet")) {
        // Hull names start with the short form of their faction, so the rows for other factions
        // are passed over.
        if (!row["ship"].text().starts_with(people)) continue;
        ships.push_back(makeShip(captain, row["ship"].text()));
        const Value::List& slots = row["slots"].list();
        // The two lists belong together by index, so a row needs an entry in modules for each of
        // its slots.
        for (std::size_t i = 0; i < slots.size(); ++i)
            ships.back()->modules.push_back({slots[i].text(), row["modules"].list()[i].text()});
    }
    addFleet(captain, "FirstFleet", ships);
    // The fleet starts beside the base: there the training's first battle begins.
    FleetData& fleet = *captain.property->fleets.back();
    // newFleet appends to the list, so the last fleet is the one just added. Its place, 250 to the
    // right of the base, is also the first one that comeOut tries.
    fleet.sector = captain.base().sector->id;
    fleet.sectorLocationX = captain.base().sectorLocationX + 250;
    fleet.sectorLocationY = captain.base().sectorLocationY;
    addStock(captain, "_StartStock");
    _missions.begin(captain, "FTE_" + people + "_Intro");
}

void Founding::startGrown(Account& captain) const {
    addBase(captain, "_GrownBase");
    // Needs the buildings, as the levels of the laboratories decide. The fleets come afterwards,
    // since equip asks whether the captain meets a module's requirements.
    addResearch(captain);
    addFleets(captain);
    addStock(captain, "_GrownStock");
    const Value& belongings = _rules.texts.records("_GrownBelongings").front();
    for (const Value& buff : belongings["buffs"].list()) giveBuff(captain, _rules, _works, buff.text());
    for (const Value& blueprint : belongings["blueprints"].list()) grantBlueprint(captain, blueprint.text(), 2);
    for (const Value& contract : belongings["contracts"].list()) addContract(captain, contract.text());
    markHome(captain);
    _missions.begin(captain, std::string(FactionEnum::getFactionShort(captain.player().faction)) + "_Ch5_M1");
    // Needs the fleets, which addBattle enters as the winners.
    meetNeighbours(captain);
}

void Founding::addFleets(Account& captain) const {
    const std::string people = FactionEnum::getFactionShort(captain.player().faction);
    for (const Value& row : _rules.texts.records("_GrownFleet")) {
        std::vector<std::shared_ptr<ShipData>> ships;
        for (const Value& hull : row["ships"].list()) {
            ships.push_back(makeShip(captain, people + "_" + hull.text()));
            ships.back()->currentHealth = row["health"].number();
            equip(*ships.back(), captain, _rules);
        }
        // Ships of a row without a name belong to the captain, but to no fleet.
        if (!row["name"].text().empty()) addFleet(captain, row["name"].text(), ships);
    }
}

void Founding::addContract(Account& captain, const std::string& prototype) const {
    constexpr double REPUTATION = 60;
    const std::string& corporation =
        _rules.tables.getContractPrototypeByName(prototype)->getValue("contractGroup").text();
    const TradeRouteUtil::Terms terms = TradeRouteUtil::defaultTerms();
    for (auto& route : captain.property->tradeRoutes) {
        // The contract goes to the route of its own corporation. Without such a route, nothing
        // happens.
        if (route->factionPrototype != corporation) continue;
        route->reputation = REPUTATION;
        agree(*route, prototype, terms);
        captain.changed(route);
        // Rules::HOUR is in milliseconds and the work's time in seconds, so a duration of 24 hours
        // would become 86400.
        _works.run(captain, RequestEnum::STARBASE_NEGOTIATE_CONTRACT, route->id, terms.duration * Rules::HOUR / 1000);
    }
}

void Founding::markHome(Account& captain) const {
    const BaseData& base = captain.base();
    BookmarkData home;
    home.name = captain.text("Home");
    markPlace(home, *byID(allSectors(_rules), base.sector->id), base.sectorLocation());
    // Replaces the whole list, so that home is the captain's only bookmark.
    captain.player().bookmarks->bookmarks = {home};
}

// Gives a grown captain a past: up to three battles against neighbours of other factions, and letters about them. The
// first letter, a welcome, comes from a neighbour in the same sector if there is one.
void Founding::meetNeighbours(Account& captain) const {
    constexpr std::size_t MET = 3;
    // A neighbour of the captain's own faction will do here, while the battles below are only
    // against other factions.
    const auto nextDoor = std::ranges::find_if(_world.captains, [&](auto& one) {
        return one->isNeighbour() && one->base().sector->id == captain.base().sector->id;
    });
    for (auto& neighbour : _world.captains) {
        const bool enemy = neighbour->isNeighbour() && neighbour->player().faction != captain.player().faction;
        // The stored battles serve as the counter: once there are three, the remaining neighbours
        // are passed over.
        if (!enemy || captain.battles.size() == MET) continue;
        addBattle(captain, *neighbour);
        // addBattle has already added its entry, so the numbers start at 1: the first letter uses
        // the texts Neighbour1.Subject and Neighbour1.Text.
        const std::string letter = "Neighbour" + std::to_string(captain.battles.size());
        // Without a neighbour in the same sector, the first letter comes from the defeated one. If
        // no neighbour is of another faction, no letter is sent at all, not even the welcome.
        const bool welcomes = captain.battles.size() == 1 && nextDoor != _world.captains.end();
        deliverLetter(captain, (welcomes ? *nextDoor : neighbour).get(), captain.text(letter + ".Subject"),
                      captain.text(letter + ".Text"));
    }
}

// Adds all research that needs no blueprint and that the base's laboratories could have finished long ago.
void Founding::addResearch(Account& captain) const {
    constexpr int LEVELS_BEHIND = 1;
    const BaseVO& base = _rules.base(captain);
    for (auto& record : _rules.tables.getResearchPrototypes()) {
        auto laboratory = base.getHighestBuilding(record->getValue("requiredBuildingClass").text());
        const std::string& faction = record->getValue("requiredFaction").text();
        // Research that needs a laboratory of level 4 counts as done from level 5 on. The pointer
        // is tested first, since the base may lack that laboratory. An empty faction means that
        // the research is open to all.
        bool done = laboratory &&
                    record->getValue("requiredBuildingLevel").integer() + LEVELS_BEHIND <= laboratory->level() &&
                    record->getValue("requiredBlueprint").text().empty() &&
                    (faction.empty() || faction == captain.player().faction);
        if (!done) continue;
        auto research = make<ResearchData>();
        research->id = captain.newID("research");
        research->baseID = captain.base().id;
        research->playerOwnerID = captain.key();
        research->prototype = record->name();
        research->buildState = BuildState::DONE;
        captain.property->research.push_back(research);
        captain.changed(research);
        captain.addScore("ResearchDone", 1);
    }
}

void Founding::addBattle(Account& captain, const Account& enemy) const {
    constexpr double LASTED = millis(4min);
    auto battle = make<BattleLogDetailsResponse>();
    battle->battleKey = captain.newID("battle");
    // The battles go back in steps of five hours: the first began 5 hours ago, the second 10 and
    // the third 15.
    battle->startTime = Clock::epoch() - Rules::HOUR * 5 * double(captain.battles.size() + 1);
    battle->endTime = battle->startTime + LASTED;
    auto side = [](const Account& fighter) {
        auto info = make<BattleLogPlayerDetailInfo>();
        info->name = fighter.player().name;
        info->playerKey = fighter.key();
        info->race = fighter.player().avatarName;
        info->faction = fighter.player().faction;
        return info;
    };
    auto winner = side(captain);
    // The first battle is won by the first fleet, the second by the second and so on, so the
    // captain needs at least as many fleets as battles.
    const FleetData& fleet = *captain.property->fleets[captain.battles.size()];
    winner->fleet = make<BattleLogFleetDetailInfo>();
    winner->fleet->name = fleet.name;
    winner->fleet->fleetRating = fleet.level;
    winner->fleet->fleetHealth = fleet.currentHealth;
    winner->creditsGained = 1200;
    for (auto& ship : captain.property->ships) {
        if (ship->fleetOwner != fleet.id) continue;
        auto entity = make<BattleLogEntityDetailInfo>();
        entity->protoName = ship->prototype;
        entity->health = ship->currentHealth;
        winner->fleet->ships.push_back(entity);
    }
    auto loser = side(enemy);
    loser->base = make<BattleLogBaseDetailInfo>();
    loser->base->baseRating = enemy.base().baseRating;
    // The share of health left to the base in the log. The enemy's own records stay as they are.
    loser->base->baseHealth = 0.4;
    battle->winners = {winner};
    battle->losers = {loser};
    captain.battles.push_back(battle);
    // The scores must agree with the log entry: a win against a player's base, with the bounty
    // read from the entry itself.
    captain.addScore("Wins", 1);
    captain.addScore("WinsPvP", 1);
    captain.addScore("WinsBase", 1);
    captain.addScore("BubbleHoursGranted", 24);  // hours: the protection of a base that was so badly damaged
    captain.addScore("CreditsBounty", winner->creditsGained);
}

void Founding::settleNeighbours() const {
    for (const Value& row : _rules.texts.records("_Neighbour")) {
        auto neighbour = _world.add("");
        auto race = _rules.tables.getRacePrototypeByName(row["race"].text());
        // The race determines the faction, so the row needn't name one. The player and base that
        // the next lines change exist only after this call.
        addCharacter(*neighbour, race->getValue("faction").text(), race->name(), row["name"].text());
        neighbour->player().xp = row["experience"].integer();
        neighbour->base().baseRating = row["rating"].integer();
        neighbour->addScore("Wins", row["wins"].number());
        neighbour->addScore("Losses", row["losses"].number());
        neighbour->lastOnline = Clock::epoch();
        const std::string& alliance = row["alliance"].text();
        if (alliance.empty()) continue;
        // The first neighbour whose row names an alliance founds it; later ones find it by its
        // name and join as members. So the order of the rows decides who the founder is.
        auto known = std::ranges::find(_world.guilds, alliance, [](auto& guild) { return guild->data->name; });
        if (known != _world.guilds.end()) {
            _alliances.join(*neighbour, **known, AllianceRankEnum::MEMBER);
            continue;
        }
        AllianceData& founded = *_alliances.found(*neighbour, alliance)->data;
        founded.description = "Ad astra!";
        founded.publicAlliance = true;
    }
}
