#include <doctest/doctest.h>

#include "controller/command/Bindings.h"
#include "controller/sound/SoundController.h"
#include "event/RequestLoadEvent.h"
#include "model/asset/AssetModel.h"
#include "platform/Tween.h"
#include "tests/platform/Display.h"
#include "tests/platform/Fakes.h"

namespace {

const std::string SHOT = "sounds/sfx/shot.mp3";
const std::string CALM = "sounds/music/calm.mp3";
const std::string FIGHT = "sounds/music/fight.mp3";
const std::string HELLO = "sounds/vo/hello.mp3";
const std::string BYE = "sounds/vo/bye.mp3";

struct Room : Object {
    std::vector<std::string> requested;
    std::map<std::string, std::shared_ptr<FakeSound>> sounds;
    Context context;

    Room() {
        bindAll(context);
        context.events.add<RequestLoadEvent>(RequestLoadEvent::REQUEST, on<&Room::onRequest>(this));
    }
    void onRequest(RequestLoadEvent& event) { requested.push_back(event.url); }
    SoundController& controller() { return context.get<SoundController>(); }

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
        REQUIRE(sounds[url]);
        REQUIRE(!sounds[url]->played.empty());
        return *sounds[url]->played.back();
    }
    std::size_t plays(const std::string& url) { return sounds[url]->played.size(); }
    void end(const std::string& url) { channel(url).onComplete.dispatch(); }
};

}  // namespace

TEST_CASE("sound: a file is requested once, played when it has loaded, and never played twice at a time") {
    auto room = make<Room>();
    auto& controller = room->controller();
    controller.playSound("");
    controller.playSound(SHOT, 0.5, 0, 3);
    controller.playSound(SHOT, 0.1);
    CHECK(room->requested == std::vector<std::string>{SHOT});
    room->arrive(SHOT);
    CHECK(room->channel(SHOT).volume == 0.5);
    CHECK(room->channel(SHOT).loops == 3);
    CHECK(!room->context.get<AssetModel>().getFromCache(SHOT));

    controller.playSound(SHOT);
    CHECK(room->plays(SHOT) == 1);
    room->channel(SHOT).at = 700;
    room->end(SHOT);
    controller.playSound(SHOT);
    CHECK(room->channel(SHOT).start == 0);
    room->channel(SHOT).at = 700;
    controller.pauseAllSounds();
    CHECK(room->channel(SHOT).stopped);
    controller.playAllSounds();
    CHECK(room->plays(SHOT) == 3);
    CHECK(room->channel(SHOT).start == 700);
}

TEST_CASE("music: only the piece that was requested last plays") {
    auto room = make<Room>();
    auto& controller = room->controller();
    room->play(CALM);
    controller.playSound(FIGHT);
    CHECK(!room->channel(CALM).stopped);  // until the next piece has loaded
    controller.playSound("sounds/music/late.mp3");
    controller.playSound(FIGHT);
    room->arrive("sounds/music/late.mp3");
    CHECK(room->plays("sounds/music/late.mp3") == 0);
    room->arrive(FIGHT);
    CHECK(room->channel(CALM).stopped);

    room->channel(FIGHT).at = 4000;
    controller.toggleMusicMute();
    CHECK(room->channel(FIGHT).stopped);
    controller.toggleMusicMute();
    CHECK(room->channel(FIGHT).start == 4000);

    controller.toggleMusicMute();
    controller.playSound(CALM);  // plays as soon as music is on again
    controller.toggleMusicMute();
    room->arrive(CALM);
    CHECK(!room->channel(CALM).stopped);

    controller.playSound(FIGHT);
    controller.stopSound(FIGHT);  // before it has loaded
    room->arrive(FIGHT);
    CHECK(room->plays(FIGHT) == 0);
}

TEST_CASE("sound: the volume depends on the caller, the player's settings and whether a voice speaks") {
    auto room = make<Room>();
    auto& controller = room->controller();
    room->play(CALM, 0.5);
    room->play(HELLO);
    CHECK(room->channel(CALM).volume == doctest::Approx(0.1));
    room->play(SHOT, 0.5);
    CHECK(room->channel(SHOT).volume == doctest::Approx(0.1));
    controller.playSound(BYE);
    controller.setMusicVolume(1);  // while the next voice is loading
    CHECK(room->channel(CALM).volume == doctest::Approx(0.1));
    room->arrive(BYE);
    CHECK(room->channel(HELLO).stopped);
    CHECK(room->channel(BYE).volume == 1);
    CHECK(room->channel(CALM).volume == doctest::Approx(0.1));
    controller.setSFXVolume(0.5);
    CHECK(room->channel(BYE).volume == 0.5);
    room->end(BYE);
    CHECK(room->channel(CALM).volume == 0.5);
    CHECK(room->channel(SHOT).volume == 0.25);

    controller.toggleSFXMute();
    CHECK(room->channel(SHOT).volume == 0);
    CHECK(!room->channel(SHOT).stopped);
    room->requested.clear();
    controller.playSound(HELLO);
    CHECK(room->requested.empty());
    controller.setSFXVolume(1);
    controller.toggleSFXMute();
    CHECK(room->channel(SHOT).volume == 0.5);

    Display display;
    controller.fadeSound(CALM, 1, 2);
    display.pass(1000);
    CHECK(room->channel(CALM).volume == doctest::Approx(0.875));
    controller.pauseSound(CALM);
    display.pass(1000);
    controller.playSound(CALM, 0.5);
    display.pass(500);
    CHECK(room->channel(CALM).volume == doctest::Approx(0.96875));  // the fade has gone on from where it was paused
    display.pass(600);
    CHECK(room->channel(CALM).volume == 1);

    controller.fadeSound(CALM, 0.2, 0, true);
    CHECK(room->channel(CALM).volume == doctest::Approx(0.2));
    CHECK(room->channel(CALM).stopped);
}
