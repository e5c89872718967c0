#pragma once
#include "presenter/battle/IBattlePresenter.h"
#include "ui/hud/Hud.h"

// The players of a battle with their health, a column for each side, and the remaining time. Players who fight for or
// against another player's base get a notice each time its owner has earned longer protection.
class BattleUserView : public HudView<IBattlePresenter> {
private:
    struct Side {
        std::string id;
        std::shared_ptr<ProgressBar> health;
        double part;
    };
    void init() override;
    void refresh();
    void onHealth(const std::string& id, double part);
    void tick();
    std::string leftFaction() const;
    std::shared_ptr<ProgressBar> addPlayer(const PlayerVO& player, bool left, bool friendly, int row);

    std::shared_ptr<Widget> _players;
    std::vector<Side> _sides;
    std::shared_ptr<Label> _time;
};

// The player's fleet in a battle, once he has one there. A click on a ship selects it, the button above the fleet
// selects all ships.
class BattleShipSelectionView : public HudView<IBattlePresenter> {
private:
    void init() override;
    void onControlled(const std::vector<std::shared_ptr<Entity>>& ships);
    void onHealth(const std::string& player);
    void refresh();
    void setMinimized(bool minimized);

    std::shared_ptr<FleetVO> _fleet;  // null until a fleet of the player fights
    std::shared_ptr<Widget> _panel;   // when minimized, the panel slides down until only its head is visible
    std::shared_ptr<BitmapButton> _minimize, _maximize;
    std::shared_ptr<Label> _name;
    std::shared_ptr<Formation> _formation;
    std::vector<std::string> _controlled;
    std::map<std::string, double> _health;  // last known health of each ship by its id, 0 to 1
};
