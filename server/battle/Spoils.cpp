#include "server/battle/Spoils.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "base/Chance.h"
#include "base/Clock.h"
#include "enum/FactionEnum.h"
#include "enum/server/UnavailableRerollEnum.h"
#include "model/prototype/EquippedVO.h"
#include "model/prototype/PrototypeModel.h"
#include "server/Docks.h"
#include "util/StatCalcUtil.h"

namespace {

constexpr double HOUR = 3'600'000;

Resources priceOf(const EquippedVO& entity) {
    Resources price = entity.prototype()->costs();
    for (const auto& fitted : entity.fitted()) price += fitted.module->costs();
    return price;
}

class Settlement {
public:
    Settlement(const Battle& battle, const Rules& rules, Missions& missions, Scans& scans)
        : _battle(battle), _rules(rules), _missions(missions), _scans(scans) {
        for (std::size_t i = 0; i < battle.members().size(); ++i) {
            const auto& [party, entity] = battle.members()[i];
            if (!entity || battle.fight().units[i].fell < 0) continue;
            _wrecks[std::size_t(partyAt(party).side)] += priceOf(*entity);
            if (partyAt(party).player->faction == FactionEnum::CASTOVAR)
                ++_castovarFallen[std::size_t(partyAt(party).side)];
        }
    }

    std::map<std::string, Spoils> settle() {
        for (std::size_t i = 0; i < _battle.parties().size(); ++i) {
            const Battle::Party& party = partyAt(int(i));
            if (!party.captain) continue;
            if (party.isBase())
                bringHomeBase(*party.captain, _battle.won(party) ? _battle.healthOf(int(i)) : 0);
            else if (!party.gone)
                bringHome(party, _rules);
            reward(int(i));
        }
        return std::move(_spoils);
    }

private:
    const Battle::Party& partyAt(int index) const { return _battle.parties()[std::size_t(index)]; }
    const Resources& wrecksOf(int side) const { return _wrecks[std::size_t(side)]; }
    bool againstPlayers(const Battle::Party& party) const {
        return std::ranges::any_of(_battle.parties(), [&](const Battle::Party& other) {
            return other.side != party.side && !other.player->isNPC;
        });
    }

    // The harder it was hit, the longer nobody may attack it again: longest when its heart has fallen.
    void bringHomeBase(Account& captain, double health) const {
        constexpr struct {
            const char* threshold;
            double hours;
        } GRANTED[] = {{"protectionHighDamageThreshold", 48},
                       {"protectionMediumDamageThreshold", 24},
                       {"protectionLowDamageThreshold", 12}};
        for (const auto& building : captain.property->buildings) captain.changed(building);
        for (const auto& [threshold, hours] : GRANTED) {
            if (health >= _rules.constant(threshold)) continue;
            captain.base().bubbleEnds = std::max(captain.base().bubbleEnds, Clock::epoch() + hours * HOUR);
            for (const Battle::Party& party : _battle.parties())
                if (party.captain && party.side == Fight::ATTACKERS)
                    party.captain->addScore("BubbleHoursGranted", hours);
            break;
        }
        captain.besieged = false;
        captain.stockChanged();
    }

    void reward(int index) {
        const Battle::Party& party = partyAt(index);
        Account& captain = *party.captain;
        const bool first = _rewarded.insert(captain.key()).second;  // he may have brought more than one fleet
        if (_battle.won(party)) loot(index, _spoils[captain.key()]);
        if (!first) return;
        const bool draw = _battle.fight().winner() == Fight::NOBODY;
        captain.addScore(_battle.won(party) ? "Wins" : draw ? "Draws" : "Losses", 1);
        learn(party);
        if (const int fallen = _castovarFallen[std::size_t(Fight::DEFENDERS - party.side)])
            captain.addScore("KillsNPC", fallen);
        if (_battle.training()) _missions.defeated(captain, 0, true);  // also when he has only run away
        if (!_battle.won(party)) return _scans.refuse(captain, _battle.key, UnavailableRerollEnum::DAMAGE_REQ);
        const bool players = againstPlayers(party);
        if (players) captain.addScore("WinsPvP", 1);
        if (!_battle.mark->participantBase.empty())
            captain.addScore(party.side == Fight::ATTACKERS ? "WinsBase" : "DefensesWon", 1);
        if (players) return _scans.refuse(captain, _battle.key, UnavailableRerollEnum::BAD_ENCOUNTER);
        if (_battle.training()) return;
        findBlueprint(party, _spoils[captain.key()]);
        _missions.defeated(captain, int(strongest(party)), false);
    }

