#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// Behind the screens of a place: a starbase, a sector or a battle. They stay through its states and end with it.
class IGamePresenter : public ICastovarPresenter {
public:
    virtual void confirmReady() = 0;                                  // the place can be seen
    virtual void cleanup() = 0;                                       // the player leaves it
    virtual void addCleanupListener(const Listener<>& listener) = 0;  // heard once
    virtual void removeCleanupListener(const Listener<>& listener) = 0;

    virtual std::shared_ptr<Entity> getEntity(const std::string& id) const = 0;
};
