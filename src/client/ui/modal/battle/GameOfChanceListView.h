#pragma once
#include <map>

#include "pavrel/View.h"
#include "presenter/shared/IGameOfChancePresenter.h"

class ChancePanel;

// The offers of the last battles in one list: scans of wrecks and exchanges of blueprints. New offers are added at the
// end.
class GameOfChanceListView : public PresentedView<IGameOfChancePresenter> {
    void init() override;
    void add(const IGameOfChancePresenter::Reroll& offer);
    void updateEmptyText();

    std::shared_ptr<Label> _empty;
    std::shared_ptr<ScrollArea> _area;
    std::map<std::string, std::shared_ptr<ChancePanel>> _panels;  // by battle key
};
