#pragma once
#include "model/leaderboard/LeaderboardVO.h"
#include "pavrel/View.h"
#include "presenter/shared/ILeaderboardPresenter.h"

class AccordianComponent;

// Rankings of players and alliances.
class LeaderboardView : public PresentedView<ILeaderboardPresenter> {
    using Entries = std::vector<LeaderboardEntryVO>;
    void init() override;
    void select(LeaderboardEnum::Scope scope, LeaderboardEnum::Type type);
    void showTitles();
    void refresh(const LeaderboardVO& board);

    std::shared_ptr<Widget> row(const LeaderboardEntryVO& entry, int index);
    void showValue(Widget& cell, double width, const LeaderboardEntryVO& entry, const std::string& faction);
    bool ofAlliances() const { return _scope >= LeaderboardEnum::ALLIANCE_GLOBAL; }
    const char* name() const;  // text key of the current ranking

    LeaderboardEnum::Scope _scope{};
    LeaderboardEnum::Type _type{};
    std::shared_ptr<AccordianComponent> _boards;
    std::shared_ptr<Label> _heading, _empty;
    std::shared_ptr<Widget> _board, _titles;
    std::vector<double> _edges;  // x of the left edge of each column, and of the right edge of the last column
    std::shared_ptr<ScrollList> _rows;
};
