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
#include "model/transaction/TransactionVO.h"
#include "server/Docks.h"
#include "server/Scans.h"
#include "server/Shop.h"
#include "server/battle/Crews.h"
#include "util/StatCalcUtil.h"

namespace {

Resources priceOf(const EquippedVO& entity) {
    Resources price = entity.prototype()->costs();
    for (const auto& fitted : entity.fitted()) price += fitted.module->costs();
    return price;
}

// The share of a destroyed ship's price that the victors get. Patrols bring more than it costs to repair a fleet that
// has beaten its equals. Players' and traders' ships bring little, or it would pay to lose to a friend, and to hunt the
// harmless.
double salvagedOf(const PlayerVO& owner) {
    constexpr double MUCH = 0.4, LITTLE = 0.12;
    return owner.isNPC && !isTrader(owner.id) ? MUCH : LITTLE;
}

class Settlement {
public:
    Settlement(const Battle& battle, const Rules& rules, Works& works, Missions& missions)
        : _battle(battle), _rules(rules), _works(works), _missions(missions) {
        for (std::size_t i = 0; i < battle.members().size(); ++i) {
            const auto& [party, entity] = battle.members()[i];
            if (!entity || battle.fight().units[i].fell < 0) continue;
            const PlayerVO& owner = *partyAt(party).player;
            const Resources price = priceOf(*entity);
            Losses& losses = _losses.at(partyAt(party).side);
            losses.price += price;
            losses.salvage += price * salvagedOf(owner);
            losses.castovarFallen += owner.faction == FactionEnum::CASTOVAR;
        }
        for (const Battle::Party& party : battle.parties())
            if (party.isBase() && !battle.won(party)) {
                _robbed = party.captain;
                _stores = party.captain->base().stock;
                for (const auto& work : party.captain->works)
                    if (work->state->began > battle.startTime - LATE) _lateWorks.push_back(work);
                for (const auto& work : _lateWorks) _stores += work->paid;
            }
    }

    std::map<std::string, Spoils> settle() {
        for (std::size_t i = 0; i < _battle.parties().size(); ++i) {
            const Battle::Party& party = partyAt(int(i));
            if (!party.captain) continue;
            if (party.isBase())
                bringHomeBase(*party.captain, _battle.won(party) ? _battle.healthOf(*party.captain) : 0);
            else if (!party.gone)  // the cargo of a destroyed fleet is lost, even if its side has won
                _spoils[party.captain->key()].loot += bringHome(party, _rules) * -1;
            reward(int(i));
        }
        return std::move(_spoils);
    }

private:
    struct Losses {
        Resources price;    // of the destroyed ships and buildings
        Resources salvage;  // what their wrecks are worth to the victors
        int castovarFallen = 0;
    };
    const Losses& enemyLosses(const Battle::Party& party) const {
        return _losses.at(party.side == Fight::ATTACKERS ? Fight::DEFENDERS : Fight::ATTACKERS);
    }

    const Battle::Party& partyAt(int index) const { return _battle.parties()[std::size_t(index)]; }
    bool againstPlayers(const Battle::Party& party) const {
        return std::ranges::any_of(_battle.parties(), [&](const Battle::Party& other) {
            return other.side != party.side && !other.player->isNPC;
        });
    }

    // The settlement for a base that was attacked: the less health it has left, the longer its protection. A lost base
    // counts as destroyed.
    void bringHomeBase(Account& captain, double health) {
        constexpr struct {
            const char* threshold;
            double hours;
        } GRANTED[] = {{"protectionHighDamageThreshold", 48},
                       {"protectionMediumDamageThreshold", 24},
                       {"protectionLowDamageThreshold", 12}};
        for (const auto& building : captain.property->buildings) captain.changed(building);
        for (const auto& [threshold, hours] : GRANTED) {
            if (health > _rules.constant(threshold)) continue;
            giveBuff(captain, _rules, _works, "Siege_Protection", hours);
            _hoursGranted = hours;
            break;
        }
        captain.stockChanged();
    }