    double strongest(const Battle::Party& party) const {  // of its enemies
        double level = 0;
        for (const Battle::Party& enemy : _battle.parties())
            if (enemy.side != party.side) level = std::max(level, enemy.body->level);
        return level;
    }

    double bonus(const Account& captain, const char* stat, double amount) const {
        return StatCalcUtil::baseStatCalc(stat, amount, "", captain.base().id);
    }

    // Whoever took part learns from what his side has destroyed.
    void learn(const Battle::Party& party) const {
        constexpr double SHARE = 0.5, FLATTENED = 0.6;
        const Resources& wrecks = wrecksOf(Fight::DEFENDERS - party.side);
        const double price = wrecks.credits + wrecks.alloy + wrecks.energy + wrecks.synthetic;
        party.captain->player().xp += int(SHARE * std::pow(price, FLATTENED));
        party.captain->stockChanged();
    }

    // Wrecks pay for the repairs and a little more. The credits are a bounty; the rest has to find room in the holds of
    // those who have not fallen.
    void loot(int index, Spoils& spoils) const {
        constexpr double SALVAGED = 0.12;
        const Battle::Party& party = partyAt(index);
        Account& captain = *party.captain;
        double sharers = 0, carriers = 0;
        for (int i = 0; i < int(_battle.parties().size()); ++i) {
            if (!partyAt(i).captain || !_battle.won(partyAt(i))) continue;
            ++sharers;
            carriers += _battle.healthOf(i) > 0;
        }
        const Resources& wrecks = wrecksOf(Fight::DEFENDERS - party.side);
        Stock bounty;
        bounty.credits = std::floor(bonus(captain, "bountyBonus", SALVAGED * wrecks.credits / sharers));
        double cargo =
            bonus(captain, "salvageBonus", SALVAGED * (wrecks.alloy + wrecks.energy + wrecks.synthetic) / carriers);
        auto base =
            std::ranges::find_if(_battle.parties(), [&](auto& one) { return one.isBase() && one.side != party.side; });
        BaseData* robbed = base == _battle.parties().end() ? nullptr : &base->captain->base();
        constexpr double ROBBED = 0.15;
        if (robbed) {  // never its buildings: there is nothing to be had from these
            bounty.credits = std::floor(ROBBED * robbed->credits / sharers);
            cargo = ROBBED * (double(robbed->alloy) + robbed->energy + robbed->synthetic) / carriers;
        }
        if (_battle.healthOf(index) <= 0) cargo = 0;
        auto fleet = byID(captain.property->fleets, party.body->id);
        const double room = fleet ? std::max(0.0, fleet->cargoCapacity - fleet->currentCargo) : cargo;
        spoils.cargoFull |= cargo > room;
        cargo = std::floor(std::min(cargo, room));
        if (robbed) {
            const double stored = std::max(1.0, double(robbed->alloy) + robbed->energy + robbed->synthetic);
            robbed->credits -= unsigned(bounty.credits);
            for (unsigned* amount : {&robbed->alloy, &robbed->energy, &robbed->synthetic})
                *amount -= unsigned(*amount * cargo / stored);
            base->captain->stockChanged();
        }
        Stock loot = cargoOf(cargo);
        loot.credits = bounty.credits;
        if (fleet) {
            fleet->currentCargo += cargo;
            captain.changed(fleet);
        }
        _rules.deposit(captain, fleet ? bounty : loot);  // before a base's door it needs no hold
        spoils.loot += loot;
        captain.addScore("ResourcesSalvaged", cargo);
        captain.addScore("CreditsBounty", bounty.credits);
    }

    void findBlueprint(const Battle::Party& party, Spoils& spoils) const {
        constexpr double OFTEN = 0.15;
        Account& captain = *party.captain;
        const int level = int(strongest(party));
        if (chance() < bonus(captain, "treasureFinding", OFTEN)) spoils.blueprint = _scans.draw(captain, level);
        if (!spoils.blueprint.empty()) grantBlueprint(captain, spoils.blueprint, 1);
        _scans.offer(captain, _battle.key, level, spoils.blueprint);
    }

