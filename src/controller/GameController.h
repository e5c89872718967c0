#pragma once
#include "base/Context.h"

class ChatController;
class Game;
class ITickProvider;
class ServerController;
class StarbaseModel;
struct StarbaseBattleAlertResponse;
struct StarbaseInstancedMissionAlertResponse;

// The heartbeat of the game, and the server's word on where the player is needed. Its neighbours in this folder bring
// the other messages to the models.
class GameController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;
    void disconnect() { _firstTimeInit = true; }  // the next alert signs the player in again

private:
    void onTick(double seconds);
    void onError(const std::string& text);
    void onNeedCharacterCreate();
    void starbaseBattleAlert(StarbaseBattleAlertResponse& alert);
    void starbaseInstancedMissionAlert(StarbaseInstancedMissionAlertResponse& alert);
    void authorize();

    EventDispatcher* _events = nullptr;
    Game* _game = nullptr;
    ITickProvider* _tickProvider = nullptr;
    ServerController* _serverController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    bool _firstTimeInit = true;
};
