/*
 * Defines the starbase protocol's messages other than the baseline: answers to requests as well as
 * news of battles, missions, fleets, rewards, rerolls and scores. Each type fixes its header,
 * through StarbaseResponse or, for transactions, directly through Message with another base.
 * fields() fills the members, which hold their defaults until then. The four reroll messages have
 * battleKey in common, which links the offer of a reroll to its outcome.
 */
#pragma once
#include <map>
#include <string>
#include <vector>

#include "enum/server/ProtocolEnum.h"
#include "enum/server/ResponseEnum.h"
#include "enum/server/UnavailableRerollEnum.h"
#include "model/prototype/Resources.h"
#include "service/server/IResponse.h"
#include "service/server/Message.h"
#include "service/server/incoming/data/BattleLogRecords.h"
#include "service/server/incoming/data/SocialRecords.h"

template <int HEADER>
using StarbaseResponse = Message<IResponse, ProtocolEnum::STARBASE_CLIENT, HEADER>;

// The state of a transaction. A request may get several such answers.
struct StarbaseTransactionResponse
    : Message<ITransactionResponse, ProtocolEnum::STARBASE_CLIENT, ResponseEnum::STARBASE_TRANSACTION_RESPONSE> {
    // Sets data, which fields() dereferences, so it has to exist before decoding.
    StarbaseTransactionResponse();

    void fields(Fields& f) override;
};

// The battles in which the player is involved: their ids, empty for no battle.
struct StarbaseBattleAlertResponse : StarbaseResponse<ResponseEnum::STARBASE_BATTLE_ALERT> {
    std::string homeBaseBattle;
    std::string centerSpaceBaseBattle;
    // Ordered by fleet id; a fleet has at most one battle.
    std::map<std::string, std::string> fleetBattles;  // battle id by fleet id

    void fields(Fields& f) override;
};

// Names the battle of an instanced mission; the JSON form calls it quickMissionBattle.
struct StarbaseInstancedMissionAlertResponse : StarbaseResponse<ResponseEnum::STARBASE_INSTANCED_MISSION_ALERT> {
    std::string instancedMissionBattle;

    void fields(Fields& f) override;
};

struct StarbaseMissionCompleteResponse : StarbaseResponse<ResponseEnum::STARBASE_MISSION_COMPLETE> {
    std::string missionPersistence;
    std::string missionPrototype;

    void fields(Fields& f) override;
};

struct StarbaseFleetDockedResponse : StarbaseResponse<ResponseEnum::STARBASE_FLEET_DOCKED> {
    std::string fleetPersistence;
    // Only alloy, energy and synthetic are sent; other amounts keep their defaults.
    Resources cargo;

    void fields(Fields& f) override;
};

struct StarbaseBountyRewardResponse : StarbaseResponse<ResponseEnum::STARBASE_BOUNTY_REWARD> {
    // Sent as i64; the double holds it exactly up to 2^53.
    double bounty = 0;

    void fields(Fields& f) override;
};

// Also parsed from JSON that is loaded from the battle web path.
struct BattleLogListResponse : StarbaseResponse<ResponseEnum::STARBASE_BATTLELOG_LIST> {
    // Summaries; the two sides of a single battle come with BattleLogDetailsResponse.
    std::vector<std::shared_ptr<BattleLogSummaryInfo>> battles;

    void fields(Fields& f) override;
};

// Also parsed from JSON that is loaded from the battle web path.
struct BattleLogDetailsResponse : StarbaseResponse<ResponseEnum::STARBASE_BATTLELOG_DETAILS> {
    std::string battleKey;
    // Filled together with losers by battleLogSides().
    std::vector<std::shared_ptr<BattleLogPlayerDetailInfo>> winners;
    std::vector<std::shared_ptr<BattleLogPlayerDetailInfo>> losers;
    double startTime = 0;
    double endTime = 0;

    void fields(Fields& f) override;
};

struct StarbaseOfferRedeemedResponse : StarbaseResponse<ResponseEnum::STARBASE_OFFER_REDEEMED> {
    std::string offerPrototype;

