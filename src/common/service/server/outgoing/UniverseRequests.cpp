/*
 * Passes faction, race and name of the new character to Fields.
 */
#include "service/server/outgoing/UniverseRequests.h"

#include "base/Fields.h"

void UniverseCreateCharacterRequest::fields(Fields& f) {
    f.str(factionPrototype);
    f.str(racePrototype);
    f.str(name);
}
