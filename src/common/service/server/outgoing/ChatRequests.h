/*
 * Declares the chat requests. The alias fixes protocol and base class, so a struct adds only its
 * header constant, its data and a fields() that passes the data on.
 */
#pragma once
#include <string>

#include "enum/server/ChatChannelEnum.h"
#include "enum/server/ProtocolEnum.h"
#include "enum/server/RequestEnum.h"
#include "service/server/IRequest.h"
#include "service/server/Message.h"

template <int HEADER>
using ChatRequest = Message<IRequest, ProtocolEnum::CHAT_CLIENT, HEADER>;

struct ChatSendChatRequest : ChatRequest<RequestEnum::CHAT_SEND_CHAT> {
    ChatChannelEnum channel = ChatChannelEnum::UNKNOWN;
    std::string playerKey;
    std::string message;
    // fields() sends the message uncut, so a sender that wants nothing lost has to check the
    // length first. In UTF-8, 1000 two-byte letters already reach the limit.
    static constexpr std::size_t LONGEST = 2000;  // longest message in bytes: the server cuts off the rest

    void fields(Fields& f) override;
};

// Blocks a player, or unblocks a blocked one.
struct ChatIgnoreChatRequest : ChatRequest<RequestEnum::CHAT_IGNORE_CHAT> {
    std::string playerKey;

    void fields(Fields& f) override;
};

struct ChatReportChatRequest : ChatRequest<RequestEnum::CHAT_REPORT_CHAT> {
    std::string playerKey;

    void fields(Fields& f) override;
};

struct ChatChangeRoomRequest : ChatRequest<RequestEnum::CHAT_CHANGE_ROOM> {
    ChatChannelEnum channel = ChatChannelEnum::UNKNOWN;
    std::string roomKey;

    void fields(Fields& f) override;
};
