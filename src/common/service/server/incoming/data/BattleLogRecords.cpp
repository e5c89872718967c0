/*
 * Reads or writes the results of finished battles, in binary messages as well as in JSON. One
 * fields method per record serves both formats; the names given to the values are their JSON keys.
 * Where the formats differ in structure, sides converts between two lists and one, and optional
 * handles a part that may be absent. Values found only in JSON are skipped for binary data, since
 * reading them would shift everything after them.
 */
#include "service/server/incoming/data/BattleLogRecords.h"

#include "base/Fields.h"
#include "service/server/incoming/data/StarbaseRecords.h"

namespace {

// Passes both sides of a battle. Reading JSON appends to the two lists, so they should be empty
// beforehand.
template <class Player>
void sides(Fields& f, std::vector<std::shared_ptr<Player>>& winners, std::vector<std::shared_ptr<Player>>& losers) {
    if (f.binary()) {
        f.records(winners);
        f.records(losers);
        return;
    }
    std::vector<std::shared_ptr<Player>> all;
    for (auto* side : {&winners, &losers}) {
        // The flag is set from the list in which the player stands, so the merged list can be
        // split again by it.
        for (auto& player : *side) player->victor = side == &winners;
        all.insert(all.end(), side->begin(), side->end());
    }
    f.records(all, Fields::PLAIN, "playerResults");
    if (!f.reads()) return;
    // Relies on the player's own fields method having read victor. The order within a side is
    // kept.
    for (auto& player : all) (player->victor ? winners : losers).push_back(player);
}

// Reads or writes a record that may be absent. An absent record is null.
template <class Record>
void optional(Fields& f, std::shared_ptr<Record>& record, const char* json) {
    // When JSON is read, the key decides whether the record is present. When a message is read,
    // this first value is replaced by the flag; when writing, the pointer decides.
    bool present = f.readsJson() ? bool(f.object()[json]) : record != nullptr;
    f.flag(present);
    if (!present) return record.reset();
    // An existing record is filled in place, so other holders of the pointer see the new values.
    if (!record) record = make<Record>();
    f.inner(json, [&](Fields& inner) { record->fields(inner); });
}

}  // namespace

void BattleLogPlayerSummaryInfo::fields(Fields& f) {
    f.token();
    f.str(name, "name");
    f.str(playerKey, "playerId");
    f.str(race, "race");
    f.str(faction, "faction");
    // This must be known before the rating is read, as it selects the object that contains it: for
    // a base, {"baseResult": {"rating": 30}} gives 30.
    if (f.readsJson()) wasBase = bool(f.object()["baseResult"]);
    f.flag(wasBase);
    f.inner(wasBase ? "baseResult" : "fleetResult", [this](Fields& result) { result.i32(rating, "rating"); });
    f.token();
    if (!f.binary()) f.flag(victor, "victor");
}

void BattleLogSummaryInfo::fields(Fields& f) {
    f.token();
    f.str(battleKey, "_id");
    sides(f, winners, losers);
    f.i64(startTime, "startTime");
    f.i64(endTime, "endTime");
    f.token();
    if (!f.binary()) f.flag(hasReplay, "hasReplay");
}

void BattleLogEntityDetailInfo::fields(Fields& f) {
    f.unused(Fields::I32);
    f.str(protoName, "prototype");
    f.f32(health, "health");
}

void BattleLogFleetDetailInfo::fields(Fields& f) {
    f.token();
    f.str(name, "key");
    f.records(ships, Fields::PLAIN, "shipResults");
    f.i32(fleetRating, "rating");
    f.f32(fleetHealth, "health");
    f.i32(alloyGained, "alloyCargoChange");
    f.i32(energyGained, "energyCargoChange");
    f.i32(syntheticGained, "syntheticCargoChange");
    f.token();
    // The alloy key stands for all three amounts. An amount of 0 still counts as told; only a
    // missing key doesn't.
    if (f.readsJson()) tellsCargo = !f.object()["alloyCargoChange"].is(Value::ABSENT);
}

void BattleLogBaseDetailInfo::fields(Fields& f) {
    f.token();
    f.f32(baseHealth, "health");
    f.i32(baseRating, "rating");
    f.token();
}

void BattleLogPlayerDetailInfo::fields(Fields& f) {
    f.token();
    f.str(name, "name");
    f.str(playerKey, "playerId");
    f.str(race, "race");
    f.str(faction, "faction");
    optional(f, fleet, "fleetResult");
    optional(f, base, "baseResult");
    f.i32(level);
    f.i64(creditsGained, "credits");
    f.str(blueprintGained, "blueprintGained");
    unusedCrewInfo(f);
    f.token();
    if (!f.binary()) f.flag(victor, "victor");
}

// Makes the local template usable from outside for detailed player records.
void battleLogSides(Fields& f, std::vector<std::shared_ptr<BattleLogPlayerDetailInfo>>& winners,
                    std::vector<std::shared_ptr<BattleLogPlayerDetailInfo>>& losers) {
    sides(f, winners, losers);
}
