/*
 * Checks how SoundController plays effects, music and voices, with fake sounds in place of real
 * files and a sound device. A test asks the controller for a URL, which raises a RequestLoadEvent,
 * and the fixture later puts a FakeSound into AssetModel under that URL, so the test decides when
 * loading ends and in what order. The channels recorded by the FakeSound then show volume, loops,
 * start position and whether playing was stopped. The music of the training is tested with
 * Newcomer, who walks through the game states by means of GameCoreCommand.
 */
#include <doctest/doctest.h>

#include "Place.h"
#include "controller/command/Bindings.h"
#include "controller/fte/FTEController.h"
#include "controller/sound/SoundController.h"
#include "controller/sound/SoundItem.h"
#include "enum/FactionEnum.h"
#include "event/FTEEvent.h"
#include "model/asset/AssetModel.h"
#include "model/mission/MissionModel.h"
#include "model/player/CurrentUser.h"
#include "platform/Tween.h"
#include "service/loading/RequestLoadEvent.h"
#include "tests/game/Traveller.h"
#include "tests/platform/Display.h"
#include "tests/platform/Fakes.h"

namespace {

const std::string SHOT = "sounds/sfx/shot.mp3";
const std::string CALM = "sounds/music/calm.mp3";
const std::string FIGHT = "sounds/music/fight.mp3";
const std::string HELLO = "sounds/vo/hello.mp3";
const std::string BYE = "sounds/vo/bye.mp3";

// Loading has two halves here: requested collects the URLs that the controller asks for, and
// arrive() delivers a file later. Nothing arrives by itself, so a test can act in the gap between
// the two.
struct SoundFixture : Object {
    std::vector<std::string> requested;
    std::map<std::string, std::shared_ptr<FakeSound>> sounds;
    Context context;

    SoundFixture() {
        bindAll(context);
        context.events.add<RequestLoadEvent>(RequestLoadEvent::REQUEST, on<&SoundFixture::onRequest>(this));
    }
    void onRequest(RequestLoadEvent& event) { requested.push_back(event.url); }
    SoundController& controller() { return context.get<SoundController>(); }

    // Replaces the previous FakeSound of this URL, so after a second arrival channel() and plays()
    // tell about the new sound alone, and its count starts at 0 again.
    void arrive(const std::string& url) {
        LoadedFile file;
        file.sound = sounds[url] = make<FakeSound>();
        context.get<AssetModel>().cache(url, file);
    }
    void play(const std::string& url, double volume = 1) {
        controller().playSound(url, volume);
        arrive(url);
    }
    FakeChannel& channel(const std::string& url) {
        // operator[] inserts a null entry for an unknown URL, so both conditions must hold before
        // the newest channel is dereferenced.
        REQUIRE(sounds[url]);
        REQUIRE(!sounds[url]->played.empty());
        return *sounds[url]->played.back();
    }
    // Needs a URL that has arrived, since the entry of another one would be null.
    std::size_t plays(const std::string& url) { return sounds[url]->played.size(); }
    void end(const std::string& url) { channel(url).onComplete.dispatch(); }
};

// A newcomer with the first mission of the training.
struct Newcomer : Traveller {
    std::map<std::string, std::shared_ptr<FakeSound>> sounds;

    Newcomer() {
        context.events.map<FTEEvent, FTECommand>(FTEEvent::FTE_COMPLETE);
        currentUser().faction = FactionEnum::VUR;
        receive("FTE_VUR_Starting_Mission");
    }
    void receive(const char* name) {
        MissionData mission;
        mission.id = name;
        mission.missionPrototype = name;
        context.get<MissionModel>().importMissionData(mission);
    }
    void arrive(const char* place) {
        StateEvent event(place);
        GameCoreCommand{context}.execute(event);
    }
    // How often a piece of music has begun. If it has been requested, it loads now.
    std::size_t plays(const std::string& url) {
        const auto item = context.get<SoundController>().getSoundItem(url);
        // A file is delivered only while the item is loading, so repeated calls keep the same
        // FakeSound and its count. If the controller loads the piece anew, a new FakeSound begins
        // to count from 0.
        if (item && item->loading) {
            LoadedFile file;
            file.sound = sounds[url] = make<FakeSound>();
            context.get<AssetModel>().cache(url, file);
        }
        return sounds[url] ? sounds[url]->played.size() : 0;
    }
};

}  // namespace

