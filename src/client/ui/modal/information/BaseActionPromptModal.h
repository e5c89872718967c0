#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// Suggests construction, research and trade to an inexperienced player who has entered his base.
class BaseActionPromptModal : public PresentedView<IUIPresenter> {
public:
    static constexpr unsigned BUILD_ACTION = 1, TRADE_ACTION = 2, RESEARCH_WEAPONS_ACTION = 4,
                              RESEARCH_DEFENSE_ACTION = 8, RESEARCH_TECH_ACTION = 16, RESEARCH_SHIPS_ACTION = 32;
    unsigned actionTypes = 0;  // bits of the actions that are possible now; set it before the window is shown

private:
    void init() override;
    void closed() override;
    void addColumn(int column, const std::string& picture, const char* key, Action open,
                   const std::string& people = "");
};
