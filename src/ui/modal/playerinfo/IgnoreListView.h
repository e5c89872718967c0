#pragma once
#include "model/player/PlayerVO.h"
#include "pavrel/View.h"
#include "presenter/shared/IChatPresenter.h"

// Those whom the player doesn't want to hear, as soon as their names have come.
class IgnoreListView : public PresentedView<IChatPresenter> {
    void init() override;
    void onPlayer(PlayerVO& player);
    void refresh();

    std::vector<std::pair<std::string, std::string>> _players;  // ids and names
    std::shared_ptr<Label> _empty;
    std::shared_ptr<ScrollList> _list;
};
