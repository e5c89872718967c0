/*
 * Turns an order type and an item into the call that carries the order out, and finds the
 * requirements for such an order. Most orders go straight to TransactionController; a new building
 * goes to the interact system instead, where the player places it. A type that a method doesn't
 * handle, or one that needs a building but comes with another item, ends in an Error.
 */
#include "controller/transaction/Orders.h"

#include "base/Error.h"
#include "controller/transaction/TransactionController.h"
#include "enum/CurrencyEnum.h"
#include "event/TransactionEvent.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "orv/Game.h"
#include "requirements/Requirements.h"

namespace {

constexpr int UNKNOWN_ORDER = 2004;

}  // namespace

void Orders::inject(Context& context) {
    context.fill(_game, _prototypeModel, _requirements, _starbaseModel, _transactionController);
}

void Orders::perform(const std::string& type, const std::shared_ptr<IPrototype>& item, PurchaseTypeEnum purchaseType,
                     const SlotModules& modules) {
    // Null if the item isn't a building. The branches that need one then don't match, and the
    // order ends in the Error below.
    auto building = std::dynamic_pointer_cast<BuildingVO>(item);
    if (type == TransactionEvent::STARBASE_BUILDING_BUILD) {
        // Without this system the player has no base in which to place the building, and nothing
        // happens.
        if (auto hand = _game->getSystem<IStarbaseInteractSystem>()) hand->buildFromPrototype(item, purchaseType);
    } else if (type == TransactionEvent::STARBASE_RESEARCH) {
        _transactionController->starbaseStartResearch(item, purchaseType);
    } else if (type == TransactionEvent::STARBASE_REPAIR_BASE) {
        _transactionController->starbaseRepairBuildings(purchaseType);
    } else if (type == TransactionEvent::STARBASE_BUILDING_RECYCLE && building) {
        recycle(building);
    } else if (type == TransactionEvent::STARBASE_BUILDING_UPGRADE && building) {
        // The highest level names no next one, so no order is sent for it.
        auto next = _prototypeModel->getBuildingPrototype(building->getUnsafeValue("upgrade").text());
        if (next) _transactionController->starbaseUpgradeBuilding(building, next, purchaseType);
    } else if (type == TransactionEvent::STARBASE_REFIT_BUILDING && building) {
        _transactionController->starbaseRefitBuilding(building, modules, purchaseType);
    } else {
        throw Error(UNKNOWN_ORDER, "Unable to perform transaction of type " + type);
    }
}

void Orders::recycle(const std::shared_ptr<BuildingVO>& building) {
    const Resources refund = building->scrapCosts();
    BaseVO& base = *_starbaseModel->currentBase();
    // The scrap value is added to the stock at once, without waiting for the answer. The
    // conversion to unsigned drops fractions: 12.9 becomes 12.
    for (const char* currency :
         {CurrencyEnum::ALLOY, CurrencyEnum::CREDIT, CurrencyEnum::ENERGY, CurrencyEnum::SYNTHETIC})
        base.deposit(unsigned(*refund.of(currency)), currency);
    _transactionController->starbaseRecycleBuilding(building);
}

// Handles fewer types than perform(): recycling and repairs throw here. `item` must not be null
// for new buildings, research and refits, as it is dereferenced without a test.
RequirementVO Orders::requirements(const std::string& type, const std::shared_ptr<IPrototype>& item) const {
    if (type == TransactionEvent::STARBASE_BUILDING_BUILD) return _requirements->canBuild(*item);
    if (type == TransactionEvent::STARBASE_RESEARCH || type == TransactionEvent::STARBASE_BLUEPRINT_PURCHASE)
        return _requirements->canPurchaseResearch(*item);
    if (type == TransactionEvent::STARBASE_REFIT_BUILDING) return _requirements->canRefit(*item);
    auto building = std::dynamic_pointer_cast<BuildingVO>(item);
    if (type != TransactionEvent::STARBASE_BUILDING_UPGRADE || !building)
        throw Error(UNKNOWN_ORDER, "Unable to find requirements of transaction type " + type);
    return _requirements->canUpgrade(*building);
}
