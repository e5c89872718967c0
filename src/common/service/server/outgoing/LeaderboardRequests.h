#pragma once
#include <string>

#include "enum/server/ProtocolEnum.h"
#include "enum/server/RequestEnum.h"
#include "service/server/IRequest.h"
#include "service/server/Message.h"

template <int HEADER>
using LeaderboardProtocolRequest = Message<IRequest, ProtocolEnum::LEADERBOARD_CLIENT, HEADER>;

struct LeaderboardRequest : LeaderboardProtocolRequest<RequestEnum::LEADERBOARD_REQUEST_LEADERBOARD> {
    int type = 0;   // LeaderboardEnum
    int scope = 0;  // LeaderboardEnum

    void fields(Fields& f) override;
};

struct LeaderboardRequestPlayerProfileRequest
    : LeaderboardProtocolRequest<RequestEnum::LEADERBOARD_REQUEST_PLAYER_PROFILE> {
    std::string playerKey;
    std::string nameSearch;

    void fields(Fields& f) override;
};
