#include "model/warfront/WarfrontModel.h"

#include "service/server/incoming/LeaderboardResponses.h"

void WarfrontModel::remove(const std::string& id) {
    std::erase_if(_battles, [&](const auto& battle) { return battle->id == id; });
}

void WarfrontModel::importData(const WarfrontUpdateResponse& response) {
    for (const auto& battle : response.warfronts) {
        remove(battle->id);
        _battles.insert(_battles.begin(), battle);
    }
    for (const std::string& id : response.removed) remove(id);
    _updated.dispatch(_battles, response.removed);
}

void WarfrontModel::clear() {
    WarfrontUpdateResponse over;
    for (const auto& battle : _battles) over.removed.push_back(battle->id);
    importData(over);
}
