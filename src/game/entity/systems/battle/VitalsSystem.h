#pragma once
#include <map>

#include "game/entity/nodes/battle/VitalsNodes.h"
#include "orv/Game.h"

class SoundController;

// Shows and sounds what happens to health and shields in a battle, and sums up the health of each side.
class VitalsSystem : public System {
public:
    Signal<const std::string&, double> onHealthChanged;  // a player, and the share that is left of all he has

    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void removeFromGame(Game& game) override;

    double getTotalHealthByPlayer(const std::string& ownerID) const;  // 1 for one who has nothing here
    void countLost(const std::string& ownerID, int maxHealth);        // of a ship that fell before the player came

private:
    void onHealthNodeAdded(HealthNode& node);
    void onHealthNodeRemoved(HealthNode& node);
    void onHealth(HealthNode& node, double percent, double lost);
    void onShieldNodeAdded(ShieldNode& node);
    void onShieldNodeRemoved(ShieldNode& node) { node.destroy(); }
    void onShieldEnabled(ShieldNode& node, bool enabled);
    void onShieldStrength(ShieldNode& node);

    // What is lost stays in the maximum.
    struct Total {
        double currentHealth = 0;
        double maxHealth = 1;
        double percent() const { return currentHealth / maxHealth; }
    };

    SoundController* _soundController = nullptr;
    std::map<std::string, Total> _totals;  // by player
};
