/*
 * Declares the presenter behind the loading screen. A caller hands over the events with addEvents,
 * sets them going with sendEvents and reports the end with transitionComplete; views hear of it
 * through two signals, one for the end and one for changes.
 */
#pragma once
#include "base/Signal.h"
#include "model/Transition.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/ITransitionPresenter.h"

class GameController;
class LoadService;

class TransitionPresenter : public CastovarPresenter<ITransitionPresenter> {
public:
    void inject(Context& context) override;
    void init() override;
    void destroy() override;

    /* Both pointers are moved into the transition, so this presenter keeps no share in the events. */
    void addEvents(std::shared_ptr<StateEvent> init, std::shared_ptr<StateEvent> cleanup) override {
        _transition->begin(std::move(init), std::move(cleanup));
    }
    void sendEvents() override { _transition->change(); }
    void transitionComplete() override;
    void turnBack() override;
    /* Handles the localization event and can also be called directly to refresh the views. */
    void updateView() override { _update.dispatch(); }

    std::string connectingText() const override;
    double estimatedLoadCompleted() const override;
    bool hasWaiting() const override;
    /* Without a destination there is nothing to track. */
    bool trackAnalytics() const override { return !_transition->destination().empty(); }

    bool failed() const override { return _failed; }
    void setFailed(bool failed) override;

    void addCompleteListener(const Listener<>& listener) override { _complete.add(listener); }
    void removeCompleteListener(const Listener<>& listener) override { _complete.remove(listener); }
    void addUpdateListener(const Listener<>& listener) override { _update.add(listener); }
    void removeUpdateListener(const Listener<>& listener) override { _update.remove(listener); }

private:
    GameController* _gameController = nullptr;
    LoadService* _loadService = nullptr;
    Transition* _transition = nullptr;
    /* Changed only by setFailed, which also signals the update. */
    bool _failed = false;
    Signal<> _complete;
    Signal<> _update;
};
