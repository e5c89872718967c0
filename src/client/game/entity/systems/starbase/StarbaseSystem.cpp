/*
 * Turns the records of a starbase into entities and keeps the two in step. The first update() that
 * finds building records creates the entities, then the force fields, then the drawing order.
 * Later ones copy health into the records and hand buildings whose look is outdated to the
 * factory. The methods work on the node lists of buildings and platforms fetched in addToGame().
 * Force fields are in the building list too and are told apart by their item class.
 */
#include "game/entity/systems/starbase/StarbaseSystem.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <set>

#include "Place.h"
#include "enum/PlayerUpdateEnum.h"
#include "enum/StarbaseConstructionEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/AllegianceUtil.h"
#include "game/entity/components/battle/Health.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/VCList.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/components/starbase/Platform.h"
#include "game/entity/components/starbase/Pylon.h"
#include "game/entity/factories/StarbaseFactory.h"
#include "model/battle/BattleModel.h"
#include "model/player/CurrentUser.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/ShieldCover.h"
#include "model/starbase/StarbaseGrid.h"
#include "model/starbase/StarbaseModel.h"
#include "model/starbase/Walls.h"
#include "platform/DebugConsole.h"
#include "util/StatCalcUtil.h"

namespace {

constexpr const char* WALL = TypeEnum::FORCEFIELD;

bool is(const BuildingNode& node, std::string_view kind) {
    return node.building->buildingVO->itemClass() == kind;
}

Rectangle footprint(const BuildingVO& building) {
    return {double(building.baseX), double(building.baseY), double(building.sizeX()), double(building.sizeY())};
}

// Gives buildings or platforms their drawing order, from the back to the front. `lots` are their footprints on the
// grid. A footprint lies behind another if it begins before the other's end in both directions of the grid.
void sort(const std::vector<std::pair<Rectangle, Position*>>& lots) {
    std::set<const Position*> placed;
    int depth = 0;
    // Places whatever lies behind lot i first, then i itself. With A at (0, 0) and B at (5, 0),
    // both 5 by 5, A begins before B's right edge 10 and bottom 5, so A gets depth 0 and B depth
    // 2, even if B comes first in the list.
    std::function<void(std::size_t)> place = [&](std::size_t i) {
        auto& [area, position] = lots[i];
        // The mark is set before the lots behind are visited. Two overlapping footprints each lie
        // behind the other, and without the mark they would call each other forever.
        if (!placed.insert(position).second) return;
        for (std::size_t j = 0; j < lots.size(); ++j)
            if (j != i && lots[j].first.x < area.right() && lots[j].first.y < area.bottom()) place(j);
        constexpr int ROOM = 2;  // leaves a depth free for the shield around each building
        position->setDepth(ROOM * depth++);
    };
    for (std::size_t i = 0; i < lots.size(); ++i) place(i);
}

}  // namespace

void StarbaseSystem::inject(Context& context) {
    context.fill(_battleModel, _starbaseFactory, _starbaseModel);
}

void StarbaseSystem::addToGame(Game& game) {
    _game = &game;
    _buildings = game.getNodeList<BuildingNode>();
    _platforms = game.getNodeList<PlatformNode>();
    currentUser().onPlayerUpdate.add(on<&StarbaseSystem::onPlayerUpdate>(this));
    debugConsole().addCommand(
        "showGrid", whileAlive(this, [this](auto&) {
            StarbaseGrid::showGrid([this](Point place) { _starbaseFactory->createGridSquare(place); });
        }));
}

// The hub gets new parts at some levels of its owner.
void StarbaseSystem::onPlayerUpdate(PlayerUpdateEnum kind) {
    // Before _created is set there is nothing to extend: createBuildingsFromStarbase() makes the
    // platform itself.
    if (kind == PlayerUpdateEnum::TYPE_LEVEL && isInStarbase() && _created)
        _starbaseFactory->createStarbasePlatform(currentUser().id, true);
}

void StarbaseSystem::update(double) {
    if (isInStarbase() && !_created) createBuildingsFromStarbase();
    for (BuildingNode& node : *_buildings) {
        BuildingVO& building = *node.building->buildingVO;
        // Where an entity has a Health component, the record follows it. Otherwise the record's
        // own health counts.
        if (auto health = node.entity->get<Health>(); health && health->percent() != building.currentHealth())
            building.setCurrentHealth(health->percent());
        const double health = building.currentHealth();
        // A building goes to the factory when its flags no longer agree with its health: destroyed
        // at exactly 0, damaged below the limit.
        if (building.destroyed != (health == 0) ||
            building.damaged != (health < StarbaseFactory::BUILDING_DAMAGED_HEALTH))
            _starbaseFactory->updateStarbaseBuilding(*node.entity);
    }
    updateResourceDepots();
}

void StarbaseSystem::createBuildingsFromStarbase() {
    if (_starbaseModel->buildings().empty()) return;  // the server hasn't sent them yet
    // Set only after the check above, so that update() tries again in the next frame while the
    // list is empty.
    _created = true;
    for (const auto& building : _starbaseModel->buildings()) {
        if (_game->getEntity(building->id)) continue;  // BuildingSite has created it
        if (building->constructionCategory() == StarbaseConstructionEnum::PLATFORM)
            _starbaseFactory->createBaseItem(building->id, building);
        else
            _starbaseFactory->createBuilding(building->id, building);
    }
    _starbaseFactory->createStarbasePlatform(currentUser().id);
    // Reads the building nodes, so the pylons must have been created. The sort follows last, to
    // cover platforms, buildings and fields alike.
    findPylonConnections();
    depthSort();
}

