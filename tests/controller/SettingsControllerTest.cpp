/*
 * Checks how the player's settings travel between the client and the server as one JSON text
 * inside the starbase baseline. A test changes a setting, moves the clock and takes the request
 * from the proxy, or lets the server tell other settings and reads them back from the sound, chat
 * and settings objects. What matters throughout is whether a change made here is still waiting to
 * be sent when the server's settings arrive.
 */
#include "base/Clock.h"
#include "base/Loop.h"
#include "controller/SettingsController.h"
#include "controller/StarbaseBaselineController.h"
#include "controller/sound/SoundController.h"
#include "model/chat/ChatModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "platform/Program.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/model/Captain.h"

namespace {

struct SettingsFixture : Captain {
    SettingsFixture() {
        fleet("Lance");
        proxy.connect(context);
        // Creates the controller that handles baselines; it has to exist before tell() sends one.
        context.get<StarbaseBaselineController>();
    }
    void tell(const std::string& settings) {
        baseline.settings = {make<BaselineSettingData>()};
        baseline.settings[0]->settings = settings;
        proxy.tell(baseline);
    }
    void pass(double milliseconds) {
        clock.advance(milliseconds);
        Loop::turn();
    }
    SettingsController& settings() { return context.get<SettingsController>(); }
    SoundController& sounds() { return context.get<SoundController>(); }

    ManualClock clock;
    Proxy proxy;
};

}  // namespace

TEST_CASE_FIXTURE(SettingsFixture,
                  "settings: changes are sent one second after the last one, and restored at the next login") {
    settings().setMusicVolume(0.9);
    pass(2000);
    CHECK(proxy.quiet());  // the server's settings haven't arrived yet, and would be replaced
    tell(R"({"sfxVolume": 0.25, "isMusicMuted": true, "agentGreetingsViewed": 4, "defaultChatChannel": 3,
             "fleetGroups": {"7.base1.fleet0": {"49": "0,2"}, "gone": {"49": "1"}}})");
    CHECK(sounds().sfxVolume() == 0.25);
    // The JSON names no music volume, and the 0.9 from before the first baseline isn't kept
    // either.
    CHECK(sounds().musicVolume() == 0.5);
    CHECK(sounds().isMusicMuted());
    // The number is a set of bits, one for each agent: 4 is 1 << 2, so agent 2 has been greeted.
    CHECK(settings().hasAgentGreetingBeenViewed(2));
    CHECK(context.get<ChatModel>().lastChannel == ChatChannelEnum::SECTOR);
    pass(2000);
    CHECK(proxy.quiet());

    settings().setSFXVolume(0.5);
    pass(700);
    settings().setSFXVolume(0.75);
    settings().setAgentGreetingViewed(31);
    // Only 700 ms have passed since the last change, though 1,400 since the first. The next 300 ms
    // complete the second, and both changes go out in one request.
    pass(700);
    CHECK(proxy.quiet());
    pass(300);
    const std::string stored = proxy.take<StarbaseSetClientSettingsRequest>()->settings;
    CHECK(proxy.quiet());
    Value sent = Value::parse(stored);
    CHECK(sent["sfxVolume"].number() == 0.75);
    // The fleet that the player doesn't have is dropped, and the comma between the group's digits
    // disappears.
    CHECK(sent["fleetGroups"].json() == R"({"7.base1.fleet0":{"49":"02"}})");

    // A baseline from before the change doesn't undo it.
    settings().toggleMusicMute();
    tell(stored);
    CHECK(!sounds().isMusicMuted());
    pass(1000);
    CHECK(!Value::parse(proxy.take<StarbaseSetClientSettingsRequest>()->settings)["isMusicMuted"]);

    // Settings that the player has changed on another computer meanwhile apply, except for the one just changed here.
    context.get<ServerController>().onConnectionLost.dispatch();
    settings().setMusicVolume(0.375);
    pass(2000);
    CHECK(proxy.quiet());
    tell(R"({"sfxVolume": 0.5, "musicVolume": 1, "isMusicMuted": true, "agentGreetingsViewed": 3})");
    CHECK(sounds().musicVolume() == 0.375);
    CHECK(sounds().sfxVolume() == 0.5);
    CHECK(sounds().isMusicMuted());
    CHECK_FALSE(settings().hasAgentGreetingBeenViewed(31));
    pass(1000);
    CHECK(Value::parse(proxy.take<StarbaseSetClientSettingsRequest>()->settings)["musicVolume"].number() == 0.375);
    // The change has been sent by now, so the server's value counts again.
    tell(R"({"musicVolume": 0.25})");
    CHECK(sounds().musicVolume() == 0.25);

    // If the program ends or restarts right after a change, the change is sent at once.
    Program::onEnd().dispatch();
    CHECK(proxy.quiet());
    settings().setMusicVolume(0.125);
    Program::onEnd().dispatch();
    CHECK(Value::parse(proxy.take<StarbaseSetClientSettingsRequest>()->settings)["musicVolume"].number() == 0.125);

    // A second client reads the text stored before the mute was toggled. Greeting 31 uses the
    // highest of 32 bits and must survive the way through JSON.
    SettingsFixture elsewhere;
    elsewhere.tell(stored);
    CHECK(elsewhere.sounds().isMusicMuted());
    CHECK(elsewhere.sounds().sfxVolume() == 0.75);
    CHECK(elsewhere.settings().hasAgentGreetingBeenViewed(31));
    CHECK(elsewhere.settings().hasAgentGreetingBeenViewed(2));
}
