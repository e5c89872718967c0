#pragma once
#include <string>

#include "base/Listener.h"

class Event;

// What every screen asks of its presenter. A screen never reaches a controller or a model by itself.
class ICastovarPresenter {
public:
    using StateListener = Listener<const std::string&>;

    virtual ~ICastovarPresenter() = default;
    virtual void highfive() = 0;  // a screen begins to use it
    virtual void shun() = 0;      // and has ended: the last one ends the presenter
    virtual void dispatch(Event& event) = 0;
    virtual void playSound(const std::string& url, double volume = 0.5) = 0;

    // The type of each state event that begins or ends the starbase, a sector or a battle.
    virtual void addStateListener(const StateListener& listener) = 0;
    virtual void removeStateListener(const StateListener& listener) = 0;

    // One for all presenters: while it is off, the panels around the world take no clicks.
    virtual bool hudEnabled() const = 0;
    virtual void setHudEnabled(bool enabled) = 0;

    virtual bool inFTE() const = 0;  // the first-time training runs: it leads from screen to screen
};
