#include "service/server/incoming/data/BattleLogRecords.h"

#include "base/Fields.h"
#include "service/server/incoming/data/StarbaseRecords.h"

namespace {

template <class Player>
void sides(Fields& f, std::vector<std::shared_ptr<Player>>& winners, std::vector<std::shared_ptr<Player>>& losers) {
    if (f.binary()) {
        f.records(winners);
        f.records(losers);
        return;
    }
    std::vector<std::shared_ptr<Player>> all;
    f.records(all, Fields::PLAIN, "playerResults");
    for (auto& player : all) (player->victor ? winners : losers).push_back(player);
}

// Reads or writes a record that may be absent. An absent record is null.
template <class Record>
void optional(Fields& f, std::shared_ptr<Record>& record, const char* json) {
    bool present = f.binary() ? record != nullptr : bool(f.object()[json]);
    f.flag(present);
    if (!present) return record.reset();
    if (!record) record = make<Record>();
    if (f.binary()) return record->fields(f);
    Fields inner = Fields::json(f.object()[json]);
    record->fields(inner);
}

}  // namespace

void BattleLogPlayerSummaryInfo::fields(Fields& f) {
    f.token();
    f.str(name, "name");
    f.str(playerKey, "playerId");
    f.str(race, "race");
    f.str(faction, "faction");
    f.flag(wasBase);
    f.i32(rating);
    f.token();
    if (f.binary()) return;
    const Value& base = f.object()["baseResult"];
    wasBase = bool(base);
    rating = (wasBase ? base : f.object()["fleetResult"])["rating"].integer();
    f.flag(victor, "victor");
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
    if (!f.binary()) tellsCargo = !f.object()["alloyCargoChange"].is(Value::ABSENT);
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

void battleLogSides(Fields& f, std::vector<std::shared_ptr<BattleLogPlayerDetailInfo>>& winners,
                    std::vector<std::shared_ptr<BattleLogPlayerDetailInfo>>& losers) {
    sides(f, winners, losers);
}
