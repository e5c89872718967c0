/*
 * Keeps the list of running battles and carries each from its creation to its settlement.
 * createBattle() checks and fills a battle, and announceBattle() lists it and tells the captains.
 * A timer drives onTick(), which advances the listed battles and hands those that are finished to
 * finish() for spoils, recording and messages. keep() writes the battles to the world's saved
 * list, and resume() takes them out of it again. Simulated battles share list and clock, but are
 * neither announced nor settled. Orders reach only the battle that the captain watches, so
 * connect() has to come before them.
 */
#include "server/battle/Battles.h"

#include <algorithm>
#include <cmath>

#include "base/Clock.h"
#include "base/Loop.h"
#include "base/Numbers.h"
#include "enum/FactionEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "model/mission/MissionVO.h"
#include "requirements/Requirements.h"
#include "server/Galaxy.h"
#include "server/Newsroom.h"
#include "server/battle/Crews.h"
#include "server/battle/Spoils.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/ProxyResponses.h"

namespace {

constexpr int SECOND = Simulation::TICKS_A_SECOND;

// The battle's entry in the list that all players can read.
std::shared_ptr<WarfrontData> frontOf(const Battle& battle) {
    // The first party of each side gives the entry its name, race and rating. Parties that join
    // later are skipped, because the id of their side is already set.
    auto data = make<WarfrontData>();
    data->id = data->battleServerAddress = battle.key;
    data->sector = battle.sector;
    data->sectorX = battle.mark->locationX;
    data->sectorY = battle.mark->locationY;
    for (const Battle::Party& party : battle.parties()) {
        const bool attacks = party.side == Fight::ATTACKERS;
        std::string& id = attacks ? data->attackerID : data->defenderID;
        if (!id.empty()) continue;
        id = party.player->id;
        (attacks ? data->attackerName : data->defenderName) = party.player->name;
        (attacks ? data->attackerRace : data->defenderRace) = party.player->avatarName;
        if (party.isBase())
            data->defenderBaseRating = party.captain->base().baseRating;
        else
            (attacks ? data->attackerFleetRating : data->defenderFleetRating) = int(party.body->level);
    }
    return data;
}

// Tells a viewer who has won, and what the viewer has gained or lost.
void tellEnd(Account& viewer, const Battle& battle, const std::map<std::string, Spoils>& spoils) {
    // A viewer without an entry in `spoils`, such as one who only watches or the captain of a
    // simulation, is told the victors and nothing else.
    BattleHasEndedResponse message;
    message.battleKey = battle.key;
    message.victors = victorsOf(battle);
    if (auto own = spoils.find(viewer.key()); own != spoils.end()) {
        message.loot = own->second.loot;
        message.blueprintReward = own->second.blueprint;
        message.cargoFull = own->second.cargoFull;
    }
    viewer.send(message);
}

// An empty `battle` tells the client that no simulation is running any more.
void tellOfSimulation(Account& captain, const std::string& battle) {
    StarbaseInstancedMissionAlertResponse alert;
    alert.instancedMissionBattle = battle;
    captain.send(alert);
}

}  // namespace

// Fight::TICK is in seconds and the timer takes milliseconds, hence the factor 1000. The clock
// starts last, when requests, saving and ticks all have their handlers.
Battles::Battles(Desk& desk, Rules& rules, Works& works, World& world, Missions& missions, const Archive& archive)
    : _rules(rules),
      _works(works),
      _world(world),
      _missions(missions),
      _archive(archive),
      _clock(make<Timer>(Milliseconds(Fight::TICK * 1000))) {
    desk.take(this, &Battles::connect);
    desk.take(this, &Battles::move);
    desk.take(this, &Battles::attack);
    desk.take(this, &Battles::toggle);
    desk.take(this, &Battles::pause);
    desk.take(this, &Battles::retreat);
    desk.take(this, &Battles::simulate);
    world.onSave.add(on<&Battles::keep>(this));
    world.onClockSet.add(on<&Battles::moveTimes>(this));
    _clock->tick.add(on<&Battles::onTick>(this));
    _clock->start();
}

// Returns the first match in the order of the list, or null. The result shares ownership, so a
// battle stays valid for the caller even if it is erased from `_battles` meanwhile.
template <class Found>
std::shared_ptr<Battle> Battles::findBattle(Found found) const {
    auto battle = std::ranges::find_if(_battles, [&](auto& one) { return found(*one); });
    return battle == _battles.end() ? nullptr : *battle;
}

