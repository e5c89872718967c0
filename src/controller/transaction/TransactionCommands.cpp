/*
 * Brings the models, and the base on the screen, into line with the server's answers to orders. An
 * event carries responseData, the server's view of the transaction, and perhaps clientData, what
 * this client ordered or how things were before. Much is shown before the server has agreed, so a
 * refusal has to put it back from clientData; where that is null, commands use the server's id or
 * do less. Scene changes what is seen, and follow() keeps TransactionModel up to date.
 */
#include "controller/transaction/TransactionCommands.h"

#include "base/Context.h"
#include "controller/toast/ToastController.h"
#include "controller/transaction/TransactionController.h"
#include "enum/FleetStateEnum.h"
#include "enum/StarbaseConstructionEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "event/TransactionEvent.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/factories/StarbaseFactory.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "game/entity/systems/shared/GridSystem.h"
#include "game/entity/systems/starbase/StarbaseSystem.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/player/CurrentUser.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuffVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/server/incoming/data/StarbaseRecords.h"
#include "ui/alert/ConfirmationView.h"

namespace {

using Answer = StarbaseTransactionStateEnum;

// SAVED satisfies both this and isSaved, TIMER_RUNNING only this. What must happen when the order
// is accepted, such as a change of id, therefore asks isSaved, and isn't repeated when the time
// runs.
bool isUnderWay(const TransactionEvent& event) {
    int state = event.responseData->state;
    return state == Answer::SAVED || state == Answer::TIMER_RUNNING;
}

bool isSaved(const TransactionEvent& event) {
    return event.responseData->state == Answer::SAVED;
}

bool isDone(const TransactionEvent& event) {
    return event.responseData->state == Answer::TIMER_DONE;
}

// Cancelled and failed count alike, since both mean that the order has no effect. Only the recall
// of a fleet looks for FAILED by itself.
bool isRefused(const TransactionEvent& event) {
    int state = event.responseData->state;
    return state == Answer::CANCELLED || state == Answer::FAILED;
}

// Tells of the new state, or that the transaction is gone.
void follow(Context& context, TransactionEvent& event) {
    auto& transactions = context.get<TransactionModel>();
    if (isUnderWay(event)) transactions.updatedTransaction(event.responseData);
    if (isDone(event) || isRefused(event)) transactions.removeTransaction(event.transactionToken);
}

// To the player, and to the host page for his friends.
void announce(Context& context, const TransactionEvent& event, const std::shared_ptr<IPrototype>& item) {
    // The item must not be null, as it is dereferenced below; callers check it first.
    context.get<ToastController>().addTransactionToast(item, event.responseData);
    ExternalInterfaceAPI::shareTransaction(event.type, *item);
}

// The base as it is seen; nothing of this happens while the player is elsewhere.
struct Scene {
    explicit Scene(Context& context) : game(context.get<Game>()), factory(context.get<StarbaseFactory>()) {}

    void refresh(const std::string& id) {
        auto entity = game.getEntity(id);
        // Either may be missing: the building has no entity, or no base is on the screen.
        if (!entity || !system) return;
        factory.updateStarbaseBuilding(*entity);
        settle();
    }
    void remove(const std::string& id) {
        if (auto entity = game.getEntity(id)) factory.destroyStarbaseItem(*entity);
        settle();
    }
    // Pylon connections and the ranges around a building in the hand depend on what stands where,
    // so this follows each change to the buildings.
    void settle() {
        if (system) system->findPylonConnections();
        if (hand) hand->updateRanges();
    }

    Game& game;
    StarbaseFactory& factory;
    // Looked up once, when the Scene is made, and null where the game has no such system. Make a
    // new Scene for each answer instead of keeping one.
    StarbaseSystem* system = game.getSystem<StarbaseSystem>();
    IStarbaseInteractSystem* hand = game.getSystem<IStarbaseInteractSystem>();
};

}  // namespace

