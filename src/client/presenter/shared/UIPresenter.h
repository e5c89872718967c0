/*
 * Serves the game's general interface: sound, travel, bookmarks, mail, battle logs, messages,
 * buffs and events. Requests go to controllers, while the data shown is read from models, often by
 * reference. Methods that ask the server for something return no answer; views register a listener
 * on a model's signal and read the result there. The presenter itself keeps only the current game
 * state, besides the pointers that inject fills.
 */
#pragma once
#include "controller/BattleLogController.h"
#include "controller/ChatController.h"
#include "controller/PlayerController.h"
#include "controller/SettingsController.h"
#include "controller/SocialController.h"
#include "controller/TravelController.h"
#include "controller/fte/FTEController.h"
#include "controller/sound/SoundController.h"
#include "controller/transaction/TransactionController.h"
#include "event/BattleEvent.h"
#include "event/StateEvent.h"
#include "event/signal/InteractSignal.h"
#include "model/battle/BattleModel.h"
#include "model/battlelog/BattleLogModel.h"
#include "model/event/EventModel.h"
#include "model/mail/MailModel.h"
#include "model/motd/MotDDailyRewardModel.h"
#include "model/motd/MotDModel.h"
#include "model/player/PlayerModel.h"
#include "model/sector/SceneModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BuffVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/warfront/WarfrontModel.h"
#include "platform/Stage.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IUIPresenter.h"

