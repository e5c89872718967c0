#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/ITradePresenter.h"

class Amounts;
class Image;
class Slider;

// A contract with a trading house: its terms, and what they bring an hour. One that runs can only be read; any other is
// bargained for with the agent of the house.
class TradeRouteContractView : public PresentedView<ITradePresenter> {
public:
    // Before it is shown: one of them.
    std::shared_ptr<TradeRouteVO> contract;
    void negotiate(const TradeRouteVO& route, PrototypeVOPtr kind);

private:
    void init() override;
    void addAgent();
    void addTerms();
    void addKinds();
    void addOffers();
    void refresh();
    void propose(bool bought);
    void answer(bool signs, bool bought);
    bool canGive() const;  // the player has the credits for the gift

    struct Term {
        double TradeRouteVO::*value;
        std::shared_ptr<Slider> slider;
        double steps;  // to one: what is agreed is what was read
    };
    bool _negotiating = false;
    bool _waiting = false;  // for the answer
    unsigned _end = 0;      // of the contract that was opened
    int _gift = 0;          // in credits
    PrototypeVOPtr _agent;
    std::vector<Term> _terms;
    std::shared_ptr<Amounts> _yield;
    std::shared_ptr<Image> _known;     // how well the house knows him,
    std::shared_ptr<Label> _standing;  // and what each round adds
    std::shared_ptr<Label> _price;     // of a gift, if one helps
    std::vector<std::shared_ptr<BitmapButton>> _offers;
};
