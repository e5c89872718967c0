/*
 * Puts a client through lost connections and vanished battle servers, and checks that the player
 * finds his place and his input again. Each test runs on the Outage fixture, which starts a
 * server, then the Meddler that disturbs the line, then a session. lose() breaks the line and
 * expects DisconnectedView, awaitReturn() lets the session run until that view is gone, and the
 * test then looks at the screen or the models.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <algorithm>

#include "base/Clock.h"
#include "event/StarbaseEvent.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "model/battle/BattleModel.h"
#include "model/player/CurrentUser.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/warfront/WarfrontModel.h"
#include "pavrel/View.h"
#include "presenter/shared/IMissionPresenter.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "tests/play/Meddler.h"
#include "tests/play/Session.h"
#include "ui/modal/mail/NewMailView.h"
#include "ui/start/ErrorViews.h"

namespace {

// A client on a server of its own. lose() breaks the connection in such a way that the client connects again by itself.
struct Outage {
    bool isLost() const { return ViewController::instance().getView<DisconnectedView>() != nullptr; }
    void lose() {
        line.breakLines(false);
        // Nothing is awaited here: the client has to show the loss by the time breakLines()
        // returns.
        CHECK(isLost());
    }
    void awaitReturn() {
        session.await([this] { return !isLost(); });
    }

    // The order of these members matters. The session is built last, as it needs the server's
    // page, and is destroyed first, while the server still exists.
    ServerProcess server;
    Meddler line{1};
    Session session{server.page};
};

// Hears whether the client gives up a change of place: it then leads the player back with such a notice.
struct Ear : Object {
    void hear(ToastEvent& toast) { gaveUp |= toast.toastType == &ToastEnum::NEWS; }
    bool gaveUp = false;
};

}  // namespace

TEST_CASE_FIXTURE(Outage, "outage: the game goes on when the server is reached again within a minute") {
    session.becomeCaptain();
    session.clearDesk();
    auto write = [this] {
        showView<NewMailView>([](auto& view) { view.setMessageInfo("Ann", "8", "RE: Truce"); });
        session.pass(700);
    };
    // Ctrl+Return falls into the outage, so the text has to survive as a draft and turn up again
    // when write() opens the letter anew. The rounds type "We 1", "We 20" and "We 40", and the
    // check at the end expects the three in a row.
    for (int seconds : {1, 20, 40}) {
        CAPTURE(seconds);
        write();
        session.type("We " + std::to_string(seconds));
        line.down = true;
        lose();
        session.press(SDLK_RETURN, KMOD_LCTRL);
        const double end = Clock::exact() + seconds * 1000;
        session.await([&] { return Clock::exact() >= end; });  // not pass(), which takes longer on a busy machine
        session.look("outage-" + std::to_string(seconds));
        line.down = false;
        awaitReturn();
        lose();  // again, while DisconnectedView is still fading out
        awaitReturn();
        session.arrive(StateEvent::GAME_STARBASE);
        session.look("outage-over-" + std::to_string(seconds));
    }
    write();
    session.look("letter");
    CHECK(session.sees("We 1We 20We 40"));
}

TEST_CASE_FIXTURE(Outage, "outage: a new player goes on choosing his captain") {
    session.pass(1500);
    lose();
    session.pass(1000);
    session.look("faction-lost");
    awaitReturn();
    session.pass(1000);
    session.look("faction-back");
    session.choose("VUR");
    session.choose("OBERAN");
    session.click("Your name");
    session.type("Hanna");
    lose();
    // Return during the outage must not lose the name or end the choice: afterwards "Hanna" still
    // stands there, and ACCEPT has yet to be clicked.
    session.press(SDLK_RETURN);
    session.pass(1000);
    session.look("captain-lost");
    awaitReturn();
    session.pass(1000);
    session.look("captain-back");
    CHECK(session.sees("Hanna"));
    session.click("ACCEPT");
    session.arrive(StateEvent::GAME_STARBASE);
    CHECK(currentUser().name == "Hanna");
}

TEST_CASE_FIXTURE(Outage, "besieged base: entering it leads to its sector when the battle server is gone") {
    session.becomeCaptain();
    session.clearDesk();
    session.context.get<StarbaseModel>().homeBase()->battleServerAddress = "gone";
    session.context.events.dispatch(StarbaseEvent(StarbaseEvent::ENTER_BASE));
    session.arrive(StateEvent::GAME_SECTOR);
    session.look("besieged");
}

TEST_CASE_FIXTURE(Outage, "outage: ended battles are forgotten, and a simulation that goes on is joined again") {
    session.becomeCaptain();
    session.clearDesk();
    WarfrontUpdateResponse news;
    news.warfronts = {make<WarfrontData>()};
    news.warfronts[0]->id = "over";
    auto& warfront = session.context.get<WarfrontModel>();
    warfront.importData(news);
    auto home = session.context.get<StarbaseModel>().homeBase();
    // The warfront and the mission address are both made up in the client's models alone. The
    // server knows neither, so coming back has to clear both.
    home->instancedMissionAddress = "over";
    lose();
    awaitReturn();
    session.arrive(StateEvent::GAME_STARBASE);
    CHECK(std::ranges::none_of(warfront.battles(), [](auto& battle) { return battle->id == "over"; }));
    CHECK(home->instancedMissionAddress.empty());

    auto ear = make<Ear>();
    // Added before the mission starts, so that a notice on the way into the battle is heard too.
    session.context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Ear::hear>(ear.get()));
    session.context.presenter<IMissionPresenter>()->startInstancedMission("M39");  // a mission with a long battle
    session.arrive(StateEvent::GAME_BATTLE);
    CHECK_FALSE(ear->gaveUp);
    // A copy from before the loss. Comparing it at the end shows that the client has joined the
    // same simulation, not a new one.
    const std::string battle = home->instancedMissionAddress;
    session.look("simulation");
    lose();
    awaitReturn();
    session.pass(3000);
    session.arrive(StateEvent::GAME_BATTLE);
    session.look("simulation-back");
    CHECK(session.context.get<BattleModel>().battleServerAddress == battle);
}
