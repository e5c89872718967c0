/*
 * Gives the members of the sector requests to Fields in message order.
 */
#include "service/server/outgoing/SectorRequests.h"

#include "base/Fields.h"

void SectorSetViewLocationRequest::fields(Fields& f) {
    f.i32(x);
    f.i32(y);
}

void SectorOrderRequest::fields(Fields& f) {
    f.str(entityId);
    f.i32(orderType);
    // The members are ints, but the message has f64 here; i32 would change the layout.
    f.f64(targetLocationX);
    f.f64(targetLocationY);
    f.str(targetId);
    f.str(destinationSector);
}

void SectorRequestBaselineRequest::fields(Fields& f) {
    f.i32(viewX);
    f.i32(viewY);
}
