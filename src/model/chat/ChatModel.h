#pragma once
#include <map>
#include <set>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/chat/ChatVO.h"

// The chat: its channels, what was said on them, and whom the player doesn't want to hear.
class ChatModel : public Model {
public:
    using Channels = std::map<int, const ChatChannelVO*>;

    ChatModel();

    static const ChatChannelVO* getChannelFromId(int id);    // ChatChannelEnum; none for an unknown one
    static int getChannelIdFromName(std::string_view name);  // as players type it, in their language too; else -1
    static unsigned getChannelColorFromId(int id);
    static void updateChannelColor(int id, unsigned color);  // for records that are made from now on
    void addChannel(int id, bool active = false);            // a new record, in place of an earlier one

    // Those that the player is in.
    const Channels& activeChannels() const { return _activeChannels; }
    void activateChannel(int id);
    void deactivateChannel(int id);
    Signal<const Channels&> activeChannelUpdated;

    // Where the player's words go, if he is on any. Only a channel that he is in and may write to is taken.
    const ChatChannelVO* defaultChannel() const { return _defaultChannel; }
    void setDefaultChannel(const ChatChannelVO* channel);
    Signal<const ChatChannelVO&> onDefaultChannelUpdated;
    void overrideDefaultChannelByChannelID(int id);
    Signal<unsigned> onDefaultChannelOverriden;  // which of the active channels it is

    const std::vector<ChatPanelVO>& chatPanels() const { return _chatPanels; }
    void addPanel(const std::string& name, unsigned id, const std::vector<int>& channels);
    void removePanel(unsigned id);
    void addChannelToPanel(unsigned panel, int channel);
    void removeChannelToPanel(unsigned panel, int channel);
    const std::string& getPanelLogs(unsigned id) const;                        // markup
    void addChatLog(const ChatVO& line, const ChatChannelVO* room = nullptr);  // by default its own channel
    void rewriteChatLogs(unsigned id);                      // without those who have been muted since
    Signal<unsigned, const std::string&, bool> chatSignal;  // the panel, its text, and whether a line was added

    // Muted players are not shown by this client; the server keeps blocked ones away.
    void mutePlayer(const std::string& id);  // or lets him speak again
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
