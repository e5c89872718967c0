/*
 * Gives chat views a single object to talk to: text and blocking go to the chat controller, while
 * panels, logs and channels come from the chat model. Profiles, coordinates and messages of the
 * day are passed to other models and controllers. Apart from the checks in sendChatMessage(), the
 * methods just forward calls, and the presenter holds no chat state of its own.
 */
#pragma once
#include "controller/ChatController.h"
#include "controller/SocialController.h"
#include "controller/TravelController.h"
#include "model/chat/ChatModel.h"
#include "model/motd/MotDModel.h"
#include "model/player/PlayerModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IChatPresenter.h"

class ChatPresenter : public CastovarPresenter<IChatPresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_chatController, _chatModel, _motdModel, _playerModel, _socialController, _travelController);
    }

    void sendChatMessage(const std::string& text) override;
    /* The flag lives in the controller, so presenters that share the controller see the same
       value. */
    bool chatHasFocus() const override { return _chatController->chatHasFocus; }
    void setChatHasFocus(bool focus) override { _chatController->chatHasFocus = focus; }

    const std::vector<ChatPanelVO>& chatPanels() const override { return _chatModel->chatPanels(); }
    /* The number isn't checked against chatPanels() here. */
    const std::string& getPanelLogs(unsigned panel) const override { return _chatModel->getPanelLogs(panel); }
    void addChatListener(const Listener<unsigned, const std::string&, bool>& listener) override {
        _chatModel->chatSignal.add(listener);
    }

    const Channels& getActiveChannels() const override { return _chatModel->activeChannels(); }
    void addOnActiveChannelUpdatedListener(const Listener<const Channels&>& listener) override {
        _chatModel->activeChannelUpdated.add(listener);
    }
    /* A pointer, unlike the active channels, so test it for null before use. */
    const ChatChannelVO* defaultChannel() const override { return _chatModel->defaultChannel(); }
    ChatChannelEnum lastChannel() const override { return _chatModel->lastChannel; }
    void setDefaultChannel(const ChatChannelVO* channel) override { _chatModel->setDefaultChannel(channel); }

    bool isBlocked(const std::string& playerKey) const override { return _chatModel->isBlocked(playerKey); }
    /* One call serves both directions; read isBlocked() first to know which one to offer. */
    void blockOrUnblockPlayer(const std::string& playerKey) override { _chatController->sendUnblockOrBlock(playerKey); }
    const std::vector<std::string>& blockedUsers() const override { return _chatModel->blockedList(); }
    bool isMuted(const std::string& playerKey) const override { return _chatModel->isMuted(playerKey); }
    /* Muting goes straight to the model, whereas blocking goes through the controller. */
    void mutePlayer(const std::string& playerKey) override { _chatModel->mutePlayer(playerKey); }

    /* Looks in the player model alone. For a player who isn't there, call requestPlayer() and wait
       for the listener added with addOnPlayerVOAddedListener(). */
    std::shared_ptr<PlayerVO> getPlayer(const std::string& key) const override { return _playerModel->getPlayer(key); }
    void requestPlayer(const std::string& key, const std::string& nameSearch) override {
        _socialController->leaderboardRequestPlayerProfile(key, nameSearch);
    }
    void addOnPlayerVOAddedListener(const Listener<PlayerVO&>& listener) override {
        _playerModel->onPlayerAdded.add(listener);
    }
    void gotoCoords(int x, int y, const std::string& sector) override { _travelController->gotoCoords(x, y, sector); }

    const std::vector<std::shared_ptr<MotDVO>>& motdMessages() const override { return _motdModel->motd(); }
    void addMotDUpdatedListener(const Listener<const std::vector<std::shared_ptr<MotDVO>>&>& listener) override {
        _motdModel->newMessage.add(listener);
    }

private:
    /* Null until inject() has run, so no other method may be called before it. The presenter
       doesn't own these objects. */
    ChatController* _chatController = nullptr;
    ChatModel* _chatModel = nullptr;
    MotDModel* _motdModel = nullptr;
    PlayerModel* _playerModel = nullptr;
    SocialController* _socialController = nullptr;
    TravelController* _travelController = nullptr;
};
