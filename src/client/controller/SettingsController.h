#pragma once
#include <map>

#include "base/Context.h"
#include "base/Value.h"

class ChatModel;
class FleetModel;
class ServerController;
class SoundController;
class Timer;

// The player's settings. The server stores them, so they apply on every computer that he uses.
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

    void setSettings(const Value& settings);  // as stored on the server; an empty Value if the player has none
    void save();  // sends the settings a second after the last change, or when the program ends

    // Whether an agent of the trading companies has greeted the player before. `agentID` is the "id" in the agent's
    // record.
    bool hasAgentGreetingBeenViewed(int agentID) const { return _agentGreetingsViewed >> (agentID & 31) & 1; }
    void setAgentGreetingViewed(int agentID);

private:
    void onConnectionLost();
    void onEnd();
    void apply(const Value& settings, bool known);
    Value::Map unsent() const;
    Value::Map choices() const;
    void sendSettings();

    ChatModel* _chatModel = nullptr;
    FleetModel* _fleetModel = nullptr;
    ServerController* _serverController = nullptr;
    SoundController* _soundController = nullptr;
    std::shared_ptr<Timer> _sendTimer;
    unsigned _agentGreetingsViewed = 0;
    std::map<std::string, std::string> _stored;  // settings on the server: JSON by name
    bool _received = false;                      // the server has sent the settings since the connection was made
};
