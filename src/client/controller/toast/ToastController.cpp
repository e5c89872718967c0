/*
 * Shows notices one at a time, each for the duration of its kind, and keeps the others in a queue.
 * addToast() fills the queue, showToast() picks the next notice that fits the present place, and
 * the timer ends it through killCurrentToast(), which calls showToast() again. If nothing can be
 * shown, `_current` stays null and the queue waits for the next notice or for one of the events
 * that lead to resume().
 */
#include "controller/toast/ToastController.h"

#include <algorithm>
#include <utility>

#include "Application.h"
#include "Place.h"
#include "base/Loop.h"
#include "controller/fte/FTEController.h"
#include "controller/sound/SoundController.h"
#include "event/StarbaseEvent.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "event/TransactionEvent.h"
#include "model/battle/BattleModel.h"
#include "model/transaction/TransactionVO.h"
#include "pavrel/View.h"

struct ToastController::Toast {
    // Kinds are compared by address, so a notice must refer to the shared ToastKind and not to a
    // copy.
    const ToastKind& kind;
    std::shared_ptr<View> view;
    std::function<bool()> ended;

    int priority() const { return kind.priority; }
};

ToastController::ToastController() : _timer(make<Timer>(0s, 1)) {}

void ToastController::inject(Context& context) {
    _events = &context.events;
    context.fill(_battleModel, _fteController, _soundController, _viewController);
}

void ToastController::init() {
    _timer->complete.add(on<&ToastController::killCurrentToast>(this));
    auto retry = on<&ToastController::resume>(this);
    _events->add<StateEvent>(StateEvent::GAME_BATTLE, retry);
    _events->add<StateEvent>(StateEvent::GAME_SECTOR, retry);
    _events->add<StarbaseEvent>(StarbaseEvent::WELCOME_BACK, retry);  // in a base, the greetings come first
}

void ToastController::addTransactionToast(std::shared_ptr<IPrototype> prototype,
                                          std::shared_ptr<TransactionVO> transaction) {
    // Finished transactions aren't announced during the training.
    if (!prototype || !transaction || _fteController->running()) return;
    bool isFleet = transaction->type == TransactionEvent::STARBASE_REPAIR_FLEET;
    ToastEvent toast(isFleet ? ToastEnum::FLEET_REPAIRED : ToastEnum::TRANSACTION_COMPLETE);
    toast.prototype = std::move(prototype);
    toast.transaction = std::move(transaction);
    _events->dispatch(toast);
}

void ToastController::addToast(const ToastKind& kind, std::shared_ptr<View> view, std::function<bool()> ended) {
    auto alike = [&](const Toast& toast) { return &toast.kind == &kind; };
    // The notice on display counts as well: with a limit of 2, one shown and one waiting, a third
    // is dropped. A limit of 0 means no limit.
    int there = _queue.count(alike) + (_current && alike(*_current));
    if (kind.limit && there >= kind.limit) return;
    _queue.add(std::make_shared<Toast>(kind, std::move(view), std::move(ended)));
    if (!_current) showToast();
}

// Notices without a state of their own wait during a battle, but not during a recorded one.
bool ToastController::belongsHere(const Toast& toast) const {
    return *toast.kind.state ? application->STATE == toast.kind.state : !isInBattle() || _battleModel->isReplay;
}

// Waits while a loading screen would cover the notice: resume() shows it later. During the training, resume() does
// nothing, so notices are shown at once.
void ToastController::showToast() {
    auto covers = [](auto& view) { return view->type() == ViewEnum::LOADING && !view->closing(); };
    if (!_fteController->running() && std::ranges::any_of(_viewController->currentViews(), covers)) return;
    // Drops the waiting notices whose occasion has passed. `ended` is optional, and isn't asked
    // again once a notice is on display.
    while (_queue.getNext([](const Toast& toast) { return toast.ended && toast.ended(); })) {
    }
    // Notices that belong elsewhere remain in the queue.
    _current = _queue.getNext([this](const Toast& toast) { return belongsHere(toast); });
    if (!_current) return;
    _timer->delay = _current->kind.duration;
    _timer->reset();
    _timer->start();
    if (*_current->kind.sound) _soundController->playSound(_current->kind.sound, 0.49);
    _viewController->notify(_current->view);
}

void ToastController::killCurrentToast() {
    if (!_current) return;
    // withdraw() may come here before the time is up; the old countdown mustn't run on into the
    // next notice.
    _timer->reset();
    // `_current` is cleared first because showToast() may return early, and resume() works only
    // while it is null. The old view is kept for the check below.
    const auto last = std::exchange(_current, nullptr)->view;
    last->destroy();
    showToast();
    if (_current) last->setVisible(false);  // their texts would overlap while one fades out and the other in
}

void ToastController::withdraw(const ToastKind& kind) {
    auto alike = [&](const Toast& toast) { return &toast.kind == &kind; };
    // The queue is emptied before the current notice is ended, as killCurrentToast() would
    // otherwise bring up the next one of the same kind.
    while (_queue.getNext(alike)) {
    }
    if (_current && alike(*_current)) killCurrentToast();
}

void ToastController::resume() {
    // showToast() replaces `_current` without destroying its view, so it mustn't run while a
    // notice is on display.
    if (!_current && !_fteController->running()) showToast();
}
