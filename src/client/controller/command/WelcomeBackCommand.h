#pragma once
#include "event/StarbaseEvent.h"

class Context;
class IPrototype;

// Shows the next greeting that the player hasn't seen yet: when he has arrived at his base, and whenever he has closed
// the previous greeting. Battles that he doesn't know yet are announced first.
struct WelcomeBackCommand {
    Context& context;
    void execute(StarbaseEvent& event);

private:
    bool isBusy() const;
    void showNext();
    bool suggestFullScreen();
    void suggestAction();
    unsigned actions() const;
    unsigned research() const;
    bool canBegin(const IPrototype& research) const;
    void showOffer();
};
