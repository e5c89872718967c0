/*
 * Holds the chosen group and the latest achievements, from which the whole list can be rebuilt.
 */
#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IAchievementPresenter.h"

class AccordianComponent;

// The achievements in groups, with the player's progress and the rewards that he can claim.
class AchievementView : public PresentedView<IAchievementPresenter> {
    using Achievements = IAchievementPresenter::Achievements;
    // Just declared here, as the header handles it through shared pointers alone.
    struct Ladder;
    void init() override;
    void select(const std::string& group);
    void onAchievements(const Achievements& achievements);
    void refresh();
    std::shared_ptr<Widget> row(const std::shared_ptr<Ladder>& ladder);
    void claim(AchievementVO& achievement);
    double creditsOf(const IPrototype& step) const;
    void addRewards(Widget& row, const IPrototype& step);

    std::string _group;
    // Empty until the first answer, which is how onAchievements() recognises that one.
    Achievements _achievements;
    std::shared_ptr<AccordianComponent> _groups;
    std::shared_ptr<Label> _count;
    std::shared_ptr<ScrollList> _list;
};
