/*
 * Joins two sources for the events window: the events themselves come from the event model, and
 * the player's scores and achievements from the achievement model. Requests for achievements go
 * through the player controller instead. Each source has its own signal, so a window that shows
 * both has to add a listener to each, after inject() has filled the pointers.
 */
#pragma once
#include "controller/PlayerController.h"
#include "model/achievement/AchievementModel.h"
#include "model/event/EventModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IEventPresenter.h"

class EventPresenter : public CastovarPresenter<IEventPresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_achievementModel, _eventModel, _playerController);
    }

    const Event& currentActiveEvent() const override { return _eventModel->currentActiveEvent(); }
    const Events& activeEvents() const override { return _eventModel->activeEvents(); }
    const Events& upcomingEvents() const override { return _eventModel->upcomingEvents(); }
    void addEventUpdatedListener(const Listener<const Event&, const Events&, const Events&>& listener) override {
        _eventModel->onEventsUpdated.add(listener);
    }

    double getScoreValueByName(const std::string& scoreKey) const override {
        return _achievementModel->getScoreValueByName(scoreKey);
    }
    void requestAchievements() override { _playerController->requestAchievements(); }
    /* The aliases of AchievementModel must name the same map types that IEventPresenter spells
       out, or this would no longer override its method. One listener gets both achievements and
       scores. */
    void onAddAchievementsUpdatedListener(
        const Listener<const AchievementModel::Achievements&, const AchievementModel::Scores&>& listener) override {
        _achievementModel->onAchievementsUpdated.add(listener);
    }

private:
    AchievementModel* _achievementModel = nullptr;
    EventModel* _eventModel = nullptr;
    PlayerController* _playerController = nullptr;
};
