#include "server/battle/Battle.h"

#include <algorithm>
#include <cmath>

#include "base/Clock.h"
#include "enum/StarbaseConstructionEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/fleet/ShipVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ShieldCover.h"
#include "model/starbase/StarbaseGrid.h"
#include "model/starbase/StarbaseModel.h"
#include "server/ProxyLink.h"
#include "server/battle/Crews.h"
#include "server/battle/Tactics.h"

using std::numbers::pi;

namespace {

using enum BattleData::State;
constexpr int SECOND = Simulation::TICKS_A_SECOND;
constexpr int MOST_FLEETS = 4;  // on each side

// FRONT points from the middle to the attackers, who come from the lower right: so the smallest screen shows both
// sides, and no panel covers them.
constexpr Point MIDDLE{Fight::WIDTH / 2, Fight::HEIGHT / 2}, FRONT{std::numbers::sqrt2 / 2, std::numbers::sqrt2 / 2};
constexpr Point ASIDE{-FRONT.y, FRONT.x};  // along a row of ships

Point toGround(Point seen) {
    return {seen.x, seen.y / Teller::FLAT};
}

// Ship ids of fleets that aren't a captain's own. These ships are created for each battle, always in the same order, so
// their ids stay the same.
std::string shipID(const Battle::Party& party, std::size_t index) {
    return party.body->id + ".ship" + std::to_string(index + 1);
}

// A fleet's record as the battle needs it after a retreat: what the victors earn depends on the fleet's level at the
// beginning, while that in the sector's record now falls with the ships lost.
std::shared_ptr<SectorEntityData> keptRecordOf(const SectorEntityData& fleet) {
    auto kept = make<SectorEntityData>();
    kept->id = fleet.id;
    kept->type = fleet.type;
    kept->name = fleet.name;
    kept->level = fleet.level;
    kept->setLocation(fleet.location());
    return kept;
}

}  // namespace

bool Battle::Party::isBase() const {
    return captain && body->type == SectorEntityTypeEnum::BASE;
}

Battle::Battle(std::string key, const SectorData& sector, const Rules& rules)
    : Battle(std::move(key), Clock::epoch(), sector, rules) {}

Battle::Battle(const SavedBattle& before, const SectorData& sector, const Rules& rules)
    : Battle(before.key, before.startTime, sector, rules) {
    _fight.now = before.now;
    _fight.begins = before.begins;
    _teller.known.missionPersistence = before.mission;
    _teller.known.isInstancedMission = before.simulated;
    for (const auto& unit : before.units) _savedUnits[unit->id] = unit;
    constexpr int MINUTE = 60 * SECOND;
    _waitingTicks = 3 * MINUTE;
}

Battle::Battle(std::string key, double startTime, const SectorData& sector, const Rules& rules)
    : key(std::move(key)),
      sector(sector.id),
      startTime(startTime),
      _rules(rules),
      _fight(std::hash<std::string>()(this->key)),
      _teller(_fight) {
    BattleData& known = _teller.known;
    known.sector->id = sector.id;
    known.sector->prototype = sector.prototype;
    known.sector->appearanceSeed = sector.appearanceSeed;
    known.maxSizeX = int(Fight::WIDTH);
    known.maxSizeY = int(Fight::HEIGHT);
    mark->id = mark->serverIdentifier = this->key;
    mark->mapSizeX = known.maxSizeX;
    mark->mapSizeY = known.maxSizeY;
    mark->maxPlayersPerFaction = MOST_FLEETS;
    mark->maxFactions = 2;
}

bool Battle::add(const Contender& contender, const std::shared_ptr<Account>& captain, Fight::Side side) {
    return add(Party{contender, captain, side});
}

