/*
 * Answers requests for leaderboards and for player profiles. Each leaderboard request computes
 * everything anew: recordOf() makes a row for each captain, rowOf() adds these up to a row for
 * each guild, and rank() then writes the ranks into both kinds of rows. Only after that are the
 * rows reduced to the scope that was asked for, so a rank always counts among all players or
 * guilds, not among the rows sent. Two tables connect each type of board with its value and its
 * rank field. Neighbours get most scores and their event results derived from their victories.
 */
#include "server/Rankings.h"

#include <algorithm>
#include <cmath>

#include "base/Clock.h"
#include "enum/LeaderboardEnum.h"
#include "model/prototype/PrototypeModel.h"
#include "service/server/incoming/LeaderboardResponses.h"

namespace {

using Player = LeaderboardPlayerData;
using Alliance = LeaderboardAllianceData;
using Board = LeaderboardEnum;

// One way of ranking rows: `value` reads the number to compare, and `rank` points to the member of
// the row that receives the place. As both are plain pointers, the tables can be constexpr, and
// the same rank() serves players and alliances.
template <class Row>
struct Discipline {
    Board::Type type;
    double (*value)(const Row&);
    int Row::*rank;
};

// Without a defeat the ratio is the number of victories.
template <class Number>
double ratio(Number wins, Number losses) {
    // 12 victories and 5 defeats give 2.4, and 12 victories without a defeat give 12. The lower
    // limit of 1 also prevents a division by zero.
    return double(wins) / std::max(1.0, double(losses));
}

// A new board for players needs an entry here. Without one its rank field is never written, and
// keepNeighbours() leaves the list whole for that type.
constexpr Discipline<Player> PLAYERS[] = {
    {Board::BASE_RATING, [](auto& row) { return double(row.baseRating); }, &Player::baseRatingRank},
    {Board::EXPERIENCE, [](auto& row) { return double(row.experience); }, &Player::experienceRank},
    {Board::COMMENDATION_COMBINED,
     [](auto& row) { return double(row.commendationPointsPvE) + row.commendationPointsPvP; },
     &Player::commendiationCombinedRank},
    {Board::WINS, [](auto& row) { return double(row.wins); }, &Player::winsRank},
    {Board::KILL_DEATH_RATIO, [](auto& row) { return ratio(row.wins, row.losses); }, &Player::kdrRank},
    {Board::HIGHEST_FLEET_RATING, [](auto& row) { return double(row.highestFleetRating); }, &Player::highestFleetRank},
    {Board::BLUEPRINT_PARTS, [](auto& row) { return double(row.blueprintPartsCollected); },
     &Player::blueprintPartsRank},
    {Board::QUALIFIED_WINS, [](auto& row) { return row.qualifiedWinsPvP; }, &Player::qualifiedWinsPvPRank},
    {Board::BUBBLE_HOUR_GRANTED, [](auto& row) { return row.BubbleHoursGranted; }, &Player::BubbleHoursGrantedRank},
    {Board::PVP_EVENT, [](auto& row) { return row.currentPVPEvent; }, &Player::currentPVPEventRank},
    {Board::PVP_EVENT_QUARTER, [](auto& row) { return row.currentPVPEventQuarter; },
     &Player::currentPVPEventQuarterRank},
    {Board::CREDITS_TRADE_ROUTE, [](auto& row) { return row.CreditsTradeRoute; }, &Player::CreditsTradeRouteRank},
    {Board::RESOURCE_TRADE_ROUTE, [](auto& row) { return row.ResourcesTradeRoute; }, &Player::ResourcesTradeRouteRank},
    {Board::RESOURCE_SALVAGED, [](auto& row) { return row.ResourcesSalvaged; }, &Player::ResourcesSalvagedRank},
    {Board::CREDITS_BOUNTY, [](auto& row) { return row.CreditsBounty; }, &Player::CreditsBountyRank},
    {Board::WINS_VS_BASES, [](auto& row) { return row.WinsVsBase; }, &Player::WinsVsBaseRank},
};

// The general board for base ratings compares averages, while the one for fleet ratings compares
// sums; the other variant of each has a type of its own. The ratio is that of the summed victories
// and defeats, not the mean of the members' ratios: members with 9:1 and 1:9 give 10:10, which is
// 1.
constexpr Discipline<Alliance> ALLIANCES[] = {
    {Board::BASE_RATING, [](auto& row) { return row.avgRating; }, &Alliance::avgBaseRatingRank},
    {Board::EXPERIENCE, [](auto& row) { return row.totalExperience; }, &Alliance::totalExperienceRank},
    {Board::COMMENDATION_COMBINED,
     [](auto& row) { return double(row.totalCommendationPointsPvE) + row.totalCommendationPointsPvP; },
     &Alliance::totalCommendiationCombinedRank},
    {Board::WINS, [](auto& row) { return double(row.totalWins); }, &Alliance::totalWinsRank},
    {Board::KILL_DEATH_RATIO, [](auto& row) { return ratio(row.totalWins, row.totalLosses); }, &Alliance::totalKdrRank},
    {Board::HIGHEST_FLEET_RATING, [](auto& row) { return row.totalHighestFleetRating; },
     &Alliance::totalHighestFleetRank},
    {Board::BLUEPRINT_PARTS, [](auto& row) { return row.totalBlueprintPartsCollected; },
     &Alliance::totalBlueprintPartsRank},
    {Board::ALLIANCE_NUM_MEMBERS, [](auto& row) { return double(row.numMembers); }, &Alliance::numMembersRank},
    {Board::ALLIANCE_TOTAL_RATING, [](auto& row) { return double(row.totalRating); }, &Alliance::totalBaseRatingRank},
    {Board::ALLIANCE_AVERAGE_HIGHEST_FLEET_RATING, [](auto& row) { return row.avgHighestFleetRating; },
     &Alliance::avgHighestFleetRank},
    {Board::QUALIFIED_WINS, [](auto& row) { return row.totalqualifiedWinsPvP; }, &Alliance::totalqualifiedWinsPvPRank},
    {Board::BUBBLE_HOUR_GRANTED, [](auto& row) { return row.totalBubbleHoursGranted; },
     &Alliance::totalBubbleHoursGrantedRank},
    {Board::PVP_EVENT, [](auto& row) { return row.totalcurrentPVPEvent; }, &Alliance::totalcurrentPVPEventRank},
    {Board::PVP_EVENT_QUARTER, [](auto& row) { return row.totalcurrentPVPEventQuarter; },
     &Alliance::totalcurrentPVPEventQuarterRank},
    {Board::CREDITS_TRADE_ROUTE, [](auto& row) { return row.totalCreditsTradeRoute; },
     &Alliance::totalCreditsTradeRouteRank},
    {Board::RESOURCE_TRADE_ROUTE, [](auto& row) { return row.totalResourcesTradeRoute; },
     &Alliance::totalResourcesTradeRouteRank},
    {Board::RESOURCE_SALVAGED, [](auto& row) { return row.totalResourcesSalvaged; },
     &Alliance::totalResourcesSalvagedRank},
    {Board::CREDITS_BOUNTY, [](auto& row) { return row.totalCreditsBounty; }, &Alliance::totalCreditsBountyRank},
    {Board::WINS_VS_BASES, [](auto& row) { return row.totalWinsVsBase; }, &Alliance::totalWinsVsBaseRank},
};

// Neighbours begin with victories and defeats only. Each victory adds these amounts to their other scores.
struct ScorePerVictory {
    // The same key that scoreOf() is asked for; a misspelt one would simply never match.
    std::string_view score;
    double each;
};
// 30 victories give 3 for "WinsBase" and 7 for "HighestFleet", as 7.5 is rounded down. "Wins" and
// "Losses" must not be listed, since they are the stored numbers that a neighbour begins with.
constexpr ScorePerVictory SCORES_PER_VICTORY[] = {
    {"CommendationsPvE", 10},    {"CommendationsPvP", 4},       {"WinsPvP", 0.4},
    {"WinsBase", 0.1},           {"BubbleHoursGranted", 3},     {"BlueprintParts", 0.5},
    {"HighestFleet", 0.25},      {"ResourcesSalvaged", 900},    {"CreditsBounty", 400},
    {"CreditsTradeRoute", 6000}, {"ResourcesTradeRoute", 4000},
};

// Returns the stored score, and for a neighbour adds the share derived from victories. That share
// is computed at each call and never stored, so it grows with the victories. With 5 victories and
// a stored "BlueprintParts" of 1 the result is 1 + floor(2.5) = 3.
double scoreOf(const Account& captain, std::string_view key) {
    auto other = std::ranges::find(SCORES_PER_VICTORY, key, &ScorePerVictory::score);
    // For a key without an entry `other` is the end of the table, so it may only be dereferenced
    // if `used` is true.
    const bool used = captain.isNeighbour() && other != std::end(SCORES_PER_VICTORY);
    return captain.score(key) + (used ? std::floor(other->each * captain.score("Wins")) : 0);
}

// A captain's score in an event. A neighbour's grows evenly from the event's beginning to its end.
double eventScoreOf(const IPrototype& event, const Account& captain) {
    constexpr double FIRST_PRIZE = 30;  // victories with which a neighbour reaches the first prize
    if (!captain.isNeighbour()) return captain.score(event.getValue("scoreKey").text());
    const double begins = event.getValue("eventBegins").number(), ends = event.getValue("eventEnds").number();
    // The upper limit keeps the score constant once the event has ended. There is no lower limit:
    // before the beginning the part would be negative, so callers have to leave out events that
    // haven't begun, as recordOf() does.
    const double part = std::min(1.0, (Clock::epoch() - begins) / (ends - begins));
    const double prize = event.getValue("rewards").list().front()["scoreRequirement"].number();
    // With a first prize at 1000, a neighbour with 15 victories has 125 after a quarter of the
    // event and 500 at its end. One with 60 victories reaches 1000 at half time.
    return std::floor(prize * part * captain.score("Wins") / FIRST_PRIZE);
}

// Makes the scores of different events comparable: 100 points for each prize reached, and a part of that for the way to
// the next one.
double eventPointsFor(const IPrototype& event, double score) {
    constexpr double A_PRIZE = 100;
    // With prizes at 100, 300 and 600, a score of 200 gives 100 for the first, 50 for being
    // halfway to the second and 0 for the third, together 150.
    double points = 0, before = 0;
    for (const Value& prize : event.getValue("rewards").list()) {
        const double next = prize["scoreRequirement"].number();
        // The requirements must rise from prize to prize, or the divisor would be zero or
        // negative. The clamp keeps a prize that is far exceeded from counting more than 100, and
        // one that is out of reach from taking points away.
        points += A_PRIZE * std::clamp((score - before) / (next - before), 0.0, 1.0);
        before = next;
    }
    return std::floor(points);
}

// Takes the vector by value: sorting moves only the pointers of this copy, while the ranks are
// written into the rows that the caller shares. The caller's list keeps its order.
template <class Row, std::size_t COUNT>
void rank(std::vector<std::shared_ptr<Row>> rows, const Discipline<Row> (&disciplines)[COUNT]) {
    for (const Discipline<Row>& discipline : disciplines) {
        // Rows with equal values still get different ranks: 50, 50 and 40 become 1, 2 and 3. The
        // stable sort leaves equal rows in the order of the discipline before, so the order of the
        // table affects ties.
        std::ranges::stable_sort(rows, [&](auto& a, auto& b) { return discipline.value(*a) > discipline.value(*b); });
        for (std::size_t i = 0; i < rows.size(); ++i) (*rows[i]).*discipline.rank = int(i) + 1;
    }
}

// Members are found by the alliance key in their rows, so the player rows must be complete before
// this is called.
std::shared_ptr<Alliance> rowOf(const Guild& guild, const std::vector<std::shared_ptr<Player>>& players) {
    auto row = make<Alliance>();
    row->key = guild.data->key;
    row->name = guild.data->name;
    row->factionPrototype = guild.data->factionPrototype;
    row->publicAlliance = guild.data->publicAlliance;
    for (auto& player : players) {
        if (player->allianceKey != row->key) continue;
        ++row->numMembers;
        row->totalRating += player->baseRating;
        row->totalExperience += player->experience;
        row->totalCommendationPointsPvE += player->commendationPointsPvE;
        row->totalCommendationPointsPvP += player->commendationPointsPvP;
        row->totalWins += player->wins;
        row->totalLosses += player->losses;
        row->totalHighestFleetRating += player->highestFleetRating;
        row->totalBlueprintPartsCollected += player->blueprintPartsCollected;
        row->totalqualifiedWinsPvP += player->qualifiedWinsPvP;
        row->totalResourcesSalvaged += player->ResourcesSalvaged;
        row->totalCreditsBounty += player->CreditsBounty;
        row->totalWinsVsBase += player->WinsVsBase;
        row->totalBubbleHoursGranted += player->BubbleHoursGranted;
        row->totalCreditsTradeRoute += player->CreditsTradeRoute;
        row->totalResourcesTradeRoute += player->ResourcesTradeRoute;
        row->totalcurrentPVPEvent += player->currentPVPEvent;
        row->totalcurrentPVPEventQuarter += player->currentPVPEventQuarter;
    }
    // The averages need the final sums, so they come after the loop. A guild without members gets
    // 0 instead of a division by zero.
    row->avgRating = row->totalRating / std::max(1.0, double(row->numMembers));
    row->avgHighestFleetRating = row->totalHighestFleetRating / std::max(1.0, double(row->numMembers));
    return row;
}

// Keeps the rows whose rank is at most ten places from that of `own`.
template <class Row, std::size_t COUNT>
void keepNeighbours(std::vector<std::shared_ptr<Row>>& rows, std::shared_ptr<Row> own,
                    const Discipline<Row> (&disciplines)[COUNT], Board::Type type) {
    // For a captain at rank 25 the ranks 15 to 35 remain, at rank 3 the ranks 1 to 13. The ranks
    // must have been written by rank() before.
    constexpr int NEIGHBOURS = 10;
    auto discipline = std::ranges::find(disciplines, type, &Discipline<Row>::type);
    if (discipline == std::end(disciplines)) return;
    // `own` has to be a copy of the pointer. erase_if() moves the elements while it works, so a
    // reference into `rows` could suddenly mean another row.
    std::erase_if(
        rows, [&](auto& row) { return std::abs((*row).*discipline->rank - (*own).*discipline->rank) > NEIGHBOURS; });
}

}  // namespace