    void fields(Fields& f) override;
};

struct StarbaseMotdListResponse : StarbaseResponse<ResponseEnum::STARBASE_MOTD_LIST> {
    std::vector<std::shared_ptr<MotdData>> motds;

    void fields(Fields& f) override;
};

struct StarbaseDailyResponse : StarbaseResponse<ResponseEnum::STARBASE_DAILY> {
    int escalation = 0;
    double canNextClaimDelta = 0;  // milliseconds
    double dailyResetsDelta = 0;

    void fields(Fields& f) override;
};

struct StarbaseDailyRewardResponse : StarbaseResponse<ResponseEnum::STARBASE_DAILY_REWARD> {
    // Alloy, credits, energy and synthetic are sent, unlike a docked fleet's cargo, which comes
    // without credits.
    Resources reward;
    std::string buffPrototype;
    std::string blueprintPrototype;

    void fields(Fields& f) override;
};

// Rerolls of crew members arrive in the same form under other ids. The client decodes but ignores them.
struct StarbaseAvailableRerollResponse : StarbaseResponse<ResponseEnum::STARBASE_AVAILABLE_REROLL> {
    std::string battleKey;
    std::string blueprintPrototype;
    double timeoutDelta = 0;  // milliseconds

    void fields(Fields& f) override;
};

// The outcome of taking the chance: a blueprint, resources or a crew member, which is read and
// dropped.
struct StarbaseRerollChanceResultResponse : StarbaseResponse<ResponseEnum::STARBASE_REROLL_CHANCE_RESULT> {
    std::string battleKey;
    std::string blueprintPrototype;
    Resources reward;

    void fields(Fields& f) override;
};

// Only names the blueprint; no resources come with this outcome.
struct StarbaseRerollReceivedResultResponse : StarbaseResponse<ResponseEnum::STARBASE_REROLL_RECEIVED_RESULT> {
    std::string battleKey;
    std::string blueprintPrototype;

    void fields(Fields& f) override;
};

// Tells that no reroll is possible for this battle, and why. UNKNOWN stands until the message has
// been decoded.
struct StarbaseUnavailableRerollResponse : StarbaseResponse<ResponseEnum::STARBASE_UNAVAILABLE_REROLL> {
    std::string battleKey;
    UnavailableRerollEnum reason = UnavailableRerollEnum::UNKNOWN;

    void fields(Fields& f) override;
};

// Unlike other messages, this one contains no sequence numbers (Fields::token()).
struct StarbaseMoveStarbaseResponse : StarbaseResponse<ResponseEnum::STARBASE_MOVE_STARBASE_RESPONSE> {
    // The numbers are the values in the message and must not be renumbered.
    enum Status : int { MOVED = 0, REFUSED = 1 };
    // MOVED is only the default: before decoding it doesn't mean success.
    Status status = MOVED;

    void fields(Fields& f) override;
};

struct StarbaseAchievementsResponse : StarbaseResponse<ResponseEnum::STARBASE_ACHIEVEMENTS_RESPONSE> {
    // One flag for the whole message, not one per achievement.
    bool unlockToast = false;
    std::vector<std::shared_ptr<AchievementData>> achievements;
    // The same record type as in StarbaseAllScoresResponse.
    std::vector<std::shared_ptr<ScoreData>> scores;

    void fields(Fields& f) override;
};

struct StarbaseGetPaywallPayoutsResponse : StarbaseResponse<ResponseEnum::STARBASE_GET_PAYWALL_PAYOUTS_RESPONSE> {
    std::string data;  // JSON

    void fields(Fields& f) override;
};

// Mission scores have a list of their own because their records are of another type.
struct StarbaseAllScoresResponse : StarbaseResponse<ResponseEnum::STARBASE_ALL_SCORES_RESPONSE> {
    std::vector<std::shared_ptr<ScoreData>> scores;
    std::vector<std::shared_ptr<MissionScoreData>> missionScores;

    void fields(Fields& f) override;
};
