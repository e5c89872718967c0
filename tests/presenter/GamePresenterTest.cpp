/*
 * Runs a presenter made from the GamePresenter template through a state change, confirmReady() and
 * two calls of cleanup(), and compares what one screen heard.
 */
#include <doctest/doctest.h>

#include "controller/command/Bindings.h"
#include "controller/sound/SoundController.h"
#include "presenter/GamePresenter.h"

namespace {

struct PlacePresenter : GamePresenter<IGamePresenter> {};

struct Screen : Object {
    std::string heard;
    void onState(const std::string& state) { heard += state + ";"; }
    void onCleanup() { heard += "end;"; }
    void onReady() { heard += "ready;"; }
};

}  // namespace

TEST_CASE("game presenter: its screens stay while the state changes, and end once at cleanup()") {
    Context context;
    bindAll(context);
    // Names the class for the interface; from then on the interface alone is enough to get the
    // presenter.
    context.presenter<IGamePresenter, PlacePresenter>();
    auto presenter = context.presenter<IGamePresenter>();
    auto screen = make<Screen>();
    context.events.add<TransitionEvent>(TransitionEvent::TRANSITION_COMPLETE, on<&Screen::onReady>(screen.get()));
    presenter->highfive();
    presenter->addStateListener(on<&Screen::onState>(screen.get()));
    presenter->addCleanupListener(on<&Screen::onCleanup>(screen.get()));
    presenter->setHudEnabled(false);
    // This state event must neither reach the listener nor turn the HUD on again.
    context.events.dispatch(StateEvent(StateEvent::GAME_SECTOR));
    CHECK(!presenter->hudEnabled());
    presenter->confirmReady();
    presenter->cleanup();
    presenter->cleanup();
    CHECK(screen->heard == "ready;end;");
}
