#include "model/battlelog/BattleLogModel.h"

#include <algorithm>

#include "service/server/incoming/StarbaseResponses.h"

std::shared_ptr<BattleLogVO> BattleLogModel::find(const std::string& battleKey) const {
    auto found = std::ranges::find(
        _battleLogs, battleKey, [](auto& battle) -> auto& { return battle->battleKey; });
    return found == _battleLogs.end() ? nullptr : *found;
}

// What is known of a battle's details stays.
void BattleLogModel::addBattleLogList(const BattleLogListResponse& response) {
    BattleLogs battleLogs;
    for (const auto& battle : response.battles) {
        if (battle->battleKey.empty()) continue;
        auto known = find(battle->battleKey);
        battleLogs.push_back(known ? known : std::make_shared<BattleLogVO>(*battle));
    }
    _battleLogs = std::move(battleLogs);
    battleLogListUpdated.dispatch(_battleLogs);
}

void BattleLogModel::addBattleLogDetail(const BattleLogDetailsResponse& details) {
    auto battle = find(details.battleKey);
    if (!battle) return;
    battle->updateWithDetails(details);
    battleLogDetailUpdated.dispatch(*battle);
}
