#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// For the screens of a place (starbase, sector or battle), which end when the player leaves it.
class IGamePresenter : public ICastovarPresenter {
public:
    virtual void confirmReady() = 0;  // the place has been loaded and can be shown
    virtual void cleanup() = 0;       // tells the cleanup listeners that the player leaves the place
    virtual void addCleanupListener(const Listener<>& listener) = 0;  // called once, when the player leaves the place
    virtual void removeCleanupListener(const Listener<>& listener) = 0;

    virtual std::shared_ptr<Entity> getEntity(const std::string& id) const = 0;
};