bool Battle::add(const Party& party) {
    const auto& captain = party.captain;
    const Fight::Side side = party.side;
    const bool knows = std::ranges::any_of(_parties, [&](auto& one) { return one.body->id == party.body->id; });
    const auto fleets = std::ranges::count_if(_parties, [=](auto& one) { return one.side == side && !one.isBase(); });
    if (knows || _fight.over() || fleets >= MOST_FLEETS) return false;
    std::vector<std::shared_ptr<ShipVO>> ships;
    std::size_t crew = 0;
    if (!captain || party.lent) {
        ships = fleetOfLevel(*party.player, int(party.body->level), int(std::hash<std::string>()(party.body->id) % 97),
                             _rules);
        // The saved healths fit only if fleetOfLevel() still gives as many ships.
        const bool known = party.ships.size() == ships.size();
        for (auto& ship : ships) {
            if (!ship->id.empty()) ship = ship->clone();
            ship->setCurrentHealth(known ? party.ships[crew] : party.body->currentHealthPct);
            ship->id = shipID(party, crew++);
        }
        std::erase_if(ships, [this](auto& ship) {
            return _savedUnits.empty() ? ship->currentHealth() <= 0 : !_savedUnits.contains(ship->id);
        });
    } else if (!party.isBase()) {
        auto crew = captain->property->ships;
        std::ranges::stable_sort(crew, {}, [](auto& data) { return data->positionIndex; });  // the flagship first
        for (const auto& data : crew) {
            if (!belongsTo(*data, party.body->id)) continue;
            ships.push_back(make<ShipVO>());
            ships.back()->importData(*data, _rules.tables.getShipPrototype(data->prototype));
        }
    }
    if (ships.empty() && !(captain && party.isBase())) return false;
    // A ship that has retreated must not come back in another fleet.
    if (std::ranges::any_of(ships, [this](auto& ship) { return _units.contains(ship->id); })) return false;
    _parties.push_back(party);
    _parties.back().crew = std::max(crew, ships.size());
    markParty(party);
    _teller.addPlayer(party.player, levelOf(party));
    if (party.isBase())
        addBase(*captain);
    else
        addFleet(ships);
    if (captain && watches(*captain)) updateCommand(*captain);
    _paused = _paused && hasOneCaptain();
    return true;
}

// What a party adds to its player's level in this battle. If the player's base takes part, the level is the base's
// rating, and the player's fleets add nothing.
int Battle::levelOf(const Party& party) const {
    if (party.isBase()) return party.captain->base().baseRating;
    const bool hasBase =
        std::ranges::any_of(_parties, [&](auto& one) { return one.isBase() && one.player->id == party.player->id; });
    return hasBase ? 0 : int(party.body->level);
}

// Whether a captain's ship belongs to that party. In a resumed battle fallen and retreated ships do, too.
bool Battle::belongsTo(const ShipData& ship, const std::string& fleet) const {
    if (_savedUnits.empty()) return ship.fleetOwner == fleet && ship.currentHealth > 0;
    auto before = _savedUnits.find(ship.id);
    return before != _savedUnits.end() && before->second->body == fleet;
}

void Battle::markParty(const Party& party) const {
    mark->participantPlayers.push_back(party.player->id);
    if (party.isBase())
        mark->participantBase = party.body->id;
    else if (!party.gone)
        mark->participantFleets.push_back(party.body->id);
    // Clients let only this faction join battles against the server's fleets.
    if (!party.player->isNPC && mark->firstJoiningFactionPrototype.empty())
        mark->firstJoiningFactionPrototype = party.player->faction;
    mark->locationX = party.body->locationX;
    mark->locationY = party.body->locationY;
    mark->pvp = std::ranges::none_of(_parties, [](auto& one) { return one.player->isNPC; });
}

void Battle::addUnit(Fight::Unit unit, const std::shared_ptr<const EquippedVO>& entity, double health) {
    const int party = int(_parties.size()) - 1;
    unit.side = _parties.back().side;
    unit.health = unit.maxHealth * health;
    restore(unit);
    const std::string id = unit.id;
    _units[id] = _fight.add(std::move(unit));
    _members.push_back({party, entity});
    _teller.add(*entity, *_parties.back().player);
}

// Where the latest fleet of a side stands: its distance from the middle, towards the attackers. It is placed behind its
// side's earlier fleets. Defenders of a base stand between the base and the attackers.
double Battle::rowOf(Fight::Side side) const {
    constexpr double FROM_MIDDLE = 420, LEAST = 600, FROM_BASE = 150, BEHIND = 130;
    const bool attacks = side == Fight::ATTACKERS;
    const auto fleets =
        std::ranges::count_if(_parties, [=](auto& party) { return party.side == side && !party.isBase(); });
    const double row = BEHIND * double(fleets - 1);
    if (!_teller.known.isBaseCombat) return attacks ? FROM_MIDDLE + row : -FROM_MIDDLE - row;
    double front = LEAST;
    for (const Fight::Unit& unit : _fight.units)
        if (!unit.isShip())
            front = std::max(front, (unit.place.x - MIDDLE.x) * FRONT.x + (unit.place.y - MIDDLE.y) * FRONT.y);
    return attacks ? front + FROM_BASE + row : front / 2 - row;
}