void StarbaseBuildingBuildCommand::execute(TransactionEvent& event) {
    auto& starbases = context.get<StarbaseModel>();
    const std::string& id = event.responseData->id;
    Scene scene(context);
    if (isSaved(event) && event.clientData) {  // the server has given it its name
        // The entity is fetched while it still has the client's id, and clientData is renamed last
        // because the calls before it need the old id. A building placed as "a" and saved as "b"
        // is "b" in the model, the entity and clientData afterwards, so later answers find it.
        auto entity = scene.game.getEntity(event.clientData->id);
        starbases.updateBuildingID(event.clientData->id, id);
        if (entity) scene.game.updateEntityID(*entity, id);
        event.clientData->id = id;
        scene.settle();
    }
    auto building = starbases.getBuildingByID(id);
    if (isDone(event) && building && building->getUnsafeValue("category").text() != "StarbaseStructure")
        announce(context, event, building);
    if (isRefused(event)) {
        // Refused before it was saved, the building still has the client's id; refused later,
        // clientData holds the server's id already. Without clientData the server's id is all
        // there is.
        const std::string own = event.clientData ? event.clientData->id : id;
        starbases.removeBuildingByID(own);
        scene.remove(own);
    }
    follow(context, event);
}

void StarbaseBuildingMoveCommand::execute(TransactionEvent& event) {
    auto& starbases = context.get<StarbaseModel>();
    auto building = event.clientData ? starbases.getBuildingByID(event.clientData->id) : nullptr;
    // The building was moved before the server agreed. One that the player has in his hand again
    // is left there, or it would jump away from him.
    if (isRefused(event) && building && !building->inHand) {
        StarbaseGrid& grid = starbases.currentBase()->grid();
        // The grid must release the building while it still has the refused coordinates, and take
        // it in once it has the old ones. Changing baseX or baseY first would have it look for the
        // building in the wrong place.
        grid.removeFromGrid(*building);
        building->baseX = event.clientData->baseX;
        building->baseY = event.clientData->baseY;
        grid.addToGrid(*building, true);
        Scene scene(context);
        auto entity = scene.game.getEntity(building->id);
        if (entity && scene.system) {
            const Point place = StarbaseGrid::convertBuildingGridToIso(*building);
            entity->get<Position>()->move(place.x, place.y);
            if (building->itemClass() == TypeEnum::PYLON) scene.system->positionPylonBase(*entity);
            scene.system->depthSort();
            scene.game.getSystem<GridSystem>()->forceGridCheck(*entity);
            scene.settle();
        }
    }
    // Answers under way aren't passed on to the model here; only the end of the transaction is,
    // which removes it.
    if (!isUnderWay(event)) follow(context, event);
}

void StarbaseBuildingRecycleCommand::execute(TransactionEvent& event) {
    // The order keeps the building itself, so that a refusal can put the same object back into the
    // base.
    auto building = event.clientData ? event.clientData->buildingVO : nullptr;
    if (isRefused(event) && building) {
        context.get<StarbaseModel>().addBuilding(building);
        Scene scene(context);
        if (scene.system) {
            // Platforms and other buildings are made by different calls of the factory.
            if (building->constructionCategory() == StarbaseConstructionEnum::PLATFORM)
                scene.factory.createBaseItem(building->id, building);
            else
                scene.factory.createBuilding(building->id, building);
            scene.system->depthSort();
            scene.settle();
        }
    }
    if (!isUnderWay(event)) follow(context, event);
}

void StarbaseBuildingUpgradeCommand::execute(TransactionEvent& event) {
    const std::string& id = event.responseData->id;
    auto building = context.get<StarbaseModel>().getBuildingByID(id);
    if (isDone(event) && building) announce(context, event, building);
    if (isRefused(event) && building) {  // one that was paid for at once had grown at once
        building->buildState = StarbaseBuildStateEnum::DONE;
        // The order holds the prototype from before the upgrade. If there is none, or it is of
        // another class, the cast gives null and the building keeps its present one.
        auto before = event.clientData ? std::dynamic_pointer_cast<PrototypeVO>(event.clientData->prototype) : nullptr;
        if (before) building->setPrototype(before);
    }
    if (isDone(event) || isRefused(event)) Scene(context).refresh(id);
    follow(context, event);
}

// One that was paid for at once had its new modules at once, too.
void StarbaseRefitBuildingCommand::execute(TransactionEvent& event) {
    const std::string& id = event.responseData->id;
    auto building = context.get<StarbaseModel>().getBuildingByID(id);
    if (isDone(event) && building) announce(context, event, building);
    // A refit that takes time hasn't touched the modules yet, so only an instant one has old
    // modules to put back. In both cases the planned ones are cleared below.
    const bool wasInstant =
        isRefused(event) && event.clientData && event.clientData->purchaseType == PurchaseTypeEnum::INSTANT;
    if (wasInstant && building) building->setModules(event.clientData->modules);
    if ((isDone(event) || isRefused(event)) && building) building->setRefitModules({});
    if (isDone(event) || isRefused(event)) Scene(context).refresh(id);
    follow(context, event);
}

