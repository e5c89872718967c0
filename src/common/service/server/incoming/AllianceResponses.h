/*
 * Declares the messages about alliances that the server sends. Each type gets its ids from its
 * base class, is created through MessageTable.cpp and is then filled by fields(), so members show
 * their defaults until then.
 */
#pragma once
#include <string>
#include <vector>

#include "enum/server/AllianceResponseEnum.h"
#include "enum/server/ProtocolEnum.h"
#include "enum/server/ResponseEnum.h"
#include "service/server/IResponse.h"
#include "service/server/Message.h"
#include "service/server/incoming/data/SocialRecords.h"

// Fixes interface and protocol, so that each message below names only its id.
template <int HEADER>
using AllianceResponse = Message<IResponse, ProtocolEnum::ALLIANCE_CLIENT, HEADER>;

struct AllianceBaselineResponse : AllianceResponse<ResponseEnum::ALLIANCE_BASELINE> {
    // Created with the message, because fields() writes through this pointer without checking it
    // for null.
    std::shared_ptr<AllianceData> alliance = make<AllianceData>();

    // The signed-in player's own membership.
    std::string playerAlliance;
    // Counts as no membership until a baseline has been decoded.
    AllianceRankEnum playerRank = AllianceRankEnum::UNAFFILIATED;
    bool isAllianceOpen = false;
    bool allowAllianceInvites = false;

    void fields(Fields& f) override;
};

struct AllianceRosterResponse : AllianceResponse<ResponseEnum::ALLIANCE_ROSTER> {
    std::string allianceKey;
    std::vector<std::shared_ptr<AllianceMemberData>> members;

    void fields(Fields& f) override;
};

struct AllianceGenericResponse : AllianceResponse<ResponseEnum::GENERIC_ALLIANCE_RESPONSE> {
    // The braces set it to zero; without them it would be indeterminate before decoding.
    AllianceResponseEnum responseEnum{};
    std::string allianceKey;

    void fields(Fields& f) override;
};

struct PublicAlliancesResponse : AllianceResponse<ResponseEnum::PUBLIC_ALLIANCES_RESPONSE> {
    std::vector<std::shared_ptr<AllianceData>> alliances;

    void fields(Fields& f) override;
};

struct AllianceInviteResponse : AllianceResponse<ResponseEnum::ALLIANCE_INVITE> {
    // Must exist before fields() runs, as in AllianceBaselineResponse.
    std::shared_ptr<AllianceData> alliance = make<AllianceData>();
    std::string inviterKey;
    std::string inviterName;

    void fields(Fields& f) override;
};
