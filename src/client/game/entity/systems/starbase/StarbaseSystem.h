#pragma once
#include "game/entity/nodes/starbase/StarbaseNodes.h"
#include "orv/Game.h"

class BattleModel;
class StarbaseFactory;
class StarbaseModel;
enum class PlayerUpdateEnum : int;

// Updates the buildings of the player's base, or of the base in a battle: damage, fill of the depots, drawing order,
// force fields and shields.
class StarbaseSystem : public System {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void update(double seconds) override;

    // Call these after a building was added, removed or moved.
    void depthSort();
    void findPylonConnections();
    void positionPylonBase(Entity& pylon);

    // Shows shields around the buildings within reach of the shield generators, or of `generator` only. Hides the other
    // shields; with `hideAll`, all.
    void showShields(bool hideAll = false, const Entity* generator = nullptr);

private:
    void createBuildingsFromStarbase();
    void onPlayerUpdate(PlayerUpdateEnum kind);
    void updateResourceDepots();
    bool isCovered(const BuildingNode& node, const Entity* generator) const;

    BattleModel* _battleModel = nullptr;
    StarbaseFactory* _starbaseFactory = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    Game* _game = nullptr;
    NodeList<BuildingNode>* _buildings = nullptr;
    NodeList<PlatformNode>* _platforms = nullptr;
    std::pair<double, int> _stored;  // resources in the stores, and the sum of their levels, at the last update
    bool _created = false;
};