    void reward(int index) {
        const Battle::Party& party = partyAt(index);
        Account& captain = *party.captain;
        const bool first = _rewarded.insert(captain.key()).second;  // a captain may have several parties in the battle
        if (_battle.won(party)) loot(index, _spoils[captain.key()]);
        if (!first) return;
        const bool won = std::ranges::count(_victors, captain.key()) > 0;
        const char* outcome = won ? "Wins" : "Losses";
        if (_victors.empty()) outcome = "Draws";
        captain.addScore(outcome, 1);
        if (_hoursGranted > 0 && party.side == Fight::ATTACKERS) captain.addScore("BubbleHoursGranted", _hoursGranted);
        giveExperience(party);
        if (const int fallen = enemyLosses(party).castovarFallen) captain.addScore("KillsNPC", fallen);
        if (_battle.training()) _missions.endFirstBattle(captain);
        if (!won) return refuseScan(captain, _battle.key, UnavailableRerollEnum::DAMAGE_REQ);
        const bool players = againstPlayers(party);
        if (players) captain.addScore("WinsPvP", 1);
        unsigned& medals = players ? captain.player().commendationPointsPVP : captain.player().commendationPointsPVE;
        medals += unsigned(std::max(1.0, strongest(party)));  // more for stronger enemies
        if (!_battle.mark->participantBase.empty())
            captain.addScore(party.side == Fight::ATTACKERS ? "WinsBase" : "DefensesWon", 1);
        if (players) return refuseScan(captain, _battle.key, UnavailableRerollEnum::BAD_ENCOUNTER);
        if (_battle.training()) return;
        findBlueprint(party, _spoils[captain.key()]);
        _missions.defeated(captain, enemiesOf(party));
    }

    Missions::Bodies enemiesOf(const Battle::Party& party) const {
        Missions::Bodies enemies;
        for (const Battle::Party& enemy : _battle.parties())
            if (enemy.side != party.side) enemies.push_back(enemy.body);
        return enemies;
    }

    double strongest(const Battle::Party& party) const {  // level of its strongest enemy
        double level = 0;
        for (const auto& enemy : enemiesOf(party)) level = std::max(level, double(enemy->level));
        return level;
    }

    double bonus(const Account& captain, const char* stat, double amount) const {
        return StatCalcUtil::baseStatCalc(_rules.base(captain), stat, amount);
    }

    // All who took part get experience for what their side has destroyed.
    void giveExperience(const Battle::Party& party) const {
        constexpr double SHARE = 0.5, FLATTENED = 0.6;
        const Resources& wrecks = enemyLosses(party).price;
        const double price = wrecks.credits + wrecks.goods();
        party.captain->player().xp += int(SHARE * std::pow(price, FLATTENED));
        party.captain->stockChanged();
    }

    // Takes from the lost base exactly what the victor gets: from the stock, and if that is too small, from the price
    // that late works would return.
    void rob(Resources loot) {
        for (auto one : Resources::ALL) {
            auto take = [&](double& from) {
                const double taken = std::min(from, loot.*one);
                from -= taken;
                loot.*one -= taken;
                return taken;
            };
            _spoils[_robbed->key()].loot.*one -= take(_robbed->base().stock.*one);
            for (const auto& work : _lateWorks) take(work->paid.*one);
        }
        _robbed->stockChanged();
    }

    struct Share {
        double credits, cargo;
        double extra;  // additional salvage of captains with a bonus, which needs no room in the hold
    };

    // A party's share of the loot: of the wrecks' value, or of a lost base's stores; its buildings bring nothing.
    // Fleets without a surviving ship get no cargo.
    Share shareOf(int index) const {
        constexpr double ROBBED = 0.15;
        const Battle::Party& party = partyAt(index);
        double sharers = 0, carriers = 0;
        for (int i = 0; i < int(_battle.parties().size()); ++i) {
            if (!partyAt(i).captain || !_battle.won(partyAt(i))) continue;
            ++sharers;
            carriers += _battle.healthOf(i) > 0;
        }
        const Resources source = _robbed ? _stores * ROBBED : enemyLosses(party).salvage;
        Share share{source.credits / sharers, _battle.healthOf(index) > 0 ? source.goods() / carriers : 0, 0};
        if (!_robbed) {
            share.credits = bonus(*party.captain, "bountyBonus", share.credits);
            share.extra = bonus(*party.captain, "salvageBonus", share.cargo) - share.cargo;
        }
        return share;
    }

    // Divides an amount of stolen goods in the proportions of the base's stores.
    Resources stolen(double amount) const { return amount > 0 ? _stores * (amount / _stores.goods()) : Resources(); }

    static void addBooty(Account& captain, const std::string& fleet, const Resources& goods) {
        Booty& booty = *captain.booty.emplace_back(make<Booty>());
        booty.fleet = fleet;
        booty.goods = goods;
    }