void StarbaseRepairBaseCommand::execute(TransactionEvent& event) {
    constexpr double FIRST_HELP = 0.1;
    const std::string& id = event.responseData->id;
    auto building = context.get<StarbaseModel>().getBuildingByID(id, false);
    // A ruin gets a tenth of its health as soon as its repair is accepted. The test for 0 keeps
    // later answers from lowering it: a building at 0.4 stays at 0.4.
    if (isUnderWay(event) && building && building->currentHealth() == 0) {
        building->setCurrentHealth(FIRST_HELP);
        Scene(context).refresh(id);
    }
    // Only a pylon is set to full health here when the time is up; for other buildings this
    // command leaves the health alone.
    if (isDone(event) && building && building->itemClass() == TypeEnum::PYLON) {
        building->setCurrentHealth(1);
        Scene(context).refresh(id);
    }
    follow(context, event);
}

void StarbaseResearchCommand::execute(TransactionEvent& event) {
    auto& starbases = context.get<StarbaseModel>();
    const std::string& id = event.responseData->id;
    if (isSaved(event) && event.clientData && event.clientData->baseVO) {
        // The research gets its record only now, put together from the order under the server's
        // id, so that getResearchByID finds it below. An order with a baseVO must have a prototype
        // too.
        ResearchData begun;
        begun.id = id;
        begun.baseID = event.clientData->baseVO->id;
        begun.playerOwnerID = currentUser().id;
        begun.prototype = event.clientData->prototype->name();
        starbases.importResearchData(begun);
    }
    auto research = starbases.getResearchByID(id);
    if (isDone(event) && research) announce(context, event, research);
    follow(context, event);
    if (isRefused(event)) starbases.removeResearchByID(id);
}

void StarbaseBuildShipCommand::execute(TransactionEvent& event) {
    auto& fleets = context.get<FleetModel>();
    const std::string& id = event.responseData->id;
    // Renamed before the lookup, which asks for the server's id.
    if (isSaved(event) && event.clientData) fleets.updateShipID(event.clientData->id, id);
    auto ship = fleets.getShip(id);
    // A ship counts as built only at TIMER_DONE; SAVED and TIMER_RUNNING both set it back to
    // false.
    if (ship && (isUnderWay(event) || isDone(event))) ship->built = isDone(event);
    if (isDone(event) && ship) announce(context, event, ship);
    // A ship not found by the server's id was refused before it was renamed, and is removed by the
    // client's id.
    if (isRefused(event)) fleets.removeShip(ship || !event.clientData ? id : event.clientData->id);
    follow(context, event);
}

// A ship in the yard belongs to no fleet.
void StarbaseRefitShipCommand::execute(TransactionEvent& event) {
    auto& fleets = context.get<FleetModel>();
    auto ship = fleets.getShip(event.responseData->id);
    // Only at SAVED; when the time runs, the ship has left its fleet already.
    if (ship && isSaved(event)) fleets.removeShipFromFleet(ship->id);
    if (ship && isUnderWay(event)) fleets.updateShipFromRefit(ship->id, false, true, false);
    if (ship && isDone(event)) {
        announce(context, event, ship);
        fleets.updateShipFromRefit(ship->id, true, false, true);
    }
    if (ship && isRefused(event)) fleets.updateShipFromRefit(ship->id, true, false, false);
    follow(context, event);
}

void StarbaseRepairFleetCommand::execute(TransactionEvent& event) {
    auto& fleets = context.get<FleetModel>();
    auto fleet = fleets.getFleet(event.responseData->id);
    if (fleet && isUnderWay(event))
        fleets.repairFleet(fleet.get(), event.responseData->timeRemainingMS() <= 0, event.responseData.get());
    if (fleet && isDone(event)) announce(context, event, fleet);
    if (isRefused(event) && event.clientData && !event.clientData->healths.empty()) {  // it was seen whole at once
        // Each ship gets back the health noted in the order; one that is gone since is passed
        // over. The fleet's figures are worked out afterwards, as they depend on its ships.
        for (const auto& [id, health] : event.clientData->healths)
            if (auto ship = fleets.getShip(id)) ship->setCurrentHealth(health);
        if (fleet) fleet->updateFleetStats();
        fleets.updateFleet(fleet.get());
    }
    follow(context, event);
}