// The first match is enough, since connect() makes a captain leave the watched battle before
// another one is watched.
std::shared_ptr<Battle> Battles::watchedBy(const Account& captain) const {
    return findBattle([&](const Battle& battle) { return battle.watches(captain); });
}

// Key of the battle in which this fleet or base still fights, or an empty text. Parties that have
// retreated don't count, so a fleet can enter a new battle while its former one goes on.
std::string Battles::battleOf(const std::string& body) const {
    auto battle = findBattle([&](const Battle& one) {
        return std::ranges::any_of(one.parties(), [&](auto& party) { return party.body->id == body && !party.gone; });
    });
    return battle ? battle->key : "";
}

// A captain is busy while watching any battle, even one of others, or while a party of theirs
// hasn't retreated from one.
bool Battles::isBusy(const Account& captain) const {
    auto fights = [&](auto& party) { return party.captain.get() == &captain && !party.gone; };
    return findBattle([&](const Battle& one) {
               return one.watches(captain) || std::ranges::any_of(one.parties(), fights);
           }) != nullptr;
}

// The running number keeps battles apart that begin at the same time on the clock.
std::string Battles::freshKey() {
    return "battle" + std::to_string(std::int64_t(Clock::epoch())) + "-" + std::to_string(++_lastNumber);
}

// Returns null if the attack isn't possible. The battle isn't in `_battles` yet: the caller first
// calls begin() or beginTraining() on it, then announceBattle().
std::shared_ptr<Battle> Battles::createBattle(const SectorData& sector, const Contender& attacker,
                                              const Contender& defender) {
    // Either one is null if that player is no captain. Such a party fights without an account, and
    // everything below that changes a base needs `defending`.
    auto attacking = _world.find(attacker.player->id), defending = _world.find(defender.player->id);
    const bool base = defender.body->type == SectorEntityTypeEnum::BASE;
    // An attack is barred within a faction, by anything but a fleet, if either body is already in
    // a battle, or on a captain's base while its protection lasts.
    const bool barred = attacker.player->faction == defender.player->faction ||
                        attacker.body->type != SectorEntityTypeEnum::FLEET || !battleOf(attacker.body->id).empty() ||
                        !battleOf(defender.body->id).empty() ||
                        (base && defending && defending->base().bubbleEnds > Clock::epoch());
    if (barred) return nullptr;
    // Both steps come before the base is added to the battle, so that it enters with its buildings
    // and stock up to date.
    if (base && defending) {
        furnishBase(*defending, _rules);
        _rules.collect(*defending);  // income up to now can be robbed, too
    }
    auto battle = make<Battle>(freshKey(), sector, _rules);
    // The base first: fleets keep their distance from it.
    if (!battle->add(defender, defending, Fight::DEFENDERS) || !battle->add(attacker, attacking, Fight::ATTACKERS))
        return nullptr;
    // Only now, with both parties accepted, does the siege begin. A battle refused above leaves
    // the base free and the attacker's protection intact.
    if (defending && base) _works.besiege(*defending);
    if (attacking && defending && base) besiege(*attacking, *defending);
    return battle;
}

// An attack on a base ends the protection of the attacker's own base.
void Battles::besiege(Account& attacker, const Account& owner) {
    // 0 lies before any present time, so each test of `bubbleEnds` against the clock now finds the
    // base unprotected.
    attacker.base().bubbleEnds = 0;
    attacker.stockChanged();
    onSiege.dispatch(attacker, owner);
}

// The mission is looked up by the attacked body, and only for an attacker who is a captain;
// otherwise the battle belongs to none. False means that no battle came about.
bool Battles::begin(const SectorData& sector, const Contender& attacker, const Contender& defender) {
    auto battle = createBattle(sector, attacker, defender);
    if (!battle) return false;
    auto captain = _world.find(attacker.player->id);
    battle->begin(captain ? _missions.missionOf(*captain, defender.body->id) : "");
    announceBattle(battle);
    return true;
}

// The training's first battle isn't saved: train() begins it anew.
void Battles::keep() {
    // The list is built anew at each save, so battles that have ended since the last one drop out.
    _world.battles.clear();
    for (const auto& battle : _battles) {
        if (battle->training()) continue;
        // Health is copied to the captains' ships and buildings first, so that the saved property
        // and the saved battle agree.
        battle->keepHealth();
        _world.battles.push_back(battle->save());
    }
}

