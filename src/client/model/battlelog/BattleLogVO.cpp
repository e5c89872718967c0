/*
 * Builds the record of a finished battle in two steps. The summary supplies both sides with their
 * players, and the details later add fleet, base and gains to the player with the same key on the
 * same side. End times and health values that aren't finite become 0 on the way in, so later
 * arithmetic isn't spoilt by them.
 */
#include "model/battlelog/BattleLogVO.h"

#include <algorithm>
#include <cmath>

#include "base/Clock.h"
#include "base/Log.h"
#include "service/server/incoming/StarbaseResponses.h"

namespace {

const Logger logger("BattleLogVO");

double sound(double value, const std::string& battle) {
    if (std::isfinite(value)) return value;
    logger.warn("The log of {} has something else where a number should be.", battle);
    return 0;
}

BattleLogVO::Players playersOf(const std::vector<std::shared_ptr<BattleLogPlayerSummaryInfo>>& side) {
    BattleLogVO::Players players;
    for (const auto& player : side) players.emplace_back(*player);
    return players;
}

void addDetails(BattleLogVO::Players& players, const std::vector<std::shared_ptr<BattleLogPlayerDetailInfo>>& side,
                const std::string& battle) {
    for (const auto& details : side) {
        auto player = std::ranges::find(players, details->playerKey, &BattleLogPlayerInfoVO::playerKey);
        // The summary decides who took part. Details of other players are skipped.
        if (player == players.end()) continue;
        // Fleet and base are shared with the response, not copied, so the corrections below change
        // its objects, too.
        player->fleet = details->fleet;
        player->base = details->base;
        player->level = details->level;
        player->creditsGained = details->creditsGained;
        // Replaces what setBlueprint() may have entered before.
        player->blueprintGained = details->blueprintGained;
        if (player->base) player->base->baseHealth = sound(player->base->baseHealth, battle);
        if (!player->fleet) continue;
        for (const auto& ship : player->fleet->ships) ship->health = sound(ship->health, battle);
    }
}

}  // namespace

BattleLogPlayerInfoVO::BattleLogPlayerInfoVO(const BattleLogPlayerSummaryInfo& summary)
    : name(summary.name),
      playerKey(summary.playerKey),
      race(summary.race),
      faction(summary.faction),
      rating(summary.rating),
      wasBase(summary.wasBase) {}

Resources BattleLogPlayerInfoVO::gained() const {
    // The other resources are recorded in the fleet, so without one there are just the credits.
    if (!fleet) return {.credits = double(creditsGained)};
    return {.credits = double(creditsGained),
            .alloy = double(fleet->alloyGained),
            .energy = double(fleet->energyGained),
            .synthetic = double(fleet->syntheticGained)};
}

// endTime reads the member battleKey, which must therefore stay declared before it.
BattleLogVO::BattleLogVO(const BattleLogSummaryInfo& summary)
    : battleKey(summary.battleKey),
      startTime(summary.startTime),
      endTime(sound(summary.endTime, battleKey)),
      hasReplay(summary.hasReplay),
      _winners(playersOf(summary.winners)),
      _losers(playersOf(summary.losers)) {}

std::string BattleLogVO::recording() const {
    constexpr std::string_view ENDING = ".battleLog";
    const auto at = battleKey.find(ENDING);
    // "abc.battleLog" gives "abc", and a key without the ending is returned unchanged. The key is
    // const, so erase() works on a copy.
    return at == battleKey.npos ? battleKey : std::string(battleKey).erase(at, ENDING.size());
}

double BattleLogVO::timeSince() const {
    return Clock::epoch() - endTime;
}

void BattleLogVO::setBlueprint(const std::string& winner, const std::string& blueprint) {
    // Losers are passed over, even if the key matches.
    for (auto& player : _winners)
        if (player.playerKey == winner) player.blueprintGained = blueprint;
}

void BattleLogVO::updateWithDetails(const BattleLogDetailsResponse& details) {
    addDetails(_winners, details.winners, battleKey);
    addDetails(_losers, details.losers, battleKey);
    _hasDetails = true;
}
