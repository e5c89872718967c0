#pragma once
#include "model/prototype/Resources.h"
#include "pavrel/View.h"
#include "presenter/shared/IGameOfChancePresenter.h"

// What was in the day's crate. A blueprint can be completed at once.
class DailyRewardView : public PresentedView<IGameOfChancePresenter> {
public:
    struct Rewards {
        Resources resources;
        std::string buff, blueprint;  // their records
    };
    Rewards rewards;  // before it is shown
    void onEscapePressed() override {}

private:
    void init() override;
    void onStateChange(const std::string&) override {}
    void onClose() override;
    void addSlots(double y);
    int missingParts() const;
    void showBlueprint();

    std::shared_ptr<Widget> _blueprint;
    bool _bought = false;  // the missing parts
};