    const Battle& _battle;
    const Rules& _rules;
    Missions& _missions;
    Scans& _scans;
    std::set<std::string> _rewarded;
    Resources _wrecks[2];  // by side
    int _castovarFallen[2] = {};
    std::map<std::string, Spoils> _spoils;
};

// Each player stands there once, with all that he has brought.
BattleLogPlayerDetailInfo& entryOf(const PlayerVO& player, const Spoils& gained,
                                   std::vector<std::shared_ptr<BattleLogPlayerDetailInfo>>& side) {
    auto known = std::ranges::find(side, player.id, &BattleLogPlayerDetailInfo::playerKey);
    if (known != side.end()) return **known;
    auto info = make<BattleLogPlayerDetailInfo>();
    info->name = player.name;
    info->playerKey = player.id;
    info->race = player.avatarName;
    info->faction = player.faction;
    info->level = player.level();
    info->creditsGained = int(gained.loot.credits);
    info->blueprintGained = gained.blueprint;
    side.push_back(info);
    return *info;
}

void addFleet(BattleLogPlayerDetailInfo& info, const Battle& battle, int party, const Spoils& gained) {
    const SectorEntityData& body = *battle.parties()[std::size_t(party)].body;
    if (!info.fleet) {
        info.fleet = make<BattleLogFleetDetailInfo>();
        info.fleet->name = body.name;
        info.fleet->fleetHealth = battle.healthOf(party);
        info.fleet->alloyGained = int(gained.loot.alloy);
        info.fleet->energyGained = int(gained.loot.energy);
        info.fleet->syntheticGained = int(gained.loot.synthetic);
    }
    info.fleet->fleetRating = std::max(info.fleet->fleetRating, int(body.level));
    for (std::size_t unit = 0; unit < battle.members().size(); ++unit) {
        if (battle.members()[unit].party != party) continue;
        const Fight::Unit& ship = battle.fight().units[unit];
        auto entity = make<BattleLogEntityDetailInfo>();
        entity->protoName = battle.members()[unit].entity->prototype()->name();
        entity->health = ship.health / ship.maxHealth;
        info.fleet->ships.push_back(entity);
    }
}

// As both sides keep it.
std::shared_ptr<BattleLogDetailsResponse> logOf(const Battle& battle, const std::map<std::string, Spoils>& spoils) {
    auto log = make<BattleLogDetailsResponse>();
    log->battleKey = battle.key;
    log->startTime = battle.startTime;
    log->endTime = Clock::epoch();
    for (std::size_t i = 0; i < battle.parties().size(); ++i) {
        const Battle::Party& party = battle.parties()[i];
        auto own = spoils.find(party.player->id);
        const Spoils gained = own == spoils.end() ? Spoils() : own->second;
        auto& info = entryOf(*party.player, gained, battle.won(party) ? log->winners : log->losers);
        if (party.isBase()) {
            info.base = make<BattleLogBaseDetailInfo>();
            info.base->baseHealth = battle.healthOf(int(i));
            info.base->baseRating = party.captain->base().baseRating;
        } else {
            addFleet(info, battle, int(i), gained);
        }
    }
    return log;
}

}  // namespace

void bringHome(const Battle::Party& party, const Rules& rules) {
    Account& captain = *party.captain;
    auto fleet = byID(captain.property->fleets, party.body->id);
    if (!fleet) return;
    for (const auto& ship : captain.property->ships)
        if (ship->fleetOwner == fleet->id) captain.changed(ship);
    sumUp(captain, *fleet, rules);
    if (fleet->currentHealth <= 0) {
        fleet->sector.clear();
        fleet->currentCargo = 0;
    }
    captain.changed(fleet);
}

std::map<std::string, Spoils> settle(const Battle& battle, const Rules& rules, Missions& missions, Scans& scans) {
    constexpr std::size_t LOGGED = 50;  // battles a captain
    battle.keepHealth();
    auto spoils = Settlement(battle, rules, missions, scans).settle();
    auto log = logOf(battle, spoils);
    for (const Battle::Party& party : battle.parties()) {
        if (!party.captain || (!party.captain->battles.empty() && party.captain->battles.front() == log)) continue;
        auto& battles = party.captain->battles;
        battles.insert(battles.begin(), log);
        if (battles.size() > LOGGED) battles.pop_back();
    }
    return spoils;
}
