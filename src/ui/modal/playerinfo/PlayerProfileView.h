#pragma once
#include "model/player/PlayerVO.h"
#include "pavrel/View.h"
#include "presenter/shared/IAlliancePresenter.h"
#include "presenter/shared/IPlayerProfilePresenter.h"

// Who a player is. He can rename himself; others can be written to, invited, reported, or be moved next to.
class PlayerProfileView : public PresentedView<IPlayerProfilePresenter> {
public:
    std::string playerKey;  // before it is shown

private:
    void inject(Context& context) override;
    void init() override;
    void onPlayer(PlayerVO& player);
    void refresh(PlayerVO& player);
    void showRank(const PlayerVO& player);
    void showActions(const PlayerVO& player);
    void onOwnUpdate(int kind);
    void checkOffer();
    void onAllianceMessage(int result);
    bool canBeInvited(const PlayerVO& player) const;
    bool canBeMovedTo(const PlayerVO& player) const;
    void buy();
    void rename(const std::string& name);
    bool own() const;

    std::shared_ptr<IAlliancePresenter> _alliances;
    std::shared_ptr<PlayerVO> _player;  // none before the server has told of him
    std::shared_ptr<Widget> _page;
    bool _invited = false, _reported = false;  // once is enough
    bool _offersMove = false;                  // the base can be moved next to the player's
};

void openProfile(const std::string& player);  // by his id
