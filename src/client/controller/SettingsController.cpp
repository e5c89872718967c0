/*
 * Keeps the player's settings in step with the copy on the server. The values live mostly in the
 * sound controller, the stage and the chat and fleet models: choices() collects them, and apply()
 * writes received ones back. `_stored` holds the server's side as JSON, and comparing it with
 * choices() shows what is still unsent. Changes lead to save(), which delays sending so that
 * several of them share one request. Nothing is sent that way until setSettings() has run for the
 * present connection.
 */
#include "controller/SettingsController.h"

#include <algorithm>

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

SettingsController::SettingsController() : _sendTimer(make<Timer>(1s, 1)) {}

void SettingsController::inject(Context& context) {
    context.fill(_chatModel, _fleetModel, _serverController, _soundController);
}

void SettingsController::init() {
    _sendTimer->complete.add(on<&SettingsController::sendSettings>(this));
    Program::onEnd().add(on<&SettingsController::onEnd>(this));
    _serverController->onConnectionLost.add(on<&SettingsController::onConnectionLost>(this));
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
    // Keeps one bit per agent: 5 sets the bit worth 32. The mask keeps the shift within the 32
    // bits, so 37 shares the bit of 5.
    _agentGreetingsViewed |= 1u << (agentID & 31);
    save();
}

// Does nothing before the server has sent the settings: otherwise the client's initial values would replace them.
void SettingsController::save() {
    if (!_received) return;
    // Starts the second anew: changes at 0.0 and 0.6 seconds cause one request, at 1.6.
    _sendTimer->reset();
    _sendTimer->start();
}

// The player may change settings on another computer before he returns, so wait for the server's version again.
void SettingsController::onConnectionLost() {
    // Stops the pending request but keeps `_stored`, from which setSettings() can still tell the
    // unsent changes after the player's return.
    _sendTimer->reset();
    _received = false;
}

void SettingsController::onEnd() {
    // A running timer means that a change still waits to be sent.
    if (_sendTimer->running()) sendSettings();
}

void SettingsController::setSettings(const Value& settings) {
    // Must come before apply(), which overwrites the values compared here. For example, if the
    // server has a volume of 0.5 and the player chose 0.8 just before the connection was lost, 0.8
    // is kept and sent again.
    const Value::Map changed = unsent();
    Value::Map merged = changed;  // a name is looked up from the front, so unsent changes win
    merged.insert(merged.end(), settings.map().begin(), settings.map().end());
    apply(merged, bool(settings));
    // Records the values now in use as the server's, except the unsent ones. Those keep their old
    // entry and so still count as changed until sendSettings() runs.
    for (const auto& [name, choice] : choices())
        if (std::ranges::count(changed, name, &std::pair<std::string, Value>::first) == 0)
            _stored[name] = choice.json();
    _received = true;
    if (!changed.empty()) save();
}

// `known` is false if the player has no stored settings: the sound then stays as it is.
void SettingsController::apply(const Value& settings, bool known) {
    // Replaced even if `known` is false, unlike everything below.
    _agentGreetingsViewed = unsigned(settings["agentGreetingsViewed"].integer());
    if (!known) return;
    auto volume = [&](const char* name) { return settings[name].is(Value::NUMBER) ? settings[name].number() : 0.5; };
    // The sound controller is switched by toggling, so only a differing state may be toggled.
    if (bool(settings["areSFXMuted"]) != _soundController->areSFXMuted()) _soundController->toggleSFXMute();
    if (bool(settings["isMusicMuted"]) != _soundController->isMusicMuted()) _soundController->toggleMusicMute();
    _soundController->setSFXVolume(volume("sfxVolume"));
    _soundController->setMusicVolume(volume("musicVolume"));
    const Value& channel = settings["defaultChatChannel"];
    if (channel.is(Value::NUMBER)) _chatModel->lastChannel = ChatChannelEnum(channel.integer());
    for (const auto& fleet : _fleetModel->fleets())
        for (const auto& [key, slots] : settings["fleetGroups"][fleet->id].map()) {
            // Drops the commas, so "1,4,7" becomes "147". An empty text leaves the fleet's present
            // group as it is.
            std::string digits = slots.text();
            std::erase(digits, ',');
            if (!digits.empty()) fleet->fleetGroupData[key] = digits;
        }
}

// Returns the settings that differ from those on the server.
Value::Map SettingsController::unsent() const {
    Value::Map changed = choices();
    std::erase_if(changed, [this](auto& one) {
        auto stored = _stored.find(one.first);
        // A name without an entry counts as unchanged. Before the first settings arrive `_stored`
        // is empty, so nothing here can override them.
        return stored == _stored.end() || stored->second == one.second.json();
    });
    return changed;
}

// The names must match those that apply() reads. Fleets without groups are left out, and -1 stands
// for no default channel.
Value::Map SettingsController::choices() const {
    Value::Map fleetGroups;
    for (const auto& fleet : _fleetModel->fleets()) {
        if (fleet->fleetGroupData.empty()) continue;
        Value::Map groups;
        for (const auto& [key, slots] : fleet->fleetGroupData)
            if (!slots.empty()) groups.emplace_back(key, slots);
        fleetGroups.emplace_back(fleet->id, groups);
    }
    const ChatChannelVO* channel = _chatModel->defaultChannel();
    return {{"areSFXMuted", _soundController->areSFXMuted()},
            {"sfxVolume", _soundController->sfxVolume()},
            {"isMusicMuted", _soundController->isMusicMuted()},
            {"musicVolume", _soundController->musicVolume()},
            {"stageState", stage().fullScreen() ? "fullScreenInteractive" : "normal"},
            {"defaultChatChannel", channel ? int(channel->channelID) : -1},
            {"agentGreetingsViewed", int(_agentGreetingsViewed)},
            {"fleetGroups", fleetGroups}};
}

void SettingsController::sendSettings() {
    const Value::Map settings = choices();
    // Counts the values as stored without waiting for an answer. The request carries all settings,
    // not only the changed ones.
    for (const auto& [name, choice] : settings) _stored[name] = choice.json();
    _serverController->send(&StarbaseSetClientSettingsRequest::settings, Value(settings).json());
}