Rankings::Rankings(Desk& desk, const Rules& rules, World& world) : _rules(rules), _world(world) {
    desk.take(this, &Rankings::leaderboard);
    desk.take(this, &Rankings::profile);
}

// Builds the row of one captain from the current state, for the leaderboard as well as for
// profiles. It sets no ranks, since these need the rows of all others.
std::shared_ptr<Player> Rankings::recordOf(const Account& captain) const {
    const BaselinePlayerData& player = captain.player();
    auto score = [&](std::string_view key) { return scoreOf(captain, key); };
    auto row = make<Player>();
    row->playerKey = captain.key();
    row->name = player.name;
    row->racePrototype = player.avatarName;
    row->experience = unsigned(player.xp);
    // Commendation points come from two sources: those kept with the player, and the score. A
    // neighbour with 20 victories thereby gets 200 points here and 80 in the next line on top of
    // what is stored.
    row->commendationPointsPvE = player.commendationPointsPVE + unsigned(score("CommendationsPvE"));
    row->commendationPointsPvP = player.commendationPointsPVP + unsigned(score("CommendationsPvP"));
    row->wins = unsigned(score("Wins"));
    row->losses = unsigned(score("Losses"));
    row->qualifiedWinsPvP = score("WinsPvP");
    row->ResourcesSalvaged = score("ResourcesSalvaged");
    row->CreditsBounty = score("CreditsBounty");
    row->WinsVsBase = score("WinsBase");
    row->BubbleHoursGranted = score("BubbleHoursGranted");
    row->CreditsTradeRoute = score("CreditsTradeRoute");
    row->ResourcesTradeRoute = score("ResourcesTradeRoute");
    row->allianceKey = player.alliance;
    row->allianceName = player.allianceName;
    // Holds the sector in which the captain's base lies. leaderboard() compares it for the board
    // of a sector.
    row->sectorOwner = captain.base().sector->id;
    row->baseRating = captain.base().baseRating;
    row->blueprintPartsCollected = int(score("BlueprintParts"));
    row->highestFleetRating = int(score("HighestFleet"));
    constexpr double SEASON = millis(91 * 24h);
    for (const auto& event : _rules.tables.getEventPrototypes()) {
        const double since = Clock::epoch() - event->getValue("eventBegins").number();
        // An event counts for the quarter from its beginning until 91 days later, even if it ended
        // long before. Skipping those in the future also keeps eventScoreOf() from computing a
        // negative part.
        if (since < 0 || since >= SEASON) continue;
        const double score = eventScoreOf(*event, captain);
        // The points of all events in the season are added up, as raw scores of different events
        // couldn't be compared.
        row->currentPVPEventQuarter += eventPointsFor(*event, score);
        // Only a running event sets the current score, and it is the raw score, not points. It is
        // assigned, not added: if several events run at once, the last one in the tables counts.
        if (Clock::epoch() < event->getValue("eventEnds").number()) row->currentPVPEvent = score;
    }
    return row;
}

