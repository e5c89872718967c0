/*
 * Defines two messages of the universe protocol, which tell the client where the player can go or
 * that a character is needed first.
 */
#pragma once
#include <vector>

#include "enum/server/ProtocolEnum.h"
#include "enum/server/ResponseEnum.h"
#include "service/server/IResponse.h"
#include "service/server/Message.h"
#include "service/server/incoming/data/SectorRecords.h"

template <int HEADER>
using UniverseResponse = Message<IResponse, ProtocolEnum::UNIVERSE_CLIENT, HEADER>;

// The player has no character yet.
struct UniverseNeedCharacterCreateResponse : UniverseResponse<ResponseEnum::UNIVERSE_NEED_CHARACTER_CREATE> {
    // Consumes two sequence numbers and stores nothing; the arrival of the message is the whole
    // information.
    void fields(Fields& f) override;
};

// The sectors to which the player may travel.
struct UniverseSectorListResponse : UniverseResponse<ResponseEnum::UNIVERSE_SECTOR_LIST> {
    std::vector<std::shared_ptr<SectorData>> sectors;
    std::vector<std::shared_ptr<SectorData>> privateSectors;

    void fields(Fields& f) override;
};
