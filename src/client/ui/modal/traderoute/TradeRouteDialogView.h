#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/ITradePresenter.h"

// Shows the description of a corporation, or what its agent says to the player.
class TradeRouteDialogView : public PresentedView<ITradePresenter> {
public:
    enum Kind { AGENT, CORP };
    void setUpDialog(Kind kind, PrototypeVOPtr speaker, const std::string& text);  // call it before the window is shown

private:
    void init() override;

    Kind _kind = AGENT;
    PrototypeVOPtr _speaker;
    std::string _text;
};

enum class Line { FIRST, ANY };

// Returns the text key of the first or a random line in a group of the agent's dialogues. Empty if the group has no
// lines. `group` is the field of the agent's record that names the group.
std::string lineOf(const ITradePresenter& presenter, const IPrototype& agent, const char* group,
                   Line line = Line::FIRST);
