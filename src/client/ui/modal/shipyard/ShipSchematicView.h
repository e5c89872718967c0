#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IShipyardPresenter.h"

// The hulls that the player's faction can build, by class. `pick` is called with the hull on which the player clicks.
class ShipSchematicView : public PresentedView<IShipyardPresenter> {
public:
    std::function<void(const PrototypeVOPtr&)> pick;

private:
    void init() override;
    void filterShips(const std::string& itemClass);
    std::shared_ptr<Widget> card(const PrototypeVOPtr& hull);

    std::shared_ptr<ScrollList> _cards;
};
