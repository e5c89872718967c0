#include "server/Scans.h"

#include <algorithm>
#include <cmath>

#include "base/Chance.h"
#include "base/Clock.h"
#include "enum/server/UnavailableRerollEnum.h"
#include "model/battle/BattleRerollVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "server/Missions.h"

namespace {

void tell(Account& captain, const ScanOffer& offer) {
    StarbaseAvailableRerollResponse message;
    message.battleKey = offer.battle;
    message.blueprintPrototype = offer.blueprint;
    message.timeoutDelta = offer.ends - Clock::epoch();
    captain.send(message);
}

// How many levels the laboratory still lacks for the blueprint's research. The next level doesn't count, as the captain
// can have it soon.
int levelsAway(const Account& captain, const Rules& rules, const std::string& blueprint) {
    const auto research = rules.tables.getResearchPrototypeByName(blueprint);
    const auto laboratory = rules.base(captain).getHighestBuilding(research->getValue("requiredBuildingClass").text());
    const int next = (laboratory ? laboratory->level() : 0) + 1;
    return std::max(0, research->getValue("requiredBuildingLevel").integer() - next);
}

}  // namespace

void forgetFind(Account& captain, const std::string& blueprint) {
    if (!blueprint.empty()) std::erase_if(captain.scans, [&](auto& offer) { return offer->blueprint == blueprint; });
}

std::string drawBlueprint(const Account& captain, const Rules& rules, int level, const std::string& except) {
    // The enemy level from which each rarity comes. "Advanced" are the relics, which only the empire's strongest carry.
    constexpr std::pair<int, const char*> RARITIES[] = {{0, "Uncommon"},
                                                        {LEVELS_A_RARITY, "Rare"},
                                                        {2 * LEVELS_A_RARITY, "Epic"},
                                                        {3 * LEVELS_A_RARITY, "Legendary"},
                                                        {42, "Advanced1"},
                                                        {46, "Advanced2"},
                                                        {50, "Advanced3"}};
    auto rankOf = [&](const IPrototype& blueprint) {
        const std::string& rarity = blueprint.getValue("rarity").text();
        return std::ranges::find(RARITIES, rarity, [](auto& one) { return one.second; }) - RARITIES;
    };
    const auto rarest = std::ranges::count_if(RARITIES, [=](auto& one) { return level >= one.first; }) - 1;
    // By levelsAway(), and then by how much more common they are than the rarest ones.
    std::vector<std::pair<std::pair<int, std::ptrdiff_t>, std::string>> carried;
    for (const auto& blueprint : lackedBlueprints(captain, rules)) {
        const std::string& name = blueprint->name();
        const auto below = rarest - rankOf(*blueprint);
        if (below < 0 || below > 1 || name == except) continue;
        carried.push_back({{levelsAway(captain, rules, name), below}, name});
    }
    if (carried.empty()) return "";
    // Begun ones of the lower rarity count as much as the rarest. Otherwise they would stay incomplete as soon as the
    // laboratory can research rarer ones.
    std::vector<std::string> wanted;  // first those that the captain has begun
    const auto best = std::ranges::min(carried).first;
    for (const auto& [rank, name] : carried)
        if (rank == best || (rank.first == best.first && captain.blueprint(name))) wanted.push_back(name);
    // Finds go on with this many blueprints, or with one of the others. Otherwise the captain would collect parts of
    // dozens, and complete none.
    constexpr std::size_t AT_A_TIME = 3;
    const auto begun = std::ranges::count_if(wanted, [&](auto& name) { return captain.blueprint(name) != nullptr; });
    const std::size_t goOn = std::min(AT_A_TIME, std::size_t(begun));
    auto draw = [](std::size_t count) { return std::size_t(chance() * double(count)); };
    const std::size_t drawn = draw(std::min(goOn + 1, wanted.size()));
    return wanted[drawn < goOn ? drawn : goOn + draw(wanted.size() - goOn)];
}

void offerScan(Account& captain, const Rules& rules, const std::string& battle, int level,
               const std::string& blueprint) {
    const double now = Clock::epoch();
    std::erase_if(captain.scans, [now](auto& offer) { return offer->ends <= now; });
    if (drawBlueprint(captain, rules, level, blueprint).empty())
        return refuseScan(captain, battle, UnavailableRerollEnum::ALL_COMPLETE);
    ScanOffer& offer = *captain.scans.emplace_back(make<ScanOffer>());
    offer.battle = battle;
    offer.blueprint = blueprint;
    offer.level = level;
    offer.ends = now + BattleRerollVO::LONGEST;
    // The changed blueprint goes before the offer: with the offer, the client shows how many parts the captain has.
    if (!blueprint.empty()) captain.tell("found");
    tell(captain, offer);
}

