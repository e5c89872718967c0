/*
 * Merges server updates into the list of battles, then sends listeners the whole list with the
 * removed ids. New battles go to the front, while known ones are replaced where they stand.
 */
#include "model/warfront/WarfrontModel.h"

#include <algorithm>

#include "service/server/incoming/LeaderboardResponses.h"

void WarfrontModel::remove(const std::string& id) {
    std::erase_if(_battles, [&](const auto& battle) { return battle->id == id; });
}

void WarfrontModel::importData(const WarfrontUpdateResponse& response) {
    for (const auto& battle : response.warfronts) {
        auto known = std::ranges::find(_battles, battle->id, &WarfrontVO::id);
        if (known == _battles.end())
            _battles.insert(_battles.begin(), battle);
        else
            *known = battle;
    }
    for (const std::string& id : response.removed) remove(id);
    _updated.dispatch(_battles, response.removed);
}

// Goes through importData so that listeners learn the id of each battle that vanishes.
void WarfrontModel::clear() {
    WarfrontUpdateResponse over;
    for (const auto& battle : _battles) over.removed.push_back(battle->id);
    importData(over);
}
