/*
 * Declares the requests for a leaderboard and for a player's profile, which share the protocol
 * fixed by the alias and differ in header and fields.
 */
#pragma once
#include <string>

#include "enum/LeaderboardEnum.h"
#include "enum/server/ProtocolEnum.h"
#include "enum/server/RequestEnum.h"
#include "service/server/IRequest.h"
#include "service/server/Message.h"

template <int HEADER>
using LeaderboardProtocolRequest = Message<IRequest, ProtocolEnum::LEADERBOARD_CLIENT, HEADER>;

struct LeaderboardRequest : LeaderboardProtocolRequest<RequestEnum::LEADERBOARD_REQUEST_LEADERBOARD> {
    /* The braces start both enums at value 0 instead of leaving them undefined. */
    LeaderboardEnum::Type type{};
    LeaderboardEnum::Scope scope{};

    void fields(Fields& f) override;
};

struct LeaderboardRequestPlayerProfileRequest
    : LeaderboardProtocolRequest<RequestEnum::LEADERBOARD_REQUEST_PLAYER_PROFILE> {
    std::string playerKey;
    std::string nameSearch;

    void fields(Fields& f) override;
};
