#pragma once
#include "game/entity/nodes/shared/SharedNodes.h"
#include "orv/Game.h"

class InteractSignal;
class Layers;
class SceneModel;
class WorldDisplay;

// Creates a display object for each visible entity that has a picture. While the object exists, the entity has the
// component Shown. A display object is placed when its entity has moved. When the view moves, only the layers move.
class RenderSystem : public System {
public:
    RenderSystem();
    ~RenderSystem() override;
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void removeFromGame(Game& game) override;
    void update(double seconds) override;

private:
    void show(RenderNode& node);
    void place(RenderNode& node);
    void hide(RenderNode& node);
    void moveView();
    void onInteract(std::string_view kind);
    Layers& layersOf(const RenderNode& node);

    InteractSignal* _interactSignal = nullptr;
    SceneModel* _sceneModel = nullptr;
    WorldDisplay* _display = nullptr;
    NodeList<RenderNode>* _nodes = nullptr;
    std::unique_ptr<Layers> _sky;
    std::unique_ptr<Layers> _world;
    bool _viewMoved = true;
    int _resting = 0;  // frames since the view has last moved
};
