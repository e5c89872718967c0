#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IFleetPresenter.h"

// The ships that belong to no fleet, by class. `choose` is called with the ship on which the player clicks.
class ShipSelectionView : public PresentedView<IFleetPresenter> {
public:
    std::function<void(const std::shared_ptr<ShipVO>&)> choose;

private:
    void init() override;
    void toggle(const std::string& itemClass);
    void refresh();
    std::shared_ptr<Widget> card(const std::shared_ptr<ShipVO>& ship);

    std::vector<std::shared_ptr<BitmapButton>> _filters;
    std::shared_ptr<Label> _empty;
    std::shared_ptr<ScrollList> _cards;
};
