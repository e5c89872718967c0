/*
 * Gives entities with a picture a display object and keeps it up to date, frame by frame. An
 * update first moves the layers if needed, then goes through the nodes and shows, hides, places or
 * re-sorts them. The flags dirty and depthDirty of Position tell it what to do for a node that is
 * already shown: code that changes an offset in Animation has to set dirty too, or the picture
 * stays where it was. Nothing is drawn or moved until the scene model is ready.
 */
#include "game/entity/systems/shared/RenderSystem.h"

#include "enum/CategoryEnum.h"
#include "enum/LayerEnum.h"
#include "enum/TypeEnum.h"
#include "event/signal/InteractSignal.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/render/Render.h"
#include "game/entity/systems/shared/BackgroundLayer.h"
#include "game/entity/systems/shared/Layers.h"
#include "model/sector/SceneModel.h"

namespace {

constexpr std::uint32_t WHITE = 0xFFFFFF;

// Other code relies on this choice: VCSystem casts the render of a name to NameRender, and
// Forcefield casts its own to RenderSprite. Change a case here only together with those casts.
std::shared_ptr<IRender> makeRender(const Detail& detail) {
    const std::string& type = detail.type();
    if (detail.category == CategoryEnum::BUILDING || detail.category == CategoryEnum::DEBUFF ||
        type == TypeEnum::FORCEFIELD)
        return make<RenderSprite>();
    if (type == TypeEnum::HEALTH_BAR || type == TypeEnum::STATE_BAR) return make<BarRender>();
    if (type == TypeEnum::NAME) return make<NameRender>();
    return make<Render>();
}

}  // namespace

// Constructor and destructor are defined here because the header only declares Layers, and a
// unique_ptr needs the complete type to delete it.
RenderSystem::RenderSystem() = default;
RenderSystem::~RenderSystem() = default;

void RenderSystem::inject(Context& context) {
    context.fill(_display, _interactSignal, _sceneModel);
}

void RenderSystem::addToGame(Game& game) {
    _sky = std::make_unique<Layers>(_display->sky(), BackgroundLayer::speeds());
    _world = std::make_unique<Layers>(_display->game(), std::vector<double>(int(LayerEnum::LAYERS), 1));
    // There is no callback for new nodes, as an entity may not have a picture yet. The update
    // shows it as soon as it has one.
    _nodes = follow<RenderNode>(game, {}, on<&RenderSystem::hide>(this));
    _interactSignal->add(on<&RenderSystem::onInteract>(this));
}

void RenderSystem::removeFromGame(Game&) {
    _interactSignal->remove(on<&RenderSystem::onInteract>(this));
    _display->sky()->setCached(false);
    _sky = nullptr;
    _world = nullptr;
}

void RenderSystem::onInteract(std::string_view) {
    // Only a flag is set, so several interactions within a frame move the layers just once.
    _viewMoved = true;
}

// Moves the layers when the view has moved. A resting sky is cached as one picture, as drawing its many pixels costs
// the most. In a moving or shaking sky, the cache would have to be renewed in each frame, which costs even more.
void RenderSystem::moveView() {
    constexpr int SETTLED = 10;
    if (_viewMoved || _display->isShaking()) {
        _viewMoved = false;
        _resting = 0;
        _display->sky()->setCached(false);
        _display->game()->setScale(_sceneModel->zoom());
        Point corner{_sceneModel->viewArea().x, _sceneModel->viewArea().y};
        _world->look(corner);
        // A wide view begins outside the scene, where there is no sky. The fog, which moves the most, begins a little
        // outside the screen, so that its edge stays hidden when the world shakes.
        const double first = WorldDisplay::MOST_SHAKE / BackgroundLayer::speeds()[BackgroundLayer::FOG_LAYER];
        // At this limit, the fog layer is shifted by exactly MOST_SHAKE, since its speed cancels
        // out. The world above uses the corner without a limit.
        _sky->look({std::max(first, corner.x), std::max(first, corner.y)});
    } else if (++_resting == SETTLED) {
        // Reached once per rest, in the tenth frame in a row without movement, because the counter
        // runs on past SETTLED.
        _display->sky()->setCached(true);
    }
}

void RenderSystem::update(double) {
    if (!_sceneModel->ready()) return;
    moveView();
    for (RenderNode& node : *_nodes) {
        Animation& animation = *node.animation;
        Position& position = *node.position;
        const bool hasPicture = animation.ready || animation.sprite();
        if (!animation.visible || !hasPicture) {
            hide(node);
        } else if (!animation.render()) {
            show(node);
        } else {
            if (position.dirty) place(node);
            if (position.depthDirty) {
                // This pointer keeps the object alive while it is in no layer. Removing finds the
                // old layer by the object's parent, so it works even if position.layer() has
                // changed already.
                auto object = shared(animation.render()->display());
                layersOf(node).remove(*object);
                layersOf(node).add(object, position.layer(), position.depth());
                position.depthDirty = false;
            }
        }
    }
}

Layers& RenderSystem::layersOf(const RenderNode& node) {
    return node.detail->category == CategoryEnum::BACKGROUND ? *_sky : *_world;
}

void RenderSystem::show(RenderNode& node) {
    Animation& animation = *node.animation;
    Position& position = *node.position;
    auto render = makeRender(*node.detail);
    DisplayObject& display = render->display();
    layersOf(node).add(shared(display), position.layer(), position.depth());
    position.depthDirty = false;
    display.setAlpha(animation.alpha());
    if (animation.color && animation.color != WHITE) render->setColor(animation.color);
    display.setBlendMode(animation.blendMode);
    render->updateFrame(animation.sprite(), animation);
    if (!animation.text().empty()) render->setText(animation.text());
    // The render must be set before the call of place, which gets it from the animation.
    animation.setRender(render);
    place(node);
    // Shown comes last, so that code that reacts to it finds a finished render. When hiding, it
    // goes first, while the render still exists.
    node.entity->add(make<Shown>());
}

void RenderSystem::place(RenderNode& node) {
    Animation& animation = *node.animation;
    Position& position = *node.position;
    IRender& render = *animation.render();
    render.display().move(position.x() - animation.offsetX, position.y() - animation.offsetY);
    if (animation.allowTransform)
        render.applyTransform(position.rotation(), animation.scaleX, animation.scaleY, animation.transformScaleFirst,
                              animation.offsetX, animation.offsetY);
    position.dirty = false;
}

void RenderSystem::hide(RenderNode& node) {
    auto render = node.animation->render();
    if (!render) return;
    node.entity->remove<Shown>();
    layersOf(node).remove(render->display());
    node.animation->setRender(nullptr);
}
