#pragma once
#include "model/player/PlayerVO.h"
#include "pavrel/View.h"
#include "presenter/shared/IAlliancePresenter.h"
#include "presenter/shared/IPlayerProfilePresenter.h"

enum class PlayerUpdateEnum : int;

// A player's profile. The signed-in player can change his own name. He can write to others, invite them to his
// alliance, report them, or move his base next to theirs.
class PlayerProfileView : public PresentedView<IPlayerProfilePresenter> {
public:
    std::string playerKey;  // set it before the window is shown

private:
    void inject(Context& context) override;
    void init() override;
    void onPlayer(PlayerVO& player);
    void refresh(PlayerVO& player);
    void showRank(const PlayerVO& player);
    void showActions(const PlayerVO& player);
    void onOwnUpdate(PlayerUpdateEnum kind);
    void checkOffer();
    void onAllianceMessage(AllianceResponseEnum result);
    bool canBeInvited(const PlayerVO& player) const;
    bool canBeMovedTo(const PlayerVO& player) const;
    void buy();
    void rename(const std::string& name);
    bool own() const;

    std::shared_ptr<IAlliancePresenter> _alliances;
    std::shared_ptr<PlayerVO> _player;  // null until the server has sent the profile
    std::shared_ptr<Widget> _page;
    // whether the player has been invited or reported from this window: then a text replaces the button
    bool _invited = false, _reported = false;
    bool _offersMove = false;  // whether the window offers to move the base next to this player's
};

void openProfile(const std::string& player);  // `player` is an id