// The start moves along with the clock, so the time that has passed since a battle began stays the
// same.
void Battles::moveTimes(double milliseconds) {
    for (const auto& battle : _battles) battle->startTime += milliseconds;
}

const std::vector<std::shared_ptr<Battle>>& Battles::resume() {
    const auto sectors = allSectors(_rules);
    // The exchange empties the world's list while its former content is walked through. From here
    // on the battles live in `_battles`, and the next keep() fills the list again.
    for (const auto& before : std::exchange(_world.battles, {})) {
        const auto sector = byID(sectors, before->sector);
        // A battle whose sector no longer exists is dropped.
        if (!sector) continue;
        auto battle = make<Battle>(*before, *sector, _rules);
        for (const auto& one : before->parties) {
            // The account is looked up again by the player's id and is null for a player who is no
            // captain. `read` and `crew` aren't passed on and start at 0.
            const Battle::Party party{{one->body, one->player, one->lent},
                                      _world.find(one->player->id),
                                      one->side,
                                      one->leaves,
                                      one->gone,
                                      one->awaited};
            // The siege is renewed only for a base that the battle has accepted, as `_works` has
            // to know of it again after the restart.
            if (battle->add(party) && party.isBase()) _works.besiege(*party.captain);
        }
        battle->goOn();
        // A simulation only goes into the list. announceBattle() would show it to all players and
        // connect releaseParty(), which treats the party's fleet as a real one.
        battle->simulated() ? _battles.push_back(battle) : announceBattle(battle);
    }
    return _battles;
}

// The battle has to be in the list before the alerts go out, because alert() collects a captain's
// battles from `_battles`.
void Battles::announceBattle(const std::shared_ptr<Battle>& battle) {
    _battles.push_back(battle);
    battle->onRetreat.add(on<&Battles::releaseParty>(this));
    onMark.dispatch(battle->sector, battle->mark);
    WarfrontUpdateResponse front;
    front.warfronts = {frontOf(*battle)};
    for (const auto& captain : _world.captains) captain->send(front);
    for (const Battle::Party& party : battle->parties())
        if (party.captain) alert(*party.captain);
}

// The base on whose side `body` fights, or null if the body is in no battle or its side has no
// base. The pointer leads into the battle's own list of parties, so use it at once: a party added
// later could make it invalid.
const Contender* Battles::defendedBase(const std::string& body) const {
    const auto battle = findBattle([key = battleOf(body)](const Battle& one) { return one.key == key; });
    if (!battle) return nullptr;
    const auto& parties = battle->parties();
    const auto own = std::ranges::find(parties, body, [](auto& party) { return party.body->id; });
    const auto base = std::ranges::find_if(parties, &Battle::Party::isBase);
    return base != parties.end() && base->side == own->side ? &*base : nullptr;
}

bool Battles::mayAttack(const Contender& attacker, const Contender& target) const {
    if (!target.player) return false;  // a gate or a wreck
    // The limits between players don't apply if a player of the server is involved or if the
    // attacker's ships are only lent.
    if (attacker.lent || attacker.player->isNPC || target.player->isNPC) return true;
    // Both are real players here, and each must have an account, since the result of find() is
    // used unchecked.
    for (const auto& player : {attacker.player, target.player})
        if (inTraining(*_world.find(player->id))) return false;
    // Attacking a fleet that fights beside a base counts as attacking that base. The base's owner
    // and rating then decide, not those of the fleet.
    const Contender* base = target.body->type == SectorEntityTypeEnum::BASE ? &target : defendedBase(target.body->id);
    // A fleet already in a battle without a base on its side is open to further attackers, without
    // any comparison of the players.
    if (!base && !battleOf(target.body->id).empty()) return true;
    const Contender& victim = base ? *base : target;
    if (Requirements::toAttack(*attacker.player, *victim.player) != Hindrance::NONE) return false;
    // With a base involved, the level of the attacking fleet must also suit the base's rating.
    return !base ||
           Requirements::toAttackBase(int(attacker.body->level), int(base->body->baseRatingTech)) == Hindrance::NONE;
}

