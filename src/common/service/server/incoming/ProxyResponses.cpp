/*
 * Consumes the proxy's messages without keeping anything from them.
 */
#include "service/server/incoming/ProxyResponses.h"

#include "base/Fields.h"

namespace {

// Shared by the three disconnect messages, whose layout is the same: one flag between two sequence
// numbers.
void notice(Fields& f) {
    f.token();
    f.unused(Fields::FLAG);
    f.token();
}

}  // namespace

void TimeSyncResponse::fields(Fields& f) {
    f.token();
    f.unused(Fields::I32);
    f.unused(Fields::I64);
    f.token();
}

void ProxyBattleDisconnectedResponse::fields(Fields& f) {
    notice(f);
}

void ProxySectorDisconnectedResponse::fields(Fields& f) {
    notice(f);
}

void ProxyStarbaseDisconnectedResponse::fields(Fields& f) {
    notice(f);
}
