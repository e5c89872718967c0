#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IGameOfChancePresenter.h"

// What the battles of the last minutes still hold, all in one list. New ones are added at its end.
class GameOfChanceListView : public PresentedView<IGameOfChancePresenter> {
    void init() override;
    void add(const IGameOfChancePresenter::Reroll& offer);

    std::shared_ptr<Label> _empty;
    std::shared_ptr<ScrollArea> _area;
    int _count = 0;
};
