#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IEventPresenter.h"

// The current event: its objective, and the rewards with the scores that they require.
class EventView : public PresentedView<IEventPresenter> {
private:
    struct Tier {
        std::string blueprint;
        double required;
    };
    void init() override;
    void refresh();
    std::vector<Tier> tiers() const;  // the rewards that the player's faction can get
    void addTier(const Tier& tier, double x, bool reached, bool target);
    void addArrow(double x, double score, double required, double reached, bool target);
    void addProgress(const Tier& target, double score, double base);

    std::shared_ptr<EventVO> _event;
    std::shared_ptr<Widget> _tiers;
};