void Rankings::leaderboard(Account& captain, LeaderboardRequest& request) {
    std::vector<std::shared_ptr<Player>> players;
    std::vector<std::shared_ptr<Alliance>> alliances;
    // The guild rows are sums of the player rows, and ranks compare finished rows, so these four
    // steps can't change places.
    for (auto& each : _world.captains) players.push_back(recordOf(*each));
    for (auto& guild : _world.guilds) alliances.push_back(rowOf(*guild, players));
    rank(players, PLAYERS);
    rank(alliances, ALLIANCES);

    LeaderboardResponse response;
    response.leaderboardData->leaderboardType = request.type;
    response.leaderboardData->leaderboardScope = request.scope;
    if (request.scope == Board::ALLIANCE_GLOBAL || request.scope == Board::ALLIANCE_PERSONAL) {
        auto own = std::ranges::find(alliances, captain.player().alliance, [](auto& row) { return row->key; });
        // A captain whose alliance has no row gets the whole list, even if only the surroundings
        // were asked for.
        if (request.scope == Board::ALLIANCE_PERSONAL && own != alliances.end())
            keepNeighbours(alliances, *own, ALLIANCES, request.type);
        // The rows go out in the order of _world.guilds, not sorted by rank: clients can tell the
        // order from the rank fields.
        response.leaderboardData->alliances = alliances;
        return captain.send(response);
    }
    // The result is dereferenced at once, so the asking captain must be among _world.captains. The
    // pointer is copied, as the iterator would not survive the removal of rows below.
    auto own = *std::ranges::find(players, captain.key(), [](auto& row) { return row->playerKey; });
    if (request.scope == Board::PLAYER_PERSONAL) keepNeighbours(players, own, PLAYERS, request.type);
    // Only the scopes for a sector and for an alliance remove rows here. The others keep what is
    // there, which for the personal scope is what keepNeighbours() has left.
    std::erase_if(players, [&](auto& row) {
        if (request.scope == Board::PLAYER_SECTOR) return row->sectorOwner != own->sectorOwner;
        return request.scope == Board::PLAYER_ALLIANCE && row->allianceKey != own->allianceKey;
    });
    response.leaderboardData->players = players;
    captain.send(response);
}

