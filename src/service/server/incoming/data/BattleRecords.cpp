/*
 * Carries a debug line between record and wire, its fields in one fixed order.
 */
#include "service/server/incoming/data/BattleRecords.h"

#include "base/Fields.h"

namespace {

// Red goes first: 0x12AB40 is sent as 0x12, 0xAB, 0x40, and a byte that is read replaces just its
// own part.
void color(Fields& f, int& color) {
    for (int shift = 16; shift >= 0; shift -= 8) {
        int part = color >> shift & 0xFF;
        f.u8(part);
        color = (color & ~(0xFF << shift)) | part << shift;
    }
}

}  // namespace

void DebugLineData::fields(Fields& f) {
    f.token();
    f.i32(id);
    f.f32(startX);
    f.f32(startY);
    f.f32(endX);
    f.f32(endY);
    color(f, startColor);
    color(f, endColor);
    f.str(relativeToKey);
    f.token();
}
