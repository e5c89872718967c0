#pragma once
#include "model/player/PlayerVO.h"
#include "pavrel/View.h"
#include "presenter/shared/IChatPresenter.h"

// The list of blocked players. Each player appears as soon as the server has sent his name.
class IgnoreListView : public PresentedView<IChatPresenter> {
    void init() override;
    void onPlayer(PlayerVO& player);
    void refresh();

    std::vector<std::pair<std::string, std::string>> _players;  // ids and names
    std::shared_ptr<Label> _empty;
    std::shared_ptr<ScrollList> _list;
};
