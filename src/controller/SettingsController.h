#pragma once
#include "base/Context.h"

class ChatModel;
class FleetModel;
class ServerController;
class SoundController;
class Timer;
class Value;

// What the player has chosen for himself. The server keeps it, so that it follows him from one computer to another.
class SettingsController : public Injectable {
public:
    SettingsController();
    void inject(Context& context) override;
    void init() override;

    void toggleFullScreen();
    void toggleSFXMute();
    void toggleMusicMute();
    void setSFXVolume(double factor);  // 0 to 1
    void setMusicVolume(double factor);

    void setSettings(const Value& settings);  // as the server has them; absent for a player without any
    void save();                              // a second after the last change, or when the client ends

    // Whom the player has met among the agents of the trading houses, by the "id" of their records.
    bool hasAgentGreetingBeenViewed(int agentID) const { return _agentGreetingsViewed >> (agentID & 31) & 1; }
    void setAgentGreetingViewed(int agentID);

private:
    void sendSettings();
    void onEnd();

    ChatModel* _chatModel = nullptr;
    FleetModel* _fleetModel = nullptr;
    ServerController* _serverController = nullptr;
    SoundController* _soundController = nullptr;
    std::shared_ptr<Timer> _sendTimer;
    unsigned _agentGreetingsViewed = 0;
    bool _known = false;
    bool _changed = false;  // by the player, since this client has begun
};