bool Battles::join(const std::string& key, const Contender& contender) {
    auto battle = findBattle([&](const Battle& one) { return one.key == key; });
    // These refusals are silent: the battle is over, is a training, or the fleet already fights
    // somewhere.
    if (!battle || battle->training() || !battleOf(contender.body->id).empty()) return false;
    // The side isn't chosen by the captain: it is that of the first party of the same faction.
    // Without such a party the contender can't join.
    auto ally = std::ranges::find(battle->parties(), contender.player->faction,
                                  [](auto& party) { return party.player->faction; });
    auto captain = _world.find(contender.player->id);
    const Fight::Side side = ally == battle->parties().end() ? Fight::NOBODY : ally->side;
    const bool isProtected = std::ranges::any_of(battle->parties(), [](const Battle::Party& party) {
        return party.isBase() && party.captain->base().bubbleEnds > Clock::epoch();  // bought during the siege
    });
    // add() stands last, so it changes the battle only if the side is allowed. Protection of a
    // base shuts out further attackers, while defenders may still come.
    if (side == Fight::NOBODY || (isProtected && side == Fight::ATTACKERS) || !battle->add(contender, captain, side)) {
        // Condition attached to the news: it holds while the battle is in the list. The key is
        // captured by copy, because the function outlives this call.
        auto goesOn = [this, key](const Account&) {
            return findBattle([&](const Battle& one) { return one.key == key; }) != nullptr;
        };
        if (captain) tellNews(*captain, key + ".full", "NoRoom", goesOn);
        return false;
    }
    onMark.dispatch(battle->sector, battle->mark);
    if (!captain) return true;
    // Those who join the attack on a base lose their own protection just like the one who began
    // it.
    if (side == Fight::ATTACKERS && !battle->mark->participantBase.empty())
        besiege(*captain, *_world.ownerOf(battle->mark->participantBase));
    alert(*captain);
    return true;
}

void Battles::releaseParty(const Battle& battle, const Battle::Party& party) {
    onMark.dispatch(battle.sector, battle.mark);
    // The fleet may be missing from the captain's property, so the result is checked. Its order to
    // defend ends with the retreat.
    if (auto fleet = byID(party.captain->property->fleets, party.body->id)) fleet->defendTarget.clear();
    bringHome(party, _rules);
    party.captain->tell("retreat");
    alert(*party.captain);
}

// Sends the full state, not a change: a battle missing from the alert is over for this captain.
// That is why it is also sent when none is left. Lent fleets are left out, as they don't exist
// outside their battle.
void Battles::alert(Account& captain) const {
    StarbaseBattleAlertResponse alert;
    for (const auto& battle : _battles) {
        for (const Battle::Party& party : battle->parties()) {
            if (party.captain.get() != &captain || party.lent || party.gone) continue;
            if (party.isBase())
                alert.homeBaseBattle = battle->key;
            else
                alert.fleetBattles[party.body->id] = battle->key;
        }
    }
    captain.send(alert);
}

// Gives a captain the state that others have built up from single updates: own battles, the whole
// list of battles, and a running simulation.
void Battles::greet(Account& captain) const {
    alert(captain);
    WarfrontUpdateResponse front;
    for (const auto& battle : _battles)
        if (!battle->simulated()) front.warfronts.push_back(frontOf(*battle));
    captain.send(front);
    if (auto running = simulationOf(captain)) tellOfSimulation(captain, running->key);
}

// Relies on simulate() adding the captain's fleet first, so that it is the front party.
std::shared_ptr<Battle> Battles::simulationOf(const Account& captain) const {
    return findBattle(
        [&](const Battle& one) { return one.simulated() && one.parties().front().captain.get() == &captain; });
}

