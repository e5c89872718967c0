/*
 * Declares the request that creates a character, on the protocol fixed by the alias. Nothing here
 * checks the prototypes or the name.
 */
#pragma once
#include <string>

#include "enum/server/ProtocolEnum.h"
#include "enum/server/RequestEnum.h"
#include "service/server/IRequest.h"
#include "service/server/Message.h"

template <int HEADER>
using UniverseRequest = Message<IRequest, ProtocolEnum::UNIVERSE_CLIENT, HEADER>;

struct UniverseCreateCharacterRequest : UniverseRequest<RequestEnum::UNIVERSE_CHARACTER_CREATION_REQUEST> {
    std::string factionPrototype;
    std::string racePrototype;
    std::string name;

    void fields(Fields& f) override;
};
