/*
 * Defines the binary layout of the alliance messages: the order of the calls is the order of the
 * bytes, so moving one shifts everything read after it. binaryOnly() comes first and throws for
 * JSON before a member changes.
 */
#include "service/server/incoming/AllianceResponses.h"

#include "base/Fields.h"

void AllianceBaselineResponse::fields(Fields& f) {
    binaryOnly(f);
    f.token();
    f.token();
    f.token();
    f.str(alliance->key);
    f.token();
    f.str(alliance->name);
    f.str(alliance->factionPrototype);
    f.str(alliance->motd);
    f.str(alliance->description);
    f.flag(alliance->publicAlliance);
    f.token();
    // From here on, the values describe the player and not the alliance.
    f.str(playerAlliance);
    f.i32(playerRank);
    f.flag(isAllianceOpen);
    f.flag(allowAllianceInvites);
    f.token();
}

void AllianceRosterResponse::fields(Fields& f) {
    binaryOnly(f);
    f.token();
    f.str(allianceKey);
    f.records(members);
    f.token();
}

void AllianceGenericResponse::fields(Fields& f) {
    binaryOnly(f);
    f.token();
    f.i32(responseEnum);
    f.str(allianceKey);
    f.token();
}

void PublicAlliancesResponse::fields(Fields& f) {
    binaryOnly(f);
    f.token();
    f.records(alliances, Fields::SHORT);
    f.token();
}

void AllianceInviteResponse::fields(Fields& f) {
    binaryOnly(f);
    f.token();
    // An invitation fills only three members of the alliance; the others keep their defaults.
    f.str(alliance->key);
    f.str(alliance->name);
    f.i32(alliance->memberCount);
    f.str(inviterKey);
    f.str(inviterName);
    f.token();
}
