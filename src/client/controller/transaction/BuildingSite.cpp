/*
 * Keeps the building records in StarbaseModel and their entities on the screen in step. A change
 * goes to the records first; the screen's part is skipped while starbaseSystem() returns null, so
 * callers needn't know which screen is open. Entities are found by the building's id, which is why
 * a new id must reach both sides. Pylon connections and ranges are worked out again after a
 * change, as they belong to the layout and not to a single building.
 */
#include "controller/transaction/BuildingSite.h"

#include "enum/StarbaseConstructionEnum.h"
#include "enum/TypeEnum.h"
#include "event/TransactionEvent.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/components/starbase/Platform.h"
#include "game/entity/components/starbase/Pylon.h"
#include "game/entity/factories/StarbaseFactory.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "game/entity/systems/shared/GridSystem.h"
#include "game/entity/systems/starbase/StarbaseSystem.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionModel.h"

namespace {

// Entities keep their own pointers to the record, so these must be replaced when the model holds
// another object for the same building. The bottom of a pylon is an entity of its own, hence the
// recursion.
void setRecord(Entity& entity, const std::shared_ptr<BuildingVO>& record) {
    if (auto building = entity.get<Building>()) building->buildingVO = record;
    if (auto platform = entity.get<Platform>()) platform->buildingVO = record;
    if (auto pylon = entity.get<Pylon>()) setRecord(*pylon->bottom, record);
}

}  // namespace

void BuildingSite::inject(Context& context) {
    context.fill(_game, _starbaseFactory, _starbaseModel, _transactionModel);
}

// Null unless the player's base is on the screen. A battle for a base has a StarbaseSystem, too, but its buildings have
// records of their own.
StarbaseSystem* BuildingSite::starbaseSystem() const {
    return _game->getSystem<IStarbaseInteractSystem>() ? _game->getSystem<StarbaseSystem>() : nullptr;
}

void BuildingSite::add(const std::shared_ptr<BuildingVO>& building) {
    _starbaseModel->addBuilding(building);
    show(building);
}

void BuildingSite::show(const std::shared_ptr<BuildingVO>& building) {
    auto system = starbaseSystem();
    // Buildings of the player's other bases stay in the model only.
    if (!system || building->baseID != _starbaseModel->currentBaseID()) return;
    if (building->constructionCategory() == StarbaseConstructionEnum::PLATFORM)
        _starbaseFactory->createBaseItem(building->id, building);
    else
        _starbaseFactory->createBuilding(building->id, building);
    updateWallsAndRanges();
    system->depthSort();
}

void BuildingSite::showAll() {
    if (!starbaseSystem()) return;
    auto isMoved = [this](const BuildingVO& building) {
        return building.inHand || _transactionModel->ordered(TransactionEvent::STARBASE_BUILDING_MOVE, building.id);
    };
    // A building that has an entity already is "moved" to the coordinates in its own record. That
    // changes nothing in the record, but brings the grid and the entity up to date with it.
    for (const auto& building : _starbaseModel->buildings())
        if (!_game->getEntity(building->id))
            show(building);
        else if (!isMoved(*building))
            move(*building, building->baseX, building->baseY);
}

void BuildingSite::remove(const std::string& id) {
    _starbaseModel->removeBuildingByID(id);
    auto entity = starbaseSystem() ? _game->getEntity(id) : nullptr;
    if (entity) _starbaseFactory->destroyStarbaseItem(*entity);
    updateWallsAndRanges();
}

void BuildingSite::move(BuildingVO& building, int x, int y) {
    building.place(x, y);
    auto base = _starbaseModel->getBaseByID(building.baseID);
    // The coordinates are changed in any case. The grid and the screen follow only if this very
    // object is the base's record: a copy with the same id, or a building that the base doesn't
    // hold, must not disturb them.
    if (building.inHand || !base || base->buildings().find(building.id).get() != &building) return;
    base->layGrid();
    auto system = starbaseSystem();
    auto entity = system ? _game->getEntity(building.id) : nullptr;
    if (!entity) return;
    // The new position must be set first, because the pylon's base, the grid check and the depth
    // order depend on it.
    entity->get<Position>()->move(StarbaseGrid::convertBuildingGridToIso(building));
    if (building.itemClass() == TypeEnum::PYLON) system->positionPylonBase(*entity);
    _game->getSystem<GridSystem>()->forceGridCheck(*entity);
    updateWallsAndRanges();
    system->depthSort();
}

// Replaces the client's id of a new building by the server's id, both in the model and on the screen. If the server's
// record came first and the player then entered the base, the building has an entity for each id: the one with the
// client's id is removed.
void BuildingSite::rename(const std::string& clientID, const std::string& serverID) {
    // With equal ids, both lookups below would find the same entity, and it would be destroyed as
    // a duplicate.
    if (clientID == serverID) return;
    auto entity = starbaseSystem() ? _game->getEntity(clientID) : nullptr;
    _starbaseModel->updateBuildingID(clientID, serverID);
    if (entity && _game->getEntity(serverID)) {
        _starbaseFactory->destroyStarbaseItem(*entity);
    } else if (entity) {
        _game->updateEntityID(*entity, serverID);
        // The record under the server's id may be another object than the one with which the
        // entity was created.
        if (auto building = _starbaseModel->findBuilding(serverID)) setRecord(*entity, building);
    }
    updateWallsAndRanges();
}

void BuildingSite::refresh(const std::string& id) {
    auto entity = starbaseSystem() ? _game->getEntity(id) : nullptr;
    if (entity) _starbaseFactory->updateStarbaseBuilding(*entity);
    updateWallsAndRanges();
}

void BuildingSite::updateWallsAndRanges() {
    auto system = starbaseSystem();
    if (!system) return;
    system->findPylonConnections();
    _game->getSystem<IStarbaseInteractSystem>()->updateRanges();
}
