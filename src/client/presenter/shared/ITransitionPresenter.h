#pragma once
#include <memory>

#include "presenter/ICastovarPresenter.h"

class StateEvent;

// For the loading screen between two states of the game.
class ITransitionPresenter : public ICastovarPresenter {
public:
    virtual void addEvents(std::shared_ptr<StateEvent> init, std::shared_ptr<StateEvent> cleanup) = 0;
    virtual void sendEvents() = 0;  // sends the event that ends the old state, then the one that starts the new state
    virtual void transitionComplete() = 0;  // the new state has been loaded
    virtual void turnBack() = 0;            // called when the server hasn't answered for too long
    virtual void updateView() = 0;

    virtual std::string connectingText() const = 0;  // key of the text that says what is being reached, or "..."
    virtual double estimatedLoadCompleted() const = 0;
    virtual bool hasWaiting() const = 0;  // whether urgent files are still being loaded
    virtual bool trackAnalytics() const = 0;

    virtual bool failed() const = 0;
    virtual void setFailed(bool failed) = 0;

    virtual void addCompleteListener(const Listener<>& listener) = 0;
    virtual void removeCompleteListener(const Listener<>& listener) = 0;
    virtual void addUpdateListener(const Listener<>& listener) = 0;
    virtual void removeUpdateListener(const Listener<>& listener) = 0;
};
