#pragma once
#include <map>

#include "game/entity/nodes/battle/VitalsNodes.h"
#include "orv/Game.h"

class SoundController;

// Shows changes of health and shields in a battle, plays their sounds, and sums up the health of each player.
class VitalsSystem : public System {
public:
    Signal<const std::string&, double> onHealthChanged;  // a player's id, and his total health from 0 to 1

    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void removeFromGame(Game& game) override;

    // 0 to 1; 1 if this player has nothing in the battle
    double getTotalHealthByPlayer(const std::string& ownerID) const;
    // for a ship that was destroyed before the client joined
    void countLost(const std::string& ownerID, int maxHealth);

private:
    void onHealthNodeAdded(HealthNode& node);
    void onHealthNodeRemoved(HealthNode& node);
    void onHealth(HealthNode& node, double percent, double lost);
    void onShieldNodeAdded(ShieldNode& node);
    void onShieldNodeRemoved(ShieldNode& node) { node.destroy(); }
    void onShieldEnabled(ShieldNode& node, bool enabled);
    void onShieldStrength(ShieldNode& node);

    // The health of a player's ships and buildings, except pylons. Destroyed ones still count in maxHealth.
    struct Total {
        double currentHealth = 0;
        double maxHealth = 1;
        double percent() const { return currentHealth / maxHealth; }
    };

    SoundController* _soundController = nullptr;
    std::map<std::string, Total> _totals;  // by player
};
