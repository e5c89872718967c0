#pragma once
#include <map>
#include <set>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/chat/ChatVO.h"

// The chat's channels, their messages, and the players who are muted or blocked.
class ChatModel : public Model {
public:
    using Channels = std::map<ChatChannelEnum, const ChatChannelVO*>;

    ChatModel();

    static const ChatChannelVO* getChannelFromId(ChatChannelEnum id);  // null for an unknown id
    // `name` is in lower case, English or translated. Returns UNKNOWN if no channel has this name.
    static ChatChannelEnum getChannelIdFromName(std::string_view name);
    static unsigned getChannelColorFromId(ChatChannelEnum id);
    // Only affects records that are created afterwards.
    static void updateChannelColor(ChatChannelEnum id, unsigned color);
    void addChannel(ChatChannelEnum id, bool active = false);  // replaces an existing record

    // The channels that the player has joined.
    const Channels& activeChannels() const { return _activeChannels; }
    void activateChannel(ChatChannelEnum id);
    void deactivateChannel(ChatChannelEnum id);
    Signal<const Channels&> activeChannelUpdated;

    // The channel to which the player writes; null for none. Only a joined and writable channel can be set.
    const ChatChannelVO* defaultChannel() const { return _defaultChannel; }
    void setDefaultChannel(const ChatChannelVO* channel);
    Signal<const ChatChannelVO&> onDefaultChannelUpdated;
    ChatChannelEnum lastChannel = ChatChannelEnum::UNKNOWN;  // the one of the player's last session; UNKNOWN for none
    void overrideDefaultChannelByChannelID(ChatChannelEnum id);
    Signal<unsigned> onDefaultChannelOverriden;  // index among the active channels

    const std::vector<ChatPanelVO>& chatPanels() const { return _chatPanels; }
    void addPanel(const std::string& name, unsigned id, const std::vector<ChatChannelEnum>& channels);
    void removePanel(unsigned id);
    void addChannelToPanel(unsigned panel, ChatChannelEnum channel);
    void removeChannelToPanel(unsigned panel, ChatChannelEnum channel);
    const std::string& getPanelLogs(unsigned id) const;  // with markup
    // `room` is the channel whose tabs show the line; null for the line's own channel
    void addChatLog(const ChatVO& line, const ChatChannelVO* room = nullptr);
    void rewriteChatLogs(unsigned id);                      // formats all lines again, without those of muted players
    Signal<unsigned, const std::string&, bool> chatSignal;  // the panel, its text, and whether a line was added

    // Messages of muted players are hidden by this client, those of blocked players aren't sent by the server.
    void mutePlayer(const std::string& id);  // unmutes a muted player
    bool isMuted(const std::string& id) const { return _muted.contains(id); }
    void addOrRemoveBlocked(const std::string& id);
    bool isBlocked(const std::string& id) const;
    const std::vector<std::string>& blockedList() const { return _blocked; }
    void setBlockedList(std::vector<std::string> ids) { _blocked = std::move(ids); }

private:
    ChatPanelVO* panelOf(unsigned id);
    void convertVOToText(ChatVO& line) const;

    Channels _activeChannels;
    const ChatChannelVO* _defaultChannel = nullptr;
    std::vector<ChatPanelVO> _chatPanels;
    std::set<std::string> _muted;
    std::vector<std::string> _blocked;
};
