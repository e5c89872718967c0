#pragma once
#include "base/Signal.h"
#include "presenter/ICastovarPresenter.h"

// Behind the first screens: loading, reconnecting, and the making of a character.
class IPreloadPresenter : public ICastovarPresenter {
public:
    virtual void beginLoad() = 0;
    virtual void transitionToLoad() = 0;             // the loading is over
    virtual Signal<int>& beginSignal() = 0;          // how many groups of files there are
    virtual Signal<int, int>& progressSignal() = 0;  // files that have come, and all
    virtual Signal<>& loadCompleteSignal() = 0;
    virtual Signal<>& completeSignal() = 0;  // the client is ready for the server's messages

    virtual void sendCharacterToServer(const std::string& faction, const std::string& race) = 0;
    virtual void trackPlayerProgress(int stepID) = 0;
};
