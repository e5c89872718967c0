/*
 * Serves the base view: it passes clicks on base entities to listeners, forwards orders and
 * queries, and sums up the damage and repair of the whole base. Input arrives from the interact
 * system, which holds a pointer to this presenter between init and destroy. Orders go through the
 * shared order and transaction objects, and records come from the starbase model. The repair and
 * damage figures are computed here anew at each call, from the buildings of the current base,
 * which must exist.
 */
#include "presenter/starbase/StarbasePresenter.h"

#include <algorithm>
#include <cmath>

#include "controller/transaction/Orders.h"
#include "controller/transaction/TransactionController.h"
#include "enum/StarbaseConstructionEnum.h"
#include "enum/TypeEnum.h"
#include "event/StarbaseEvent.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/alliance/AllianceModel.h"
#include "model/mission/BlueprintModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "requirements/Purchases.h"

void StarbasePresenter::inject(Context& context) {
    GamePresenter::inject(context);
    context.fill(_allianceModel, _blueprintModel, _orders, _purchases, _starbaseModel, _transactionController);
}

// Registers this presenter with the interact system, if the game has one. The system gets a plain
// pointer, so destroy has to take it back.
void StarbasePresenter::init() {
    GamePresenter::init();
    if (auto hand = _game->getSystem<IStarbaseInteractSystem>()) hand->setPresenter(this);
}

void StarbasePresenter::destroy() {
    // The pointer is cleared before anything is torn down, so the system can't call a presenter
    // that is going away.
    if (auto hand = _game->getSystem<IStarbaseInteractSystem>()) hand->setPresenter(nullptr);
    _interacted.removeAll();
    GamePresenter::destroy();
}

// The event goes out after the base class has done its part, so its listeners find that step
// finished.
void StarbasePresenter::confirmReady() {
    GamePresenter::confirmReady();
    _events->dispatch(StarbaseEvent(StarbaseEvent::WELCOME_BACK));
}

// The link between the interact system and the screens: what comes in here goes to each listener
// added with addBaseInteractionListener, until destroy removes them.
void StarbasePresenter::onInteractionWithBaseEntity(int x, int y, Entity& entity) {
    _interacted.dispatch(x, y, entity);
}

void StarbasePresenter::addBaseInteractionListener(const Listener<int, int, Entity&>& listener) {
    _interacted.add(listener);
}

void StarbasePresenter::moveEntity() {
    if (auto hand = _game->getSystem<IStarbaseInteractSystem>()) hand->moveSelected();
}

void StarbasePresenter::performTransaction(const std::string& type, const PrototypePtr& prototype,
                                           PurchaseTypeEnum purchaseType, const SlotModules& modules) {
    // Forwards to the same object that getRequirements asks, so the check and the order take the
    // same type and prototype.
    _orders->perform(type, prototype, purchaseType, modules);
}

RequirementVO StarbasePresenter::getRequirements(const std::string& type, const PrototypePtr& prototype) const {
    return _orders->requirements(type, prototype);
}

void StarbasePresenter::cancelTransaction(const TransactionVO& transaction, const std::function<void()>& agreed) {
    _transactionController->askToCancel(transaction, agreed);
}

TransactionPtr StarbasePresenter::getStarbaseBuildingTransaction(const std::string& constructionCategory,
                                                                 const std::string& buildingID) const {
    return _transactionController->getStarbaseBuildingTransaction(constructionCategory, buildingID);
}

TransactionPtr StarbasePresenter::getStarbaseResearchTransaction(const std::string& buildingClass) const {
    // The argument is the class of the building that does the research, not the name of the
    // research.
    return _transactionController->getStarbaseResearchTransactionByBuildingType(buildingClass);
}

TransactionPtr StarbasePresenter::getBaseRepairTransaction(const std::string& buildingID) const {
    return _transactionController->getBaseRepairTransaction(buildingID);
}

void StarbasePresenter::addTransactionListener(const Listener<TransactionVO*>& listener) {
    _transactionController->addListener(TransactionSignal::TRANSACTION, listener);
}

void StarbasePresenter::addResourcesListener(const Listener<>& listener) {
    _starbaseModel->addListener(listener);
}

