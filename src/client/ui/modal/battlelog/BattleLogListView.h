#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// The list of past battles, the latest first. A click on a battle shows its details.
class BattleLogListView : public PresentedView<IUIPresenter> {
    using Battles = std::vector<std::shared_ptr<BattleLogVO>>;
    void init() override;
    void refresh(const Battles& battles);
    std::shared_ptr<Widget> row(const std::shared_ptr<BattleLogVO>& battle);

    std::shared_ptr<Label> _empty;
    std::shared_ptr<ScrollList> _list;
};
