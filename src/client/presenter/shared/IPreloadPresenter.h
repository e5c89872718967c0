#pragma once
#include "base/Signal.h"
#include "presenter/ICastovarPresenter.h"

// For the first screens: loading, reconnecting, and creating a character.
class IPreloadPresenter : public ICastovarPresenter {
public:
    virtual void beginLoad() = 0;
    virtual void transitionToLoad() = 0;             // leaves the first screen, once its files are loaded
    virtual Signal<int>& beginSignal() = 0;          // sends the number of groups of files
    virtual Signal<int, int>& progressSignal() = 0;  // sends the number of loaded files, and of all files
    virtual Signal<>& loadCompleteSignal() = 0;
    virtual Signal<>& completeSignal() = 0;  // the client is ready for the server's messages

    virtual void sendCharacterToServer(const std::string& faction, const std::string& race) = 0;
    virtual void trackPlayerProgress(int stepID) = 0;
};
