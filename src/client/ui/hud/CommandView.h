#pragma once
#include "presenter/shared/ICommandPresenter.h"
#include "ui/hud/Hud.h"

class ITradePresenter;
class TabComponent;

// The panel with two tabs: the base's resources and trade contracts, and the player's fleets in space.
class CommandView : public HudView<ICommandPresenter> {
public:
    void inject(Context& context) override;

private:
    enum Tab { RESOURCES, FLEETS };
    void init() override;
    void onStateChange(const std::string& state) override;
    void showTab(Tab tab);
    void setMinimized(bool minimized);

    void buildResources();
    void showResources();
    void showTrade();
    void openTrade(int slot);

    void buildFleets();
    void showFleets();
    void keepPlaces(const std::vector<std::shared_ptr<FleetVO>>& out);
    void showFleet();
    void showFleetDetails();
    void choose(const std::string& fleet);
    void tick();

    std::shared_ptr<ITradePresenter> _tradePresenter;
    std::shared_ptr<Widget> _panel;  // when minimized, the panel slides down until only its tabs are visible
    std::shared_ptr<TabComponent> _tabs;
    std::shared_ptr<BitmapButton> _minimize, _maximize;
    std::shared_ptr<Widget> _resourcesTab, _fleetsTab, _fleetButtons, _fleetDetails;

    struct Resource {
        std::shared_ptr<Label> amount;
        std::shared_ptr<ProgressBar> bar;
    };
    std::vector<Resource> _resources;
    struct Contract {
        std::shared_ptr<Slot> slot;
        std::shared_ptr<Image> lock, free;
        std::shared_ptr<Label> words, time;
        std::shared_ptr<TradeRouteVO> route = {};  // null without a contract
    };
    std::vector<Contract> _trade;

    class FleetRow;
    std::vector<std::shared_ptr<FleetRow>> _rows;
    // fleet ids by row position; empty where a fleet came home while the pointer was on the rows
    std::vector<std::string> _fleetsByRow;
    std::shared_ptr<Formation> _formation;
    std::shared_ptr<Label> _fleetName, _status, _target, _cargo, _travelTime;
    std::string _shown;  // id of the fleet whose details are shown; empty for none
};
