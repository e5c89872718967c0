/*
 * Runs the first loading phase and hands over to the transition into the game. init() connects the
 * presenter's signals and starts the load; progress scales the bar, and the end of the load leads
 * to transitionToLoad(), directly or after the login prompt has given an id. The view goes away on
 * the presenter's complete signal, not when loading ends.
 */
#include "ui/start/PreloadView.h"

#include <algorithm>

#include "Application.h"
#include "base/Loop.h"
#include "event/ServerEvent.h"
#include "model/player/CurrentUser.h"
#include "platform/LocalStore.h"
#include "platform/Shape.h"
#include "platform/Tween.h"
#include "ui/start/TransitionView.h"
#include "util/TimeLog.h"

void PreloadView::init() {
    constexpr auto PATIENCE = 500ms;
    TimeLog::startTimeLog(TimeLogEnum::PRELOAD_SCREEN);
    _frame = {0, 0, 1024, 400};
    auto groove = addChild(make<Container>(), 0, 360);
    groove->drawing().fill(0x222222).rectangle(0, 0, _frame.width, 40);
    _bar = groove->addChild(make<Container>(), 5, 5);
    _bar->drawing().fill(0x226622).rectangle(0, 0, _frame.width - 10, 30);
    _bar->setScaleX(0);
    setVisible(false);
    // The screen stays hidden until then; if it is gone by that time, whileAlive drops the
    // callback.
    Loop::after(PATIENCE, whileAlive(this, [this] { showPicture(); }));

    _presenter->progressSignal().add(on<&PreloadView::onProgress>(this));
    _presenter->loadCompleteSignal().add(on<&PreloadView::onLoadComplete>(this));
    _presenter->completeSignal().add(on<&View::destroy>(this));
    // Comes last, since a load that finishes at once could otherwise signal before the listeners
    // are added.
    _presenter->beginLoad();
}

void PreloadView::addEffects() {
    _effects = {EffectFactory::resizeEffect(), EffectFactory::simpleBackingEffect(1),
                EffectFactory::genericMoveEffect(Direction::UP, Direction::UP, 0, 0)};
}

void PreloadView::showPicture() {
    picture({0, 0, _frame.width, 350}, "LoadingScreen.png");
    setVisible(true);
    setAlpha(0);
    Tween::to(*this, 0.3, {.alpha = 1, .alongside = true});
}

void PreloadView::onProgress(int loaded, int total) {
    // 3 of 4 gives 0.75; a total of 0 is divided as 1, and the bar stops at full width.
    _bar->setScaleX(std::min(1.0, double(loaded) / std::max(total, 1)));
}

void PreloadView::onLoadComplete() {
    _loaded = true;
    ViewController::instance().showWaiting();  // opens the windows that waited for the interface's pictures
    bool unknown = application->CONNECTION_STATE == ServerEvent::NOT_CONNECTED;
    if (unknown && application->NETWORK != Application::NETWORK_KONGREGATE)
        askForPlayer();
    else
        _presenter->transitionToLoad();
}

void PreloadView::goOn() {
    // Before loading ends nothing happens here, because onLoadComplete() goes on by itself; with a
    // TransitionView already open, no second one is requested.
    if (_loaded && !closing() && !ViewController::instance().getView<TransitionView>()) _presenter->transitionToLoad();
}

// For a developer's client without a play platform: asks for the player's id.
void PreloadView::askForPlayer() {
    Value last = LocalStore("playerID").get("playerid");
    showInputAlert(
        "LOGIN", "Please Enter Your Player Id",
        {.text = last.text().empty() ? "1" : last.text(), .maxCharacters = 20, .accept = "Accept", .canCancel = false},
        [this](const std::string& id) { logIn(id); });
}

void PreloadView::logIn(const std::string& id) {
    // An empty id opens the prompt again and is neither stored nor used.
    if (id.empty()) return askForPlayer();
    LocalStore("playerID").set("playerid", id);
    currentUser().naid = id;
    _presenter->transitionToLoad();
}

void PreloadView::closed() {
    TimeLog::endTimeLog(TimeLogEnum::PRELOAD_SCREEN);
}
