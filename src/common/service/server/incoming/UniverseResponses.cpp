/*
 * Decodes the messages of the universe protocol.
 */
#include "service/server/incoming/UniverseResponses.h"

#include "base/Fields.h"

void UniverseNeedCharacterCreateResponse::fields(Fields& f) {
    f.token();
    f.token();
}

void UniverseSectorListResponse::fields(Fields& f) {
    binaryOnly(f);
    f.token();
    f.records(sectors, Fields::KEYED);
    f.token();
    // The private sectors form a second block with sequence numbers of its own.
    f.token();
    f.records(privateSectors, Fields::KEYED);
    f.token();
}