TEST_CASE("sound: a file is requested once, played when it has loaded, and never played twice at a time") {
    auto fixture = make<SoundFixture>();
    auto& controller = fixture->controller();
    controller.playSound("");
    controller.playSound(SHOT, 0.5, 0, 3);
    // The file is still loading: this call neither requests it again nor replaces the volume 0.5
    // by 0.1.
    controller.playSound(SHOT, 0.1);
    CHECK(fixture->requested == std::vector<std::string>{SHOT});
    fixture->arrive(SHOT);
    CHECK(fixture->channel(SHOT).volume == 0.5);
    CHECK(fixture->channel(SHOT).loops == 3);
    CHECK(!fixture->context.get<AssetModel>().getFromCache(SHOT));

    controller.playSound(SHOT);
    CHECK(fixture->plays(SHOT) == 1);
    // The position 700 tells two cases apart: after its natural end the sound begins at 0 again,
    // but after a pause it goes on at 700.
    fixture->channel(SHOT).at = 700;
    fixture->end(SHOT);
    controller.playSound(SHOT);
    CHECK(fixture->channel(SHOT).start == 0);
    fixture->channel(SHOT).at = 700;
    controller.pauseAllSounds();
    CHECK(fixture->channel(SHOT).stopped);
    controller.playAllSounds();
    // Once when it had loaded, once after it had ended and once after the pause.
    CHECK(fixture->plays(SHOT) == 3);
    CHECK(fixture->channel(SHOT).start == 700);
}

TEST_CASE("music: only the piece that was requested last plays") {
    auto fixture = make<SoundFixture>();
    auto& controller = fixture->controller();
    fixture->play(CALM);
    controller.playSound(FIGHT);
    CHECK(!fixture->channel(CALM).stopped);  // until the next piece has loaded
    controller.playSound("sounds/music/late.mp3");
    // FIGHT is asked for again and so becomes the last request, which is why the other piece stays
    // silent although it arrives first.
    controller.playSound(FIGHT);
    fixture->arrive("sounds/music/late.mp3");
    CHECK(fixture->plays("sounds/music/late.mp3") == 0);
    fixture->arrive(FIGHT);
    CHECK(fixture->channel(CALM).stopped);

    fixture->channel(FIGHT).at = 4000;
    controller.toggleMusicMute();
    CHECK(fixture->channel(FIGHT).stopped);
    controller.toggleMusicMute();
    CHECK(fixture->channel(FIGHT).start == 4000);

    controller.toggleMusicMute();
    controller.playSound(CALM);  // plays as soon as music is on again
    controller.toggleMusicMute();
    // This delivers a new FakeSound, so channel() in the next check also requires that the new one
    // has been played.
    fixture->arrive(CALM);
    CHECK(!fixture->channel(CALM).stopped);

    controller.playSound(FIGHT);
    controller.stopSound(FIGHT);  // before it has loaded
    fixture->arrive(FIGHT);
    CHECK(fixture->plays(FIGHT) == 0);
}

TEST_CASE("music: the training's theme goes on in all its places, and the place's own begins when it ends") {
    const std::string theme = AudioEnum::AFX_BG_MAIN_THEME, victory = AudioEnum::AFX_STG_VICTORY_1;
    for (const bool skips : {false, true}) {
        CAPTURE(skips);
        Newcomer player;
        auto& training = player.context.get<FTEController>();
        for (const char* place :
             {StateEvent::GAME_SECTOR_INIT, StateEvent::GAME_SECTOR, StateEvent::GAME_SECTOR_CLEANUP,
              StateEvent::GAME_BATTLE_INIT, StateEvent::GAME_BATTLE, StateEvent::GAME_BATTLE_CLEANUP,
              StateEvent::GAME_STARBASE}) {
            player.arrive(place);
            if (isInSector()) training.setReady();
            // The theme counts 0 while the sector is being entered and 1 in the later places: a
            // change of state doesn't start it again.
            REQUIRE(player.plays(theme) == (isEnteringSector() ? 0 : 1));
        }
        // Kept to recognise this very playback later, even after the entry in sounds has been
        // replaced.
        const auto channel = player.sounds[theme]->played[0];
        CHECK(channel->volume == 0.07);
        CHECK(channel->loops == 100);
        CHECK(!channel->stopped);

        player.context.get<SoundController>().playSound(victory);
        CHECK(player.plays(victory) == 1);
        CHECK(channel->stopped);
        player.sounds[victory]->played[0]->onComplete.dispatch();
        // The theme has been loaded anew after the victory piece. With the old FakeSound the count
        // would be 2 and its first channel would still be the one kept above.
        CHECK(player.plays(theme) == 1);
        CHECK(player.sounds[theme]->played[0] != channel);

        CHECK(player.plays(AudioEnum::AFX_BG_VUR_THEME) == 0);
        // The training can end in two ways, by skipping it or by going through its steps. Both
        // must lead to the music of the faction that Newcomer has set.
        if (skips) {
            training.skipFTE();
            player.arrive(StateEvent::GAME_STARBASE);
        }
        while (!skips && !training.complete()) training.nextStep();
        CHECK(player.plays(AudioEnum::AFX_BG_VUR_THEME) == 1);
        CHECK(player.sounds[theme]->played[0]->stopped);
    }
}

