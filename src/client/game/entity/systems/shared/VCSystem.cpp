/*
 * Manages the parts that belong to a visible entity, such as its name, bars and shields, and
 * arranges the names on the screen. When an entity is shown, its parts are created from the type
 * names in its VCList, and callbacks handle types that are added or removed later; when it is
 * hidden, all its parts are destroyed. Each update measures the names, stacks their boxes and lets
 * them glide to their places. It changes only offsets and scales and marks the position as dirty,
 * which makes RenderSystem move the picture.
 */
#include "game/entity/systems/shared/VCSystem.h"

#include <algorithm>
#include <cmath>

#include "enum/CategoryEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/VCList.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/factories/VCFactory.h"
#include "game/entity/render/Render.h"
#include "model/player/PlayerModel.h"
#include "model/sector/SceneModel.h"
#include "service/language/Localization.h"

namespace {

struct Name {
    Entity* entity;
    Rectangle box;  // where the name should be
};

// Moves names up until they don't overlap, from the lowest to the highest. The names that have their place already are
// kept sorted from the lowest up, so that a single pass over them finds the place for the next name.
void stack(std::vector<Name>& names) {
    constexpr double GAP = 1;
    auto isLower = [](const Name& one, const Name& other) { return one.box.y > other.box.y; };
    // The entity's id decides between names at the same height. Without it, their order could
    // change from frame to frame, and they would keep swapping places.
    std::ranges::sort(names, std::greater(), [](auto& name) { return std::pair(name.box.y, name.entity->id); });
    for (auto name = names.begin(); name != names.end(); ++name) {
        // A name only ever moves up, away from the lower ones it has already passed. With boxes 10
        // high at 100 and 95, the second one moves to 100 - 10 - 1 = 89.
        for (auto other = names.begin(); other != name; ++other)
            if (other->box.intersects(name->box)) name->box.y = other->box.y - name->box.height - GAP;
        // Moves the name to its place among the sorted ones, since it may now lie above names that
        // were placed before it.
        std::rotate(std::upper_bound(names.begin(), name, *name, isLower), name, name + 1);
    }
}

void glide(const Name& name) {
    constexpr double EASE = 0.25, NEAR = 0.5;
    Position& place = *name.entity->get<Position>();
    double& height = name.entity->get<Animation>()->offsetY;
    // RenderSystem draws the name at place.y() - offsetY, so the offset wanted is place.y() -
    // box.y, and this is what is still missing.
    const double way = place.y() - name.box.y - height;
    if (way == 0) return;
    // A quarter of the way is covered per update: 8 becomes 6, then 4.5. Below 0.5 the rest is
    // taken in one step, so that the movement ends and the position is no longer marked as dirty.
    height += std::abs(way) < NEAR ? way : way * EASE;
    place.dirty = true;
}

void enlarge(const Entity& name, NameRender& words, double scale) {
    if (words.scaleX() == scale) return;
    words.setScale(scale);
    // The offset grows with the scale, so that the name stays centred on its position.
    name.get<Animation>()->offsetX = NameRender::WIDTH / 2 * scale;
    name.get<Position>()->dirty = true;
}

}  // namespace

void VCSystem::inject(Context& context) {
    context.fill(_playerModel, _sceneModel, _vcFactory);
}

void VCSystem::addToGame(Game& game) {
    _shown = follow<VCNode>(game, on<&VCSystem::onShown>(this), on<&VCSystem::onHidden>(this));
    _playerModel->onPlayerAdded.add(on<&VCSystem::onPlayer>(this));
}

void VCSystem::removeFromGame(Game&) {
    dropListeners();
}

// Recreates the names of the player's entities if his name or his alliance has changed.
void VCSystem::onPlayer(PlayerVO& player) {
    for (VCNode& node : *_shown) {
        const auto name = node.vcList->getComponent(TypeEnum::NAME);
        if (name && node.entity->get<Detail>()->ownerID == player.id &&
            name->get<Animation>()->text() != nameOf(*node.entity))
            node.vcList->addComponentType(TypeEnum::NAME);
    }
}

void VCSystem::onShown(VCNode& node) {
    // The callbacks are registered first; the types that are already in the list are then created
    // by hand.
    node.vcList->addCallbacks(on<&VCSystem::addComponent>(this), on<&VCSystem::removeComponent>(this), *node.entity);
    const std::vector<std::string> names = node.vcList->names();
    for (const std::string& name : names) addComponent(*node.entity, name);
}

void VCSystem::onHidden(VCNode& node) {
    node.vcList->removeCallbacks();
    // The list is emptied before the parts are destroyed, so it never refers to a destroyed one.
    for (auto& component : std::exchange(node.vcList->components, {})) _vcFactory->destroyComponent(*component);
}

void VCSystem::addComponent(Entity& entity, const std::string& type) {
    if (auto component = create(entity, type)) entity.get<VCList>()->components.push_back(component);
}

