/*
 * Merges the server's battle lists into one record per battle key, and adds details when they
 * arrive. The records are shared, so whoever got one from the list finds the details in the same
 * object later. Details of a battle that hasn't been listed are dropped, so the list must come
 * first.
 */
#include "model/battlelog/BattleLogModel.h"

#include "model/player/CurrentUser.h"
#include "service/server/incoming/StarbaseResponses.h"

// Keeps details that are loaded already. Battles that the new list lacks stay, too: a window may still wait for their
// details.
void BattleLogModel::addBattleLogList(const BattleLogListResponse& response) {
    BattleLogs listed;
    for (const auto& battle : response.battles) {
        if (battle->battleKey.empty()) continue;
        // A new key yields a null pointer, which the next line fills. A known record is passed on
        // as it is.
        auto& known = _battleLogs[battle->battleKey];
        if (!known) known = std::make_shared<BattleLogVO>(*battle);
        listed.push_back(known);
    }
    battleLogListUpdated.dispatch(listed);
}

Resources BattleLogModel::lootOf(const std::string& recording) const {
    for (const auto& [key, battle] : _battleLogs) {
        // The map is sorted by battle key, which can differ from the recording's key, hence the
        // search.
        if (battle->recording() != recording) continue;
        for (const auto* side : {&battle->winners(), &battle->losers()})
            for (const auto& player : *side)
                if (player.playerKey == currentUser().id) return player.gained();
    }
    return {};
}

void BattleLogModel::enterFind(const std::string& recording, const std::string& blueprint) {
    for (const auto& [key, battle] : _battleLogs) {
        if (battle->recording() != recording || !battle->hasDetails()) continue;
        battle->setBlueprint(currentUser().id, blueprint);
        battleLogDetailUpdated.dispatch(*battle);
    }
}

void BattleLogModel::addBattleLogDetail(const BattleLogDetailsResponse& details) {
    auto found = _battleLogs.find(details.battleKey);
    if (found == _battleLogs.end()) return;
    const auto battle = found->second;
    battle->updateWithDetails(details);
    battleLogDetailUpdated.dispatch(*battle);
}
