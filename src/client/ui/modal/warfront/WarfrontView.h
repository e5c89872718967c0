#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IWarfrontPresenter.h"

// The battles between players that are being fought, the newest first. A click on a battle opens it for watching.
class WarfrontView : public PresentedView<IWarfrontPresenter> {
    void init() override;
    void refresh();
    std::shared_ptr<Widget> row(const std::shared_ptr<WarfrontData>& battle);

    std::shared_ptr<Label> _empty;
    std::shared_ptr<ScrollList> _list;
};