void VCSystem::removeComponent(Entity& entity, const std::string& type) {
    VCList& list = *entity.get<VCList>();
    // The list may hold several parts of one type, and all of them go. Each leaves the list before
    // it is destroyed; the local pointer keeps it alive until then.
    while (auto component = list.getComponent(type)) {
        std::erase(list.components, component);
        _vcFactory->destroyComponent(*component);
    }
}

std::shared_ptr<Entity> VCSystem::create(Entity& entity, const std::string& type) {
    auto building = entity.get<Building>() ? entity.get<Building>()->buildingVO : nullptr;
    if (type == TypeEnum::DEBUFF_TRAY) return _vcFactory->createDebuffTray(entity);
    if (type == TypeEnum::HEALTH_BAR) return _vcFactory->createHealthBar(entity);
    if (type == TypeEnum::NAME) return _vcFactory->createName(entity, nameOf(entity));
    if (type == TypeEnum::SHIELD) return _vcFactory->createShield(entity);
    if (type == TypeEnum::STATE_BAR) return _vcFactory->createStateBar(entity);
    if (type.starts_with("Iso")) return _vcFactory->createIsoSquare(entity, type);
    if (type.starts_with("StarbaseShield")) return _vcFactory->createStarbaseShield(entity);
    // The types above work for any entity, those below need the data of a building. Without it, or
    // for an unknown type, the result is null and addComponent adds nothing.
    if (!building) return nullptr;
    if (type == TypeEnum::BUILDING_ANIMATION) return _vcFactory->createBuildingAnimation(*building, entity);
    if (type == TypeEnum::BUILDING_CONSTRUCTION) return _vcFactory->createBuildingConstruction(*building, entity);
    if (type == TypeEnum::RESOURCE_DEPOT_CANISTER) return _vcFactory->createDepotCannisters(*building, entity);
    if (type == TypeEnum::STARBASE_TURRET) return _vcFactory->createTurret(*building, entity);
    if (type == TypeEnum::BUILDING_SHIELD || type == TypeEnum::TURRET_SHIELD)
        return _vcFactory->createBuildingShield(*building, entity);
    return nullptr;
}

// When the player zooms out, names shrink less than the world, so that they remain readable.
void VCSystem::update(double) {
    constexpr double SMALLEST = 0.8;
    // At zoom 0.5 the scale is 1.6, so a name appears at 0.8 of its size instead of half. From
    // zoom 0.8 upwards the scale stays 1.
    const double scale = std::max(1.0, SMALLEST / _sceneModel->zoom());
    std::vector<Name> names;
    for (VCNode& node : *_shown) {
        auto name = node.vcList->getComponent(TypeEnum::NAME);
        auto render = name ? name->get<Animation>()->render() : nullptr;
        // A name that RenderSystem doesn't show at the moment takes up no room in the stack.
        if (!render) continue;
        auto& words = static_cast<NameRender&>(*render);
        const Position& place = *name->get<Position>();
        enlarge(*name, words, scale);
        const double width = words.textWidth() * scale, height = words.textHeight() * scale;
        // The foot is calculated with the unscaled height, so it stays in place when the name is
        // enlarged, and the text grows upwards from it.
        const double foot = place.y() - VCFactory::heightOfName(*node.entity) + words.textHeight();
        names.push_back({name.get(), {place.x() - width / 2, foot - height, width, height}});
    }
    stack(names);
    for (const Name& name : names) glide(name);
}

// Returns the name that is shown at an entity, such as "(7) Patrol". A second line contains the owner's alliance or,
// for opponents whom the server plays, how many players may attack.
std::string VCSystem::nameOf(const Entity& entity) const {
    const Detail& detail = *entity.get<Detail>();
    if (!detail.waypointType.empty()) return Localization::getString("CodeString.Waypoint." + detail.waypointType);
    auto owner = _playerModel->getPlayer(detail.ownerID);
    if (!owner) return "";
    const bool isFleet = detail.category == CategoryEnum::SHIP;
    auto level = [](int level) { return "(" + std::to_string(level) + ") "; };
    if (!owner->isNPC) {
        // The level of a player is left out at his fleets and shown at his other entities.
        std::string name = (isFleet ? "" : level(owner->level())) + owner->name;
        return owner->allianceName.empty() ? name : name + "\n(" + owner->allianceName + ")";
    }
    std::string name = isNameKey(owner->name) ? Localization::getString(owner->name) : owner->name;
    name = level(isFleet ? detail.level : detail.baseLevel) + name;
    if (detail.maxPlayersPerFaction == 1) return name + "\n(Solo Target)";
    if (detail.maxPlayersPerFaction > 1) return name + "\n(Max " + std::to_string(detail.maxPlayersPerFaction) + ")";
    // With a limit of 0 there is no second line.
    return name;
}
