#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/ITradePresenter.h"

class Amounts;
class Image;
class Slider;

// A contract with a corporation: its terms, and what each round brings. A running contract can only be read; a new one
// is negotiated with the corporation's agent.
class TradeRouteContractView : public PresentedView<ITradePresenter> {
public:
    // Before the window is shown, set a running contract, or call negotiate() for a new one. The negotiation begins
    // with the terms of the last contract; without one, with the default terms and the kind `usual`.
    std::shared_ptr<TradeRouteVO> contract;
    void negotiate(const TradeRouteVO& route, PrototypeVOPtr usual);

private:
    void init() override;
    void onClose() override;
    void addAgent();
    std::shared_ptr<Widget> addStar(double x, double y);
    void addTerms();
    void addKinds();
    void addOffers();
    void refresh();
    void propose(bool bought);
    void answer(bool signs, bool bought);
    bool canPayGift() const;  // whether the player has enough credits for the gift

    struct Term {
        double TradeRouteVO::*value;
        std::shared_ptr<Slider> slider;
        // steps per unit, to which the term is rounded: the contract gets the value that the player reads
        double steps;
    };
    bool _negotiating = false;
    bool _waiting = false;  // whether the corporation hasn't answered the proposal yet
    unsigned _end = 0;      // end of the contract when the window was opened; 0 for a new one
    int _giftPrice = 0;     // price of a gift in credits
    PrototypeVOPtr _agent;
    std::vector<Term> _terms;
    std::shared_ptr<Amounts> _yield;
    std::shared_ptr<Image> _reputationBar;   // bar with the reputation at this corporation
    std::shared_ptr<Label> _reputationGain;  // reputation that each round adds
    std::shared_ptr<Label> _giftLabel;       // shows the price of a gift; null if a gift wouldn't help
    std::vector<std::shared_ptr<BitmapButton>> _offers;
};
