#pragma once
#include "base/Context.h"

class BattleModel;
class ChatController;
class FTEController;
class FleetModel;
class Game;
class ITickProvider;
class SectorModel;
class ServerController;
class SoundController;
class StarbaseModel;
class TransactionController;
struct StarbaseBattleAlertResponse;
struct StarbaseInstancedMissionAlertResponse;

// The heartbeat of the game, and the server's word on where the player is needed. Its neighbours in this folder bring
// the other messages to the models.
class GameController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;
    void disconnect() {  // the next alert signs the player in again
        _firstTimeInit = true;
        inFTE = false;
    }

    // Where the player is being fought, by the server's word.
    void starbaseBattleAlert(StarbaseBattleAlertResponse& message);
    void starbaseInstancedMissionAlert(StarbaseInstancedMissionAlertResponse& message);

    bool inFTE = false;  // the training waits for a battle to begin or to end: it can't go on without that server

    // The proxy has lost one of the servers behind it: what that server showed is left.
    void handleProxyBattleDisconnected();
    void handleProxySectorDisconnected();
    void handleProxyStarbaseDisconnected();
    // What the player has set out for doesn't come: he is back where he was, or as near as he gets, and reads why.
    void turnBack();

private:
    void onTick(double seconds);
    void onError(const std::string& text);
    bool playerWaits() const;
    void helpWaiting(double seconds);
    void onConnectionLost();
    void showDisconnect(const char* reason);
    void onNeedCharacterCreate();
    static void closeDisconnect();
    void tellLoss(const char* words, bool onTheWay);
    void warn(const char* key);
    bool inBattle() const;  // one that is still being fought
    bool mayAlert() const;
    void alert(const char* type, const std::string& baseID, const std::string& battle, const std::string& fleetID = "");
    void finishAlert(bool alarm);
    void progressFTE();

    EventDispatcher* _events = nullptr;
    BattleModel* _battleModel = nullptr;
    ChatController* _chatController = nullptr;
    FTEController* _fteController = nullptr;
    FleetModel* _fleetModel = nullptr;
    Game* _game = nullptr;
    ITickProvider* _tickProvider = nullptr;
    SectorModel* _sectorModel = nullptr;
    ServerController* _serverController = nullptr;
    SoundController* _soundController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
    bool _firstTimeInit = true;
    std::string _trouble;  // an error that a new start has not helped against
    bool _waits = false;   // see playerWaits
    double _since = 0;     // seconds
};
