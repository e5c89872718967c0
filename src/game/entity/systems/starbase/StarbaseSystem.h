#pragma once
#include "game/entity/nodes/starbase/StarbaseNodes.h"
#include "orv/Game.h"

class BattleModel;
class StarbaseFactory;
class StarbaseModel;

// Keeps the buildings of a base as their records have them: damage, the fill of depots, what hides what, the walls
// between pylons and the cover of shields. In a battle it serves the base that is fought for.
class StarbaseSystem : public System {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void update(double seconds) override;

    // After a building has come, gone or moved.
    void depthSort();
    void findPylonConnections();
    void positionPylonBase(Entity& pylon);

    // The bubbles of what lies within reach of the shield generators, or of one of them.
    void showShields(bool hideAll = false, const Entity* generator = nullptr);

private:
    void createBuildingsFromStarbase();
    void onPlayerUpdate(int kind);
    void updateResourceDepots();
    bool isCovered(const BuildingNode& node, const Entity* generator) const;

    BattleModel* _battleModel = nullptr;
    StarbaseFactory* _starbaseFactory = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    Game* _game = nullptr;
    NodeList<BuildingNode>* _buildings = nullptr;
    NodeList<PlatformNode>* _platforms = nullptr;
    std::pair<double, int> _stored;  // how much in how many levels of stores, as they show it
    bool _created = false;
};
