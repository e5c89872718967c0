#pragma once
#include "game/entity/nodes/shared/SharedNodes.h"
#include "orv/Game.h"

class AssetModel;
enum class LoadPriority : int;

// Loads and advances the frames of each entity, and passes new texts to names and bars.
class AnimationSystem : public System {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void update(double seconds) override;

private:
    void awaitFrames(AnimationNode& node);
    void advance(AnimationNode& node, double seconds);
    LoadPriority priorityOf(const Detail& detail) const;

    AssetModel* _assetModel = nullptr;
    Game* _game = nullptr;
    NodeList<AnimationNode>* _nodes = nullptr;
};
