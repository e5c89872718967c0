/*
 * Ties request numbers to order types and to the functions that bring the models up to date when
 * the server answers. TransactionController looks up a kind, then calls `undone` after a refusal,
 * `bought` to learn the price of work under way, and `answered` for the new state. The handlers
 * look up their building, ship, fleet or research by id at each answer, since it may be gone by
 * then. tellRefund() stands apart: it compares the stock at the time of cancelling with the
 * present one, and is called again until it returns true.
 */
#include "controller/transaction/OrderKind.h"

#include <algorithm>

#include "base/Context.h"
#include "base/Numbers.h"
#include "controller/toast/ToastController.h"
#include "controller/transaction/BuildingSite.h"
#include "controller/transaction/TransactionController.h"
#include "enum/StarbaseCategoryEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/RequestEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "event/ToastEvent.h"
#include "event/TransactionEvent.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuffVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/Order.h"
#include "model/transaction/TransactionVO.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/language/Localization.h"
#include "service/server/incoming/data/StarbaseRecords.h"
#include "ui/alert/ConfirmationView.h"
#include "util/StringUtil.h"

namespace {

using State = StarbaseTransactionStateEnum;

void toast(const Answer& answer, const std::shared_ptr<IPrototype>& item) {
    answer.context.get<ToastController>().addTransactionToast(item, answer.state);
}

// Tells the player, and also the host page, which may share it with his friends.
void announce(const Answer& answer, const std::shared_ptr<IPrototype>& item) {
    // Callers may pass on a lookup that has found nothing.
    if (!item) return;
    toast(answer, item);
    ExternalInterfaceAPI::shareTransaction(answer.order.type, *item);
}

// Searches by the id in the answer. The model knows a new building by this id only after rename()
// has run or the server's record has been imported.
std::shared_ptr<BuildingVO> buildingOf(const Answer& answer) {
    return answer.context.get<StarbaseModel>().findBuilding(answer.state->id);
}

std::shared_ptr<IPrototype> boughtBuilding(const Answer& answer) {
    return buildingOf(answer);
}

// An upgrade costs what the next level costs, and the present level names it under "upgrade". Once
// the building's record has the new level, this returns the level after that.
std::shared_ptr<IPrototype> boughtLevel(const Answer& answer) {
    auto building = buildingOf(answer);
    return building ? PrototypeModel::instance().getBuildingPrototype(building->getUnsafeValue("upgrade").text())
                    : nullptr;
}

// calculateCosts() includes the price of a refit only for a finished building.
std::shared_ptr<IPrototype> boughtRefit(const Answer& answer) {
    auto building = buildingOf(answer);
    if (!building) return nullptr;
    // The price is calculated on a temporary record, so that the real building isn't marked as
    // finished while the work is still running.
    auto refit = make<BuildingVO>();
    refit->buildState = StarbaseBuildStateEnum::DONE;
    refit->setPrototype(building->prototype());
    refit->setRefitModules(building->refitModules());
    refit->calculateCosts();
    return refit;
}

std::shared_ptr<IPrototype> boughtResearch(const Answer& answer) {
    return answer.context.get<StarbaseModel>().getResearchByID(answer.state->id, false);
}

std::shared_ptr<IPrototype> boughtShip(const Answer& answer) {
    auto ship = answer.context.get<FleetModel>().getShip(answer.state->id);
    if (!ship) return nullptr;
    // Works on a copy, because `built` and the costs are changed only to find the price. A refit
    // is priced as a ship that is already built, a new ship as one that isn't.
    ship = ship->clone();
    ship->built = answer.order.type == TransactionEvent::STARBASE_REFIT_SHIP;
    ship->calculateCosts();
    return ship;
}

std::shared_ptr<IPrototype> boughtRepair(const Answer& answer) {
    return answer.context.get<FleetModel>().getFleet(answer.state->id);
}

// Marks the building as finished. This doesn't wait for its new record, which may arrive later.
void endBuildingWork(Context& context, BuildingVO& building) {
    // The state and the modules must be set before the costs are calculated: a finished building
    // that still had its refit modules would get the price of the refit added. Callers that need
    // these modules must use them before they call this.
    building.buildState = StarbaseBuildStateEnum::DONE;
    building.setRefitModules({});
    building.calculateCosts();
    context.get<BuildingSite>().refresh(building.id);
}

void buildingBuilt(const Answer& answer) {
    // Must come first, since buildingOf() searches for the server's id. The order still has the
    // client's id here, because handleAnswer() replaces it only after this handler has returned.
    if (answer.isSaved()) answer.context.get<BuildingSite>().rename(answer.order.id, answer.state->id);
    auto building = buildingOf(answer);
    if (!answer.isDone() || !building) return;
    endBuildingWork(answer.context, *building);
    // Buildings of this category are finished without a notice.
    if (building->getUnsafeValue("category").text() != StarbaseCategoryEnum::STARBASE_STRUCTURE)
        announce(answer, building);
}

void removeBuilding(Context& context, const Order& order) {
    context.get<BuildingSite>().remove(order.id);
}

void buildingUpgraded(const Answer& answer) {
    auto& next = answer.order.item;
    // `next` is a reference to the order's item, so the level found here stays in the order until
    // the work is done. By then the building's record may have changed, and "upgrade" may name a
    // higher level.
    if (answer.isUnderWay() && !next) next = boughtLevel(answer);  // another session has ordered it
    auto building = buildingOf(answer);
    if (!answer.isDone() || !building) return;
    // Suppose that level 4 was ordered. While the record has level 3, boughtLevel() returns level
    // 4, both pointers are equal and the building gets the new level. If the record has level 4
    // already, boughtLevel() returns level 5 or null, and the record is left as it is.
    auto grown = std::dynamic_pointer_cast<PrototypeVO>(next);
    // not if the building's record has the new level already
    if (grown && grown == boughtLevel(answer)) building->setPrototype(grown);
    endBuildingWork(answer.context, *building);
    announce(answer, building);
}

void buildingRefitted(const Answer& answer) {
    auto building = buildingOf(answer);
    if (!answer.isDone() || !building) return;
    // The new modules must be installed before endBuildingWork() empties the list that is read
    // here.
    for (const auto& [slot, module] : building->refitModules()) building->setModule(slot, module);
    endBuildingWork(answer.context, *building);
    announce(answer, building);
}

// Serves upgrades and refits alike. The level and the modules change only when the work is done,
// so there is nothing to set back but the state, the planned modules and the costs.
void stopBuildingWork(Context& context, const Order& order) {
    if (auto building = context.get<StarbaseModel>().findBuilding(order.id)) endBuildingWork(context, *building);
}

void buildingRecycled(const Answer& answer) {
    if (answer.isDone()) answer.context.get<BuildingSite>().remove(answer.order.id);
}

// A building with health 0 gets 0.1 as soon as its repair is saved or running. A repeated answer
// finds 0.1 instead of 0 and changes nothing. When the repair is done, only pylons have their
// health set here. In all other cases the function returns without redrawing.
void baseRepaired(const Answer& answer) {
    constexpr double FIRST_HELP = 0.1;
    auto building = buildingOf(answer);
    if (!building) return;
    if (answer.isUnderWay() && building->currentHealth() == 0)
        building->setCurrentHealth(FIRST_HELP);
    else if (answer.isDone() && building->itemClass() == TypeEnum::PYLON)
        building->setCurrentHealth(1);
    else
        return;
    answer.context.get<BuildingSite>().refresh(building->id);
}

void researched(const Answer& answer) {
    auto& starbases = answer.context.get<StarbaseModel>();
    // The order knows only the prototype, so a research record is put together from the order and
    // the id that the server has given. Orders of another session have no item and skip this.
    if (answer.isSaved() && answer.order.item) {
        ResearchData begun;
        begun.id = answer.state->id;
        begun.baseID = answer.order.baseID;
        begun.playerOwnerID = currentUser().id;
        begun.prototype = answer.order.item->name();
        starbases.importResearchData(begun);
    }
    if (answer.isDone()) announce(answer, starbases.getResearchByID(answer.state->id, false));
}

// The id is known even if the first decided answer is a refusal: handleAnswer() copies it from the
// answer into an order without one before it takes the order back.
void removeResearch(Context& context, const Order& order) {
    context.get<StarbaseModel>().removeResearchByID(order.id);
}

void shipBuilt(const Answer& answer) {
    auto& fleets = answer.context.get<FleetModel>();
    // The ship must have the server's id before the next line searches for it.
    if (answer.isSaved()) fleets.updateShipID(answer.order.id, answer.state->id);
    auto ship = fleets.getShip(answer.state->id);
    if (!ship || answer.isRefused()) return;
    ship->built = answer.isDone();
    if (answer.isDone()) announce(answer, ship);
}

void removeShip(Context& context, const Order& order) {
    context.get<FleetModel>().removeShip(order.id);
}

// A ship that is being refitted belongs to no fleet.
void shipRefitted(const Answer& answer) {
    auto& fleets = answer.context.get<FleetModel>();
    // The ship leaves her fleet only at the saved answer, but beginRefit() is called for running
    // work, too, so it must bear being called more than once for the same refit.
    if (answer.isSaved()) fleets.removeShipFromFleet(answer.order.id);
    if (answer.isUnderWay()) fleets.beginRefit(answer.order.id);
    if (!answer.isDone()) return;
    fleets.finishRefit(answer.order.id);  // first, so that the notice names the ship by her new name
    // Must come after finishRefit(), because returnToFleets() passes over ships that are still
    // being refitted. stopRefit() keeps the same order with dropRefit().
    answer.context.get<TransactionController>().returnToFleets();
    announce(answer, fleets.getShip(answer.order.id));
}

void stopRefit(Context& context, const Order& order) {
    context.get<FleetModel>().dropRefit(order.id);
    context.get<TransactionController>().returnToFleets();
}

void shipRecycled(const Answer& answer) {
    if (answer.isDone()) removeShip(answer.context, answer.order);
}

void fleetRepaired(const Answer& answer) {
    auto& fleets = answer.context.get<FleetModel>();
    auto fleet = fleets.getFleet(answer.order.id);
    // The second argument is true if no time remains: with 0 ms left it is true, with 5000 ms
    // false.
    if (answer.isUnderWay()) fleets.repairFleet(fleet.get(), answer.state->timeRemainingMS() <= 0, answer.state.get());
    if (answer.isDone()) announce(answer, fleet);
}

void fleetRecalled(const Answer& answer) {
    auto fleet = answer.context.get<FleetModel>().getFleet(answer.order.id);
    // tellRefusal() says nothing about recalls, so this dialog tells the reason when the fleet is
    // in battle. A cancelled recall shows nothing.
    if (!fleet || !fleet->inBattle || answer.state->state != State::FAILED) return;
    showView<ConfirmationView>([](ConfirmationView& view) {
        view.setup("IN COMBAT", "The currently selected fleet is in combat and cannot recall.");
    });
}

void itemBought(const Answer& answer) {
    if (answer.isDone()) toast(answer, answer.order.item);
}

// A buff takes effect when it has been paid for, and is removed when its time has run out.
void buffBought(const Answer& answer) {
    auto& starbases = answer.context.get<StarbaseModel>();
    const std::string& id = answer.state->id;
    // The id is replaced first, so that a buff without an item in the order can be found by the
    // server's id below.
    if (answer.isSaved()) starbases.updateBuffID(answer.order.id, id);
    std::shared_ptr<IPrototype> buff = answer.order.item;
    if (!buff) buff = starbases.getBuffByID(id, false);
    // One notice tells that the buff has been bought, a second one that it has run out. A buff
    // with a `timeMS` of 0 never ran, so it gets only the first.
    if (answer.isSaved() || (answer.isDone() && answer.state->timeMS > 0)) toast(answer, buff);
    if (answer.isSaved()) answer.context.get<TransactionController>().dataImported();
    if (answer.isDone()) starbases.removeBuffByID(id);
}

void removeBuff(Context& context, const Order& order) {
    context.get<StarbaseModel>().removeBuffByID(order.id);
}

using Request = RequestEnum;
using Type = TransactionEvent;
// Members left out are null, and callers test for that. An entry without functions is still
// needed: it gives the answers a type, and without one isLast() would take the first answer for
// the last. A request or type must not appear twice, because find() returns the first match.
constexpr OrderKind KINDS[] = {
    {Request::STARBASE_BUILD_NEW_BUILDING, Type::STARBASE_BUILDING_BUILD, buildingBuilt, removeBuilding,
     boughtBuilding},
    {Request::STARBASE_MOVE_BUILDING, Type::STARBASE_BUILDING_MOVE},
    {Request::STARBASE_UPGRADE_BUILDING, Type::STARBASE_BUILDING_UPGRADE, buildingUpgraded, stopBuildingWork,
     boughtLevel},
    {Request::STARBASE_REFIT_BUILDING, Type::STARBASE_REFIT_BUILDING, buildingRefitted, stopBuildingWork, boughtRefit},
    {Request::STARBASE_RECYCLE_BUILDING, Type::STARBASE_BUILDING_RECYCLE, buildingRecycled},
    {Request::STARBASE_REPAIR_BASE, Type::STARBASE_REPAIR_BASE, baseRepaired},
    {Request::STARBASE_RESEARCH, Type::STARBASE_RESEARCH, researched, removeResearch, boughtResearch},
    {Request::STARBASE_BUILD_SHIP, Type::STARBASE_BUILD_SHIP, shipBuilt, removeShip, boughtShip},
    {Request::STARBASE_REFIT_SHIP, Type::STARBASE_REFIT_SHIP, shipRefitted, stopRefit, boughtShip},
    {Request::STARBASE_RECYCLE_SHIP, Type::STARBASE_RECYCLE_SHIP, shipRecycled},
    {Request::STARBASE_UPDATE_FLEET, Type::STARBASE_UPDATE_FLEET},
    {Request::STARBASE_REPAIR_FLEET, Type::STARBASE_REPAIR_FLEET, fleetRepaired, nullptr, boughtRepair},
    {Request::STARBASE_RECALL_FLEET, Type::STARBASE_RECALL_FLEET, fleetRecalled},
    {Request::STARBASE_NEGOTIATE_CONTRACT, Type::STARBASE_NEGOTIATE_CONTRACT_REQUEST},
    {Request::STARBASE_BUY_RESOURCE, Type::STARBASE_BUY_RESOURCES, itemBought},
    {Request::STARBASE_BUY_OTHER_STORE_ITEM, Type::STARBASE_BUY_OTHER_STORE_ITEM, itemBought},
    {Request::STARBASE_BUY_STORE_ITEM, Type::STARBASE_BUY_STORE_ITEM, buffBought, removeBuff},
};

// `field` is a pointer to a member, by which std::ranges::find reads the value to compare from
// each entry. Types are compared as text, since the key is a std::string, and not as pointers.
template <class Field, class Key>
const OrderKind* find(Field field, const Key& key) {
    auto found = std::ranges::find(KINDS, key, field);
    return found == std::end(KINDS) ? nullptr : found;
}

}  // namespace

