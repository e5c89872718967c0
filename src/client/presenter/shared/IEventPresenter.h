#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// For the window with the game's events.
class IEventPresenter : public ICastovarPresenter {
public:
    using Event = std::shared_ptr<EventVO>;
    using Events = std::vector<Event>;

    virtual const Event& currentActiveEvent() const = 0;  // null if there is none
    virtual const Events& activeEvents() const = 0;
    virtual const Events& upcomingEvents() const = 0;
    virtual void addEventUpdatedListener(const Listener<const Event&, const Events&, const Events&>& listener) = 0;

    // The player's progress in events.
    virtual double getScoreValueByName(const std::string& scoreKey) const = 0;
    virtual void requestAchievements() = 0;
    virtual void onAddAchievementsUpdatedListener(
        const Listener<const std::map<std::string, std::shared_ptr<AchievementVO>>&,
                       const std::map<std::string, double>&>& listener) = 0;
};
