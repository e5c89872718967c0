/*
 * Decodes the messages of a battle. The battle data itself is only copied into input here, while
 * tick and time step behind it are read at once. Debug lines and the battle's end are decoded
 * field by field, the latter with differences between binary and JSON.
 */
#include "service/server/incoming/BattleResponses.h"

#include <algorithm>
#include <limits>

#include "base/Fields.h"
#include "base/Numbers.h"
#include "service/server/incoming/data/StarbaseRecords.h"

void BattleDataResponse::fields(Fields& f) {
    constexpr std::size_t BEHIND = 8;  // bytes after the input: tick and timeStep, 4 each
    binaryOnly(f, "this is unsupported");
    BinaryInputStream& stream = f.stream();
    if (f.reads()) {
        // With 100 bytes available, 92 belong to the input. With 5, max() yields 8 and the length
        // is 0 instead of wrapping around.
        std::size_t length = std::max(stream.bytesAvailable(), BEHIND) - BEHIND;
        auto from = stream.bytes.begin() + std::ptrdiff_t(stream.position);
        input.bytes.assign(from, from + std::ptrdiff_t(length));
        // The copy bypasses the stream's read functions, so the position has to be moved to the
        // tick by hand.
        stream.position += length;
    } else {
        stream.bytes.insert(stream.bytes.end(), input.bytes.begin(), input.bytes.end());
    }
    f.i32(tick);
    f.i32(timeStep);
}

void BattleDebugLinesResponse::fields(Fields& f) {
    const std::string stem = "DebugLine";
    f.token();
    f.i32(tick);
    f.i32(timeStep);
    f.list(debugLines, [&](std::shared_ptr<DebugLineData>& line) {
        if (!line) line = make<DebugLineData>();
        f.unused(Fields::I32);
        line->fields(f);
    });
    f.list(removedLines, [&](std::shared_ptr<RemovedObjectData>& line) {
        if (!line) line = make<RemovedObjectData>();
        // When writing, "DebugLine12" gives 12; when reading, 0 is only a placeholder for the next
        // line.
        int id = f.reads() ? 0 : toInt(textNumber(line->id.substr(stem.size())));
        f.i32(id);
        // The cast keeps a minus sign out of the id: -1 becomes "DebugLine4294967295".
        line->id = stem + std::to_string(unsigned(id));
        f.i32(line->reason);
    });
    f.token();
}

void BattleHasEndedResponse::fields(Fields& f) {
    bool crewMember = false;
    f.token();
    f.i32(tick, "battleEndTick");
    f.str(battleKey);
    f.strings(victors);
    f.i64(loot.alloy);
    f.i64(loot.energy);
    f.i64(loot.synthetic);
    f.i64(loot.credits);
    f.str(blueprintReward);
    f.flag(crewMember);
    // These fields must be consumed although nothing keeps them, or cargoFull would be read from
    // the wrong place.
    if (crewMember) unusedCrewMember(f);
    f.flag(cargoFull);
    f.token();
    if (f.binary()) {
        // Replaces the tick that was read, so in binary form the end compares as later than any
        // other tick.
        tick = std::numeric_limits<int>::max();
    } else {
        f.i32(timeStep, "tickTimeMillis");
        for (auto& victor : f.object()["victors"].map()) victors.push_back(victor.first);
    }
}
