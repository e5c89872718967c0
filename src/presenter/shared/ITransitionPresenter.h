#pragma once
#include <memory>

#include "presenter/ICastovarPresenter.h"

class StateEvent;

// Behind the loading screen: the way from one state of the game to the next.
class ITransitionPresenter : public ICastovarPresenter {
public:
    virtual void addEvents(std::shared_ptr<StateEvent> init, std::shared_ptr<StateEvent> cleanup) = 0;
    virtual void sendEvents() = 0;          // the old state ends, then the new one begins
    virtual void transitionComplete() = 0;  // the new state is ready to be seen
    virtual void arrived() = 0;             // it is seen
    virtual void turnBack() = 0;            // the server has been silent for too long
    virtual void updateView() = 0;

    virtual std::string connectingText() const = 0;  // a text key, or dots
    virtual double estimatedLoadCompleted() const = 0;
    virtual bool hasWaiting() const = 0;  // something urgent is still loading
    virtual bool trackAnalytics() const = 0;

    virtual bool staysSoFar() const = 0;  // in the game, until the server tells where the way leads

    virtual bool failed() const = 0;
    virtual void setFailed(bool failed) = 0;

    virtual void addCompleteListener(const Listener<>& listener) = 0;
    virtual void removeCompleteListener(const Listener<>& listener) = 0;
    virtual void addUpdateListener(const Listener<>& listener) = 0;
    virtual void removeUpdateListener(const Listener<>& listener) = 0;
};
