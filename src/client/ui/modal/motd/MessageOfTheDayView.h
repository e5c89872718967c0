#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

class PipComponent;

// The messages of the day, and a crate for each day in a row on which the player has come back.
class MessageOfTheDayView : public PresentedView<IUIPresenter> {
public:
    int first = 0;  // index of the message that is shown first

private:
    void init() override;
    void onClose() override;
    int skipped() const;
    void showMessage(int number);
    void showPips();
    void follow(const std::string& address);
    void showCrates();
    void addCrate(int day, int today, bool claimable);
    void update();
    void onReward(StarbaseDailyRewardResponse& reward);

    std::shared_ptr<ImageComponent> _banner;
    std::shared_ptr<ScrollArea> _area;
    std::shared_ptr<Label> _heading;
    std::shared_ptr<PipComponent> _pips;
    std::string _shown;  // key of the shown message
    std::shared_ptr<Widget> _crates;
    bool _claimable = false;
    int _nextCrate = 0;
};
