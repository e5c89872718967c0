#pragma once
#include <functional>
#include <set>
#include <string>
#include <vector>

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
class ToastController;
class TransactionController;
class Transition;
class WorldDisplay;
struct StarbaseBattleAlertResponse;
struct StarbaseInstancedMissionAlertResponse;

// Runs the game's frames, deals with errors and lost connections, and alerts the player when his fleets or bases are
// attacked.
class GameController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;
    void disconnect() {  // the next alert completes the login
        _firstTimeInit = true;
        _earlyAlerts.clear();
        _knownBattles.clear();
        inFTE = false;
    }

    // Called when the server names the battles of the player's fleets and bases, or the battle of his instanced
    // mission.
    void starbaseBattleAlert(StarbaseBattleAlertResponse& message);
    void starbaseInstancedMissionAlert(StarbaseInstancedMissionAlertResponse& message);
    // Alerts the player to a battle of his that he doesn't know yet. Called when a battle has begun, when the player
    // has arrived at a place, and when the last question has closed.
    void announceBattle();
    bool hasNewBattle() const;  // whether the player is asked about a battle, or will be when he has arrived
    // Set while greetings wait for the question about a battle. If that battle is over when the player has arrived, the
    // question never comes, so onRest() calls the greetings.
    bool greetingsWait = false;
    void onAnswer(const std::string& battle) { _knownBattles.insert(battle); }  // the player has joined or declined it

    // Set by a step of the training that ends when a battle begins or ends. If the server of a sector or starbase is
    // lost during such a step, the client shows DisconnectedView, as that battle won't be announced any more.
    bool inFTE = false;

    // The proxy has lost the server of a battle, sector or starbase: the player leaves that place.
    void handleProxyBattleDisconnected();
    void handleProxySectorDisconnected();
    void handleProxyStarbaseDisconnected();
    // Called when the server doesn't send the place that the player wants to enter. Leads him back to where he was, or
    // as near as possible, with a notice.
    void turnBack();

private:
    void onTick(double seconds);
    void simulate(double seconds);
    void onError(const std::string& text);
    bool playerWaits() const;
    void helpWaiting(double seconds);
    void onConnectionLost();
    void showDisconnect(const char* reason);
    void onNeedCharacterCreate();
    static void closeDisconnect();
    void explainReturn(const char* words, bool onTheWay);
    void warn(const char* key);
    bool inBattle() const;  // in an unfinished battle, or on the way to one
    void alert(const char* type, const std::string& baseID, const std::string& battle, const std::string& fleetID = "");
    bool isNew(const std::string& battle) const;
    std::set<std::string> ownBattles() const;
    void forgetAddresses(const std::set<std::string>& before);
    void finishAlert(bool alarm);
    void onEnterBattle();
    bool mustWait() const;  // whether an alert has come too early to be handled
    void handleEarlyAlerts();
    void progressFTE();
    void onRest();

    EventDispatcher* _events = nullptr;
    BattleModel* _battleModel = nullptr;
    ChatController* _chatController = nullptr;
    WorldDisplay* _display = nullptr;
    FTEController* _fteController = nullptr;
    FleetModel* _fleetModel = nullptr;
    Game* _game = nullptr;
    ITickProvider* _tickProvider = nullptr;
    SectorModel* _sectorModel = nullptr;
    ServerController* _serverController = nullptr;
    SoundController* _soundController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    ToastController* _toastController = nullptr;
    TransactionController* _transactionController = nullptr;
    Transition* _transition = nullptr;
    bool _firstTimeInit = true;
    // handle the alerts that have arrived before the player's base
    std::vector<std::function<void()>> _earlyAlerts;
    // addresses of the battles that the player has entered or answered since the login, and of his selected fleets'
    std::set<std::string> _knownBattles;
    std::string _recurringError;   // text of an error whose kind had occurred before; empty for none
    bool _wasWaiting = false;      // result of playerWaits() in the last frame
    double _secondsUnchanged = 0;  // seconds since _wasWaiting has changed
};