// For an order without a type, any state except SAVING counts as decided. For the others, the
// state must be one of those named by isUnderWay(), isDone() and isRefused().
bool Answer::isDecided() const {
    return isUnderWay() || (isLast() && state->state != State::SAVING);
}

// Requests without an OrderKind have an empty type. Only one answer is expected for them.
bool Answer::isLast() const {
    return isDone() || isRefused() || state->type.empty();
}

bool Answer::isSaved() const {
    return state->state == State::SAVED;
}

bool Answer::isUnderWay() const {
    return isSaved() || state->state == State::TIMER_RUNNING;
}

bool Answer::isDone() const {
    return state->state == State::TIMER_DONE;
}

bool Answer::isRefused() const {
    return state->state == State::CANCELLED || state->state == State::FAILED;
}

// Shows a notice with the server's reason. Not for contracts and recalls, where another screen tells it, and not for
// mission steps, which the player hasn't ordered himself.
void Answer::tellRefusal() const {
    constexpr std::string_view TOLD[] = {Type::STARBASE_NEGOTIATE_CONTRACT_REQUEST, Type::STARBASE_RECALL_FLEET,
                                         Type::STARBASE_MISSION_STEP};
    // Only FAILED carries a reason to tell. CANCELLED is also set by the client itself, when
    // beginSession() takes orders back.
    if (state->state != State::FAILED || std::ranges::count(TOLD, order.type)) return;
    // A reason "X" gives the key "CodeString.Refusal.X". If there is no text for this key, the
    // general one is used. The notice gets the key and not the text.
    const std::string why = "CodeString.Refusal." + state->reason;
    ToastEvent toast(ToastEnum::WRONG);
    toast.strings = {Localization::getString(why).empty() ? "CodeString.Refusal.other" : why};
    context.events.dispatch(toast);
}

