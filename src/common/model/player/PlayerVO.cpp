/*
 * Reads a player from two message layouts and derives the level from the experience. The order of
 * the calls is the order of the data, so moving or leaving out one shifts all fields after it. The
 * layouts differ even in their common part: the faction comes before the avatar in fields(), but
 * after it in profile().
 */
#include "model/player/PlayerVO.h"

#include "base/Fields.h"
#include "util/CommonRules.h"

void PlayerVO::fields(Fields& f) {
    f.token();
    f.str(id);
    f.str(name);
    f.str(faction);
    f.str(avatarName);
    f.i64(xp);
    f.flag(isNPC);
    f.str(alliance);
    f.str(allianceName);
    f.i64(purchasedShipSlots);
    f.token();
}

void PlayerVO::profile(Fields& f) {
    f.token();
    f.str(id);
    f.str(name);
    f.str(avatarName);
    f.str(faction);
    f.i64(xp);
    f.i64(commendationPointsPVE);
    f.i64(commendationPointsPVP);
    f.i64(wins);
    f.i64(losses);
    f.i64(draws);
    f.i64(lastOnline);
    f.i32(baseRating);
    f.str(baseSector);
    f.f32(baseXPos);
    f.f32(baseYPos);
    f.str(alliance);
    f.str(allianceName);
    f.flag(isAllianceOpen);
    f.token();
}

bool isNameKey(const std::string& name) {
    return name.find("NPC.") != std::string::npos;
}

int PlayerVO::level() const {
    return CommonRules::findPlayerLevel(xp);
}
