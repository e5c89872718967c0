#pragma once
#include <deque>
#include <string>
#include <vector>

struct ChatChannelVO {
    int channelID;            // ChatChannelEnum
    const char* displayName;  // a text key; empty for channels that speak for themselves
    unsigned channelColor;
    bool playerSendable;
};

// A line of the chat.
struct ChatVO {
    std::string userID;  // "none" for what the client says itself
    std::string userName;
    std::string userFaction;
    const ChatChannelVO* channel;
    std::string message;           // markup: what players wrote in it is escaped
    std::string localizedMessage;  // the whole line, as it was last shown
};

// A tab of the chat window. Its text stays ready to be shown.
struct ChatPanelVO {
    static constexpr std::size_t MOST_LINES = 50;

    unsigned id = 0;
    std::string name;                            // a text key, or the label itself
    std::vector<const ChatChannelVO*> channels;  // the player writes to the first
    std::deque<ChatVO> lines;
    std::string logs;

    bool listeningToChannel(int channelID) const;
    const ChatChannelVO* defaultSendChannel() const { return channels.front(); }
    void addChatLog(ChatVO line);
};