    // Credits and additional salvage are paid to the captain at once; all other goods need room in the fleet's hold.
    void loot(int index, Spoils& spoils) {
        const Battle::Party& party = partyAt(index);
        Account& captain = *party.captain;
        const Share share = shareOf(index);
        auto fleet = byID(captain.property->fleets, party.body->id);
        const double room = fleet ? std::max(0.0, fleet->cargoCapacity - fleet->currentCargo) : share.cargo;
        spoils.cargoFull |= share.cargo > room;
        const double taken = std::min(share.cargo, room);
        Resources cargo = _robbed ? stolen(taken) : cargoOf(taken), paid = cargoOf(share.extra);
        cargo.credits = 0;
        paid.credits = std::floor(share.credits);
        if (fleet) {
            fleet->currentCargo += cargo.goods();
            if (_robbed) addBooty(captain, fleet->id, cargo);
            captain.changed(fleet);
        }
        Resources loot = paid;
        loot += cargo;
        _rules.deposit(captain, Stock{fleet ? paid : loot});  // a base that has won stores its loot directly
        if (_robbed) rob(loot);
        spoils.loot += loot;
        captain.addScore("ResourcesSalvaged", loot.goods());
        captain.addScore("CreditsBounty", loot.credits);
    }

    // Blueprints are found more often in the wrecks of enemies that were as strong as the captain's fleet, or stronger.
    void findBlueprint(const Battle::Party& party, Spoils& spoils) const {
        constexpr double BLUEPRINT_CHANCE = 0.2, MOST = 1.5;
        Account& captain = *party.captain;
        const int level = int(strongest(party));
        const double often = BLUEPRINT_CHANCE * std::min(MOST, level / std::max(1.0, party.body->level));
        if (chance() < bonus(captain, "treasureFinding", often))
            spoils.blueprint = drawBlueprint(captain, _rules, level);
        if (!spoils.blueprint.empty()) grantBlueprint(captain, spoils.blueprint, 1);
        offerScan(captain, _rules, _battle.key, level, spoils.blueprint);
    }

