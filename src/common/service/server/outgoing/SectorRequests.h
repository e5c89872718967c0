/*
 * Declares the requests of the sector protocol, which the alias fixes. Two of them carry just a
 * pair of ints and have the same layout, so only the header tells them apart.
 */
#pragma once
#include <string>

#include "enum/server/OrderEnum.h"
#include "enum/server/ProtocolEnum.h"
#include "enum/server/RequestEnum.h"
#include "service/server/IRequest.h"
#include "service/server/Message.h"

template <int HEADER>
using SectorRequest = Message<IRequest, ProtocolEnum::SECTOR_CLIENT, HEADER>;

struct SectorSetViewLocationRequest : SectorRequest<RequestEnum::SECTOR_SET_VIEW_LOCATION> {
    int x = 0;
    int y = 0;

    void fields(Fields& f) override;
};

// Fields that the order doesn't need stay empty.
struct SectorOrderRequest : SectorRequest<RequestEnum::SECTOR_ISSUE_ORDER> {
    // fields() sends every member whatever the order type, so an unneeded one goes out as 0 or an
    // empty string.
    std::string entityId;
    OrderEnum orderType = OrderEnum::UNKNOWN;
    int targetLocationX = 0;
    int targetLocationY = 0;
    std::string targetId;
    std::string destinationSector;

    void fields(Fields& f) override;
};

struct SectorRequestBaselineRequest : SectorRequest<RequestEnum::SECTOR_REQUEST_BASELINE> {
    int viewX = 0;
    int viewY = 0;

    void fields(Fields& f) override;
};