const std::shared_ptr<BaseVO>& StarbasePresenter::currentBase() const {
    return _starbaseModel->currentBase();
}

std::shared_ptr<BuildingVO> StarbasePresenter::getBuildingVO(const std::string& id) const {
    return _starbaseModel->getBuildingByID(id);
}

std::shared_ptr<BuildingVO> StarbasePresenter::getBuildingVOByClass(const std::string& itemClass, bool highest) const {
    return _starbaseModel->getBuildingByClass(itemClass, highest);
}

int StarbasePresenter::getRepairCost() const {
    // The price follows the summed time, not the time of the longest repair. For repairs of 30 and
    // 20 seconds it is the price of 50 seconds, although side by side they would take 30.
    return Purchases::getHardCurrencyCostFromSeconds(getRepairTime(true));
}

int StarbasePresenter::getRepairTime(bool total) const {
    int longest = 0, sum = 0;
    for (const auto& building : currentBase()->buildings()) {
        // Skipped for both results. With 30, 50 and 20 seconds, and the second building under
        // repair, the longest is 30 and the sum is 50.
        if (getBaseRepairTransaction(building->id)) continue;  // under repair already
        longest = std::max(longest, building->currentRepairTime());
        sum += building->currentRepairTime();
    }
    return total ? sum : longest;
}

int StarbasePresenter::totalDamagedBuildings() const {
    return int(std::ranges::count_if(currentBase()->buildings(), [](auto& building) {
        // Both bounds are exclusive: a building at 0 is counted by totalDestroyedBuildings
        // instead, and one at 1 is whole. No building is in both counts.
        return building->currentHealth() > 0 && building->currentHealth() < 1;
    }));
}

int StarbasePresenter::totalDestroyedBuildings() const {
    return int(std::ranges::count_if(currentBase()->buildings(),
                                     [](auto& building) { return building->currentHealth() == 0; }));
}

// The base's damage in per cent, as in battle reports: each building counts in proportion to its full health. Platforms
// and pylons don't count.
int StarbasePresenter::totalBaseDamage() const {
    constexpr double PER_CENT = 100;
    // Sums of present and full health. A building of 1000 at half health and one of 3000 at full
    // health give 3500 of 4000, which is 12.5 per cent damage and is rounded to 13.
    double health = 0, whole = 0;
    for (const auto& building : currentBase()->buildings()) {
        const bool counts = building->constructionCategory() != StarbaseConstructionEnum::PLATFORM &&
                            building->itemClass() != TypeEnum::PYLON;
        // currentHealth is a fraction, so it is multiplied by the prototype's full health to get
        // points. A building that doesn't count adds 0 to both sums and so leaves the ratio alone.
        const double full = counts ? building->getUnsafeValue("health").number() : 0;
        health += full * building->currentHealth();
        whole += full;
    }
    // A base where nothing counts has a full health of 0; it is reported as undamaged instead of
    // dividing by zero. Rounding also means that damage below half a per cent shows as 0.
    return whole > 0 ? int(std::round((1 - health / whole) * PER_CENT)) : 0;
}

std::shared_ptr<BlueprintVO> StarbasePresenter::getBlueprintByName(const std::string& name) const {
    return _blueprintModel->getBlueprintByName(name);
}

int StarbasePresenter::getBlueprintHardCurrencyCost(const BlueprintVO& blueprint, int parts) const {
    // The price comes from the injected purchases object, while getRepairCost uses a static
    // function of the same class and needs no instance.
    return _purchases->getBlueprintHardCurrencyCost(blueprint, parts);
}

void StarbasePresenter::purchaseBlueprint(const BlueprintVO& blueprint, int parts) {
    _transactionController->buyBlueprintTransaction(blueprint, parts);
}

void StarbasePresenter::addOnGenericAllianceMessageRecievedListener(
    const Listener<AllianceResponseEnum, const std::string&>& listener) {
    // The listener is added to the alliance model's own signal, so the removeAll in destroy
    // doesn't affect it.
    _allianceModel->onGenericAllianceMessageRecieved.add(listener);
}