// Places the ships side by side, facing the enemy: in a row before a base, elsewhere in an arc around the middle, which
// a small window shows as a whole. The arcs of both sides are equal as seen by their ships: otherwise one of two equal
// fleets would win more often. The first and the last ship stand in the middle of the row, as their places decide where
// clients begin to look.
void Battle::addFleet(const std::vector<std::shared_ptr<ShipVO>>& ships) {
    constexpr double BESIDE = 130, SMALL = 30, BIG = 38;
    constexpr std::size_t FEW_SLOTS = 6;
    const Party& party = _parties.back();
    const bool attacks = party.side == Fight::ATTACKERS;
    const double row = rowOf(party.side);
    const std::size_t shift = (ships.size() + 1) / 2;
    for (std::size_t i = 0; i < ships.size(); ++i) {
        Fight::Unit unit = ::unitOf(*ships[i], ships[i]->id, party.side);
        const double aside = (double((i + shift) % ships.size()) - double(ships.size() - 1) / 2) * BESIDE;
        if (_teller.known.isBaseCombat) {
            unit.place = MIDDLE + FRONT * row + ASIDE * aside;
        } else {
            const double angle = aside / std::abs(row);
            unit.place = MIDDLE + (FRONT * std::cos(angle) + ASIDE * std::sin(angle)) * row;
        }
        unit.heading = std::atan2(FRONT.y, FRONT.x) - (attacks ? pi : 0);
        unit.radius = ships[i]->slots().size() > FEW_SLOTS ? BIG : SMALL;
        unit.order = Fight::Unit::HUNT;
        addUnit(std::move(unit), ships[i], ships[i]->currentHealth());
    }
}

void Battle::addBase(const Account& captain) {
    const PlayerVO& owner = *_parties.back().player;
    BattleData& known = _teller.known;
    known.isBaseCombat = true;
    known.baseOwner = owner.id;
    known.stock = captain.base().stock;
    std::vector<std::shared_ptr<const BuildingVO>> buildings;
    for (const auto& building : _rules.base(captain).buildings()) {
        if (building->buildState == StarbaseBuildStateEnum::BUILDING) continue;
        if (building->constructionCategory() == StarbaseConstructionEnum::PLATFORM) {
            _teller.addScenery(*building, owner);
            continue;
        }
        buildings.push_back(building);
        const std::string kind = building->itemClass();
        Fight::Unit unit = ::unitOf(*building, building->id, Fight::DEFENDERS);
        unit.place = toGround(StarbaseGrid::convertBuildingGridToIso(*building));
        unit.radius = building->sizeX() * StarbaseGrid::CELL / 2;
        unit.heart = kind == TypeEnum::COMMAND_CENTER;
        if (kind == TypeEnum::PYLON) unit.type = BattleEntityTypeEnum::PYLON;
        addUnit(std::move(unit), building, building->currentHealth());
    }
    // A base is lost with its `heart`, the command center. If that was in ruins before the battle, the building with
    // the most health takes its part.
    auto heart = std::ranges::find_if(_fight.units, &Fight::Unit::heart);
    if (_savedUnits.empty() && heart != _fight.units.end() && !heart->alive()) {
        heart->heart = false;
        std::ranges::max_element(_fight.units, {}, &Fight::Unit::health)->heart = true;
    }
    addWalls(buildings);
    for (const auto& building : buildings)
        for (const auto& generator : buildings)
            if (covers(*generator, *building))
                _fight.units[std::size_t(_units[building->id])].domes.push_back(_units[generator->id]);
}

// The walls of a base. New ones stand between undamaged pylons; in a resumed battle those that were left.
std::vector<Wall> Battle::wallsToBuild(const std::vector<std::shared_ptr<const BuildingVO>>& buildings) const {
    if (_savedUnits.empty()) return wallsOf(buildings);
    std::vector<Wall> walls;
    for (const auto& one : buildings) {
        for (const auto& other : buildings) {
            auto before = one->id < other->id ? _savedUnits.find(Wall{one, other}.id()) : _savedUnits.end();
            if (before != _savedUnits.end() && before->second->health > 0) walls.push_back({one, other});
        }
    }
    return walls;
}

