#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IShipyardPresenter.h"

// The hulls that the player's people build, by class. The one that is picked is handed back.
class ShipSchematicView : public PresentedView<IShipyardPresenter> {
public:
    std::function<void(const PrototypeVOPtr&)> pick;

private:
    void init() override;
    void filterShips(const std::string& itemClass);
    std::shared_ptr<Widget> card(const PrototypeVOPtr& hull);

    std::shared_ptr<ScrollList> _cards;
};
