#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/ITradePresenter.h"

// A trading house tells of itself, or its agent has a word with the player.
class TradeRouteDialogView : public PresentedView<ITradePresenter> {
public:
    // Before it is shown. The action follows its end, however it comes.
    void setUpDialog(PrototypeVOPtr speaker, const std::string& text, Action ended = {});

private:
    void init() override;
    void closed() override;

    PrototypeVOPtr _speaker;
    std::string _text;
    Action _ended;
};

// The first line of a group, by its key; empty where an agent has nothing to say.
std::string lineOf(const ITradePresenter& presenter, const IPrototype& agent, const char* group, bool any = false);