void Battle::addWalls(const std::vector<std::shared_ptr<const BuildingVO>>& buildings) {
    constexpr double WALL_HEALTH = 2;  // times the health of a pylon
    for (const Wall& wall : wallsToBuild(buildings)) {
        const Fight::Unit& one = _fight.units[std::size_t(_units[wall.one->id])];
        const Fight::Unit& other = _fight.units[std::size_t(_units[wall.other->id])];
        Fight::Unit unit;
        unit.id = wall.id();
        unit.type = BattleEntityTypeEnum::FORCEFIELD;
        unit.side = Fight::DEFENDERS;
        unit.health = unit.maxHealth = one.maxHealth * WALL_HEALTH;
        restore(unit);
        unit.place = one.place;
        unit.end = other.place;
        _fight.add(std::move(unit));
        _members.push_back({int(_parties.size()) - 1, nullptr});
        _teller.addWall(wall, *_parties.back().player);
    }
}

void Battle::begin(const std::string& mission) {
    constexpr int BEFORE = 10 * SECOND;
    _teller.known.missionPersistence = mission;
    _fight.begins = BEFORE;
    goOn();
}

void Battle::goOn() {
    _savedUnits.clear();
    if (std::ranges::any_of(_parties, [](auto& party) { return party.leaves && !party.gone; })) _waitingTicks = 0;
    const bool runs = _fight.now >= _fight.begins;
    _teller.setState(runs ? RUNNING : COUNTDOWN, _fight.begins, runs ? lastTick() : _fight.begins + Fight::LIMIT);
    _recording.add(*_teller.baseline());
}

void Battle::beginTraining() {
    _training = _paused = true;  // until its captain has read what to do, and continues
    // Shares of full health. The ships begin damaged, so that there is something to repair, and can't be destroyed.
    constexpr double DAMAGED = 0.6, LEAST = 0.5;
    for (Fight::Unit& unit : _fight.units) {
        if (unit.side != Fight::ATTACKERS) continue;
        unit.health = std::min(unit.health, unit.maxHealth * DAMAGED);
        unit.least = std::min(unit.health, unit.maxHealth * LEAST);
    }
    _teller.setState(RUNNING, 0, Fight::LIMIT);
    _recording.add(*_teller.baseline());
}

void Battle::beginSimulation() {
    _teller.known.isInstancedMission = true;
    begin("");
}

// The share of health that is left, 0 to 1. Each unit counts by its weight; pylons and walls never do.
template <class Weight>
double Battle::health(Weight weight) const {
    double health = 0, whole = 0;
    for (std::size_t i = 0; i < _members.size(); ++i) {
        const Fight::Unit& unit = _fight.units[i];
        if (unit.isWall() || unit.type == BattleEntityTypeEnum::PYLON) continue;
        const double counts = weight(_members[i], unit);
        health += counts * unit.healthLeft();
        whole += counts;
    }
    return whole > 0 ? health / whole : 0;
}

// In a fleet all ships weigh the same, in a base the buildings as much as their health in the tables.
double Battle::healthOf(int party) const {
    const bool base = _parties[std::size_t(party)].isBase();
    const double left = health([=](const Member& member, const Fight::Unit&) {
        if (member.party != party) return 0.0;
        return base ? member.entity->prototype()->getUnsafeValue("health").number() : 1;
    });
    return base ? left : left * double(unitsOf(party).size()) / double(_parties[std::size_t(party)].crew);
}

std::vector<double> Battle::shipsOf(int party) const {
    const Party& fleet = _parties[std::size_t(party)];
    if (fleet.captain && !fleet.lent) return {};
    std::vector<double> ships(fleet.crew);
    for (std::size_t i = 0; i < ships.size(); ++i) {
        auto found = _units.find(shipID(fleet, i));
        if (found == _units.end()) continue;
        const Fight::Unit& unit = _fight.units[std::size_t(found->second)];
        ships[i] = unit.health / unit.maxHealth;
    }
    return ships;
}

double Battle::healthOf(const Account& captain) const {
    return health([&](const Member& member, const Fight::Unit& unit) {
        const bool his = _parties[std::size_t(member.party)].captain.get() == &captain;
        return his && !unit.gone ? unit.maxHealth : 0;
    });
}

