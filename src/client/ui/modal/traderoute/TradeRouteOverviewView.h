#pragma once
#include <array>
#include <set>

#include "pavrel/View.h"
#include "presenter/starbase/ITradePresenter.h"
#include "ui/kit/Amounts.h"

// The base's places for trade contracts. Each place is locked, shows the offers of the corporations, or shows a running
// contract.
class TradeRouteOverviewView : public PresentedView<ITradePresenter> {
private:
    using Route = std::shared_ptr<TradeRouteVO>;
    void init() override;
    void refresh();
    std::vector<unsigned> state() const;
    void placeContracts(std::vector<Route> contracts, int open);
    void tick();
    void choose(int place, const std::string& corporation);
    void greet(const TradeRouteVO& route);
    void say(PrototypeVOPtr agent, const char* group);
    std::shared_ptr<Widget> locked(int place);
    std::shared_ptr<Widget> choice(int place, const std::vector<Route>& offers);
    std::shared_ptr<Widget> offer(int place, const Route& route);
    std::shared_ptr<Widget> running(const Route& route);
    std::shared_ptr<Widget> house(const TradeRouteVO& route, const Resources& yield, const char* line);
    Resources yield(const PrototypeVOPtr& contract, double productivity, double payout, double frequency) const;
    double timeLeft(const TradeRouteVO& route) const;

    std::vector<unsigned> _state;  // the state() for which the window was last built
    // for each place, the corporation whose offer is shown; empty while the place lists all corporations
    std::array<std::string, 3> _chosenCorporations;
    std::array<Route, 3> _contracts;   // for each place, the running contract; null for none
    std::set<std::string> _accepted;   // ids of contracts whose offer the player has accepted, until the answer
    std::set<std::string> _cancelled;  // ids of contracts that the player has cancelled himself
    std::array<std::shared_ptr<Widget>, 3> _places;
    std::shared_ptr<Amounts> _total;
    std::vector<Action> _clocks;
};
