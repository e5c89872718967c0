#pragma once
#include <map>

#include "base/Context.h"
#include "base/Value.h"

class ChatModel;
class FleetModel;
class ServerController;
class SoundController;
class Timer;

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
    std::map<std::string, std::string> _stored;  // what the server has, as far as it has told or heard
    bool _known = false;                         // since the connection stands
};
