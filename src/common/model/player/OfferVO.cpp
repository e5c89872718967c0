/*
 * Reads an offer from a message, and counts its remaining time from the clock, never below 0.
 */
#include "model/player/OfferVO.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Fields.h"

double OfferVO::timeRemainingMS() const {
    return std::max(0.0, endTimestamp - Clock::epoch());
}

void OfferVO::fields(Fields& f) {
    f.str(offerPrototype);
    f.i64(offerDuration);
    f.i64(endTimestamp);
}
