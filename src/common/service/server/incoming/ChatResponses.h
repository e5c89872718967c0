/*
 * Holds the decoded content of the chat protocol's messages: each type binds its header number
 * through one alias, and its fields() fills the members from a Fields object or discards what the
 * client doesn't need.
 */
#pragma once
#include <string>
#include <vector>

#include "enum/server/AllianceRankEnum.h"
#include "enum/server/ChatChannelEnum.h"
#include "enum/server/ChatResponseCodeEnum.h"
#include "enum/server/ProtocolEnum.h"
#include "enum/server/ResponseEnum.h"
#include "service/server/IResponse.h"
#include "service/server/Message.h"

template <int HEADER>
using ChatProtocolResponse = Message<IResponse, ProtocolEnum::CHAT_CLIENT, HEADER>;

// Unlike other messages, this one contains no sequence numbers (Fields::token()).
struct ChatBaselineResponse : ChatProtocolResponse<ResponseEnum::CHAT_BASELINE> {
    std::vector<std::string> ignoredPlayers;
    AllianceRankEnum allianceRank = AllianceRankEnum::UNAFFILIATED;  // the signed-in player's

    void fields(Fields& f) override;
};

// One chat line. The enums start as UNKNOWN, so a message that hasn't been decoded can't pass for
// one with a real channel or code.
struct ChatResponse : ChatProtocolResponse<ResponseEnum::CHAT_RESPONSE> {
    ChatResponseCodeEnum responseCode = ChatResponseCodeEnum::UNKNOWN;
    ChatChannelEnum channel = ChatChannelEnum::UNKNOWN;
    std::string senderKey;
    std::string senderName;
    std::string senderFaction;
    std::string message;

    void fields(Fields& f) override;
};

// Reports an attack between players. The client ignores this message.
struct ChatEventResponse : ChatProtocolResponse<ResponseEnum::CHAT_EVENT> {
    void fields(Fields& f) override;
};