void StarbaseRecallFleetCommand::execute(TransactionEvent& event) {
    auto& fleets = context.get<FleetModel>();
    auto fleet = fleets.getFleet(event.responseData->id);
    // A fleet that still has a sector is out there, so its state goes back to OUT.
    if (fleet && isRefused(event) && !fleet->sector().empty()) {  // it doesn't return after all
        fleet->state = FleetStateEnum::OUT;
        fleets.updateFleet(fleet.get());
    }
    // Somebody who cancelled the recall himself needs no explanation, hence FAILED alone and not
    // isRefused.
    if (fleet && fleet->inBattle && event.responseData->state == Answer::FAILED)
        showView<ConfirmationView>([](ConfirmationView& view) {
            view.setup("IN COMBAT", "The currently selected fleet is in combat and cannot recall.",
                       {{.text = "CodeString.Shared.OkBtn"}});
        });
    follow(context, event);
}

void StarbaseRecycleShipCommand::execute(TransactionEvent& event) {
    // The ship stays in the model until the recycling is done, so a refusal has nothing to bring
    // back.
    if (isDone(event) && event.clientData) context.get<FleetModel>().removeShip(event.clientData->id);
    if (!isUnderWay(event)) follow(context, event);
}

void StarbaseUpdateFleetCommand::execute(TransactionEvent& event) {
    follow(context, event);
}

void StarbaseNegotiateContractCommand::execute(TransactionEvent& event) {
    follow(context, event);
    const bool isSettled = isUnderWay(event) || isRefused(event);
    // The callback is taken out of the order before it is called, so it runs once at most: after
    // SAVED has used it, TIMER_RUNNING finds it empty. It is told true for an accepted contract
    // and false for a refused one.
    auto answered = isSettled && event.clientData ? std::exchange(event.clientData->answered, {}) : nullptr;
    if (answered) answered(isUnderWay(event));
}

void StarbaseCancelContractCommand::execute(TransactionEvent& event) {
    follow(context, event);
}

void StarbaseBuyItemCommand::execute(TransactionEvent& event) {
    // The toast needs the item from the order, so without clientData the purchase ends silently.
    if (isDone(event) && event.clientData)
        context.get<ToastController>().addTransactionToast(event.clientData->prototype, event.responseData);
    if (!isUnderWay(event)) follow(context, event);
}

// It counts from the moment when it was paid.
void StarbaseBuyStoreItemCommand::execute(TransactionEvent& event) {
    auto& starbases = context.get<StarbaseModel>();
    const std::string& id = event.responseData->id;
    auto tell = [&](std::shared_ptr<IPrototype> buff) {
        // Without a prototype from the order, the buff is looked up by the server's id, which
        // works only as long as it hasn't been removed.
        if (!buff) buff = starbases.getBuffByID(id);
        if (buff) context.get<ToastController>().addTransactionToast(buff, event.responseData);
    };
    if (isSaved(event) && event.clientData) {
        // An empty id means that the order put no buff into the model ahead of the answer, and
        // there is nothing to rename.
        if (!event.clientData->id.empty()) starbases.updateBuffID(event.clientData->id, id);
        tell(event.clientData->prototype);
        context.get<TransactionController>().dataImported();
    }
    if (isDone(event)) {
        // Something that lasts is told of again when it runs out; with a time of 0 the toast at
        // SAVED was enough. This has to precede the removal, because tell may still look for the
        // buff.
        if (event.responseData->timeMS > 0) tell(event.clientData ? event.clientData->prototype : nullptr);
        starbases.removeBuffByID(id);
    }
    if (isRefused(event)) {
        // Unlike a building's, the id in this order isn't renamed at SAVED, so the buff may be
        // known by either one, and both are tried.
        if (event.clientData) starbases.removeBuffByID(event.clientData->id);
        starbases.removeBuffByID(id);
    }
    if (!isUnderWay(event)) follow(context, event);
}
