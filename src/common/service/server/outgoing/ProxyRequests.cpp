/*
 * Passes the members of the proxy requests to Fields. The two reports go through report(), which
 * shortens their text first.
 */
#include "service/server/outgoing/ProxyRequests.h"

#include "Application.h"
#include "base/Fields.h"
#include "base/Letters.h"

namespace {

// Cuts off what doesn't fit into a frame, whose length has 16 bits.
void report(Fields& f, std::string& text) {
    // A 16-bit length reaches 65535, so this leaves 15 bytes for whatever else counts towards it.
    constexpr std::size_t LONGEST = 65520;
    // Changes the request's own string through the reference, not a copy.
    text = shortened(std::move(text), LONGEST);
    f.str(text);
}

}  // namespace

void TimeSyncRequest::fields(Fields& f) {
    f.i32(time);
}

void ProxyConnectToBattleRequest::fields(Fields& f) {
    f.str(key);
}

void ProxyConnectToSectorRequest::fields(Fields& f) {
    f.str(key);
}

void ClientLoginRequest::fields(Fields& f) {
    f.str(name);
    f.str(challengeToken);
    f.i32(clientVersion);
}

void ProxyReportCrashRequest::fields(Fields& f) {
    report(f, dataStr);
}

void ProxyReportLoginDataRequest::fields(Fields& f) {
    report(f, dataStr);
}

// Reads the network from application, which therefore has to exist before this message is
// constructed.
ProxyTutorialStepCompletedMessage::ProxyTutorialStepCompletedMessage() : network(application->NETWORK) {}

void ProxyTutorialStepCompletedMessage::fields(Fields& f) {
    f.i32(stepId);
    f.str(pelgoNaid);
    f.i32(network);
}
