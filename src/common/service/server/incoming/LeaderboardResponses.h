/*
 * Defines the leaderboard protocol's messages, which share one alias that fixes the protocol and
 * leaves only the header to each type.
 */
#pragma once
#include <string>
#include <vector>

#include "enum/server/ProtocolEnum.h"
#include "enum/server/ResponseEnum.h"
#include "model/player/PlayerVO.h"
#include "service/server/IResponse.h"
#include "service/server/Message.h"
#include "service/server/incoming/data/SocialRecords.h"

template <int HEADER>
using LeaderboardProtocolResponse = Message<IResponse, ProtocolEnum::LEADERBOARD_CLIENT, HEADER>;

struct LeaderboardResponse : LeaderboardProtocolResponse<ResponseEnum::LEADERBOARD> {
    // Created with the message, because fields() calls into it without a null check.
    std::shared_ptr<LeaderboardData> leaderboardData = make<LeaderboardData>();

    void fields(Fields& f) override;
};

// More details of players than sector and battle messages contain.
struct PlayerProfileResponse : LeaderboardProtocolResponse<ResponseEnum::PLAYER_PROFILE> {
    std::vector<std::shared_ptr<PlayerVO>> players;

    void fields(Fields& f) override;
};

// A change to the warfronts: records of battles and, apart from them, the ids of battles to
// remove.
struct WarfrontUpdateResponse : LeaderboardProtocolResponse<ResponseEnum::WARFRONT_UPDATE> {
    std::vector<std::shared_ptr<WarfrontData>> warfronts;
    std::vector<std::string> removed;  // battle ids

    void fields(Fields& f) override;
};
