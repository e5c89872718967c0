/*
 * Turns the server's records into rows whose scores are all read the same way, by type, with a
 * value and a rank. Both constructors first copy the plain members, then fill the table through
 * set(), which keeps numbers that aren't finite out of it. LeaderboardVO rebuilds its rows from
 * each response and notes the time, from which needsUpdate() tells whether they are too old.
 */
#include "model/leaderboard/LeaderboardVO.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "base/Numbers.h"
#include "service/server/incoming/data/SocialRecords.h"

namespace {

const Logger logger("LeaderboardVO");

// Rounded to two decimals.
double winsPerLoss(double wins, double losses) {
    // Without losses the wins themselves are the ratio, which avoids a division by zero: 7 wins
    // and 0 losses give 7. Otherwise the quotient is scaled by 100 before rounding: 7 wins and 3
    // losses give 233.33, then 233, then 2.33.
    return losses == 0 ? wins : roundHalfUp(wins * 100 / losses) / 100;
}

}  // namespace

// Replaces NaN or an infinite value by 0, so that one bad number doesn't spoil the row. The rank
// is kept as the server sent it. `key` must be set before the first call, since the warning names
// it.
void LeaderboardEntryVO::set(LeaderboardEnum::Type type, double value, int rank) {
    if (!std::isfinite(value)) {
        logger.warn("{} has no number for the leaderboard {}.", key, int(type));
        value = 0;
    }
    _statistics[std::size_t(type)] = {value, rank};
}

// Fills the scores that are derived from members instead of being read from the record. The
// commendation points, wins and losses must therefore be initialised before this is called, which
// both constructors do in their initialiser lists.
void LeaderboardEntryVO::setFights(int commendationRank, int winsRank, int ratioRank) {
    set(LeaderboardEnum::COMMENDATION_COMBINED, commendationPointsPvE + commendationPointsPvP, commendationRank);
    set(LeaderboardEnum::WINS, wins, winsRank);
    set(LeaderboardEnum::KILL_DEATH_RATIO, winsPerLoss(wins, losses), ratioRank);
}

LeaderboardEntryVO::LeaderboardEntryVO(const LeaderboardPlayerData& data)
    : isAlliance(false),
      key(data.playerKey),
      name(data.name),
      racePrototype(data.racePrototype),
      sectorOwner(data.sectorOwner),
      allianceKey(data.allianceKey),
      allianceName(data.allianceName),
      commendationPointsPvE(data.commendationPointsPvE),
      commendationPointsPvP(data.commendationPointsPvP),
      wins(data.wins),
      losses(data.losses) {
    using Type = LeaderboardEnum;
    // Types that aren't set here, such as ALLIANCE_NUM_MEMBERS, keep value 0 and rank 0 in a
    // player's row. A new type needs a line in each constructor whose record has that score.
    setFights(data.commendiationCombinedRank, data.winsRank, data.kdrRank);
    set(Type::BASE_RATING, data.baseRating, data.baseRatingRank);
    set(Type::EXPERIENCE, data.experience, data.experienceRank);
    set(Type::HIGHEST_FLEET_RATING, data.highestFleetRating, data.highestFleetRank);
    set(Type::BLUEPRINT_PARTS, data.blueprintPartsCollected, data.blueprintPartsRank);
    set(Type::QUALIFIED_WINS, data.qualifiedWinsPvP, data.qualifiedWinsPvPRank);
    set(Type::BUBBLE_HOUR_GRANTED, data.BubbleHoursGranted, data.BubbleHoursGrantedRank);
    set(Type::PVP_EVENT, data.currentPVPEvent, data.currentPVPEventRank);
    set(Type::PVP_EVENT_QUARTER, data.currentPVPEventQuarter, data.currentPVPEventQuarterRank);
    set(Type::CREDITS_TRADE_ROUTE, data.CreditsTradeRoute, data.CreditsTradeRouteRank);
    set(Type::RESOURCE_TRADE_ROUTE, data.ResourcesTradeRoute, data.ResourcesTradeRouteRank);
    set(Type::RESOURCE_SALVAGED, data.ResourcesSalvaged, data.ResourcesSalvagedRank);
    set(Type::CREDITS_BOUNTY, data.CreditsBounty, data.CreditsBountyRank);
    set(Type::WINS_VS_BASES, data.WinsVsBase, data.WinsVsBaseRank);
}