// Begins a simulated battle between two fleets, one of which the captain commands. The mission's number decides their
// level and ships, so that all captains of a faction get the same battle.
void Battles::simulate(Account& captain, StarbaseInstancedMissionStartRequest& request) {
    constexpr int LEVELS = 40;
    // A captain has one simulation at a time. The former one is dropped without finish(), since
    // nothing is won or lost in it.
    if (auto before = simulationOf(captain)) {
        std::erase(_battles, before);
        tellOfSimulation(captain, "");
    }
    const std::string& number = request.instancedMissionID;
    auto own = make<SectorEntityData>(), other = make<SectorEntityData>();
    own->id = number + ".own";
    other->id = number + ".other";
    own->currentHealthPct = other->currentHealthPct = 1;
    own->type = other->type = SectorEntityTypeEnum::FLEET;
    // A leading "M" is cut off, then the remainder makes a level from 1 to 40: "M45" gives 45 % 40
    // = 5, so level 6, and "M40" gives level 1. abs() keeps negative numbers in that range.
    own->level = other->level = 1 + std::abs(toInt(textNumber(number.substr(number.starts_with("M")))) % LEVELS);
    auto battle = make<Battle>(freshKey(), *captain.base().sector, _rules);
    // `lent` is true, so the ships are made for this battle and the captain's own fleets stay out
    // of it.
    battle->add({own, playerOf(captain), true}, _world.find(captain.key()), Fight::ATTACKERS);
    battle->add({other, playerOf(FactionEnum::CASTOVAR, "Patrol")}, nullptr, Fight::DEFENDERS);
    battle->beginSimulation();
    _battles.push_back(battle);
    _works.done(captain, request);
    tellOfSimulation(captain, battle->key);
}

void Battles::onTick() {
    constexpr int BETWEEN_SAVES = 5 * SECOND;  // ticks: a crash of the server undoes no more
    // A copy, because finish() erases from `_battles`, which would upset a loop over the list
    // itself. The copy also keeps a finished battle alive until its settlement is complete.
    const auto battles = _battles;
    for (const auto& battle : battles) {
        battle->tick();
        if (battle->finished())
            finish(battle);
        else if (_clock->currentCount() % BETWEEN_SAVES == 0) {
            // Damage is told in the same rhythm as the saves, not in each tick.
            tellDamage(*battle);
            _world.touch();
        }
    }
    // Once a second is enough to notice that a captain has reached, or skipped, the first battle.
    if (_clock->currentCount() % SECOND == 0)
        for (const auto& captain : _world.captains)
            if (captain->online()) train(captain);
}

// Updates the captains' fleets on the map, for players who don't watch the battle.
void Battles::tellDamage(const Battle& battle) const {
    // Has to come first, as countDamage() works on the captain's ships and not on the units of the
    // fight.
    battle.keepHealth();
    for (const Battle::Party& party : battle.parties()) {
        if (!party.captain || party.lent || party.gone || party.isBase()) continue;
        countDamage(party, _rules);
        party.captain->tell("damage");
    }
}

// Begins the training's first battle by itself, and again if it was interrupted.
void Battles::train(const std::shared_ptr<Account>& captain) {
    const auto& missions = captain->property->missions;
    // Only the last mission in the captain's list counts as the current one.
    const bool due = !missions.empty() && MissionVO::isFirstBattle(missions.back()->missionPrototype);
    // createBattle() adds the defender first, so the captain, who attacks, is the last party.
    auto running = findBattle(
        [&](const Battle& battle) { return battle.training() && battle.parties().back().captain == captain; });
    // The battle isn't removed. It loses its special rules and runs on like any other.
    if (running && !due) running->endTraining();  // the captain has skipped the training
    // A fleet without a sector isn't on the map. Without any fleet there, the training waits, and
    // the next call a second later tries again.
    auto fleet = std::ranges::find_if(captain->property->fleets, [](auto& one) { return !one->sector.empty(); });
    if (running || !due || fleet == captain->property->fleets.end()) return;
    auto sector = byID(allSectors(_rules), (*fleet)->sector);
    if (!sector) return;
    auto own = make<SectorEntityData>(), patrol = make<SectorEntityData>();
    own->id = (*fleet)->id;
    own->name = (*fleet)->name;
    own->level = (*fleet)->level;
    own->setLocation((*fleet)->sectorLocation());
    // The opponent is put at the fleet's own place, so the battle needs no journey.
    patrol->setLocation(own->location());
    own->type = patrol->type = SectorEntityTypeEnum::FLEET;
    patrol->id = own->id + ".patrol";
    patrol->level = 1;
    // The patrol has no ships of its own with a health, so all of them take it from the body. The
    // captain's ships bring their own.
    patrol->currentHealthPct = 1;
    auto battle = createBattle(*sector, {own, playerOf(*captain)}, {patrol, playerOf(FactionEnum::CASTOVAR, "Patrol")});
    if (!battle) return;
    battle->beginTraining();
    announceBattle(battle);
}