void refuseScan(Account& captain, const std::string& battle, UnavailableRerollEnum reason) {
    StarbaseUnavailableRerollResponse none;
    none.battleKey = battle;
    none.reason = reason;
    captain.send(none);
}

Scans::Scans(Desk& desk, Rules& rules, Works& works, const World& world) : _rules(rules), _works(works), _world(world) {
    desk.take(this, &Scans::scan);
    desk.take(this, &Scans::exchange);
}

void Scans::greet(Account& captain) const {
    for (const auto& offer : captain.scans)
        if (offer->ends > Clock::epoch()) tell(captain, *offer);
}

// Takes an open offer away, and its price from the captain. Null if there is no such offer or the captain can't pay.
std::shared_ptr<ScanOffer> Scans::takeOffer(Account& captain, const std::string& battle, Kind kind) const {
    const bool exchanges = kind == Kind::EXCHANGE;
    auto offer = std::ranges::find_if(captain.scans, [&](auto& one) {
        return one->battle == battle && one->blueprint.empty() != exchanges && one->ends > Clock::epoch();
    });
    if (offer == captain.scans.end() ||
        !_rules.payPalladium(captain, _rules.constant(exchanges ? "rerollItemPrice" : "rerollLootPrice")))
        return nullptr;
    auto taken = *offer;
    captain.scans.erase(offer);
    return taken;
}

// Enters the blueprint that the captain has found into the battle's log. After a restart of the server, each
// participant has a copy of the log.
void Scans::enterFind(const Account& captain, const std::string& battle, const std::string& blueprint) const {
    for (const auto& participant : _world.captains)
        for (const auto& log : participant->battles)
            for (const auto& winner : log->winners)
                if (log->battleKey == battle && winner->playerKey == captain.key()) winner->blueprintGained = blueprint;
}

void Scans::scan(Account& captain, StarbaseRerollBlueprintChanceRequest& request) {
    constexpr double BLUEPRINT_CHANCE = 0.4, RESOURCES_A_LEVEL = 60;
    const auto offer = takeOffer(captain, request.battleKey, Kind::SCAN);
    if (!offer) return _works.refuse(captain, request, request.battleKey, "nothing to be scanned");
    StarbaseRerollChanceResultResponse result;
    result.battleKey = offer->battle;
    if (chance() < BLUEPRINT_CHANCE) result.blueprintPrototype = drawBlueprint(captain, _rules, offer->level);
    if (!result.blueprintPrototype.empty()) {
        grantBlueprint(captain, result.blueprintPrototype, 1);
        enterFind(captain, offer->battle, result.blueprintPrototype);
    } else {
        const double worth = RESOURCES_A_LEVEL * (offer->level + 1);
        result.reward.credits = std::floor(worth * (1 + chance()));
        result.reward.alloy = std::floor(worth * (1 + chance()));
        result.reward.energy = std::floor(worth * chance());
        result.reward.synthetic = std::floor(worth * chance() / 2);
        _rules.deposit(captain, Stock{result.reward});
    }
    _works.done(captain, request, offer->battle);
    captain.send(result);
}

void Scans::exchange(Account& captain, StarbaseRerollBlueprintReceivedRequest& request) {
    const auto offer = takeOffer(captain, request.battleKey, Kind::EXCHANGE);
    if (!offer) {
        // Gives back the part that the client has taken away.
        for (const auto& blueprint : captain.property->blueprints) captain.changed(blueprint);
        return _works.refuse(captain, request, request.battleKey, "nothing to be exchanged");
    }
    StarbaseRerollReceivedResultResponse result;
    result.battleKey = offer->battle;
    result.blueprintPrototype = drawBlueprint(captain, _rules, offer->level, offer->blueprint);
    // The captain has all others by now: the part stays, and the exchange costs nothing.
    if (result.blueprintPrototype.empty()) {
        result.blueprintPrototype = offer->blueprint;
        Stock paid;
        paid.palladium = _rules.constant("rerollItemPrice");
        _rules.deposit(captain, paid);
    }
    exchangePart(captain, offer->blueprint, result.blueprintPrototype);
    enterFind(captain, offer->battle, result.blueprintPrototype);
    _works.done(captain, request, offer->battle);
    captain.send(result);
}
