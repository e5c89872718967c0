/*
 * Maps the starbase messages between their serialized form and the structs, member by member. The
 * order of the calls is the binary layout, so it can't be changed freely. Some messages also
 * accept JSON, by names passed along with the members or in a branch of their own.
 */
#include "service/server/incoming/StarbaseResponses.h"

#include "base/Fields.h"
#include "model/transaction/TransactionVO.h"
#include "service/server/incoming/data/StarbaseRecords.h"

// Created here rather than in the header, which then doesn't need the definition of TransactionVO.
StarbaseTransactionResponse::StarbaseTransactionResponse() {
    data = make<TransactionVO>();
}

void StarbaseTransactionResponse::fields(Fields& f) {
    data->fields(f);
}

void StarbaseBattleAlertResponse::fields(Fields& f) {
    f.token();
    f.str(homeBaseBattle, "homeBaseBattle");
    f.str(centerSpaceBaseBattle, "centerSpaceBaseBattle");
    // Works on a copy in a vector, because a map's keys are const and can't be decoded in place.
    std::vector<std::pair<std::string, std::string>> battles(fleetBattles.begin(), fleetBattles.end());
    f.list(battles, [&](auto& battle) {
        f.str(battle.first);
        f.str(battle.second);
    });
    f.token();
    // JSON holds the fleets as an object, not as a list: {"f1": "b7"} becomes the pair of fleet f1
    // and battle b7.
    if (!f.binary())
        for (auto& [fleet, battle] : f.object()["Battles"].map()) battles.emplace_back(fleet, battle.text());
    // Adds or overwrites: for a repeated fleet the last battle counts, and entries already in the
    // map aren't removed.
    for (auto& [fleet, battle] : battles) fleetBattles[fleet] = battle;
}

void StarbaseInstancedMissionAlertResponse::fields(Fields& f) {
    f.token();
    f.str(instancedMissionBattle, "quickMissionBattle");
    f.token();
}

void StarbaseMissionCompleteResponse::fields(Fields& f) {
    f.token();
    f.str(missionPersistence);
    f.str(missionPrototype);
    f.token();
}

void StarbaseFleetDockedResponse::fields(Fields& f) {
    f.token();
    f.str(fleetPersistence);
    // Three amounts only; the rewards below also contain credits, between alloy and energy.
    f.i64(cargo.alloy);
    f.i64(cargo.energy);
    f.i64(cargo.synthetic);
    f.token();
}

void StarbaseBountyRewardResponse::fields(Fields& f) {
    f.token();
    f.i64(bounty);
    f.token();
}

void BattleLogListResponse::fields(Fields& f) {
    f.token();
    if (f.binary()) {
        f.records(battles, Fields::SHORT);
    } else {
        // The JSON content is the list itself, without a name. Wrapping it as {"battles": ...}
        // lets records() find it by name.
        Fields document = Fields::json(Value::Map{{"battles", f.object()}});
        document.records(battles, Fields::PLAIN, "battles");
    }
    f.token();
}

void BattleLogDetailsResponse::fields(Fields& f) {
    f.token();
    f.str(battleKey, "_id");
    // Handles both sides in one call, which has to stay between the key and the times.
    battleLogSides(f, winners, losers);
    f.i64(startTime, "startTime");
    f.i64(endTime, "endTime");
    f.token();
}

void StarbaseOfferRedeemedResponse::fields(Fields& f) {
    f.token();
    f.str(offerPrototype);
    f.token();
}

void StarbaseMotdListResponse::fields(Fields& f) {
    f.token();
    f.records(motds, Fields::SHORT);
    f.token();
}

void StarbaseDailyResponse::fields(Fields& f) {
    f.token();
    f.i32(escalation);
    f.i64(canNextClaimDelta);
    f.i64(dailyResetsDelta);
    f.token();
}

void StarbaseDailyRewardResponse::fields(Fields& f) {
    f.token();
    f.i64(reward.alloy);
    f.i64(reward.credits);
    f.i64(reward.energy);
    f.i64(reward.synthetic);
    f.str(buffPrototype);
    f.str(blueprintPrototype);
    f.token();
}

void StarbaseAvailableRerollResponse::fields(Fields& f) {
    f.token();
    f.str(battleKey);
    f.str(blueprintPrototype);
    f.i64(timeoutDelta);
    f.token();
}

void StarbaseRerollChanceResultResponse::fields(Fields& f) {
    bool crewMember = false;
    f.token();
    f.str(battleKey);
    f.str(blueprintPrototype);
    f.flag(crewMember);
    // A crew member, if there is one, lies before the amounts and must be consumed, or alloy would
    // be read from its data. When writing, the flag stays false and none is sent.
    if (crewMember) unusedCrewMember(f);
    f.i64(reward.alloy);
    f.i64(reward.credits);
    f.i64(reward.energy);
    f.i64(reward.synthetic);
    f.token();
}

void StarbaseRerollReceivedResultResponse::fields(Fields& f) {
    f.token();
    f.str(battleKey);
    f.str(blueprintPrototype);
    f.token();
}

void StarbaseUnavailableRerollResponse::fields(Fields& f) {
    f.token();
    f.str(battleKey);
    f.i32(reason);
    f.token();
}

void StarbaseMoveStarbaseResponse::fields(Fields& f) {
    f.i32(status);
}

void StarbaseAchievementsResponse::fields(Fields& f) {
    f.token();
    f.flag(unlockToast);
    f.records(achievements, Fields::KEYED);
    f.records(scores, Fields::KEYED);
    f.token();
}

void StarbaseGetPaywallPayoutsResponse::fields(Fields& f) {
    f.token();
    // Kept as text; parsing it is left to the user of the message.
    f.str(data);
    f.token();
}

void StarbaseAllScoresResponse::fields(Fields& f) {
    f.token();
    f.records(scores, Fields::KEYED);
    f.records(missionScores, Fields::KEYED);
    f.token();
}
