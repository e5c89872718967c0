#pragma once
#include "model/player/PlayerVO.h"
#include "pavrel/View.h"
#include "presenter/shared/IChatPresenter.h"

// The list of blocked players. Each player appears as soon as the server has sent his name.
class IgnoreListView : public PresentedView<IChatPresenter> {
    struct Blocked {
        std::string id, name;
    };
    void init() override;
    void onPlayer(PlayerVO& player);
    void refresh();
    std::shared_ptr<Widget> row(const Blocked& player);

    std::vector<Blocked> _players;
    std::shared_ptr<Label> _empty;
    std::shared_ptr<ScrollList> _list;
};