class UIPresenter : public CastovarPresenter<IUIPresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        /* Fills every pointer declared in this class. The sound and FTE controllers used below
           aren't declared here, so they come with the base class. */
        context.fill(_battleLogController, _battleLogModel, _battleModel, _chatController, _eventModel, _interactSignal,
                     _mailModel, _motdDailyModel, _motdModel, _playerController, _playerModel, _sceneModel,
                     _sectorModel, _settingsController, _socialController, _starbaseModel, _transactionController,
                     _travelController, _warfrontModel);
    }
    void onStateChange(StateEvent& event) override {
        /* Stored before the base class handles the event, so that whatever it sets off already
           sees the new state. */
        _currentGameState = event.type;
        CastovarPresenter::onStateChange(event);
    }

    void changeResolution() override {
        /* The scene changes before the signal goes out, so listeners find it at its new size. The
           scroll has no distance and serves only to set off what follows a scroll. */
        _sceneModel->changeResolution();
        _interactSignal->resolutionChange();
        _interactSignal->scroll(0, 0);
    }
    /* Gives the type of the last state event, or an empty string if none has come yet. */
    const std::string& currentGameState() const override { return _currentGameState; }
    bool fights() const override;

    /* Changes to sound go through the settings controller, but the questions below are put to the
       sound controller. A new value is therefore seen here once it has reached the latter. */
    void toggleSFXMute() override { _settingsController->toggleSFXMute(); }
    void toggleMusicMute() override { _settingsController->toggleMusicMute(); }
    void setSFXVolume(double volume) override { _settingsController->setSFXVolume(volume); }
    void setMusicVolume(double volume) override { _settingsController->setMusicVolume(volume); }
    void toggleFullScreen() override { _settingsController->toggleFullScreen(); }
    bool isSFXMuted() const override { return _soundController->areSFXMuted(); }
    bool isMusicMuted() const override { return _soundController->isMusicMuted(); }
    double sfxVolume() const override { return _soundController->sfxVolume(); }
    double musicVolume() const override { return _soundController->musicVolume(); }
    /* Asks the stage itself, so the answer doesn't depend on toggleFullScreen having been used. */
    bool isFullScreen() const override { return stage().fullScreen(); }

    void fteNextStep() override { _fteController->nextStep(); }
    void fteSkip() override { _fteController->skipFTE(); }

    void gotoCoords(int x, int y, const std::string& sector) override { _travelController->gotoCoords(x, y, sector); }
    void linkCoords(int x, int y) override {
        /* If refusesGuest says yes, the coordinates don't reach the chat. */
        if (!refusesGuest("Chat")) _chatController->linkCoords(x, y);
    }
    void addBookmark(int x, int y) override;

    /* This and the next three return a reference into the sector model, so a caller can store a
       new default as well as read the old one. The value outlives the menu because it is kept
       there. */
    int& vurContextMenuDefaultIndex() override { return _sectorModel->vurContextMenuDefaultIndex; }
    int& rozContextMenuDefaultIndex() override { return _sectorModel->rozContextMenuDefaultIndex; }
    int& sovContextMenuDefaultIndex() override { return _sectorModel->sovContextMenuDefaultIndex; }
    int& csContextMenuDefaultIndex() override { return _sectorModel->csContextMenuDefaultIndex; }

    /* The list belongs to the mail model; a view that must keep it unchanged needs a copy. */
    const MailModel::Mails& mail() const override { return _mailModel->mail(); }
    void sendMailMessage(const std::string& recipient, const std::string& subject, const std::string& body) override {
        _socialController->mailSendMessage(recipient, subject, body);
    }
    void sendAllianceMailMessage(const std::string& subject, const std::string& body) override {
        _socialController->mailSendAllianceMessage(subject, body);
    }
    void sendGetMailboxMessage() override { _socialController->mailGetMailbox(); }
    /* Returns no details; a view that wants them listens with addOnMailDetailUpdatedListener. */
    void getMailDetails(const std::string& mailKey) override { _socialController->mailGetMailDetail(mailKey); }
    /* Tells only the mail model; this method makes no request through the social controller. */
    void mailRead(const std::string& mailKey) override { _mailModel->mailRead(mailKey); }
    void deleteMail(const std::vector<std::string>& mailKeys) override {
        /* Without this check an empty selection would still cause a request. */
        if (mailKeys.empty()) return;
        /* The mails leave the local model without waiting for an answer, and one request then
           covers them all: three keys mean three removals and a single request. */
        for (const std::string& key : mailKeys) _mailModel->deleteMail(key);
        _socialController->mailDelete(mailKeys);
    }
    unsigned unreadMailCount() const override { return _mailModel->unreadCount(); }
    void addMailCountUpdateListener(const Listener<unsigned, unsigned, bool>& listener) override {
        _mailModel->countUpdated.add(listener);
    }
    void addOnMailHeadersUpdatedListener(const Listener<const MailModel::Mails&>& listener) override {
        _mailModel->mailHeadersUpdated.add(listener);
    }
    /* The listener gets a reference it can write to, so changes it makes affect the object that
       other listeners see. */
    void addOnMailDetailUpdatedListener(const Listener<MailVO&>& listener) override {
        _mailModel->mailDetailUpdated.add(listener);
    }

    /* The list isn't returned; it is passed to those who registered with
       addBattleLogListUpdatedListener. */
    void getBattleLogList(const std::string& filter) override { _battleLogController->battleLogGetBattleList(filter); }
    void getBattleLogDetails(const std::string& battleKey) override {
        _battleLogController->battleLogGetBattleDetail(battleKey);
    }
    void addBattleLogListUpdatedListener(const Listener<const BattleLogModel::BattleLogs&>& listener) override {
        _battleLogModel->battleLogListUpdated.add(listener);
    }
    void addBattleLogDetailUpdatedListener(const Listener<BattleLogVO&>& listener) override {
        _battleLogModel->battleLogDetailUpdated.add(listener);
    }
    void viewBattleReplay(const std::string& battleKey) override {
        /* A replay is started by an event rather than by the battle log controller, so this class
           needs no knowledge of how the battle is set up. */
        _events->dispatch(BattleEvent(BattleEvent::BATTLE_REPLAY, battleKey));
    }

    /* Takes both a key and a name to search for, and leaves it to the social controller how the
       two are used. */
    void requestPlayer(const std::string& key, const std::string& nameSearch) override {
        _socialController->leaderboardRequestPlayerProfile(key, nameSearch);
    }
    void addOnPlayerVOAddedListener(const Listener<PlayerVO&>& listener) override {
        _playerModel->onPlayerAdded.add(listener);
    }
    void allianceSendInvite(const std::string& playerKey) override { _socialController->allianceSendInvite(playerKey); }

    /* The model is given out read-only; messages are marked as read through sendMotDMessageRead. */
    const MotDModel& motdModel() const override { return *_motdModel; }
    void addMotDUpdatedListener(const Listener<const MotDModel::Messages&>& listener) override {
        _motdModel->newMessage.add(listener);
    }
    void sendMotDMessageRead(const std::string& messageKey) override { _playerController->requestMotDRead(messageKey); }
    const MotDDailyRewardModel& motdDailyModel() const override { return *_motdDailyModel; }
    void addDailyRewardListener(const Listener<StarbaseDailyRewardResponse&>& listener) override {
        _motdDailyModel->rewardResponse.add(listener);
    }
    /* Returns nothing about the reward, so the listener for it should be added before the claim. */
    void sendDailyClaimRequest() override { _playerController->requestDailyClaim(); }

    /* No base is named in the call; the choice of base is the model's. */
    const RecordList<BuffVO>& buffs() const override { return _starbaseModel->getBuffsByBaseID(); }
    /* Only the id is passed on. A buff taken from buffs() shouldn't be used after this call, as
       the list may have let go of it. */
    void removeBuff(const BuffVO& buff) override { _starbaseModel->removeBuffByID(buff.id); }
    double bubbleTimeRemaining() const override;

    const TransactionModel::Transactions& getTransactions() const override {
        return _transactionController->transactions();
    }
    /* The caller chooses the kind of signal here, whereas the store and construction presenters
       fix it to TRANSACTION. */
    void addTransactionListener(TransactionSignal::Kind kind, const Listener<TransactionVO*>& listener) override {
        _transactionController->addListener(kind, listener);
    }

    /* Refers to the model's own pointer, which an update may replace; copy it to hold on to the
       event. */
    const EventVOPtr& currentActiveEvent() const override { return _eventModel->currentActiveEvent(); }
    const EventModel::Events& activeEvents() const override { return _eventModel->activeEvents(); }
    const EventModel::Events& upcomingEvents() const override { return _eventModel->upcomingEvents(); }
    void addEventUpdatedListener(
        const Listener<const EventVOPtr&, const EventModel::Events&, const EventModel::Events&>& listener) override {
        /* The listener receives the event pointer and two lists together, so it needn't ask for
           them again. */
        _eventModel->onEventsUpdated.add(listener);
    }
    void addWarfrontUpdateListener(
        const Listener<const WarfrontModel::Battles&, const WarfrontModel::Removed&>& listener) override {
        _warfrontModel->addUpdateListener(listener);
    }
    /* Returns a vector of its own, which later additions don't change; those are announced through
       the listener below. */
    std::vector<BattleModel::Reroll> getAvailableRerolls() override { return _battleModel->getAllAvailableRerolls(); }
    void addAvailableRerollUpdatedListener(const Listener<const BattleModel::Reroll&>& listener) override {
        _battleModel->onRerollAdded.add(listener);
    }

private:
    /* These pointers are null until inject has run, and this class never deletes what they point
       to. */
    BattleLogController* _battleLogController = nullptr;
    BattleLogModel* _battleLogModel = nullptr;
    BattleModel* _battleModel = nullptr;
    ChatController* _chatController = nullptr;
    EventModel* _eventModel = nullptr;
    InteractSignal* _interactSignal = nullptr;
    MailModel* _mailModel = nullptr;
    MotDDailyRewardModel* _motdDailyModel = nullptr;
    MotDModel* _motdModel = nullptr;
    PlayerController* _playerController = nullptr;
    PlayerModel* _playerModel = nullptr;
    SceneModel* _sceneModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    SettingsController* _settingsController = nullptr;
    SocialController* _socialController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
    TravelController* _travelController = nullptr;
    WarfrontModel* _warfrontModel = nullptr;
    /* Set only in onStateChange. */
    std::string _currentGameState;
};
