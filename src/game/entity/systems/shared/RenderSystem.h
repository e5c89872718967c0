#pragma once
#include "game/entity/nodes/shared/SharedNodes.h"
#include "orv/Game.h"

class InteractSignal;
class Layers;
class SceneModel;
class WorldDisplay;

// Shows each entity that is visible and has something to show, and tells by the component Shown that it does. An entity
// is placed when it has moved; when the view moves, its layers do.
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
    int _resting = 0;  // frames since the view has moved
};
