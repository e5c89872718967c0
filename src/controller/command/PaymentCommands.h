#pragma once
#include "event/PaywallEvent.h"
#include "event/ServerEvent.h"

class Context;

// Palladium is sold in a window of the client's own, where the play platform has payment calls for it.
struct PaywallCommand {
    Context& context;
    void execute(PaywallEvent& event);
};

// The platform sells it in a store of its own.
struct PaymentCommand {
    Context& context;
    void execute(ServerEvent& event);
};
