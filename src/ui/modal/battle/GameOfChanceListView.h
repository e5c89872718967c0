#pragma once
#include <map>

#include "pavrel/View.h"
#include "presenter/shared/IGameOfChancePresenter.h"

class ChancePanel;

// What the battles of the last minutes still hold, all in one list. New ones are added at its end.
class GameOfChanceListView : public PresentedView<IGameOfChancePresenter> {
    void init() override;
    void add(const IGameOfChancePresenter::Reroll& offer);

    std::shared_ptr<Label> _empty;
    std::shared_ptr<ScrollArea> _area;
    std::map<std::string, std::shared_ptr<ChancePanel>> _panels;  // by the battle
};