// True two seconds after the fight was decided, so that viewers see the last explosion.
bool Battle::finished() const {
    constexpr int AFTER = 2 * SECOND;
    return _ticksSinceEnd >= AFTER;
}

void Battle::tick() {
    const bool waits = _waitingTicks > 0 && --_waitingTicks > 0;
    if (waits) countReadingTime();
    const auto viewers = _viewers;
    for (const Viewer& viewer : viewers)
        if (viewer.captain->link != viewer.link) leave(*viewer.captain);
    const bool runs = (!waits && !_paused) || _fight.now < _fight.begins;  // a pause doesn't stop the countdown
    if (runs) {
        announceEnd();
        checkRetreats();
        commandOthers();
        _fight.tick();
        if (_fight.over()) ++_ticksSinceEnd;
    }
    // A baseline adds its texts to the table that all messages of a battle share. So the other viewers must be told
    // first of fleets that joined during a pause.
    if (runs || !std::ranges::all_of(_viewers, &Viewer::told)) tellUpdate();
    for (Viewer& viewer : _viewers)
        if (!std::exchange(viewer.told, true)) viewer.captain->send(*_teller.baseline());
}

void Battle::tellUpdate() {
    auto update = _teller.update();
    _fight.news = {};  // sent once, even if the next tick only comes after a pause
    for (const Viewer& viewer : _viewers)
        if (viewer.told) viewer.captain->send(*update);
    _recording.add(*update);
}

// After a restart, a captain who has been online for a minute counts as informed of the battle.
void Battle::countReadingTime() {
    constexpr int READING = 60 * SECOND;
    for (Party& party : _parties)
        if (party.captain && party.captain->online() && ++party.read == READING) isBack(*party.captain);
}

void Battle::isBack(const Account& captain) {
    bool fights = false;
    for (Party& party : _parties) {
        if (party.captain.get() != &captain) continue;
        fights = true;
        party.awaited = false;
    }
    if (fights && std::ranges::none_of(_parties, &Party::awaited)) _waitingTicks = 0;
}

std::vector<int> Battle::unitsOf(int party) const {
    std::vector<int> units;
    for (std::size_t i = 0; i < _members.size(); ++i)
        if (_members[i].party == party) units.push_back(int(i));
    return units;
}

// Lets Tactics give orders to the fleets that no player commands, once a second.
void Battle::commandOthers() {
    if (_training || _fight.now < _fight.begins || _fight.now % SECOND != 0) return;
    for (std::size_t i = 0; i < _parties.size(); ++i) {
        const Party& party = _parties[i];
        if (party.gone || party.isBase() || (party.captain && !party.captain->isNeighbour())) continue;
        lead(_fight, unitsOf(int(i)), int(party.body->level));
    }
}

void Battle::keepHealth() const {
    for (std::size_t i = 0; i < _members.size(); ++i) {
        const Party& party = _parties[std::size_t(_members[i].party)];
        if (!party.captain || party.gone || !_members[i].entity) continue;
        const Fight::Unit& unit = _fight.units[i];
        const double health = unit.health / unit.maxHealth;
        if (auto ship = byID(party.captain->property->ships, unit.id)) ship->currentHealth = health;
        if (auto building = byID(party.captain->property->buildings, unit.id)) building->currentHealth = health;
    }
}

std::shared_ptr<SavedBattle> Battle::save() const {
    auto saved = make<SavedBattle>();
    saved->key = key;
    saved->sector = sector;
    saved->startTime = startTime;
    saved->mission = _teller.known.missionPersistence;
    saved->simulated = simulated();
    saved->now = _fight.now;
    saved->begins = _fight.begins;
    for (const Party& party : _parties) {
        auto& one = *saved->parties.emplace_back(make<SavedBattle::Party>());
        one.body = std::const_pointer_cast<SectorEntityData>(party.body);  // only written, which doesn't change it
        one.player = party.player;
        one.lent = party.lent;
        one.side = party.side;
        one.leaves = party.leaves;
        one.gone = party.gone;
        one.awaited = !party.gone && (party.awaited || (party.captain && party.captain->online()));
    }
    for (std::size_t i = 0; i < _members.size(); ++i) {
        const Fight::Unit& unit = _fight.units[i];
        auto& one = *saved->units.emplace_back(make<SavedBattle::Unit>());
        one.id = unit.id;
        one.body = _parties[std::size_t(_members[i].party)].body->id;
        one.place = unit.place;
        one.heading = unit.heading;
        one.health = unit.health / unit.maxHealth;
        one.shield = unit.shield;
        one.heart = unit.heart;
        one.fell = unit.fell;
        one.gone = unit.gone;
        one.moves = unit.order == Fight::Unit::MOVE;
        one.goal = unit.goal;
    }
    return saved;
}

