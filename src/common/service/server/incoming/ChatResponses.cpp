/*
 * Maps the chat messages field by field; the order of the calls is the layout of the binary data,
 * so it must not change.
 */
#include "service/server/incoming/ChatResponses.h"

#include "base/Fields.h"

void ChatBaselineResponse::fields(Fields& f) {
    binaryOnly(f, "readJSON in ChatBaselineResponse is not supported");
    f.strings(ignoredPlayers);
    f.i32(allianceRank);
}

void ChatResponse::fields(Fields& f) {
    f.token();
    f.i32(responseCode);
    f.i32(channel);
    f.str(senderKey);
    f.str(senderName);
    f.str(senderFaction);
    f.str(message);
    f.token();
}

void ChatEventResponse::fields(Fields& f) {
    constexpr int ATTACK = 1;
    int kind = 0;
    f.token();
    f.i32(kind);
    // Only this kind has further content; for another kind the closing token follows at once.
    if (kind == ATTACK) {
        f.unused(Fields::STR);  // attacker
        f.unused(Fields::STR);  // target
        f.unused(Fields::STR);  // sector
        f.unused(Fields::F32);
        f.unused(Fields::F32);
    }
    f.token();
}
