#pragma once
#include "model/prototype/Resources.h"
#include "pavrel/View.h"
#include "presenter/shared/IGameOfChancePresenter.h"

// The contents of the daily crate. A blueprint among them can be completed for palladium.
class DailyRewardView : public PresentedView<IGameOfChancePresenter> {
public:
    struct Rewards {
        Resources resources;
        std::string buff, blueprint;  // names of their records; empty for none
    };
    Rewards rewards;  // set it before the window is shown
    void onEscapePressed() override {}

private:
    void init() override;
    void onStateChange(const std::string&) override {}
    void onClose() override;
    void addSlots(double y);
    int missingParts() const;
    void showBlueprint();

    std::shared_ptr<Widget> _blueprint;
    // whether the player has bought the missing parts; false again if the server refuses the purchase
    bool _bought = false;
};
