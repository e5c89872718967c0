/*
 * Checks in what order ToastController shows waiting toasts, for how long and in which game
 * states. Tests queue Notice views with short texts, move a manual clock and compare the joined
 * texts of the views that ViewController currently holds. An empty string therefore means that no
 * view is open, and two views at once would show up as two texts in a row.
 */
#include <doctest/doctest.h>

#include "Application.h"
#include "base/Clock.h"
#include "base/Loop.h"
#include "controller/GameController.h"
#include "controller/command/Bindings.h"
#include "controller/toast/ToastController.h"
#include "event/StarbaseEvent.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "model/Transition.h"
#include "model/battle/BattleModel.h"
#include "pavrel/View.h"

namespace {

// A view that consists of a text by which tests recognise it. Its layer can be chosen, so that it
// can also stand for a loading screen.
struct Notice : View {
    explicit Notice(std::string text, ViewEnum layer = ViewEnum::HOVER) : text(std::move(text)), layer(layer) {}
    void init() override { _mute = true; }
    void addEffects() override {}
    ViewEnum type() const override { return layer; }
    const std::string text;
    const ViewEnum layer;
};

struct ToastFixture {
    ToastFixture() { bindAll(context); }
    void add(const ToastKind& kind, const std::string& text) {
        context.get<ToastController>().addToast(kind, make<Notice>(text));
    }
    // Sets the state before the event goes out, so listeners that read STATE already find the new
    // one. Some tests set STATE alone, to see that the next toast obeys it without an event.
    void enter(const char* state) {
        application->STATE = state;
        context.events.dispatch(StateEvent(state));
    }
    std::string shown() {
        std::string all;
        // The cast requires that tests open no views but Notice.
        for (auto& view : context.get<ViewController>().currentViews()) all += static_cast<Notice&>(*view).text;
        return all;
    }
    std::string after(double milliseconds) {
        clock.advance(milliseconds);
        // Moving the clock alone changes nothing on the screen, so one turn of the loop follows.
        Loop::turn();
        return shown();
    }
    // Declared before the context, so it is constructed first and destroyed last.
    ManualClock clock;
    Context context;
};

}  // namespace

TEST_CASE_FIXTURE(ToastFixture,
                  "toasts: one is shown at a time, urgent kinds first, each only in the game states that allow it") {
    application->STATE = StateEvent::GAME_SECTOR;
    add(ToastEnum::WRONG, "no");
    add(ToastEnum::WRONG, "no again");  // dropped, as only one of this kind may wait
    add(ToastEnum::BLUEPRINT, "part");
    add(ToastEnum::TRANSACTION_COMPLETE, "built");
    // Added last but shown next, ahead of the two kinds that have waited longer.
    add(ToastEnum::LEVEL_UP, "level");
    CHECK(shown() == "no");
    CHECK(after(2799) == "no");
    CHECK(after(1) == "level");
    enter(StateEvent::GAME_BATTLE);
    CHECK(after(5000) == "");  // the others wait until the battle is over
    add(ToastEnum::BUBBLE_ALERT, "alarm");
    CHECK(shown() == "alarm");
    context.get<ToastController>().killCurrentToast();
    CHECK(shown() == "");
    enter(StateEvent::GAME_SECTOR);
    CHECK(shown() == "part");
    // No event is sent here. The blueprint toast runs its full 4000 ms, and the next one is chosen
    // by the new state.
    application->STATE = StateEvent::GAME_STARBASE;
    CHECK(after(4000) == "built");
    CHECK(after(2000) == "");
    add(ToastEnum::WRONG, "no");
    CHECK(shown() == "no");
    // Unlike the kind above, several toasts of this kind may wait, and they appear in the order in
    // which they were added.
    for (const char* enemy : {"patrol", "neighbour"}) add(ToastEnum::NEWS, enemy);
    CHECK(after(2800) == "patrol");
    CHECK(after(5000) == "neighbour");
    CHECK(after(5000) == "");
    add(ToastEnum::WRONG, "no");

    add(ToastEnum::MISSION_NEW, "new");
    add(ToastEnum::ACHIEVEMENT, "award");
    context.get<ToastController>().withdraw(ToastEnum::MISSION_NEW);  // its mission has been accepted meanwhile
    CHECK(after(2800) == "award");
    // This one is already on the screen, so withdrawing it closes it at once.
    context.get<ToastController>().withdraw(ToastEnum::ACHIEVEMENT);
    CHECK(shown() == "");
}

TEST_CASE_FIXTURE(ToastFixture, "toasts: a replay delays no news, and news that has ended meanwhile is dropped") {
    bool over = false;
    enter(StateEvent::GAME_BATTLE);
    // The callback tells whether the news is out of date. It is asked again later, so over can
    // change while the toast waits.
    context.get<ToastController>().addToast(ToastEnum::NEWS, make<Notice>("raiders"), [&] { return over; });
    add(ToastEnum::TRANSACTION_COMPLETE, "built");
    CHECK(shown() == "");
    over = true;
    context.get<BattleModel>().isReplay = true;
    // The same state is entered again, now as a replay. The raiders are dropped, and the finished
    // order still has to wait.
    enter(StateEvent::GAME_BATTLE);
    CHECK(shown() == "");
    add(ToastEnum::NEWS, "others");
    CHECK(shown() == "others");
}

TEST_CASE_FIXTURE(ToastFixture, "toasts: those that are added during a loading screen are shown after it") {
    auto loading = make<Notice>("...", ViewEnum::LOADING);
    context.get<ViewController>().notify(loading);
    add(ToastEnum::TRANSACTION_COMPLETE, "built");
    enter(StateEvent::GAME_STARBASE);
    context.events.dispatch(StarbaseEvent(StarbaseEvent::WELCOME_BACK));
    // The 5000 ms behind the loading screen don't use up the toast's own time: it still gets its
    // full 2000 ms below.
    CHECK(after(5000) == "...");
    loading->destroy();
    // The result isn't needed, but the controller has to exist before onRest fires.
    context.get<GameController>();
    context.get<Transition>().onRest.dispatch();
    CHECK(after(1999) == "built");
    CHECK(after(1) == "");
}
