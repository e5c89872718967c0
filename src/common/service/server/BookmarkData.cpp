/*
 * Passes a bookmark's seven named fields to Fields; index isn't among them, so decoding leaves it
 * unchanged.
 */
#include "service/server/BookmarkData.h"

#include "base/Fields.h"

void BookmarkData::fields(Fields& f) {
    f.str(name, "name");
    f.str(sector, "sector");
    f.str(sectorNamePrototype, "NameProto");
    f.str(sectorEnumPrototype, "EnumProto");
    f.str(sectorPrototype, "SectorProto");
    f.i32(x, "x");
    f.i32(y, "y");
}
