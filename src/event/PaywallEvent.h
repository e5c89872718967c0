#pragma once
#include "base/Event.h"

// The page on which premium currency is bought.
class PaywallEvent : public Event {
public:
    static constexpr const char* GET_PAYWALL = "PayWallGet";
    static constexpr const char* OPEN_PAYWALL = "PayWallOpen";
    static constexpr const char* BUY_ITEM = "PayWallBuyItem";
    static constexpr const char* UNAVAILABLE = "PayWallUnavailable";  // this platform sells none
    static constexpr const char* UNREACHABLE = "PayWallUnreachable";  // the shop does not answer

    using Event::Event;

    std::string paywallData;  // the offers, as JSON

    // A completed payment to verify.
    std::string externalTrkid;
    std::string payoutId;
    std::string responseData;
    std::string responseSignature;
};
