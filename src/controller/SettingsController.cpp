/*
 * Brings the player's settings from the server to the sound and the fleets' groups, and sends them
 * back as one JSON text after a change. A setter acts at once and then calls save, which restarts
 * a one-second timer; when that runs out, sendSettings collects the current values from the sound
 * controller, the stage and the chat and fleet models. Only the greeting bits are held here.
 * Before setSettings has run, a change takes effect on the client but isn't sent.
 */
#include "controller/SettingsController.h"

#include "base/Loop.h"
#include "controller/ServerController.h"
#include "controller/sound/SoundController.h"
#include "model/chat/ChatModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "platform/DebugConsole.h"
#include "platform/Program.h"
#include "platform/Stage.h"
#include "service/server/outgoing/StarbaseRequests.h"

SettingsController::SettingsController() : _sendTimer(make<Timer>(1000, 1)) {}

void SettingsController::inject(Context& context) {
    context.fill(_chatModel, _fleetModel, _serverController, _soundController);
}

void SettingsController::init() {
    _sendTimer->complete.add(on<&SettingsController::sendSettings>(this));
    Program::onEnd().add(on<&SettingsController::onEnd>(this));
    _chatModel->onDefaultChannelUpdated.add(on<&SettingsController::save>(this));
    debugConsole().addCommand("fullscreen", whileAlive(this, [this](auto&) { toggleFullScreen(); }));
}

void SettingsController::toggleFullScreen() {
    stage().setFullScreen(!stage().fullScreen());
    save();
}

void SettingsController::toggleSFXMute() {
    _soundController->toggleSFXMute();
    save();
}

void SettingsController::toggleMusicMute() {
    _soundController->toggleMusicMute();
    save();
}

void SettingsController::setSFXVolume(double factor) {
    _soundController->setSFXVolume(factor);
    save();
}

void SettingsController::setMusicVolume(double factor) {
    _soundController->setMusicVolume(factor);
    save();
}

void SettingsController::setAgentGreetingViewed(int agentID) {
    // One bit for each agent: 3 sets the value 8. The mask keeps the shift below the 32 bits of
    // the field.
    _agentGreetingsViewed |= 1u << (agentID & 31);
    save();
}

// Until the server has told them, there is nothing that could replace them.
void SettingsController::save() {
    if (!_known) return;
    _changed = true;
    // Starting over gathers quick changes into one message: with changes at 0 and 0.6 seconds, a
    // single send follows at 1.6.
    _sendTimer->reset();
    _sendTimer->start();
}

void SettingsController::onEnd() {
    // A running timer means that a change is still unsent, and it would not get to fire any more.
    if (_sendTimer->running()) sendSettings();
}

void SettingsController::setSettings(const Value& settings) {
    if (_changed) return save();  // the server may not have heard of it before the connection broke
    _known = true;
    _agentGreetingsViewed = unsigned(settings["agentGreetingsViewed"].integer());
    if (!settings) return;
    // A volume that is missing or isn't a number becomes half, while a stored 0 stays 0.
    auto volume = [&](const char* name) { return settings[name].is(Value::NUMBER) ? settings[name].number() : 0.5; };
    // The sound controller is only toggled here, so it is touched just when the two sides differ.
    // Calling it directly, not through this class's own setters, keeps the loading from starting a
    // save.
    if (bool(settings["areSFXMuted"]) != _soundController->areSFXMuted()) _soundController->toggleSFXMute();
    if (bool(settings["isMusicMuted"]) != _soundController->isMusicMuted()) _soundController->toggleMusicMute();
    _soundController->setSFXVolume(volume("sfxVolume"));
    _soundController->setMusicVolume(volume("musicVolume"));
    for (const auto& fleet : _fleetModel->fleets())
        for (const auto& [key, slots] : settings["fleetGroups"][fleet->id].map()) {
            // Groups are kept without separators: "1,2,3" becomes "123". An empty one is passed
            // over and leaves what the fleet has. Only fleets already in the model get their
            // groups.
            std::string digits = slots.text();
            std::erase(digits, ',');
            if (!digits.empty()) fleet->fleetGroupData[key] = digits;
        }
}

void SettingsController::sendSettings() {
    Value::Map fleetGroups;
    for (const auto& fleet : _fleetModel->fleets()) {
        if (fleet->fleetGroupData.empty()) continue;
        Value::Map groups;
        for (const auto& [key, slots] : fleet->fleetGroupData)
            if (!slots.empty()) groups.emplace_back(key, slots);
        fleetGroups.emplace_back(fleet->id, groups);
    }
    const ChatChannelVO* channel = _chatModel->defaultChannel();
    StarbaseSetClientSettingsRequest request;
    request.settings = Value(Value::Map{{"areSFXMuted", _soundController->areSFXMuted()},
                                        {"sfxVolume", _soundController->sfxVolume()},
                                        {"isMusicMuted", _soundController->isMusicMuted()},
                                        {"musicVolume", _soundController->musicVolume()},
                                        {"stageState", stage().fullScreen() ? "fullScreenInteractive" : "normal"},
                                        {"defaultChatChannel", channel ? channel->channelID : -1},
                                        {"agentGreetingsViewed", int(_agentGreetingsViewed)},
                                        {"fleetGroups", fleetGroups}})
                           .json();
    _serverController->send(request);
}