TEST_CASE("music: if the sound device appears later, music begins with the next effect, unless it was stopped") {
    for (const auto& [stopped, effectsMuted] : {std::pair{false, false}, {false, true}, {true, false}}) {
        CAPTURE(stopped);
        CAPTURE(effectsMuted);
        auto fixture = make<SoundFixture>();
        if (effectsMuted) fixture->controller().toggleSFXMute();
        // This flag is static and so shared by all tests. It has to be true again before the
        // effects are played.
        FakeSound::hasDevice = false;
        fixture->play(CALM);
        if (stopped) fixture->controller().pauseSound(CALM);
        FakeSound::hasDevice = true;
        CHECK(fixture->plays(CALM) == 0);
        // Two effects are played, since the second must not begin the music again: the count stays
        // 1. Muted effects wake the music too.
        for (const auto& effect : {SHOT, HELLO}) fixture->play(effect);
        CHECK(fixture->plays(CALM) == (stopped ? 0 : 1));
    }
}

TEST_CASE("music: it is as loud as ever while a voice speaks that the player's settings silence") {
    auto fixture = make<SoundFixture>();
    auto& controller = fixture->controller();
    fixture->play(CALM);
    controller.setSFXVolume(0);
    fixture->play(HELLO);
    CHECK(fixture->channel(CALM).volume == 1);
    // A voice that can be heard lowers the music to a fifth: 1 * 0.2 = 0.2. The effects' own
    // volume of 0.5 doesn't enter into it.
    controller.setSFXVolume(0.5);
    CHECK(fixture->channel(CALM).volume == doctest::Approx(0.2));
    controller.toggleSFXMute();
    CHECK(fixture->channel(CALM).volume == 1);
    controller.toggleSFXMute();
    CHECK(fixture->channel(CALM).volume == doctest::Approx(0.2));
}

TEST_CASE("sound: the volume depends on the caller, the player's settings and whether a voice speaks") {
    auto fixture = make<SoundFixture>();
    auto& controller = fixture->controller();
    fixture->play(CALM, 0.5);
    fixture->play(HELLO);
    CHECK(fixture->channel(CALM).volume == doctest::Approx(0.1));
    // Effects are lowered beside a voice as well: 0.5 * 0.2 = 0.1.
    fixture->play(SHOT, 0.5);
    CHECK(fixture->channel(SHOT).volume == doctest::Approx(0.1));
    controller.playSound(BYE);
    controller.setMusicVolume(1);  // while the next voice is loading
    CHECK(fixture->channel(CALM).volume == doctest::Approx(0.1));
    fixture->arrive(BYE);
    CHECK(fixture->channel(HELLO).stopped);
    CHECK(fixture->channel(BYE).volume == 1);
    CHECK(fixture->channel(CALM).volume == doctest::Approx(0.1));
    controller.setSFXVolume(0.5);
    CHECK(fixture->channel(BYE).volume == 0.5);
    // Without a voice the factor 0.2 is gone. The music is back at 0.5, and the effect has 0.5
    // from its caller times 0.5 from the settings, which is 0.25.
    fixture->end(BYE);
    CHECK(fixture->channel(CALM).volume == 0.5);
    CHECK(fixture->channel(SHOT).volume == 0.25);

    controller.toggleSFXMute();
    CHECK(fixture->channel(SHOT).volume == 0);
    CHECK(!fixture->channel(SHOT).stopped);
    // Emptied so that the check below sees just the requests made while effects are muted.
    fixture->requested.clear();
    controller.playSound(HELLO);
    CHECK(fixture->requested.empty());
    controller.setSFXVolume(1);
    controller.toggleSFXMute();
    CHECK(fixture->channel(SHOT).volume == 0.5);

    Display display;
    // The fade goes from 0.5 to 1 in 2 seconds and slows down towards its end. At half time 1 -
    // 0.5 * 0.5 = 0.75 of the way is done: 0.5 + 0.5 * 0.75 = 0.875.
    controller.fadeSound(CALM, 1, 2);
    display.pass(1000);
    CHECK(fixture->channel(CALM).volume == doctest::Approx(0.875));
    controller.pauseSound(CALM);
    display.pass(1000);
    // The second that passed during the pause doesn't count. After 500 ms more the fade is at 1.5
    // of 2 seconds: 1 - 0.25 * 0.25 = 0.9375 of the way, which gives 0.96875. The volume passed
    // here doesn't restart it.
    controller.playSound(CALM, 0.5);
    display.pass(500);
    CHECK(fixture->channel(CALM).volume == doctest::Approx(0.96875));  // the fade has gone on from where it was paused
    display.pass(600);
    CHECK(fixture->channel(CALM).volume == 1);

    // A fade of 0 seconds takes effect at once, without a turn of the display, and the last
    // argument stops the sound at its end.
    controller.fadeSound(CALM, 0.2, 0, true);
    CHECK(fixture->channel(CALM).volume == doctest::Approx(0.2));
    CHECK(fixture->channel(CALM).stopped);
}
