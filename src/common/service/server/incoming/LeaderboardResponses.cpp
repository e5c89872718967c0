/*
 * Decodes leaderboards, player details and warfront changes, in binary form only.
 */
#include "service/server/incoming/LeaderboardResponses.h"

#include "base/Fields.h"

void LeaderboardResponse::fields(Fields& f) {
    binaryOnly(f);
    leaderboardData->fields(f);
}

void PlayerProfileResponse::fields(Fields& f) {
    binaryOnly(f);
    f.token();
    f.list(players, [&](std::shared_ptr<PlayerVO>& player) {
        // A null element needs an object before profile() can fill it.
        if (!player) player = make<PlayerVO>();
        player->profile(f);
    });
    f.token();
}

void WarfrontUpdateResponse::fields(Fields& f) {
    binaryOnly(f);
    f.token();
    f.records(warfronts, Fields::KEYED);
    f.list(removed, [&](std::string& battle) {
        f.str(battle);
        // Each removed battle carries a number that must be consumed to reach the next id.
        f.unused(Fields::I32);
    });
    f.token();
}
