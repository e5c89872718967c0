#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/ITradePresenter.h"

// A trading house tells of itself, or its agent has a word with the player.
class TradeRouteDialogView : public PresentedView<ITradePresenter> {
public:
    enum Kind { AGENT, CORP };
    void setUpDialog(Kind kind, PrototypeVOPtr speaker, const std::string& text);  // before it is shown

private:
    void init() override;

    Kind _kind = AGENT;
    PrototypeVOPtr _speaker;
    std::string _text;
};

// The first line of a group, by its key; empty where an agent has nothing to say.
std::string lineOf(const ITradePresenter& presenter, const IPrototype& agent, const char* group, bool any = false);
