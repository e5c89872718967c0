/*
 * Moves leaderboard rows, messages, letters, scores, achievements, alliances and battles between
 * their members and a Fields object. The same fields method serves reading and writing, so the
 * order and the width of its calls are the format, and changing either changes both directions at
 * once. A record with a persisted call hands it the key first; the others start with token.
 * LeaderboardData is the only nested one: it passes its two lists to records. AllianceData is the
 * only one that asks for the direction.
 */
#include "service/server/incoming/data/SocialRecords.h"

#include "base/Fields.h"

// The scores travel as 64-bit integers and the ratings and ranks as 32-bit ones, whatever type the
// member has. A new value has to be inserted at its exact position, since nothing in these calls
// names a value.
void LeaderboardPlayerData::fields(Fields& f) {
    persisted(f, playerKey);
    f.str(name);
    f.str(racePrototype);
    f.i64(experience);
    f.i64(commendationPointsPvE);
    f.i64(commendationPointsPvP);
    f.i64(wins);
    f.i64(losses);
    f.i64(draws);
    f.i64(qualifiedWinsPvP);
    f.i64(BubbleHoursGranted);
    f.i64(currentPVPEvent);
    f.i64(currentPVPEventQuarter);
    f.i64(CreditsTradeRoute);
    f.i64(ResourcesTradeRoute);
    f.i64(ResourcesSalvaged);
    f.i64(CreditsBounty);
    f.i64(WinsVsBase);
    f.str(allianceKey);
    f.str(allianceName);
    f.str(sectorOwner);
    f.i32(baseRating);
    f.i32(highestFleetRating);
    f.i32(blueprintPartsCollected);
    f.i32(baseRatingRank);
    f.i32(experienceRank);
    f.i32(commendiationCombinedRank);
    f.i32(winsRank);
    f.i32(kdrRank);
    f.i32(highestFleetRank);
    f.i32(blueprintPartsRank);
    f.i32(qualifiedWinsPvPRank);
    f.i32(BubbleHoursGrantedRank);
    f.i32(currentPVPEventRank);
    f.i32(currentPVPEventQuarterRank);
    f.i32(CreditsTradeRouteRank);
    f.i32(ResourcesTradeRouteRank);
    f.i32(ResourcesSalvagedRank);
    f.i32(CreditsBountyRank);
    f.i32(WinsVsBaseRank);
    f.token();
}

// Unlike a player's row, this one contains averages. They are sent as 32-bit floats between the
// integers, so the calls can't be regrouped by type.
void LeaderboardAllianceData::fields(Fields& f) {
    persisted(f, key);
    f.str(name);
    f.str(factionPrototype);
    f.flag(publicAlliance);
    f.i32(numMembers);
    f.i32(totalRating);
    f.f32(avgRating);
    f.i64(totalExperience);
    f.i64(totalCommendationPointsPvE);
    f.i64(totalCommendationPointsPvP);
    f.i64(totalWins);
    f.i64(totalLosses);
    f.i64(totalHighestFleetRating);
    f.f32(avgHighestFleetRating);
    f.i64(totalBlueprintPartsCollected);
    f.i64(totalqualifiedWinsPvP);
    f.i64(totalBubbleHoursGranted);
    f.i64(totalcurrentPVPEvent);
    f.i64(totalcurrentPVPEventQuarter);
    f.i64(totalCreditsTradeRoute);
    f.i64(totalResourcesTradeRoute);
    f.i64(totalResourcesSalvaged);
    f.i64(totalCreditsBounty);
    f.i64(totalWinsVsBase);
    f.i32(numMembersRank);
    f.i32(totalBaseRatingRank);
    f.i32(avgBaseRatingRank);
    f.i32(totalExperienceRank);
    f.i32(totalCommendiationCombinedRank);
    f.i32(totalWinsRank);
    f.i32(totalKdrRank);
    f.i32(totalHighestFleetRank);
    f.i32(avgHighestFleetRank);
    f.i32(totalBlueprintPartsRank);
    f.i32(totalqualifiedWinsPvPRank);
    f.i32(totalBubbleHoursGrantedRank);
    f.i32(totalcurrentPVPEventRank);
    f.i32(totalcurrentPVPEventQuarterRank);
    f.i32(totalCreditsTradeRouteRank);
    f.i32(totalResourcesTradeRouteRank);
    f.i32(totalResourcesSalvagedRank);
    f.i32(totalCreditsBountyRank);
    f.i32(totalWinsVsBaseRank);
    f.token();
}

// The type and scope come before the rows. Both lists are always passed on, players first, even if
// one of them is empty.
void LeaderboardData::fields(Fields& f) {
    f.token();
    f.i32(leaderboardType);
    f.i32(leaderboardScope);
    f.records(players);
    f.records(alliances);
    f.token();
}

void MotdData::fields(Fields& f) {
    persisted(f, key);
    f.i64(startTime);
    f.str(title);
    f.str(subtitle);
    f.str(text);
    f.str(imageURL);
    f.token();
    // This flag comes after the closing token, unlike the flag in MailInboxData, which is sent
    // among the other values. Moving it before the token would change the format.
    f.flag(isRead);
}

void MailInboxData::fields(Fields& f) {
    f.token();
    f.str(key);
    f.str(sender);
    f.str(subject);
    f.flag(isRead);
    f.i64(timeSent);
    f.token();
}

// The value is a double in memory but travels as a 64-bit integer.
void ScoreData::fields(Fields& f) {
    persisted(f, key);
    f.str(scoreKey);
    f.i64(value);
    f.token();
}

void MissionScoreData::fields(Fields& f) {
    persisted(f, key);
    f.i32(instancedMissionID);
    f.i32(bestTime);
    f.token();
}

void AchievementData::fields(Fields& f) {
    persisted(f, key);
    f.str(achievementPrototype);
    f.flag(claimedFlag);
    // No member keeps this flag, but its place has to be passed over before the token that
    // follows.
    f.unused(Fields::FLAG);
    f.token();
}

// The faction isn't part of this form, so factionPrototype keeps whatever it had before the call.
void AllianceData::fields(Fields& f) {
    f.token();
    f.str(key);
    f.str(name);
    f.i32(memberCount);
    f.str(motd);
    f.str(description);
    f.token();
    // The flag isn't sent either. It is set only when reading, so writing a record leaves its own
    // flag unchanged.
    if (f.reads()) publicAlliance = true;  // this form is only used in the list of public alliances
}

void AllianceMemberData::fields(Fields& f) {
    f.token();
    f.str(key);
    f.str(name);
    f.i64(xp);
    f.i64(lastOnline);
    f.i32(rank);
    f.token();
}

// The attacker's values come before the defender's. The defender has one more, the base rating, so
// the two groups differ in length.
void WarfrontData::fields(Fields& f) {
    f.token();
    f.str(id);
    f.str(battleServerAddress);
    f.str(attackerID);
    f.str(attackerName);
    f.str(attackerRace);
    f.i32(attackerFleetRating);
    f.str(defenderID);
    f.str(defenderName);
    f.str(defenderRace);
    f.i32(defenderFleetRating);
    f.i32(defenderBaseRating);
    f.str(sector);
    f.f32(sectorX);
    f.f32(sectorY);
    f.token();
}
