/*
 * Holds the steps from which the factories build entities: createEntity() gives an id and a
 * Detail, createPosition() a place, and createAnimation() a picture that falls back on the Detail.
 * createLine(), createFollower() and createPart() combine these steps and add the result to the
 * game. A follower has its own Position linked to the parent's, whereas a part has none and is
 * drawn inside the parent's picture. destroyEntity() depends on this difference.
 */
#include "game/entity/factories/BaseFactory.h"

#include <algorithm>
#include <cmath>

#include "base/Chance.h"
#include "base/Log.h"
#include "controller/sound/SoundController.h"
#include "enum/CategoryEnum.h"
#include "enum/FactionEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/components/shared/VisualComponent.h"
#include "game/entity/render/Render.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Texture.h"

namespace {

const Logger theLog("BaseFactory");
PerClient<int> entityCount;
PerClient<std::vector<std::string_view>> factionOrder;  // factions in the order in which their ships are drawn

}  // namespace

void BaseFactory::inject(Context& context) {
    context.fill(_assetModel, _game, _prototypeModel, _soundController);
}

EntityPtr BaseFactory::createEntity(const std::string& id, const char* category, const std::string& asset,
                                    PrototypePtr prototype, const std::string& ownerID) const {
    auto entity = make<Entity>();
    // The first entity without an id becomes vc1, the next vc2.
    entity->id = id.empty() ? "vc" + std::to_string(++*entityCount) : id;
    auto detail = make<Detail>();
    detail->init(category, _assetModel->getEntityData(asset), std::move(prototype), ownerID);
    // The entity is returned all the same, with a null assetVO. Callers that need the asset must
    // check it.
    if (!detail->assetVO) theLog.warn("There is no asset {} for the entity {}", asset, entity->id);
    entity->add(detail);
    return entity;
}

Position& BaseFactory::createPosition(Entity& entity, Point place, LayerEnum layer, double rotation) {
    auto position = make<Position>();
    position->init(place.x, place.y, rotation, int(layer));
    entity.add(position);
    return *position;
}

Animation& BaseFactory::createAnimation(Entity& entity, const Look& look) {
    // The entity must have its Detail already, as type and label are taken from it if the look
    // leaves them empty.
    const Detail& detail = *entity.get<Detail>();
    auto animation = make<Animation>();
    animation->init(look.type.empty() ? detail.type() : look.type,
                    look.label.empty() ? detail.spriteName() : look.label, look.center, 0, 30, look.visible,
                    look.offsetX, look.offsetY);
    animation->scaleX = look.scaleX;
    animation->scaleY = look.scaleY;
    animation->allowTransform = look.transform;
    animation->color = look.color;
    animation->blendMode = look.blend;
    animation->setAlpha(look.alpha);
    animation->playing = animation->replay = look.playing;
    entity.add(animation);
    return *animation;
}

EntityPtr BaseFactory::createLine(const std::string& id, Point from, Point to, LayerEnum layer,
                                  const std::shared_ptr<Bitmap>& picture) const {
    auto line = createEntity(id, CategoryEnum::VFX, TypeEnum::SHIELD);
    createPosition(*line, from, layer, std::atan2(to.y - from.y, to.x - from.x));
    // The picture is stretched along the line: from (0, 0) to (300, 400) the distance is 500, so a
    // picture 100 wide gets scaleX 5. The picture must exist and have a width above 0.
    Animation& animation =
        createAnimation(*line, {.scaleX = distance(from, to) / picture->width(), .transform = true, .visible = true});
    animation.labelChanged = false;
    animation.setSprite(make<Texture>(picture));
    addEntity(line);
    return line;
}

EntityPtr BaseFactory::createFollower(Entity& parent, const char* category, const std::string& asset, LayerEnum layer,
                                      const Look& look) const {
    auto child = createEntity("", category, asset);
    Position& place = *parent.get<Position>();
    // Starts at the parent's place and heading, since a link passes on only later changes.
    place.addLink(createPosition(*child, place.point(), layer, place.rotation()));
    createAnimation(*child, look).visible = true;
    auto component = make<VisualComponent>();
    component->parent = shared(parent);
    child->add(component);
    addEntity(child);
    return child;
}

EntityPtr BaseFactory::createPart(Entity& parent, const std::string& asset, const Look& look, double x, double y,
                                  int index) const {
    auto child = createEntity("", CategoryEnum::VFX, asset);
    Animation& animation = createAnimation(*child, look);
    // The cast is unchecked: the parent needs an Animation whose render exists and is a
    // RenderSprite.
    auto& picture = static_cast<RenderSprite&>(*parent.get<Animation>()->render());
    // A negative index puts the part above the children that are there already.
    auto render = picture.addChildAt(make<Render>(), index < 0 ? picture.numChildren() : index);
    render->move(x, y);
    // createAnimation() has stored the look in the Animation only, so the new render gets it here.
    // A colour of 0 means no tint.
    render->setScaleX(look.scaleX);
    render->setScaleY(look.scaleY);
    render->setAlpha(look.alpha);
    render->setBlendMode(look.blend);
    if (look.color) render->setTint(look.color);
    animation.setRender(render);
    auto component = make<VisualComponent>();
    component->parent = shared(parent);
    child->add(component);
    addEntity(child);
    return child;
}

void BaseFactory::destroyEntity(Entity& entity) {
    // Keeps the entity alive until the end of this function, even if the game held the last other
    // reference.
    auto kept = shared(entity);
    if (auto component = entity.get<VisualComponent>()) {
        // Further parts go first, each with its own children.
        for (auto& child : component->children) destroyEntity(*child);
        auto render = entity.get<Animation>() ? entity.get<Animation>()->render() : nullptr;
        // A part without a Position hangs in its parent's picture and must be taken out of it
        // here.
        if (render && !entity.has<Position>()) render->display().removeFromParent();
    }
    _game->removeEntity(entity);
}

void BaseFactory::playSound(const AssetVO* asset) const {
    if (asset && !asset->audio.empty()) _soundController->playSound(asset->audio, asset->volume, 0, asset->loops);
}

std::uint32_t BaseFactory::colorIn(const IPrototype& weapon, const char* field) {
    constexpr int HEXADECIMAL = 16;
    // The text "ff8000" gives 0xff8000. Text that doesn't start with a hexadecimal number gives 0,
    // which is black.
    return std::uint32_t(std::strtoul(weapon.getUnsafeValue(field).text().c_str(), nullptr, HEXADECIMAL));
}

// The empire's ships have the lowest layer. The order of the other factions is random, and stays until the client
// restarts.
LayerEnum BaseFactory::shipLayer(std::string_view faction) {
    if (faction == FactionEnum::CASTOVAR) return LayerEnum::SHIP;
    auto& order = *factionOrder;
    // Filled at the first call that needs it. Each faction goes to a random index: with one in the
    // list and chance() at 0.7, int(1.4) puts the next behind it.
    if (order.empty())
        for (const char* people : {FactionEnum::VUR, FactionEnum::ZAVOVOVUDIV, FactionEnum::ZIRIRAZA})
            order.insert(order.begin() + int(chance() * double(order.size() + 1)), people);
    // An unknown faction shares the layer of ZIRIRAZA. The three places give the layers SHIP + 1
    // to SHIP + 3.
    const bool known = std::ranges::find(order, faction) != order.end();
    const auto place = std::ranges::find(order, known ? faction : FactionEnum::ZIRIRAZA);
    return LayerEnum(int(LayerEnum::SHIP) + 1 + int(place - order.begin()));
}
