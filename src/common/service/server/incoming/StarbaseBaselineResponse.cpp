/*
 * Decodes what the signed-in player owns and makes it usable on the client. fields() reads a bit
 * mask and, through has(), just the sections it names, in a fixed order. Then toClientTime()
 * converts server times, for which nowMillis must already be read. clientSettings() parses the
 * stored settings later, on request.
 */
#include "service/server/incoming/StarbaseBaselineResponse.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Fields.h"
#include "base/Log.h"

namespace {

const Logger logger("StarbaseBaselineResponse");

}  // namespace

void BaselinePlayerData::fields(Fields& f) {
    persisted(f, id);
    f.str(faction);
    f.str(avatarName);
    f.str(name);
    f.i64(xp);
    f.i64(premium);
    f.str(alliance);
    f.str(homeBase);
    f.str(centerSpaceBase);
    bookmarks->fields(f);
    f.i64(commendationPointsPVE);
    f.i64(commendationPointsPVP);
    f.str(allianceName);
    f.i64(purchasedShipSlots);
    f.token();
}

void BaselineSettingData::fields(Fields& f) {
    persisted(f, id);
    f.unused(Fields::STR);
    f.str(settings);
    f.token();
}

bool StarbaseBaselineResponse::has(int section) const {
    // == binds tighter than &, and & tighter than ||, so a mask of 0 means every section. With 6
    // (ship 2 + fleet 4), has(4) is true and has(1) false.
    return baselineType == BASELINE_ALL || baselineType & section;
}

Value StarbaseBaselineResponse::clientSettings() const {
    // Searched from the end, so the last usable entry wins; an unreadable one costs a warning and
    // the search goes on.
    for (auto entry = settings.rbegin(); entry != settings.rend(); ++entry) {
        const std::string& text = (*entry)->settings;
        if (text.empty()) continue;
        try {
            return Value::parse(text);
        } catch (const std::exception&) {
            logger.warn("The stored settings can't be read.");
        }
    }
    return {};
}

void StarbaseBaselineResponse::fields(Fields& f) {
    binaryOnly(f, "readJSON in StarbaseBaselineResponse is not supported");
    f.cache(&BinaryInputStream::starbaseBaselineStringInputCache);
    f.token();
    f.flag(update);
    // These parts are absent from an update; reading them there would misalign all that follows.
    if (!update) {
        f.cacheBaseline();
        f.strings(activeSplitPrototypes);
        std::erase(activeSplitPrototypes, "");
    }
    f.i64(nowMillis);
    f.str(updateReason);
    f.i64(baselineType);
    if (has(BASELINE_PLAYER)) {
        f.records(players, Fields::KEYED);
        f.str(playerWalletKey);
    }
    if (has(BASELINE_SHIP)) f.records(ships, Fields::KEYED);
    if (has(BASELINE_FLEET)) f.records(fleets, Fields::KEYED);
    if (has(BASELINE_MISSION)) f.records(missions, Fields::KEYED);
    if (has(BASELINE_BLUEPRINT)) f.records(blueprints, Fields::KEYED);
    if (has(BASELINE_CREW)) {
        f.unusedList([&] {
            f.unused(Fields::STR);
            unusedCrewMember(f);
        });
    }
    if (has(BASELINE_BASE)) f.records(bases, Fields::KEYED);
    if (has(BASELINE_BUILDING)) f.records(buildings, Fields::KEYED);
    if (has(BASELINE_RESEARCH)) f.records(research, Fields::KEYED);
    if (has(BASELINE_TRADE_ROUTE)) f.records(tradeRoutes, Fields::KEYED);
    if (has(BASELINE_BUFF)) f.records(buffs, Fields::KEYED);
    if (has(BASELINE_OFFER)) f.records(offers);
    if (has(BASELINE_SETTING)) f.records(settings, Fields::KEYED);
    f.token();
    std::ranges::sort(fleets, {}, &FleetData::id);
    // Not when writing: the conversion changes the records in place.
    if (f.reads()) toClientTime();
}

void StarbaseBaselineResponse::toClientTime() {
    for (auto& base : bases) {
        // Keeps the age and moves it to the client's clock: updated at 7000 with nowMillis 10000
        // is 3000 old, so at client time 50000 it becomes 47000.
        base->lastUpdateTimeUTCMillis = Clock::now() - (nowMillis - base->lastUpdateTimeUTCMillis);
        base->bubbleTimeRemaining = std::max(0.0, base->bubbleEnds - nowMillis);
    }
    // Not limited to 0 like the bubble time: a buff that ended 1000 ms ago gets -1000.
    for (auto& buff : buffs) buff->timeRemaining = buff->ends - nowMillis;
}
