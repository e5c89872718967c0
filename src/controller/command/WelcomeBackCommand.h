#pragma once
#include "event/StarbaseEvent.h"

class Context;

// The player has come home, or has closed what he was welcomed with: the next thing is shown that he hasn't seen yet.
struct WelcomeBackCommand {
    Context& context;
    void execute(StarbaseEvent& event);

private:
    bool isBusy() const;
    bool callToBattle();
    void showNext();
    bool suggestFullScreen();
    void suggestAction();
    unsigned actions() const;
    unsigned research() const;
    void showOffer();
};