// `battle` must not refer to an element of `_battles`, which is changed at once; onTick() passes
// one from its copy. Erasing first also means that the alerts below no longer list this battle.
void Battles::finish(const std::shared_ptr<Battle>& battle) {
    std::erase(_battles, battle);
    _world.touch();
    std::map<std::string, Spoils> spoils;
    // For a simulation the map stays empty, so its viewer is told of no loot.
    if (!battle->simulated()) spoils = settle(*battle, _rules, _works, _missions);
    BattleEnd end{battle->key, battle->sector, {}};
    for (std::size_t i = 0; i < battle->parties().size(); ++i) {
        const Battle::Party& party = battle->parties()[i];
        // The index is that of the party in the battle, as healthOf() and shipsOf() expect.
        // Parties that have retreated were dealt with in releaseParty() and have no fate here.
        if (!party.gone) end.fates.push_back({party.body->id, battle->healthOf(int(i)), battle->shipsOf(int(i))});
        if (party.captain) party.captain->tell("battle");
    }
    battle->tell([&](Account& viewer) { tellEnd(viewer, *battle, spoils); });
    // A simulation ends here: it was never announced, so there is no entry to remove and no siege
    // to end, and its recording isn't kept.
    if (battle->simulated()) return tellOfSimulation(*battle->parties().front().captain, "");
    battle->recording().finish(victorsOf(*battle), battle->fight().now + 1, int(std::lround(Fight::TICK * 1000)));
    // Collected after settle(), from the logs of all captains. A battle that several captains have
    // in their logs appears once in the set.
    std::set<std::string> logged;
    for (const auto& captain : _world.captains)
        for (const auto& log : captain->battles) logged.insert(log->battleKey);
    _archive.keep(battle->key, battle->recording().bytes(), logged);
    WarfrontUpdateResponse front;
    front.removed = {battle->key};
    for (const auto& captain : _world.captains) captain->send(front);
    for (const Battle::Party& party : battle->parties()) {
        if (!party.captain) continue;
        if (party.isBase()) _works.endSiege(*party.captain);
        alert(*party.captain);
        // A captain who has retreated knows how the battle ended for that fleet.
        if (!party.gone && party.captain->online() && !battle->watches(*party.captain)) tellLastBattle(*party.captain);
    }
    // Comes last, when the battle is out of the list, the spoils are settled and the sieges are
    // over, so listeners find the final state.
    onEnd.dispatch(end);
}

void Battles::connect(Account& captain, ProxyConnectToBattleRequest& request) {
    // Happens even if the requested battle doesn't exist, so the captain then watches none.
    if (auto before = watchedBy(captain)) before->leave(captain);
    if (request.key.empty()) {  // the client has left the battle: no battle needs to wait for this captain
        for (const auto& battle : _battles) battle->isBack(captain);
        return;
    }
    // An unknown key is answered as a lost connection, for example when the battle ended before
    // the request arrived.
    if (auto battle = findBattle([&](const Battle& one) { return one.key == request.key; }))
        battle->watch(_world.find(captain.key()));
    else
        captain.send(ProxyBattleDisconnectedResponse());
}

// As with the other orders, the battle is the one being watched, not one named by the request.
// Without one the order is ignored, and the battle itself rejects units of others.
void Battles::move(Account& captain, BattleMoveOrderRequest& request) {
    if (auto battle = watchedBy(captain))
        battle->move(captain, request.entityID, {double(request.targetX), double(request.targetY)});
}

void Battles::attack(Account& captain, BattleAttackOrderRequest& request) {
    if (auto battle = watchedBy(captain))
        battle->attack(captain, request.entityID, request.targetID, request.moveToTarget);
}

void Battles::toggle(Account& captain, BattleToggleModuleOrderRequest& request) {
    if (auto battle = watchedBy(captain)) battle->toggle(captain, request.entityID, request.moduleID);
}

void Battles::pause(Account& captain, BattlePauseRequest& request) {
    if (auto battle = watchedBy(captain)) battle->pause(captain, request.pause);
}

void Battles::retreat(Account& captain, BattleRetreatRequest&) {
    const auto battle = watchedBy(captain);
    if (!battle) return;
    battle->retreat(captain);
    // `leaves` is set once the battle has accepted the retreat, and `gone` only when it is
    // complete, so this reports the fleets that are on their way out.
    for (const Battle::Party& party : battle->parties())
        if (party.captain.get() == &captain && party.leaves && !party.gone)
            onRetreat.dispatch(battle->sector, party.body->id);
}
