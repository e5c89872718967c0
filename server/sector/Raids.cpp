#include "server/sector/Raids.h"

#include <algorithm>
#include <cmath>

#include "base/Chance.h"
#include "base/Clock.h"
#include "enum/FactionEnum.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/server/OrderEnum.h"
#include "requirements/Requirements.h"
#include "server/Docks.h"
#include "server/Mailroom.h"
#include "server/Newsroom.h"
#include "server/ProxyLink.h"
#include "server/battle/Battles.h"
#include "server/battle/Crews.h"
#include "server/sector/Journeys.h"
#include "server/sector/Sectors.h"

namespace {

constexpr int MINUTE = 60;  // seconds, as Account::peace counts them
constexpr int BETWEEN_RAIDS = 60 * MINUTE;

// Also true for a player who left the game open and went away.
bool isAbsent(const Account& captain) {
    constexpr auto LONGEST_PAUSE = 15min;  // without input
    return !captain.online() || captain.link->idleTime() >= LONGEST_PAUSE;
}

}  // namespace

Raids::Raids(Rules& rules, World& world, Battles& battles, Sectors& sectors, Journeys& journeys)
    : _rules(rules), _world(world), _battles(battles), _sectors(sectors), _journeys(journeys) {
    battles.onSiege.add(on<&Raids::onSiege>(this));
}

void Raids::resume() {
    for (const auto& captain : _world.captains)  // they get the same time as after an absence
        captain->peace = std::max(captain->peace, leastPeace(*captain));
    for (const auto& sector : _sectors.all())
        for (const auto& body : sector->bodies)
            if (body->raids) _raids.emplace_back(_world.ownerOf(body->id()), sector.get(), body->id());
}

void Raids::everySecond() {
    const int tick = _sectors.tick;
    for (const auto& captain : _world.captains)
        if (!captain->isNeighbour() && isRaidDue(*captain)) begin(captain, tick);
    std::erase_if(_raids, [&](Raid& raid) { return !advance(raid, tick); });
}

// Revenge comes after 20 to 40 minutes of play, so that it is a surprise.
void Raids::onSiege(Account& captain, const Account& owner) {
    constexpr int SOONEST = 20 * MINUTE, LATEST = 40 * MINUTE;
    constexpr std::size_t MOST = 3;
    if (!owner.isNeighbour() || std::ranges::count(captain.grudges, owner.key())) return;
    captain.grudges.push_back(owner.key());
    if (captain.grudges.size() > MOST) captain.grudges.erase(captain.grudges.begin());
    captain.peace = std::min(captain.peace, SOONEST + int(chance() * (LATEST - SOONEST)));
    _world.touch();
}

// The least number of seconds without raids that the captain's present situation demands; 0 if a raid may come.
int Raids::leastPeace(const Account& captain) const {
    constexpr int AFTER_PROTECTION = 20 * MINUTE, AFTER_ABSENCE = 15 * MINUTE;
    if (inTraining(captain)) return Account::settlingIn();
    if (captain.base().bubbleEnds > Clock::epoch()) return AFTER_PROTECTION;
    if (isAbsent(captain)) return AFTER_ABSENCE;
    return _battles.isBusy(captain) ? MINUTE : 0;
}

bool Raids::isRaidDue(Account& captain) const {
    const int least = leastPeace(captain);
    captain.peace = least ? std::max(captain.peace, least) : captain.peace - 1;
    return captain.peace <= 0;
}

void Raids::begin(const std::shared_ptr<Account>& captain, int tick) {
    captain->peace = BETWEEN_RAIDS + int(chance() * BETWEEN_RAIDS);
    _world.touch();
    Sector* home = _sectors.sector(captain->base().sector->id).get();
    auto base = home ? home->find(captain->base().id) : nullptr;
    if (!base) return;
    const std::string grudge = captain->grudges.empty() ? "" : captain->grudges.front();
    const auto enemy = enemyOf(*captain, grudge);
    if (enemy) furnishBase(*enemy, _rules);  // without buildings the neighbour's base couldn't store the loot
    auto fleet = createRaiders(*captain, enemy.get(), *home, base->place(tick), tick);
    home->add(fleet);
    home->send(*fleet, OrderEnum::ATTACK, *base, tick);
    warn(_raids.emplace_back(captain, home, fleet->id(), grudge), *fleet);
    if (enemy) threaten(*captain, *enemy, grudge);
}

// Creates the raiders at the transgate. Their speed is adapted so that the captain has time to prepare, but needn't
// wait for long.
std::shared_ptr<Body> Raids::createRaiders(Account& captain, const Account* enemy, Sector& home, Point target,
                                           int tick) const {
    constexpr double SHORTEST_FLIGHT = 75, LONGEST_FLIGHT = 120;  // seconds
    const auto owner = enemy ? playerOf(*enemy) : playerOf(FactionEnum::CASTOVAR, "Patrol");
    const Point gate = home.gateNextTo(target)->place(tick);
    auto fleet = makeFleet(home, captain.newID("raid"), owner, beatableLevel(captain), gate, _rules);
    const double way = distance(gate, target);
    fleet->speed = std::clamp(fleet->speed, way / LONGEST_FLIGHT, way / SHORTEST_FLIGHT);
    fleet->raids = true;
    return fleet;
}