void StarbaseSystem::depthSort() {
    std::vector<std::pair<Rectangle, Position*>> lots;
    // Platforms and buildings are ranked separately, both from depth 0 up, so a depth says
    // something only among its own kind.
    for (PlatformNode& node : *_platforms) lots.push_back({footprint(*node.platform->buildingVO), node.position.get()});
    sort(lots);
    lots.clear();
    for (BuildingNode& node : *_buildings) lots.push_back({footprint(*node.building->buildingVO), node.position.get()});
    sort(lots);
}

// Shows in quarters how full the depots are. The command center is filled first, then the depots in their order.
void StarbaseSystem::updateResourceDepots() {
    auto base = _starbaseModel->currentBase();
    if (isInStarbase() && !base) return;
    const Resources& stock = isInStarbase() ? base->stock() : _battleModel->stock;
    double credits = stock.credits, resources = stock.goods();
    std::vector<BuildingNode*> stores;
    for (BuildingNode& node : *_buildings) {
        if (is(node, TypeEnum::COMMAND_CENTER)) stores.insert(stores.begin(), &node);
        if (is(node, TypeEnum::RESOURCE_DEPOT)) stores.push_back(&node);
    }
    int levels = 0;  // changes when a store is built or upgraded
    // The 1 makes a store of level 0 count too, so that building it changes the sum.
    for (BuildingNode* node : stores) levels += 1 + node->building->buildingVO->level();
    const std::pair now{credits + resources, levels};
    // Keeps the new pair and compares the old one with it. The stores are worked out again only if
    // the total or the sum of levels has changed.
    if (std::exchange(_stored, now) == now) return;
    for (BuildingNode* node : stores) {
        BuildingVO& building = *node->building->buildingVO;
        const double creditCap = StatCalcUtil::buildingStatCalc("CreditCap", building);
        const double resourceCap = 3 * StatCalcUtil::buildingStatCalc("ResourceCap", building);
        const double stored = std::min(credits, creditCap) + std::min(resources, resourceCap);
        // What doesn't fit into this store is left for the next one. The maximum keeps the rest
        // from falling below 0 in a store that isn't full.
        credits = std::max(0.0, credits - creditCap);
        resources = std::max(0.0, resources - resourceCap);
        const double capacity = creditCap + resourceCap;
        // Rounds down to a quarter. With 1500 credits, 500 resources and caps of 1000 and 3000,
        // 1500 of 4000 are stored; 4 * 1500 / 4000 is 1.5, which gives 0.25. A store without
        // capacity counts as empty instead of dividing by 0.
        const double filled = capacity > 0 ? std::floor(4 * stored / capacity) / 4 : 0;
        // The command center's share is recorded as well, but only a depot is redrawn for it.
        if (std::exchange(building.percentFilled, filled) != filled && is(*node, TypeEnum::RESOURCE_DEPOT))
            _starbaseFactory->updateStarbaseBuilding(*node->entity);
    }
}

// Brings the force fields in line with the pylons. wallsOf() derives the walls from the other
// buildings, a field is requested for each wall under the wall's id, and fields whose id isn't
// among them are destroyed.
void StarbaseSystem::findPylonConnections() {
    std::vector<std::shared_ptr<const BuildingVO>> buildings;
    for (BuildingNode& node : *_buildings)
        if (!is(node, WALL)) buildings.push_back(node.building->buildingVO);
    std::set<std::string> walls;
    bool isUnsorted = false;
    for (const Wall& wall : wallsOf(buildings)) {
        walls.insert(wall.id());
        auto field =
            _starbaseFactory->createForcefield(wall.id(), wall, AllegianceUtil::getLightColor(currentUser().faction));
        // sort() gives out depths from 0 up, so a negative one belongs to a field that hasn't been
        // sorted yet.
        isUnsorted |= field->get<Position>()->depth() < 0;
    }
    for (BuildingNode& node : *_buildings)
        if (is(node, WALL) && !walls.contains(node.entity->id)) _starbaseFactory->destroyStarbaseItem(*node.entity);
    if (isUnsorted) depthSort();
}

// The bottom of a pylon is an entity of its own with its own position, so it has to be moved after
// the pylon. The pylon must already have its bottom.
void StarbaseSystem::positionPylonBase(Entity& pylon) {
    pylon.get<Pylon>()->bottom->get<Position>()->move(pylon.get<Position>()->point());
}

// Tries the buildings one after another as the source of a shield and leaves it to covers()
// whether one reaches the node. With `only`, the others are passed over.
bool StarbaseSystem::isCovered(const BuildingNode& node, const Entity* only) const {
    for (BuildingNode& generator : *_buildings) {
        if (only && generator.entity.get() != only) continue;
        if (covers(*generator.building->buildingVO, *node.building->buildingVO)) return true;
    }
    return false;
}

void StarbaseSystem::showShields(bool hideAll, const Entity* generator) {
    for (BuildingNode& node : *_buildings) {
        if (!node.vcList) continue;
        const char* part =
            is(node, TypeEnum::POINT_DEFENSE_PLATFORM) ? TypeEnum::TURRET_SHIELD : TypeEnum::BUILDING_SHIELD;
        // Can be called repeatedly: a shield that is already there isn't added again, and one that
        // is out of reach by now is taken away.
        if (hideAll || !isCovered(node, generator))
            node.vcList->removeComponentType(part);
        else if (!node.vcList->hasComponentType(part))
            node.vcList->addComponentType(part);
    }
}