    const Battle& _battle;
    const std::vector<std::string> _victors = victorsOf(_battle);
    const Rules& _rules;
    Works& _works;
    Missions& _missions;
    std::set<std::string> _rewarded;
    std::map<Fight::Side, Losses> _losses{{Fight::ATTACKERS, {}}, {Fight::DEFENDERS, {}}};
    std::shared_ptr<Account> _robbed;  // owner of the base that was lost; null if there is none
    // The time before a siege. Works ordered since then may have been meant to hide goods from the robbers.
    static constexpr double LATE = millis(10min);
    std::vector<std::shared_ptr<Work>> _lateWorks;  // of the owner of the lost base
    Resources _stores;                              // what that base had in store, and what its late works have cost
    double _hoursGranted = 0;                       // hours of protection for the base, which is settled first
    std::map<std::string, Spoils> _spoils;
};

// A player's entry in the battle log. Gains and losses are fields of the entry's fleet, so the entry has a fleet even
// if the player only had a base.
std::shared_ptr<BattleLogPlayerDetailInfo> entryOf(const PlayerVO& player, const Spoils& gained) {
    auto info = make<BattleLogPlayerDetailInfo>();
    info->name = player.name;
    info->playerKey = player.id;
    info->race = player.avatarName;
    info->faction = player.faction;
    info->level = player.level();
    info->creditsGained = int(gained.loot.credits);
    info->blueprintGained = gained.blueprint;
    info->fleet = make<BattleLogFleetDetailInfo>();
    info->fleet->alloyGained = int(gained.loot.alloy);
    info->fleet->energyGained = int(gained.loot.energy);
    info->fleet->syntheticGained = int(gained.loot.synthetic);
    return info;
}

using Entries = std::map<std::string, std::shared_ptr<BattleLogPlayerDetailInfo>>;  // by player

// Adds the ships in the order of their ids: clients that came late to the battle know no other order.
void addShips(const Battle& battle, const Entries& entries) {
    std::map<std::pair<std::size_t, std::string>, std::size_t> ships;
    for (std::size_t i = 0; i < battle.members().size(); ++i)
        if (const Fight::Unit& unit = battle.fight().units[i]; unit.isShip()) ships[{unit.id.size(), unit.id}] = i;
    for (const auto& [id, i] : ships) {
        const auto& [party, entity] = battle.members()[i];
        auto ship = make<BattleLogEntityDetailInfo>();
        ship->protoName = entity->prototype()->name();
        ship->health = battle.fight().units[i].healthLeft();
        entries.at(battle.parties()[std::size_t(party)].player->id)->fleet->ships.push_back(ship);
    }
}

// The battle's entry in the log, which both sides keep. Each player appears once, with all fleets and the base.
std::shared_ptr<BattleLogDetailsResponse> logOf(const Battle& battle, const std::map<std::string, Spoils>& spoils) {
    auto log = make<BattleLogDetailsResponse>();
    log->battleKey = battle.key;
    log->startTime = battle.startTime;
    log->endTime = Clock::epoch();
    const auto victors = victorsOf(battle);
    Entries entries;
    for (std::size_t i = 0; i < battle.parties().size(); ++i) {
        const Battle::Party& party = battle.parties()[i];
        auto& info = entries[party.player->id];
        if (!info) {
            auto own = spoils.find(party.player->id);
            info = entryOf(*party.player, own == spoils.end() ? Spoils() : own->second);
            (std::ranges::count(victors, party.player->id) ? log->winners : log->losers).push_back(info);
        }
        if (party.isBase()) {
            info->base = make<BattleLogBaseDetailInfo>();
            info->base->baseHealth = battle.healthOf(int(i));
            info->base->baseRating = party.captain->base().baseRating;
            continue;
        }
        // Of several fleets the entry names the one with the least health: its captain must learn if one has fallen.
        const double health = battle.healthOf(int(i));
        if (info->fleet->name.empty() || health < info->fleet->fleetHealth) {
            info->fleet->name = party.body->name;
            info->fleet->fleetHealth = health;
        }
        info->fleet->fleetRating += int(party.body->level);
    }
    addShips(battle, entries);
    return log;
}

// Adds the battle to the captain's log. If the log is full, drops the oldest battle of the more frequent kind (between
// players, or not): so a few battles of one kind outlast many of the other.
void keepLog(Account& captain, const std::shared_ptr<BattleLogDetailsResponse>& log) {
    constexpr std::size_t MOST = 50;
    auto& battles = captain.battles;
    battles.insert(battles.begin(), log);
    if (battles.size() <= MOST) return;
    auto pvp = [](auto& battle) { return isPvP(*battle); };
    const bool mostArePvP = 2 * std::size_t(std::ranges::count_if(battles, pvp)) > battles.size();
    battles.erase(std::ranges::find(battles.rbegin(), battles.rend(), mostArePvP, pvp).base() - 1);
}

}  // namespace

bool isPvP(const BattleLogDetailsResponse& battle) {
    auto isCaptain = [](auto& player) { return !isNPC(player->playerKey); };
    return std::ranges::all_of(battle.winners, isCaptain) && std::ranges::all_of(battle.losers, isCaptain);
}

std::vector<std::string> victorsOf(const Battle& battle) {
    std::vector<std::string> victors;
    for (const Battle::Party& party : battle.parties())
        if (battle.won(party) && std::ranges::count(victors, party.player->id) == 0)
            victors.push_back(party.player->id);
    return victors;
}

void countDamage(const Battle::Party& party, const Rules& rules) {
    Account& captain = *party.captain;
    auto fleet = byID(captain.property->fleets, party.body->id);
    if (!fleet) return;
    for (const auto& ship : captain.property->ships)
        if (ship->fleetOwner == fleet->id) captain.changed(ship);
    sumUp(captain, *fleet, rules);
    captain.changed(fleet);
}

Resources bringHome(const Battle::Party& party, const Rules& rules) {
    countDamage(party, rules);
    auto fleet = byID(party.captain->property->fleets, party.body->id);
    if (!fleet || fleet->currentHealth > 0) return {};
    return takeIn(*party.captain, *fleet, rules);
}

std::map<std::string, Spoils> settle(const Battle& battle, const Rules& rules, Works& works, Missions& missions) {
    battle.keepHealth();
    auto spoils = Settlement(battle, rules, works, missions).settle();
    auto log = logOf(battle, spoils);
    for (const Battle::Party& party : battle.parties())
        if (party.captain && (party.captain->battles.empty() || party.captain->battles.front() != log))
            keepLog(*party.captain, log);
    return spoils;
}
