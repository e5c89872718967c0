#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IShipyardPresenter.h"

class ActionComponent;
class ActionInProgressComponent;
class ComponentSelection;
class ProgressBar;
class ResourceComponent;
class StatBar;
struct PurchaseVO;

// Designs a new ship or the refit of an existing one, and orders it. If the window is opened without a ship while the
// yard is working, it shows the ship on which the yard works.
class ShipyardView : public PresentedView<IShipyardPresenter> {
public:
    void refitShip(const ShipVO& ship);  // call it before the window is shown

    const std::vector<std::shared_ptr<ComponentSelection>>& components() const { return _slots; }

private:
    void init() override;
    void onClose() override;
    void addPlan();
    void addStats();
    void addOrders();
    void refresh();
    void showHull();
    void placeHull();
    void showSlots();
    void showStatus(const PurchaseVO& purchase);
    void change(const std::function<void(ShipVO&)>& edit);
    void chooseHull();
    void chooseModule(const std::string& slot);
    void rename();
    bool leavesFleet() const;
    bool lacksShipSlot();  // whether there is no room for a new ship; if so, tells the player
    bool canScrap() const;
    void scrap();

    std::shared_ptr<ShipVO> _refit;   // the ship with its planned refit; null if a new ship is designed
    std::shared_ptr<ShipVO> _ship;    // the ship or design that is shown
    std::shared_ptr<ShipVO> _before;  // the ship with which the stats of _ship are compared
    bool _working = false;            // whether the yard is working on this ship
    std::string _statusKey;           // text key of the last status, such as the reason why the ship can't be ordered

    std::shared_ptr<Container> _hull;
    std::shared_ptr<ImageComponent> _plan;
    std::shared_ptr<Widget> _names;
    std::vector<std::shared_ptr<ComponentSelection>> _slots;
    std::shared_ptr<Label> _name, _hullName, _count, _power, _status;
    std::vector<std::shared_ptr<StatBar>> _stats;
    std::shared_ptr<ProgressBar> _powerBar;
    std::shared_ptr<BitmapButton> _hullButton, _nameButton, _scrapButton;
    std::shared_ptr<ResourceComponent> _costs;
    std::shared_ptr<ActionComponent> _action;
    std::shared_ptr<ActionInProgressComponent> _progress;
};