LeaderboardEntryVO::LeaderboardEntryVO(const LeaderboardAllianceData& data)
    : isAlliance(true),
      key(data.key),
      name(data.name),
      racePrototype(data.factionPrototype),
      commendationPointsPvE(data.totalCommendationPointsPvE),
      commendationPointsPvP(data.totalCommendationPointsPvP),
      wins(data.totalWins),
      losses(data.totalLosses) {
    using Type = LeaderboardEnum;
    // `sectorOwner`, `allianceKey` and `allianceName` were left empty above, as they have no
    // meaning in an alliance's row.
    setFights(data.totalCommendiationCombinedRank, data.totalWinsRank, data.totalKdrRank);
    set(Type::BASE_RATING, data.avgRating, data.avgBaseRatingRank);
    set(Type::EXPERIENCE, unsigned(toInt(data.totalExperience)), data.totalExperienceRank);
    set(Type::HIGHEST_FLEET_RATING, toInt(data.totalHighestFleetRating), data.totalHighestFleetRank);
    set(Type::BLUEPRINT_PARTS, toInt(data.totalBlueprintPartsCollected), data.totalBlueprintPartsRank);
    set(Type::ALLIANCE_NUM_MEMBERS, data.numMembers, data.numMembersRank);
    set(Type::ALLIANCE_TOTAL_RATING, data.totalRating, data.totalBaseRatingRank);
    set(Type::ALLIANCE_AVERAGE_HIGHEST_FLEET_RATING, toInt(data.avgHighestFleetRating), data.avgHighestFleetRank);
    set(Type::QUALIFIED_WINS, data.totalqualifiedWinsPvP, data.totalqualifiedWinsPvPRank);
    set(Type::BUBBLE_HOUR_GRANTED, data.totalBubbleHoursGranted, data.totalBubbleHoursGrantedRank);
    set(Type::PVP_EVENT, data.totalcurrentPVPEvent, data.totalcurrentPVPEventRank);
    set(Type::PVP_EVENT_QUARTER, data.totalcurrentPVPEventQuarter, data.totalcurrentPVPEventQuarterRank);
    set(Type::CREDITS_TRADE_ROUTE, data.totalCreditsTradeRoute, data.totalCreditsTradeRouteRank);
    set(Type::RESOURCE_TRADE_ROUTE, data.totalResourcesTradeRoute, data.totalResourcesTradeRouteRank);
    set(Type::RESOURCE_SALVAGED, data.totalResourcesSalvaged, data.totalResourcesSalvagedRank);
    set(Type::CREDITS_BOUNTY, data.totalCreditsBounty, data.totalCreditsBountyRank);
    set(Type::WINS_VS_BASES, data.totalWinsVsBase, data.totalWinsVsBaseRank);
}

void LeaderboardVO::update(const LeaderboardData& data) {
    // The age counts from the arrival of the data on this client, not from a time in the response.
    _lastUpdate = Clock::lasting();
    // Both lists are emptied first, because a response replaces the board instead of adding to it.
    // References to earlier rows are invalid from here on.
    _players.clear();
    _alliances.clear();
    for (const auto& player : data.players) _players.emplace_back(*player);
    for (const auto& alliance : data.alliances) _alliances.emplace_back(*alliance);
}

bool LeaderboardVO::needsUpdate() const {
    constexpr auto REFRESH_TIME = 5min;
    // The limit itself is still fresh: after exactly 5 minutes this is false, and just beyond it
    // true.
    return Clock::lasting() - _lastUpdate > REFRESH_TIME;
}
