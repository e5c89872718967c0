#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// For the chat and the list of blocked players.
class IChatPresenter : public ICastovarPresenter {
public:
    using Channels = std::map<ChatChannelEnum, const ChatChannelVO*>;

    // The text's markup must be escaped already. A text that begins with a slash is a command.
    virtual void sendChatMessage(const std::string& text) = 0;
    virtual bool chatHasFocus() const = 0;
    virtual void setChatHasFocus(bool focus) = 0;  // while true, the world gets no keys

    virtual const std::vector<ChatPanelVO>& chatPanels() const = 0;
    virtual const std::string& getPanelLogs(unsigned panel) const = 0;  // with markup
    virtual void addChatListener(const Listener<unsigned, const std::string&, bool>& listener) = 0;

    virtual const Channels& getActiveChannels() const = 0;
    virtual void addOnActiveChannelUpdatedListener(const Listener<const Channels&>& listener) = 0;
    virtual const ChatChannelVO* defaultChannel() const = 0;
    // default channel of the player's last session; UNKNOWN for none
    virtual ChatChannelEnum lastChannel() const = 0;
    virtual void setDefaultChannel(const ChatChannelVO* channel) = 0;

    virtual bool isBlocked(const std::string& playerKey) const = 0;
    virtual void blockOrUnblockPlayer(const std::string& playerKey) = 0;
    virtual const std::vector<std::string>& blockedUsers() const = 0;
    virtual bool isMuted(const std::string& playerKey) const = 0;
    // hides the player's lines; a second call shows new ones again
    virtual void mutePlayer(const std::string& playerKey) = 0;

    virtual std::shared_ptr<PlayerVO> getPlayer(const std::string& key) const = 0;
    virtual void requestPlayer(const std::string& key, const std::string& nameSearch = "") = 0;
    virtual void addOnPlayerVOAddedListener(const Listener<PlayerVO&>& listener) = 0;
    virtual void gotoCoords(int x, int y, const std::string& sector) = 0;

    virtual const std::vector<std::shared_ptr<MotDVO>>& motdMessages() const = 0;
    virtual void addMotDUpdatedListener(const Listener<const std::vector<std::shared_ptr<MotDVO>>&>& listener) = 0;
};
