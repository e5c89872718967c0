#pragma once
#include "service/server/IServerData.h"

// A store offer made to the player for a time.
struct OfferVO : IServerData {
    std::string offerPrototype;
    double offerDuration = 0;  // hours
    double endTimestamp = 0;   // milliseconds since 1970

    double timeRemainingMS() const;
    void fields(Fields& f) override;
};
