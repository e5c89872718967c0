#pragma once
#include "presenter/battle/IBattlePresenter.h"
#include "ui/hud/Hud.h"

class Timer;

// Who fights on which side, and how long still.
class BattleUserView : public HudView<IBattlePresenter> {
private:
    struct Side {
        std::string id;
        std::shared_ptr<ProgressBar> health;
    };
    void init() override;
    void refresh();
    void onHealth(const std::string& id, double part);
    void tick();
    std::shared_ptr<ProgressBar> addPlayer(const PlayerVO& player, bool friendly, int row);

    std::shared_ptr<Widget> _players;
    std::vector<Side> _sides;
    std::shared_ptr<Label> _time;
    std::shared_ptr<Timer> _timer;
};

// The player's ships: a click takes one in hand.
class BattleShipSelectionView : public HudView<IBattlePresenter> {
private:
    void init() override;
    void onControlled(const std::vector<std::shared_ptr<Entity>>& ships);

    std::shared_ptr<Formation> _formation;
};
