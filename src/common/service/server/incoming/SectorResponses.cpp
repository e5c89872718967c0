/*
 * Maps the sector messages to and from their serialized form. One fields() call serves reading and
 * writing, depending on the Fields object, and its order is the binary layout. Baselines list what
 * exists, while updates also carry removals and partial entity changes.
 */
#include "service/server/incoming/SectorResponses.h"

#include "base/Fields.h"

namespace {

// An update may contain several groups of records; all are appended to the same list.
template <class Record>
void more(Fields& f, std::vector<std::shared_ptr<Record>>& all, Fields::List kind = Fields::PLAIN) {
    // Writing puts the whole list out as one group, which matches the single group that
    // SectorUpdateResponse::fields() announces.
    if (!f.reads()) return f.records(all, kind);
    // Decoded separately and then appended, so earlier groups survive: 3 records followed by 2
    // give 5, in order of arrival.
    std::vector<std::shared_ptr<Record>> group;
    f.records(group, kind);
    all.insert(all.end(), group.begin(), group.end());
}

}  // namespace

void SectorBaselineResponse::fields(Fields& f) {
    f.token();
    f.i32(tick, "nowTick");
    f.i32(timeStep, "tickTimeMillis");
    f.records(entities, Fields::KEYED, "Entities");
    f.records(battles, Fields::KEYED, "Battles");
    f.records(orders, Fields::KEYED, "Orders");
    f.token();
}

void SectorUpdateResponse::fields(Fields& f) {
    binaryOnly(f, "this is unsupported");
    // Stays 1 when writing; when reading, the received count replaces it, and 0 leaves all lists
    // as they were.
    int groups = 1;
    f.i32(tick);
    f.i32(timeStep);
    f.i8(groups);
    for (int group = 0; group < groups; ++group) {
        f.token();
        more(f, entities);
        more(f, battles);
        more(f, orders);
        more(f, removedEntities);
        more(f, removedBattles);
        more(f, removedOrders);
        more(f, entityUpdates, Fields::KEYED);
        f.token();
    }
}

void SectorAlwaysVisibleBaselineResponse::fields(Fields& f) {
    binaryOnly(f, "readJSON in SectorAlwaysVisibleResponse is not supported");
    // The cache has to be chosen before the first string is decoded.
    f.cache(&BinaryInputStream::sectorAlwaysVisibleStringInputCache);
    f.cacheBaseline();
    f.token();
    f.strings(activeSplitPrototypes);
    f.i32(tick);
    f.i32(timeStep);
    f.str(sector->id);
    f.str(sector->prototype);
    f.i32(sector->appearanceSeed);
    f.str(sector->sectorName);
    f.str(sector->sectorEnum);
    f.i64(sector->neighborhood);
    f.records(players, Fields::KEYED);
    f.records(entities, Fields::KEYED);
    f.records(battles, Fields::KEYED);
    f.records(orders, Fields::KEYED);
    f.records(objectives);
    f.token();
    std::erase(activeSplitPrototypes, "");
    // Nameless players are dropped after decoding, so the list may be shorter than the one
    // received.
    std::erase_if(players, [](auto& player) { return player->name.empty(); });
}

void SectorAlwaysVisibleUpdateResponse::fields(Fields& f) {
    binaryOnly(f, "this is no longer supported");
    f.cache(&BinaryInputStream::sectorAlwaysVisibleStringInputCache);
    f.token();
    f.i32(tick);
    f.i32(timeStep);
    f.records(players, Fields::KEYED);
    f.records(entities, Fields::KEYED);
    f.records(battles, Fields::KEYED);
    f.records(orders, Fields::KEYED);
    f.records(objectives);
    f.records(removedPlayers);
    f.records(removedEntities);
    f.records(removedBattles);
    f.records(removedOrders);
    f.records(removedObjectives);
    f.records(entityUpdates, Fields::KEYED);
    // Consumed only to reach the closing token.
    f.unusedList([&] {
        f.unused(Fields::STR);
        f.token();
        f.unused(Fields::I64);
        f.unused(Fields::STR);
        f.unused(Fields::STR);
        f.unused(Fields::STR);
        f.token();
    });
    f.token();
}

void SectorFleetTravelAlertResponse::fields(Fields& f) {
    f.token();
    f.token();
    // The binary form ends after the two sequence numbers, so both ids stay empty.
    if (f.binary()) return;
    f.str(entityId, "entityId");
    f.str(sectorKey, "sectorKey");
}
