#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// Suggests to a player who has come back what his crews could begin with.
class BaseActionPromptModal : public PresentedView<IUIPresenter> {
public:
    static constexpr unsigned BUILD_ACTION = 1, TRADE_ACTION = 2, RESEARCH_WEAPONS_ACTION = 4,
                              RESEARCH_DEFENSE_ACTION = 8, RESEARCH_TECH_ACTION = 16, RESEARCH_SHIPS_ACTION = 32;
    unsigned actionTypes = 0;  // before it is shown: those that make sense

private:
    void init() override;
    void closed() override;
    void addColumn(int column, const std::string& picture, const char* key, Action open,
                   const std::string& people = "");
};
