#pragma once
#include "game/entity/nodes/shared/SharedNodes.h"
#include "orv/Game.h"

class PlayerModel;
class PlayerVO;
class SceneModel;
class VCFactory;

// Creates the parts in the VCList of each visible entity, and removes them when the entity is hidden. Names that would
// overlap are placed above each other.
class VCSystem : public System {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void removeFromGame(Game& game) override;
    void update(double seconds) override;

private:
    void onShown(VCNode& node);
    void onHidden(VCNode& node);
    void onPlayer(PlayerVO& player);
    void addComponent(Entity& entity, const std::string& type);
    void removeComponent(Entity& entity, const std::string& type);
    std::shared_ptr<Entity> create(Entity& entity, const std::string& type);
    std::string nameOf(const Entity& entity) const;

    NodeList<VCNode>* _shown = nullptr;
    PlayerModel* _playerModel = nullptr;
    SceneModel* _sceneModel = nullptr;
    VCFactory* _vcFactory = nullptr;
};
