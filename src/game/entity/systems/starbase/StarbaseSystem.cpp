/*
 * Keeps the buildings of a starbase in step with their records, in the player's own base and in a
 * battle. An update first builds the own base once its records are there, then carries health from
 * the entities into the records, and last spreads what is stored over the depots. Walls between
 * pylons, draw depths and shield bubbles are worked out from the footprints of the buildings,
 * counted in fine cells. The node lists are fetched in addToGame, so it must run before the
 * methods that walk them.
 */
#include "game/entity/systems/starbase/StarbaseSystem.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <set>

#include "Application.h"
#include "enum/StarbaseConstructionEnum.h"
#include "enum/TypeEnum.h"
#include "event/StateEvent.h"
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
#include "model/starbase/StarbaseModel.h"
#include "util/StatCalcUtil.h"

namespace {

constexpr double CELL = 18;  // pixels of a fine cell
constexpr int PYLON = 5;     // cells of its footprint
constexpr const char* WALL = TypeEnum::FORCEFIELD;

bool inBase() {
    return application->STATE == StateEvent::GAME_STARBASE;
}

bool is(const BuildingNode& node, std::string_view kind) {
    return node.building->buildingVO->itemClass() == kind;
}

Rectangle footprint(const BuildingVO& building) {
    return {double(building.baseX), double(building.baseY), double(building.sizeX()), double(building.sizeY())};
}

// What begins before another's far corner lies behind it. Each is placed after all that lies behind it.
void sort(const std::vector<std::pair<Rectangle, Position*>>& lots) {
    // A lot is marked as placed before its recursion starts, so two lots that count as behind each
    // other can't call one another for ever, and none gets a second depth.
    std::set<const Position*> placed;
    int depth = 0;
    std::function<void(std::size_t)> place = [&](std::size_t i) {
        auto& [area, position] = lots[i];
        if (!placed.insert(position).second) return;
        for (std::size_t j = 0; j < lots.size(); ++j)
            if (j != i && lots[j].first.x < area.right() && lots[j].first.y < area.bottom()) place(j);
        constexpr int ROOM = 2;  // for the bubble round a building
        // The counter is read after the lots behind have taken theirs: three lots in a row get 0,
        // 2 and 4, and the odd depths stay free.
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
}

void StarbaseSystem::update(double) {
    if (inBase() && !_created) createBuildingsFromStarbase();
    for (BuildingNode& node : *_buildings) {
        BuildingVO& building = *node.building->buildingVO;
        // Where an entity has a Health component, that rules and the record follows; without one
        // the record's own health stands.
        if (auto health = node.entity->get<Health>(); health && health->percent() != building.currentHealth())
            building.setCurrentHealth(health->percent());
        const double health = building.currentHealth();
        // Asks for an update when the flags no longer fit the health: 0.5 counts as damaged,
        // exactly 0.6 doesn't, and 0 is both damaged and destroyed.
        if (building.destroyed != (health == 0) ||
            building.damaged != (health < StarbaseFactory::BUILDING_DAMAGED_HEALTH))
            _starbaseFactory->updateStarbaseBuilding(*node.entity);
    }
    updateResourceDepots();
}

void StarbaseSystem::createBuildingsFromStarbase() {
    // _created is still false here, so the next update tries again.
    if (_starbaseModel->buildings().empty()) return;  // they are on their way
    _created = true;
    for (const auto& building : _starbaseModel->buildings()) {
        if (building->constructionCategory() == StarbaseConstructionEnum::PLATFORM)
            _starbaseFactory->createBaseItem(building->id, building);
        else
            _starbaseFactory->createBuilding(building->id, building);
    }
    _starbaseFactory->createStarbasePlatform(currentUser().id);
    findPylonConnections();
    // Comes last, so that it covers what the steps before it have added.
    depthSort();
}

void StarbaseSystem::depthSort() {
    std::vector<std::pair<Rectangle, Position*>> lots;
    // Platforms and buildings are sorted apart, and both runs start at depth 0, so depths can't be
    // compared between the two lists.
    for (PlatformNode& node : *_platforms) lots.push_back({footprint(*node.platform->buildingVO), node.position.get()});
    sort(lots);
    lots.clear();
    for (BuildingNode& node : *_buildings) lots.push_back({footprint(*node.building->buildingVO), node.position.get()});
    sort(lots);
}

// The command center is filled first, then the depots in their order; they show it in quarters.
void StarbaseSystem::updateResourceDepots() {
    double credits, resources;
    if (inBase()) {
        auto base = _starbaseModel->currentBase();
        if (!base) return;
        credits = base->credits();
        resources = double(base->alloy()) + base->energy() + base->synthetic();
    } else {
        credits = _battleModel->credits;
        resources = double(_battleModel->alloy) + _battleModel->energy + _battleModel->synthetic;
    }
    std::vector<BuildingNode*> stores;
    for (BuildingNode& node : *_buildings) {
        if (is(node, TypeEnum::COMMAND_CENTER)) stores.insert(stores.begin(), &node);
        if (is(node, TypeEnum::RESOURCE_DEPOT)) stores.push_back(&node);
    }
    int levels = 0;  // a store that has grown holds more
    // The 1 makes a new store count even at level 0: stores of level 1 and 3 give 2 + 4 = 6.
    for (BuildingNode* node : stores) levels += 1 + node->building->buildingVO->level();
    const std::pair now{credits + resources, levels};
    if (std::exchange(_stored, now) == now) return;
    for (BuildingNode* node : stores) {
        BuildingVO& building = *node->building->buildingVO;
        const double creditCap = StatCalcUtil::buildingStatCalc("CreditCap", building);
        // Times three, as resources is the sum of alloy, energy and synthetic.
        const double resourceCap = 3 * StatCalcUtil::buildingStatCalc("ResourceCap", building);
        const double stored = std::min(credits, creditCap) + std::min(resources, resourceCap);
        // What goes beyond this store's caps is left over for the next one.
        credits = std::max(0.0, credits - creditCap);
        resources = std::max(0.0, resources - resourceCap);
        const double capacity = creditCap + resourceCap;
        // With caps of 1000 and 3000, 600 credits and 1500 resources make 2100 of 4000, which is
        // 0.525 and goes down to 0.5. The test for capacity keeps a store without any from
        // dividing by zero.
        const double filled = capacity > 0 ? std::floor(4 * stored / capacity) / 4 : 0;
        if (std::exchange(building.percentFilled, filled) != filled && is(*node, TypeEnum::RESOURCE_DEPOT))
            _starbaseFactory->updateStarbaseBuilding(*node->entity);
    }
}

// Nothing stands between two pylons.
bool StarbaseSystem::isWallFree(const BuildingVO& one, const BuildingVO& other) const {
    const Rectangle a = footprint(one), b = footprint(other);
    // The gap starts past the nearer pylon, along the axis on which they differ. Pylons at (0, 0)
    // and (20, 0) give x = 5, y = 0, a width of 15 and a height of 5.
    const double x = std::min(a.x, b.x) + (a.x != b.x ? PYLON : 0), y = std::min(a.y, b.y) + (a.y != b.y ? PYLON : 0);
    const Rectangle gap{x, y, std::max<double>(std::abs(a.x - b.x) - PYLON, PYLON),
                        std::max<double>(std::abs(a.y - b.y) - PYLON, PYLON)};
    for (BuildingNode& node : *_buildings) {
        const BuildingVO* building = node.building->buildingVO.get();
        // Walls don't count, else one that stands already would block its own pair when it is
        // worked out again.
        if (!is(node, WALL) && building != &one && building != &other && footprint(*building).intersects(gap))
            return false;
    }
    return true;
}

// Pylons that are whole and in line join, as far as they reach.
void StarbaseSystem::findPylonConnections() {
    std::vector<const BuildingVO*> pylons;
    for (BuildingNode& node : *_buildings) {
        const BuildingVO& building = *node.building->buildingVO;
        if (node.pylon && building.currentHealth() == 1 && building.built()) pylons.push_back(&building);
    }
    std::set<std::string> walls;
    for (std::size_t i = 0; i < pylons.size(); ++i) {
        for (std::size_t j = i + 1; j < pylons.size(); ++j) {
            const BuildingVO &one = *pylons[i], &other = *pylons[j];
            const int dx = std::abs(one.baseX - other.baseX), dy = std::abs(one.baseY - other.baseY);
            constexpr int COARSE = 5;  // fine cells in one of those in which the reach is told
            const int reach = std::max(one.shieldRadius(), other.shieldRadius()) * COARSE;
            // Past the first test dx or dy is 0, so their sum is the distance. Up to 5 cells the
            // pylons leave no gap between them. The longer reach of the two counts: 4 coarse cells
            // allow 20 fine ones.
            if ((dx && dy) || dx + dy <= PYLON || dx + dy > reach || !isWallFree(one, other)) continue;
            // The smaller id comes first, so a pair has one key whatever its order in the list,
            // and its wall is found again instead of doubled.
            const std::string key = WALL + std::min(one.id, other.id) + "-" + std::max(one.id, other.id);
            walls.insert(key);
            _starbaseFactory->createForcefield(key, one, other, AllegianceUtil::getPlayerColor());
        }
    }
    // Walls whose key didn't come up this time go, as when a pylon is damaged or something now
    // stands in the gap.
    for (BuildingNode& node : *_buildings)
        if (is(node, WALL) && !walls.contains(node.entity->id)) _starbaseFactory->destroyStarbaseItem(*node.entity);
}

// The lower part of a pylon is an entity of its own, so it has to be moved along. The entity
// passed in must have a Position and a Pylon.
void StarbaseSystem::positionPylonBase(Entity& pylon) {
    const Position& place = *pylon.get<Position>();
    pylon.get<Pylon>()->bottom->get<Position>()->move(place.x(), place.y());
}

// Measures from the middle of the building to the middle of each generator. If only is given,
// other generators are passed over. A generator doesn't cover itself, but another can cover it.
bool StarbaseSystem::isCovered(const BuildingNode& node, const Entity* only) const {
    const Rectangle area = footprint(*node.building->buildingVO);
    const double half = area.width / 2;
    for (BuildingNode& generator : *_buildings) {
        if (!is(generator, TypeEnum::SHIELD_GENERATOR) || &generator == &node) continue;
        if (only && generator.entity.get() != only) continue;
        const BuildingVO& building = *generator.building->buildingVO;
        auto module = building.modules().find(building.getValue("slots").list()[0].text());
        // A generator gives cover only with a module in the first of its slots.
        if (module == building.modules().end() || !module->second) continue;
        constexpr double MIDDLE = 2.5;
        const double distance =
            std::hypot(area.x + half - building.baseX - MIDDLE, area.y + half - building.baseY - MIDDLE);
        // The radius is in pixels here and is turned into fine cells: 200 / 18 is 11.1, rounded to
        // 11, and a distance of exactly 11 is outside.
        if (distance < std::round(building.shieldRadius() / CELL)) return true;
    }
    return false;
}

// Brings the bubbles in line with the cover. With a generator given, buildings that only other
// generators cover lose theirs too.
void StarbaseSystem::showShields(bool hideAll, const Entity* generator) {
    for (BuildingNode& node : *_buildings) {
        if (!node.vcList) continue;
        const char* bubble =
            is(node, TypeEnum::POINT_DEFENSE_PLATFORM) ? TypeEnum::TURRET_SHIELD : TypeEnum::BUILDING_SHIELD;
        if (hideAll || !isCovered(node, generator))
            node.vcList->removeComponentType(bubble);
        else if (!node.vcList->hasComponentType(bubble))
            node.vcList->addComponentType(bubble);
    }
}
