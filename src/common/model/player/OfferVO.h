#pragma once
#include "service/server/IServerData.h"

// An offer in the store that is valid for a limited time.
struct OfferVO : IServerData {
    std::string offerPrototype;
    double offerDuration = 0;  // hours
    double endTimestamp = 0;   // milliseconds since 1970

    double timeRemainingMS() const;
    void fields(Fields& f) override;
};