void Rankings::profile(Account& captain, LeaderboardRequestPlayerProfileRequest& request) {
    PlayerProfileResponse response;
    // An empty name is not looked up, so that a request with only a key finds just that player.
    const auto searched = request.nameSearch.empty() ? nullptr : _world.findByName(request.nameSearch);
    for (auto& each : _world.captains) {
        const BaselinePlayerData& player = each->player();
        // A captain is taken if either the key or the name fits. A request with both can therefore
        // return two profiles, and one that fits nobody is answered with an empty list.
        if (each->key() != request.playerKey && each != searched) continue;
        auto profile = make<PlayerVO>();
        profile->id = each->key();
        profile->name = player.name;
        profile->avatarName = player.avatarName;
        profile->faction = player.faction;
        profile->xp = player.xp;
        // Taken from the same record as the leaderboard, so that a neighbour's profile includes
        // the points derived from victories.
        const auto record = recordOf(*each);
        profile->commendationPointsPVE = record->commendationPointsPvE;
        profile->commendationPointsPVP = record->commendationPointsPvP;
        profile->wins = unsigned(each->score("Wins"));
        profile->losses = unsigned(each->score("Losses"));
        // From milliseconds to whole seconds: 90,500 becomes 90.
        profile->lastOnline = unsigned(each->lastOnline / 1000);
        profile->baseRating = each->base().baseRating;
        profile->baseSector = each->base().sector->id;
        profile->baseXPos = each->base().sectorLocationX;
        profile->baseYPos = each->base().sectorLocationY;
        profile->alliance = player.alliance;
        profile->allianceName = player.allianceName;
        auto guild = _world.guild(player.alliance);
        // A player without an alliance has no guild, so the pointer is tested before its data is
        // read.
        profile->isAllianceOpen = guild && guild->data->publicAlliance;
        response.players.push_back(profile);
    }
    captain.send(response);
}
