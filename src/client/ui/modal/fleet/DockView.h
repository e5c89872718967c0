#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IFleetPresenter.h"

class ActionComponent;
class ActionInProgressComponent;
class FleetButton;
class ProgressBar;
class ResourceComponent;
class ShipButton;
class StatBar;
class Timer;

// Assigns ships to fleets, repairs fleets and launches them.
class DockView : public PresentedView<IFleetPresenter> {
    void init() override;
    void addFleets();
    void addShips();
    void addFigures();
    void addRepair();
    void addOrders();

    void refresh();
    void showNoFleet();
    void showShips(bool repairing);
    void showFigures();
    void showOrders(bool repairing);
    void tick();

    bool isBusy() const;  // whether the fleet is away or under repair, so that its ships can't be changed
    bool canLeave(const FleetVO& fleet) const;
    void choose(int fleet);
    void chooseSlot(int slot);
    void changeShip();
    void addShip();
    void refitShip();
    void launch();
    void recall();
    void goToFleet();
    void rename();

    std::shared_ptr<FleetVO> _fleet;  // the fleet that is shown; null if the player has none
    int _slot = 0;

    std::vector<std::shared_ptr<FleetButton>> _fleets;
    std::vector<std::shared_ptr<ShipButton>> _ships;
    std::vector<std::shared_ptr<StatBar>> _stats;
    std::shared_ptr<Label> _status, _health, _name, _rating, _power, _hint, _siegeHint, _repairName;
    std::shared_ptr<ProgressBar> _powerBar;
    std::shared_ptr<BitmapButton> _nameButton, _shipButton, _refitButton, _visitButton, _launchButton;
    std::shared_ptr<ResourceComponent> _costs;
    std::shared_ptr<ActionComponent> _repair;
    std::shared_ptr<ActionInProgressComponent> _progress;
    std::shared_ptr<Timer> _timer;
};
