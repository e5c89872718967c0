#pragma once
#include "base/Event.h"
#include "model/prototype/Resources.h"

// Events of the page that sells palladium.
class PaywallEvent : public Event {
public:
    static constexpr const char* GET_PAYWALL = "PayWallGet";
    static constexpr const char* OPEN_PAYWALL = "PayWallOpen";
    static constexpr const char* BUY_ITEM = "PayWallBuyItem";
    static constexpr const char* UNAVAILABLE = "PayWallUnavailable";  // this platform sells no palladium
    static constexpr const char* UNREACHABLE = "PayWallUnreachable";  // the shop's server doesn't answer

    using Event::Event;

    std::string paywallData;  // the offers, as JSON
    Resources missing;        // what the palladium was to buy, if it was resources

    // The payment that is to be verified.
    std::string externalTrkid;
    std::string payoutId;
    std::string responseData;
    std::string responseSignature;
};