// Names how much the stock has grown. Full depots can't show this: for them, the notice names the price that was paid.
// Work that was free brings nothing back, and needs no notice.
bool tellRefund(Context& context, const Order& order) {
    // `order.stock` must be set, because it is read without a test below. handleAnswer() checks
    // this before it lets an order wait for its refund.
    const BaseVO& base = *context.get<StarbaseModel>().currentBase();
    const Resources now = base.stock(), caps = base.caps(), paid = order.paid.value_or(Resources());
    // The casts come before the subtraction, so that a smaller amount than before gives a negative
    // number even if the amounts are unsigned.
    const int palladium = int(currentUser().wallet.premium()) - int(order.palladium);
    if (order.paid && paid.credits + paid.goods() == 0 && palladium <= 0) return true;
    Resources back;
    bool grown = palladium > 0;
    bool mustGrow = !order.paid;  // there is room for the refund, or its amount can't be told otherwise
    // Suppose 100 alloy was paid and the stock was 950 when the work was cancelled. With a cap of
    // 1000 and a stock of 1000 now, only 50 fitted in, but the depot is full and the notice names
    // 100. With a cap of 2000 and 1050 now, it names the growth, also 100. With a cap of 2000 and
    // still 950, the refund hasn't arrived: `mustGrow` is set and `grown` isn't.
    for (auto one : Resources::ALL) {
        const double more = now.*one - *order.stock.*one;
        const bool full = now.*one >= caps.*one;
        back.*one = std::max(more, full ? paid.*one : 0);
        grown |= more > 0;
        mustGrow |= paid.*one > 0 && !full;
    }
    // False makes the caller try again at the next import of data. If the depots are full for
    // everything that was paid, no growth can be expected, and the notice is shown at once.
    if (mustGrow && !grown) return false;
    ToastEvent toast(ToastEnum::REFUND);
    toast.strings = {Localization::getString("CodeString.Toast.WorkStopped"),
                     palladium > 0 ? Localization::getStringWithTokens(
                                         "CodeString.Toast.RewardPalladium",
                                         {{"[[Number.Amount]]", StringUtil::commaFormatNumber(palladium)}})
                                   : "CodeString.BuildRecycle.Refund",
                     numberText(back.alloy),
                     StringUtil::commaFormatNumber(back.credits),
                     numberText(back.energy),
                     numberText(back.synthetic)};
    context.events.dispatch(toast);
    return true;
}

const OrderKind* OrderKind::ofRequest(int request) {
    return find(&OrderKind::request, request);
}

const OrderKind* OrderKind::ofType(const std::string& type) {
    return find(&OrderKind::type, type);
}