void Battle::restore(Fight::Unit& unit) const {
    auto found = _savedUnits.find(unit.id);
    if (found == _savedUnits.end()) return;
    const SavedBattle::Unit& before = *found->second;
    unit.place = before.place;
    unit.heading = before.heading;
    unit.health = before.inPoints ? std::min(before.health, unit.maxHealth) : unit.maxHealth * before.health;
    unit.shield = before.shield;
    unit.heart = before.heart;
    unit.fell = before.fell;
    unit.gone = before.gone;
    if (before.moves) unit.order = Fight::Unit::MOVE;
    unit.goal = before.goal;
}

void Battle::watch(const std::shared_ptr<Account>& captain) {
    leave(*captain);
    _viewers.push_back({captain, captain->link});
    isBack(*captain);
    updateCommand(*captain);
    // The battle of a mission begins with a dialogue: it is paused until the captain has read it.
    const auto& missions = captain->property->missions;
    if (!missions.empty() && missions.back()->id == _teller.known.missionPersistence) _paused |= mayPause(*captain);
}

void Battle::leave(const Account& captain) {
    if (!std::erase_if(_viewers, [&](const Viewer& viewer) { return viewer.captain.get() == &captain; })) return;
    updateCommand(captain);
    if (takesPart(captain)) _paused = _training;
}

bool Battle::watches(const Account& captain) const {
    return std::ranges::any_of(_viewers, [&](const Viewer& viewer) { return viewer.captain.get() == &captain; });
}

void Battle::tell(const std::function<void(Account&)>& say) const {
    for (const Viewer& viewer : _viewers) say(*viewer.captain);
}

// Lets a captain who watches command his ships, and takes the command away from one who has left. Ships that he takes
// over before the fight begins wait for his orders. Ships without their captain hunt, and continue to do so if he takes
// them over later.
void Battle::updateCommand(const Account& captain) {
    using enum Fight::Unit::Order;
    const bool commands = watches(captain);
    for (std::size_t i = 0; i < _members.size(); ++i) {
        Fight::Unit& ship = _fight.units[i];
        if (!ship.isShip() || _parties[std::size_t(_members[i].party)].captain.get() != &captain) continue;
        ship.rests = commands ? HOLD : HUNT;
        if (commands && ship.order == HUNT && ship.selected < 0 && _fight.now <= _fight.begins) ship.order = GUARD;
        if (!commands && (ship.order == GUARD || ship.order == HOLD)) ship.order = HUNT;
    }
}

int Battle::ownUnit(const Account& captain, const std::string& id) const {
    auto found = _units.find(id);
    if (found == _units.end() || !_fight.units[std::size_t(found->second)].alive()) return -1;
    const Party& party = _parties[std::size_t(_members[std::size_t(found->second)].party)];
    return party.captain.get() == &captain && !party.leaves ? found->second : -1;
}

// The free place nearest to `place`: ships that are sent to the same place lie side by side there.
Point Battle::freePlace(const Fight::Unit& ship, Point place) const {
    constexpr double TURN = 2.4;  // radians
    constexpr int MOST = 100;
    auto isFree = [&](Point at) {
        return std::ranges::none_of(_fight.units, [&](const Fight::Unit& other) {
            if (&other == &ship || other.side != ship.side || !other.alive() || !other.isShip()) return false;
            if (other.order == Fight::Unit::HUNT) return false;
            const Point taken = other.order == Fight::Unit::MOVE ? other.goal : other.place;
            return Fight::gap(taken, at) < Fight::APART * (ship.radius + other.radius);
        });
    };
    for (int i = 0; i < MOST; ++i) {
        const Point at = Fight::inside(place + Fight::towards(i * TURN, ship.radius * std::sqrt(i)));
        if (isFree(at)) return at;
    }
    return place;
}

void Battle::move(const Account& captain, const std::string& id, Point place) {
    const int index = ownUnit(captain, id);
    const Point goal = toGround(place);
    if (index < 0 || goal != Fight::inside(goal) || !_fight.units[std::size_t(index)].isShip()) return;
    Fight::Unit& unit = _fight.units[std::size_t(index)];
    unit.goal = freePlace(unit, goal);
    unit.order = Fight::Unit::MOVE;
}

