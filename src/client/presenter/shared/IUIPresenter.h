#pragma once
#include "event/signal/TransactionSignal.h"
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

struct StarbaseDailyRewardResponse;
struct WarfrontData;

// For everything that belongs to no single part of the game: the panels around the world, settings, mail, battle logs.
class IUIPresenter : public ICastovarPresenter {
public:
    virtual void changeResolution() = 0;  // called when the stage's size has changed
    // type of the latest StateEvent that started or ended a place
    virtual const std::string& currentGameState() const = 0;
    virtual bool fights() const = 0;  // whether the player takes part in the battle on the screen

    // The player's settings, which the server stores.
    virtual void toggleSFXMute() = 0;
    virtual void toggleMusicMute() = 0;
    virtual void setSFXVolume(double volume) = 0;  // 0 to 1
    virtual void setMusicVolume(double volume) = 0;
    virtual void toggleFullScreen() = 0;
    virtual bool isSFXMuted() const = 0;
    virtual bool isMusicMuted() const = 0;
    virtual double sfxVolume() const = 0;
    virtual double musicVolume() const = 0;
    virtual bool isFullScreen() const = 0;

    virtual void fteNextStep() = 0;
    virtual void fteSkip() = 0;

    // Coordinates in the world. linkCoords() takes them divided by 100, as the chat shows them.
    virtual void gotoCoords(int x, int y, const std::string& sector) = 0;
    virtual void linkCoords(int x, int y) = 0;   // posts the place in the chat
    virtual void addBookmark(int x, int y) = 0;  // in the current sector

    // The last choice in the menu of destinations, by the faction that holds the sector; -1 for none.
    virtual int& vurContextMenuDefaultIndex() = 0;
    virtual int& rozContextMenuDefaultIndex() = 0;
    virtual int& sovContextMenuDefaultIndex() = 0;
    virtual int& csContextMenuDefaultIndex() = 0;

    virtual const std::vector<std::shared_ptr<MailVO>>& mail() const = 0;
    virtual void sendMailMessage(const std::string& recipient, const std::string& subject, const std::string& body) = 0;
    virtual void sendAllianceMailMessage(const std::string& subject, const std::string& body) = 0;
    virtual void sendGetMailboxMessage() = 0;
    virtual void getMailDetails(const std::string& mailKey) = 0;
    virtual void mailRead(const std::string& mailKey) = 0;
    virtual void deleteMail(const std::vector<std::string>& mailKeys) = 0;
    virtual unsigned unreadMailCount() const = 0;
    // unread letters, all letters, and whether the server has sent these numbers
    virtual void addMailCountUpdateListener(const Listener<unsigned, unsigned, bool>& listener) = 0;
    virtual void addOnMailHeadersUpdatedListener(const Listener<const std::vector<std::shared_ptr<MailVO>>&>& l) = 0;
    virtual void addOnMailDetailUpdatedListener(const Listener<MailVO&>& listener) = 0;

    virtual void getBattleLogList(const std::string& filter) = 0;  // BattleLogFilterEnum
    virtual void getBattleLogDetails(const std::string& battleKey) = 0;
    virtual void addBattleLogListUpdatedListener(
        const Listener<const std::vector<std::shared_ptr<BattleLogVO>>&>& listener) = 0;
    virtual void addBattleLogDetailUpdatedListener(const Listener<BattleLogVO&>& listener) = 0;
    virtual void viewBattleReplay(const std::string& battleKey) = 0;

    virtual void requestPlayer(const std::string& key, const std::string& nameSearch = "") = 0;
    virtual void addOnPlayerVOAddedListener(const Listener<PlayerVO&>& listener) = 0;
    virtual void allianceSendInvite(const std::string& playerKey) = 0;

    virtual const MotDModel& motdModel() const = 0;
    virtual void addMotDUpdatedListener(const Listener<const std::vector<std::shared_ptr<MotDVO>>&>& listener) = 0;
    virtual void sendMotDMessageRead(const std::string& messageKey) = 0;
    virtual const MotDDailyRewardModel& motdDailyModel() const = 0;
    virtual void addDailyRewardListener(const Listener<StarbaseDailyRewardResponse&>& listener) = 0;
    virtual void sendDailyClaimRequest() = 0;

    // For the current base.
    virtual const RecordList<BuffVO>& buffs() const = 0;
    virtual void removeBuff(const BuffVO& buff) = 0;
    virtual double bubbleTimeRemaining() const = 0;  // milliseconds of protection

    virtual const std::map<int, TransactionPtr>& getTransactions() const = 0;
    virtual void addTransactionListener(TransactionSignal::Kind kind, const Listener<TransactionVO*>& listener) = 0;

    // Events that the panels announce.
    virtual const std::shared_ptr<EventVO>& currentActiveEvent() const = 0;
    virtual const std::vector<std::shared_ptr<EventVO>>& activeEvents() const = 0;
    virtual const std::vector<std::shared_ptr<EventVO>>& upcomingEvents() const = 0;
    virtual void addEventUpdatedListener(
        const Listener<const std::shared_ptr<EventVO>&, const std::vector<std::shared_ptr<EventVO>>&,
                       const std::vector<std::shared_ptr<EventVO>>&>& listener) = 0;
    virtual void addWarfrontUpdateListener(const Listener<const std::vector<std::shared_ptr<WarfrontData>>&,
                                                          const std::vector<std::string>&>& listener) = 0;
    virtual std::vector<std::shared_ptr<BattleRerollVO>> getAvailableRerolls() = 0;
    virtual void addAvailableRerollUpdatedListener(
        const Listener<const std::shared_ptr<BattleRerollVO>&>& listener) = 0;
};
