#pragma once
#include "event/PaywallEvent.h"
#include "event/ServerEvent.h"

class Context;

// Sells palladium in the client's own window, on platforms that offer payment functions for this.
struct PaywallCommand {
    Context& context;
    void execute(PaywallEvent& event);
};

// Opens the host page's store, which sells palladium.
struct PaymentCommand {
    Context& context;
    void execute(ServerEvent& event);
};
