#pragma once
#include <deque>
#include <string>
#include <vector>

#include "enum/server/ChatChannelEnum.h"

struct ChatChannelVO {
    ChatChannelEnum channelID;
    const char* displayName;  // a text key; empty for channels without a label
    unsigned channelColor;
    bool playerSendable;
};

// A message of the chat.
struct ChatVO {
    std::string userID;  // "none" for messages of the client itself
    std::string userName;
    std::string userFaction;
    const ChatChannelVO* channel;
    std::string message;           // markup; players' text is escaped
    std::string localizedMessage;  // the complete line with its markup, as last shown
};

// A tab of the chat window, with its text ready for display.
struct ChatPanelVO {
    static constexpr std::size_t MOST_LINES = 50;

    unsigned id = 0;
    std::string name;                            // a text key, or the label itself
    std::vector<const ChatChannelVO*> channels;  // the player writes to the first one
    std::deque<ChatVO> lines;
    std::string logs;

    bool listeningToChannel(ChatChannelEnum channelID) const;
    const ChatChannelVO* defaultSendChannel() const { return channels.front(); }
    void addChatLog(ChatVO line);
};
