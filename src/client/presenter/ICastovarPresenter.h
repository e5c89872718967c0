#pragma once
#include <string>

#include "base/Listener.h"

class Event;

// What every screen gets from its presenter, through which the screen gives orders and follows changes in the game.
class ICastovarPresenter {
public:
    using StateListener = Listener<const std::string&>;

    virtual ~ICastovarPresenter() = default;
    virtual void highfive() = 0;  // a screen starts to use the presenter
    virtual void shun() = 0;      // a screen has closed; the presenter ends with its last screen
    virtual void dispatch(Event& event) = 0;
    virtual void playSound(const std::string& url, double volume = 0.5) = 0;

    // Called with the type of each StateEvent that starts or ends the starbase, a sector or a battle.
    virtual void addStateListener(const StateListener& listener) = 0;
    virtual void removeStateListener(const StateListener& listener) = 0;

    // Whether the panels around the world take clicks. All presenters share this value; each change of the place sets
    // it to true.
    virtual bool hudEnabled() const = 0;
    virtual void setHudEnabled(bool enabled) = 0;

    virtual bool inFTE() const = 0;  // whether the first-time training is running, which leads from screen to screen
};
