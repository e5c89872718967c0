/*
 * Keeps the list of past battles in the order of the server's latest answer, and fills in details
 * as they arrive. A new list reuses the objects of battles that are already known, so their
 * details outlast it.
 */
#include "model/battlelog/BattleLogModel.h"

#include <algorithm>

#include "model/player/CurrentUser.h"
#include "service/server/incoming/StarbaseResponses.h"

// What is known of a battle's details stays.
void BattleLogModel::addBattleLogList(const BattleLogListResponse& response) {
    // The old list is emptied into a lookup by key; battles that the response no longer names are
    // dropped with it.
    std::map<std::string, std::shared_ptr<BattleLogVO>> known;
    for (const auto& battle : std::exchange(_battleLogs, {})) known[battle->battleKey] = battle;
    for (const auto& battle : response.battles) {
        if (battle->battleKey.empty()) continue;
        auto found = known.find(battle->battleKey);
        _battleLogs.push_back(found == known.end() ? std::make_shared<BattleLogVO>(*battle) : found->second);
    }
    battleLogListUpdated.dispatch(_battleLogs);
}

Resources BattleLogModel::lootOf(const std::string& recording) const {
    for (const auto& battle : _battleLogs) {
        if (battle->recording() != recording) continue;
        for (const auto* side : {&battle->winners(), &battle->losers()})
            for (const auto& player : *side)
                if (player.playerKey == currentUser().id) return player.gained();
    }
    return {};
}

// Details of a battle that isn't in the list are ignored, without a signal.
void BattleLogModel::addBattleLogDetail(const BattleLogDetailsResponse& details) {
    auto found = std::ranges::find(_battleLogs, details.battleKey, &BattleLogVO::battleKey);
    if (found == _battleLogs.end()) return;
    // This copy keeps the battle alive even if a listener replaces the list during the dispatch.
    const auto battle = *found;
    battle->updateWithDetails(details);
    battleLogDetailUpdated.dispatch(*battle);
}