void Raids::warn(const Raid& raid, const Body& fleet) const {
    auto isComing = [this, fleet = raid.fleet](const Account&) {
        const auto known = std::ranges::find(_raids, fleet, &Raid::fleet);
        return known != _raids.end() && !known->besieged && !known->leaves;
    };
    tellNews(*raid.captain, raid.fleet, isNPC(fleet.data->ownerId) ? "Patrol" : "Enemy", isComing);
}

void Raids::threaten(Account& captain, const Account& enemy, const std::string& grudge) const {
    std::string letter = "Raid";
    if (!grudge.empty()) letter = grudge == enemy.key() ? "Revenge" : "Friend";
    deliverLetter(captain, &enemy, captain.text(letter + ".Subject"), captain.text(letter + ".Text"));
}

// The neighbour who sends the raiders: the offended one or a member of his alliance, else the one whose level is
// nearest to the captain's. Null for a patrol, also if the levels forbid the captain to attack any of them.
std::shared_ptr<Account> Raids::enemyOf(const Account& captain, const std::string& grudge) const {
    constexpr double PATROL_CHANCE = 0.5;
    auto offended = _world.find(grudge);
    if (!offended && chance() < PATROL_CHANCE) return nullptr;
    std::vector<std::shared_ptr<Account>> enemies;
    for (const auto& one : _world.captains) {
        const bool enemy = one->isNeighbour() && one->player().faction != captain.player().faction &&
                           Requirements::toAttack(*playerOf(captain), *playerOf(*one)) == Hindrance::NONE;
        const bool friendly =
            offended && !one->player().alliance.empty() && one->player().alliance == offended->player().alliance;
        if (enemy && (!offended || one == offended || friendly)) enemies.push_back(one);
    }
    if (enemies.empty()) return nullptr;
    if (offended) return anyOf(enemies);
    auto apart = [&](auto& one) { return std::abs(playerOf(*one)->level() - playerOf(captain)->level()); };
    return *std::ranges::min_element(enemies, {}, apart);
}

// Lets the raiders fly, attack or leave. False when they are gone.
bool Raids::advance(Raid& raid, int tick) {
    auto fleet = raid.sector->find(raid.fleet);
    Account& captain = *raid.captain;
    if (!fleet) {
        // Ends with the next login, too: a client that was cut off meanwhile still shows the warning under this key.
        auto noneComes = [this, gone = raid.fleet, isNew = whileNew()](const Account& raided) {
            return isNew(raided) && wasTold(raided, gone) &&
                   std::ranges::none_of(_raids, [&](const Raid& other) { return other.captain.get() == &raided; });
        };
        // Replaces the warning silently. Without one, as after a siege, the client would show it as a new alarm.
        if (wasTold(captain, raid.fleet)) tellNews(captain, raid.fleet, "Over", noneComes);
        return false;
    }
    const std::string battle = _battles.battleOf(raid.fleet);
    if (!battle.empty()) {
        raid.besieged |= battle == _battles.battleOf(captain.base().id);
        return true;
    }
    const auto base = raid.sector->find(captain.base().id);
    const bool near = captain.base().sector->id == raid.sector->data->id;
    if (near && !base) return true;  // the base is just moving within the sector
    const bool over = raid.besieged || !near || isAbsent(captain) || captain.base().bubbleEnds > Clock::epoch();
    const bool turns = over && !raid.leaves;
    raid.leaves |= over;
    // After another login the client may be a new one, without the warning.
    if (!raid.leaves && !wasTold(captain, raid.fleet)) warn(raid, *fleet);
    if (tick < fleet->restsUntil || (fleet->moves() && !turns)) return true;  // the fleet rests, or is under way
    constexpr double NEAR = 300;
    const Point here = fleet->place(tick);
    const Body& goal = raid.leaves ? *raid.sector->gateNextTo(here) : *base;
    if (distance(here, goal.place(tick)) > NEAR)
        raid.sector->send(*fleet, raid.leaves ? OrderEnum::TRANS_GATE_TRAVEL : OrderEnum::ATTACK, goal, tick);
    else if (!raid.leaves)
        attack(raid, *fleet, *base);
    else
        raid.sector->remove(fleet, RemoveReasonEnum::TransgateTravel);
    return true;
}

// The raiders wait while the captain is in another battle.
void Raids::attack(const Raid& raid, Body& fleet, Body& base) {
    if (_battles.isBusy(*raid.captain)) return;
    _journeys.attack(*raid.sector, fleet, base);
    std::erase(raid.captain->grudges, raid.grudge);
    _world.touch();
}