void Battle::attack(const Account& captain, const std::string& id, const std::string& targetID, bool closeIn) {
    const int index = ownUnit(captain, id);
    auto target = _units.find(targetID);
    if (index < 0 || target == _units.end()) return;
    Fight::Unit& unit = _fight.units[std::size_t(index)];
    const Fight::Unit& enemy = _fight.units[std::size_t(target->second)];
    if (enemy.side == unit.side || !enemy.alive()) return;
    unit.selected = target->second;
    if (closeIn && unit.isShip()) unit.order = Fight::Unit::HUNT;
}

void Battle::toggle(const Account& captain, const std::string& id, int module) {
    const int index = ownUnit(captain, id);
    if (index < 0) return;
    for (Fight::Gun& gun : _fight.units[std::size_t(index)].guns)
        if (gun.module == module) gun.off = !gun.off;
}

bool Battle::takesPart(const Account& captain) const {
    return std::ranges::any_of(_parties, [&](const Party& party) { return party.captain.get() == &captain; });
}

bool Battle::hasOneCaptain() const {
    const Account* first = nullptr;
    for (const Party& party : _parties) {
        if (party.captain && first && party.captain.get() != first) return false;
        if (party.captain) first = party.captain.get();
    }
    return true;
}

void Battle::pause(const Account& captain, bool pause) {
    if (mayPause(captain)) _paused = pause;
}

// The captain's fleets turn away, and are gone after ten seconds. A base stays.
void Battle::retreat(const Account& captain) {
    constexpr int TAKES = 10 * SECOND;
    constexpr double FAR = 3000;
    if (_training || _fight.over()) return;
    std::vector<std::size_t> fleets;
    for (std::size_t i = 0; i < _parties.size(); ++i)
        if (_parties[i].captain.get() == &captain && !_parties[i].isBase()) fleets.push_back(i);
    if (!fleets.empty()) _waitingTicks = 0;  // the battle no longer waits for absent captains
    // A captain who has lost all ships can still win with the allies, but not one who retreats with surviving ships.
    if (std::ranges::none_of(fleets, [this](std::size_t i) { return !_parties[i].leaves && healthOf(int(i)) > 0; }))
        return;
    for (const std::size_t i : fleets) {
        Party& party = _parties[i];
        if (party.leaves) continue;
        party.leaves = _fight.now + TAKES;
        const Point away = FRONT * (party.side == Fight::ATTACKERS ? FAR : -FAR);
        for (int unit : unitsOf(int(i))) {
            Fight::Unit& ship = _fight.units[unit];
            ship.order = Fight::Unit::MOVE;
            ship.goal = ship.place + away;
        }
    }
}

// Tells the clients when the battle begins to run, and when its end moves: fleets that retreat, fall or join change it.
void Battle::announceEnd() {
    if (_fight.now + 1 < _fight.begins || _fight.over()) return;
    const bool runs = _teller.known.battleState == RUNNING;
    if (!runs || lastTick() != _teller.known.battleEndTick) _teller.setState(RUNNING, _fight.begins, lastTick());
}

// The tick to which the battle's clock counts down: the time limit, or the tick in which all of one side have escaped.
int Battle::lastTick() const {
    int last = _fight.begins + Fight::LIMIT;
    for (Fight::Side side : {Fight::ATTACKERS, Fight::DEFENDERS}) {
        int left = 0;
        for (std::size_t i = 0; i < _parties.size(); ++i)
            if (_parties[i].side == side && healthOf(int(i)) > 0)
                left = std::max(left, _parties[i].leaves ? _parties[i].leaves : last);
        if (left) last = std::min(last, left);
    }
    return last;
}

void Battle::checkRetreats() {
    for (std::size_t i = 0; i < _parties.size(); ++i) {
        Party& party = _parties[i];
        if (!party.leaves || _fight.now < party.leaves || party.gone || healthOf(int(i)) <= 0) continue;
        keepHealth();
        party.body = keptRecordOf(*party.body);
        party.gone = true;
        for (int unit : unitsOf(int(i))) _fight.retreat(unit);
        std::erase(mark->participantFleets, party.body->id);
        onRetreat.dispatch(*this, party);
    }
}
