/*
 * Sends orders to the server and leads them through its answers to their end. An order is stored
 * first and then sent; handleResponse() finds it again by the answer, and handleAnswer() takes it
 * back or applies its new state and tells whoever gave the order. Cancelled work and saved
 * contract offers may have to wait for a record that comes apart from the answer, so they are kept
 * in lists and tried again whenever data is imported. When a session begins, unanswered orders go
 * through the same path as if the server had cancelled them. The rest finds running work and
 * describes it for the screens.
 */
#include "controller/transaction/TransactionController.h"

#include <algorithm>
#include <utility>

#include "base/Log.h"
#include "base/Loop.h"
#include "controller/ServerController.h"
#include "controller/transaction/BuildingSite.h"
#include "controller/transaction/OrderKind.h"
#include "enum/StarbaseConstructionEnum.h"
#include "enum/TypeEnum.h"
#include "event/TransactionEvent.h"
#include "model/Transition.h"
#include "model/asset/AssetModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/ShipVO.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/MissionModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/starbase/TradeRouteVO.h"
#include "model/transaction/TransactionVO.h"
#include "model/transaction/WorkType.h"
#include "requirements/Purchases.h"
#include "service/language/Localization.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "ui/alert/ConfirmationView.h"
#include "util/StringUtil.h"

namespace {

const Logger theLog("TransactionController");

// How long to wait for the record that belongs to an answer. Some servers refund nothing, and if a corporation refuses
// once more, its record stays the same.
constexpr auto LONGEST_WAIT = 5s;

}  // namespace

void TransactionController::inject(Context& context) {
    _context = &context;
    context.fill(_blueprintModel, _buildingSite, _fleetModel, _missionModel, _purchases, _serverController,
                 _starbaseModel, _transactionModel, _transition);
}

void TransactionController::init() {
    _serverController->receive<StarbaseTransactionResponse>(on<&TransactionController::handleResponse>(this));
    _transactionModel->addListener(TransactionSignal::DATA_IMPORTED, on<&TransactionController::tellRefunds>(this));
    _transactionModel->addListener(TransactionSignal::DATA_IMPORTED, on<&TransactionController::tellContracts>(this));
}

// The order is stored before the request is sent, so that the answer finds it. Without a session
// nothing is sent, but the order is stored all the same, and the next beginSession() takes it
// back.
void TransactionController::addTransaction(ITransactionRequest& request, Order order, bool tracked) {
    theLog.debug("Adding New Transaction Type: {0}", order.type);
    _transactionModel->addTransaction(request, std::make_shared<Order>(std::move(order)), tracked);
    sendInSession(request);
}

// `request` already has its token. As an IRequest, ServerController accepts it.
void TransactionController::sendInSession(IRequest& request) {
    if (_inSession) _serverController->send(request);
}

void TransactionController::handleResponse(ITransactionResponse& response) {
    theLog.debug("Response Transaction Token: {}", response.token());
    const std::string serverKey = response.data->serverKey;
    // Token, server key and id must all match before an answer counts as repeated, so answers with
    // the same token but another id are still handled.
    const std::tuple work{response.token(), serverKey, response.data->id};
    if (_ended.contains(work)) return;  // a late or repeated answer
    const OrderKind* kind = OrderKind::ofRequest(response.data->messageID);
    auto order = _transactionModel->handleResponse(response, kind ? kind->type : "");
    // Read before handleAnswer() runs, so that the decision below rests on the state that the
    // server sent.
    const StarbaseTransactionStateEnum state = response.data->state;
    handleAnswer(order, response.data);
    const bool ends =
        state == StarbaseTransactionStateEnum::TIMER_DONE || state == StarbaseTransactionStateEnum::CANCELLED;
    // Refused work isn't remembered, nor is work without a server key: further answers to it are
    // handled like new ones.
    if (ends && !serverKey.empty()) _ended.insert(work);
}

// The orders themselves stay stored. Their transactions are shown as pending until beginSession()
// decides which orders to take back.
void TransactionController::endSession() {
    _inSession = false;
    _ended.clear();
    _awaitedRefunds.clear();
    for (const auto& [token, transaction] : transactions()) transaction->setPendingState();
}

// Makes the next beginSession() take back unanswered orders even if the session has never ended.
// `_ended` is emptied, so that answers to work that has already ended are accepted once more.
void TransactionController::loseAnswers() {
    _answersLost = true;
    _ended.clear();
}

// Takes back the orders that aren't answered, the latest first: each was based on the results of those before it.
void TransactionController::beginSession() {
    // Both flags are read and set in one step. The method returns early only if a session was
    // already running and no answers were lost, so a second call in the same session does nothing.
    const bool lost = std::exchange(_answersLost, false);
    if (std::exchange(_inSession, true) && !lost) return;
    // The next order is found by the token of the present one. This works although handleAnswer()
    // removes the present order, because `order` keeps the object and its token alive.
    for (auto order = _transactionModel->last(); order; order = _transactionModel->last(order->token)) {
        auto state = _transactionModel->getTransactionByToken(order->token);
        // The server has accepted these orders, so their results must stay.
        if (state && (state->state == StarbaseTransactionStateEnum::SAVED ||
                      state->state == StarbaseTransactionStateEnum::TIMER_RUNNING))
            continue;
        if (!state) {  // untracked orders have no transaction
            state = make<TransactionVO>();
            state->init(order->id, order->type, order->token);
        }
        state->state = StarbaseTransactionStateEnum::CANCELLED;
        // Without a stored stock, handleAnswer() doesn't wait for a refund, and no notice about
        // one appears.
        order->stock.reset();
        handleAnswer(order, state);
    }
}

// The order of the steps matters. A refused order is taken back before `answered` runs, so that
// the handler sees the models without it. The price is found before `answered` may change the
// item. The server's id is stored only after `answered`, which needs the client's id to rename the
// item. Whoever gave the order is told last, when the models are up to date.
void TransactionController::handleAnswer(const std::shared_ptr<Order>& order, const TransactionPtr& state) {
    const Answer answer{*_context, *order, state};
    if (!answer.isDecided()) return;
    if (order->id.empty()) order->id = state->id;  // for repairs and research, the server sends the id
    if (answer.isRefused()) takeBack(*order);
    const OrderKind* kind = OrderKind::ofType(order->type);
    // The price is looked up once. If the item can't be found at the saved answer, `paid` stays
    // empty, and the next answer for running work tries again.
    if (!order->paid && kind && kind->bought && answer.isUnderWay())
        if (auto bought = kind->bought(answer)) order->paid = _purchases->checkCost(*bought).costs;
    if (kind && kind->answered) kind->answered(answer);
    answer.tellRefusal();
    // Only transactionCancel() stores a stock, so this is work that the player has cancelled
    // himself. The refund is looked for at once, in case the record came before the answer, and
    // again at each import until LONGEST_WAIT is over.
    if (state->state == StarbaseTransactionStateEnum::CANCELLED && order->stock) {
        _awaitedRefunds.push_back(order);
        Loop::after(LONGEST_WAIT, whileAlive(this, [=, this] { std::erase(_awaitedRefunds, order); }));
        tellRefunds();
    }
    // Later answers and lookups use the server's id from here on. An empty id in the answer must
    // not replace a known one.
    if (answer.isUnderWay() && !state->id.empty()) order->id = state->id;
    if (answer.isLast())
        _transactionModel->removeTransaction(order->token);
    else if (answer.isUnderWay())
        _transactionModel->updatedTransaction(state);
    // A saved offer has only reached the server; whether the corporation signs it is told by the
    // route's record. So the offer is put aside and tell() isn't called below. A refused offer
    // doesn't come here and is told at once.
    if (order->route && order->answered && (answer.isSaved() || answer.isDone())) {
        _savedOffers.push_back(order);
        Loop::after(LONGEST_WAIT, whileAlive(this, [=] { order->tell(false); }));
        return tellContracts();
    }
    // Called for each decided answer, so an order that is saved, running and then done comes here
    // three times.
    order->tell(!answer.isRefused());
    // returnToFleets() leaves a fleet alone while an update of it is awaited, so ships may have
    // been waiting for this answer.
    if (order->type == TransactionEvent::STARBASE_UPDATE_FLEET) returnToFleets();
}

void TransactionController::tellRefunds() {
    // An order leaves the list as soon as its notice has been shown or none is needed.
    std::erase_if(_awaitedRefunds, [this](auto& order) { return tellRefund(*_context, *order); });
}

// The route's record says whether the corporation signs a saved offer. It comes before or after the answer.
void TransactionController::tellContracts() {
    // The list is emptied before the loop, so that undecided offers can be put back without
    // disturbing the iteration.
    for (const auto& offer : std::exchange(_savedOffers, {})) {
        // An `end` other than 0 means that the contract runs. If `end` is 0 and the route isn't
        // marked as rejected either, the record hasn't come yet, and the offer waits on.
        const bool signs = offer->route->end != 0;
        if (!signs && !offer->route->rejected) {
            _savedOffers.push_back(offer);
            continue;
        }
        // The answer to this offer was not a refusal, so handleAnswer() may have left its
        // transaction in the model. It must go now, or the offer would still look open.
        if (!signs) _transactionModel->removeTransaction(offer->token);
        offer->tell(signs);
    }
}

// If a later order for the same thing is open, its result stays visible, and it takes over this order's undo().
void TransactionController::takeBack(Order& order) {
    // Suppose a building is moved from A to B and then to C, and the first move is refused. The
    // building stays at C, and the second order gets the undo() that leads to A. If the second is
    // refused as well, the building returns to A and not to B, which the server never accepted.
    if (order.undo) {
        if (auto next = _transactionModel->next(order))
            next->undo = std::move(order.undo);
        else
            order.undo();
    }
    const OrderKind* kind = OrderKind::ofType(order.type);
    if (kind && kind->undone) kind->undone(*_context, order);
}

// Only the token of the argument is used. If the work has ended in the meantime, no transaction is
// found and nothing is sent.
void TransactionController::transactionCancel(const TransactionVO& cancelled) {
    auto transaction = _transactionModel->getTransactionByToken(cancelled.token);
    if (!transaction) return;
    StarbaseCancelTransactionRequest request;
    auto order = _transactionModel->getOrderByToken(transaction->token);
    const bool isContract = transaction->type == TransactionEvent::STARBASE_NEGOTIATE_CONTRACT_REQUEST;
    // The amounts must be noted before the request is sent, because tellRefund() measures the
    // refund against them. Contracts are left out and so never wait for a refund.
    if (order && !isContract) {
        order->stock = _starbaseModel->currentBase()->stock();
        order->palladium = currentUser().wallet.premium();
    }
    request.serverKey = transaction->serverKey;
    changeWork(transaction, request);
}

void TransactionController::askToCancel(const TransactionVO& transaction, const std::function<void()>& agreed) {
    // The dialog may stay open for long, so the functions below keep the token and not the
    // transaction, which may be gone when the player answers.
    const int token = transaction.token;
    if (!_transactionModel->running(token)) return;
    auto cancel = [=, this] {
        // The work is looked up again, as it may have ended while the dialog was open. `agreed` is
        // called even then.
        if (auto work = _transactionModel->running(token)) transactionCancel(*work);
        if (agreed) agreed();
    };
    showView<ConfirmationView>([&](auto& view) {
        view.setup(
            "CodeString.Alert.CancelShip.Title", "CodeString.Alert.CancelShip.Body",
            {{"CodeString.Shared.YesBtn", whileAlive(this, cancel), ButtonEnum::GREEN_A}, {"CodeString.Shared.NoBtn"}});
        // Closes the dialog by itself when the work is no longer running.
        view.stayOpenWhile(whileAlive(this, [=, this] { return _transactionModel->running(token) != nullptr; }));
    });
}

// The server finds the work by `serverKey`; the token only serves to find the client's transaction
// and show it as pending. If there is none, the request is still sent.
void TransactionController::speedUpTransaction(const std::string& serverKey, int token, bool instant, int milliseconds,
                                               int premiumCost) {
    StarbaseSpeedUpTransactionRequest request;
    request.purchaseType = instant ? PurchaseTypeEnum::INSTANT : PurchaseTypeEnum::NORMAL;
    request.milliseconds = milliseconds;
    request.serverKey = serverKey;
    request.expectedCost.hardCurrencyCost = premiumCost;
    changeWork(_transactionModel->getTransactionByToken(token), request);
}

// Sends a request to speed up or cancel work. The server answers with the token of the work, not with that of the
// request, so no order is stored for the request.
void TransactionController::changeWork(const TransactionPtr& work, TransactionRequest& request) {
    if (work) setPending(work);
    request.token = _transactionModel->takeToken();
    sendInSession(request);
}

// Puts ships back into the slots they had, for example after a refit. The list of ships is copied,
// so that assigning them can't disturb the loop. A ship is passed over if her fleet is gone, she
// is still being refitted or the slot has been taken. While an update of the fleet is unanswered,
// she waits as well.
void TransactionController::returnToFleets() {
    for (const auto& ship : FleetModel::Ships(_fleetModel->ships())) {
        const auto fleet = _fleetModel->getFleet(ship->storedSlot.fleet);
        if (!fleet || ship->refiting || !fleet->getShipIDByIndex(ship->storedSlot.slot).empty()) continue;
        if (!_transactionModel->awaits(TransactionEvent::STARBASE_UPDATE_FLEET, fleet->id))
            _fleetModel->assignShipToFleet(*fleet, ship, ship->storedSlot.slot);
    }
}

// Halts all base repairs or lets them go on, and tells the listeners of each one, so that displays
// of the remaining time follow.
void TransactionController::holdBaseRepairs(bool stopped) {
    for (const auto& [token, transaction] : transactions()) {
        if (transaction->type != TransactionEvent::STARBASE_REPAIR_BASE) continue;
        if (stopped)
            transaction->hold();
        else
            transaction->resume();
        _transactionModel->updatedTransaction(transaction);
    }
}

// Shows the transaction as pending until the server has sent its new time.
void TransactionController::setPending(const TransactionPtr& transaction) {
    transaction->setPendingState();
    _transactionModel->updatedTransaction(transaction);
}

// Returns the first match. Without an id, the type alone decides. Unlike the lookups for the dock
// and base repairs, this doesn't test whether the work is over.
TransactionPtr TransactionController::findTransaction(std::initializer_list<std::string_view> types,
                                                      const std::string* id) const {
    for (auto& [token, transaction] : transactions())
        if (std::ranges::count(types, transaction->type) && (!id || transaction->id == *id)) return transaction;
    return nullptr;
}

TransactionPtr TransactionController::getStarbaseResearchTransaction() const {
    return findTransaction({TransactionEvent::STARBASE_RESEARCH});
}

TransactionPtr TransactionController::getShipyardTransaction() const {
    return findTransaction({TransactionEvent::STARBASE_BUILD_SHIP, TransactionEvent::STARBASE_RECYCLE_SHIP,
                            TransactionEvent::STARBASE_REFIT_SHIP});
}

// Passes over repairs that are over but not yet removed, so that they don't hide one that is still
// going on.
TransactionPtr TransactionController::getDockTransaction() const {
    for (const auto& [token, work] : transactions())
        if (work->type == TransactionEvent::STARBASE_REPAIR_FLEET && !work->isOver()) return work;
    return nullptr;
}

TransactionPtr TransactionController::getBaseRepairTransaction(const std::string& buildingID) const {
    for (const auto& [token, work] : transactions()) {
        // A repair gets its id only from the server, so one without an id counts for any building.
        // For "b7", repairs with the id "b7" or an empty one match, but not one with "b8". An
        // empty `buildingID` matches all repairs.
        const bool isThere = buildingID.empty() || work->id.empty() || work->id == buildingID;
        if (work->type == TransactionEvent::STARBASE_REPAIR_BASE && !work->isOver() && isThere) return work;
    }
    return nullptr;
}

TransactionPtr TransactionController::getBuffTransaction(const std::string& buffID) const {
    return findTransaction({TransactionEvent::STARBASE_BUY_STORE_ITEM}, &buffID);
}

TransactionPtr TransactionController::getTradeRouteTransaction(const std::string& tradeRouteID) const {
    TransactionPtr newest;  // earlier offers stay if no record has told that they were refused
    // Relies on transactions() going from old to new, so that the last match is the latest offer.
    for (const auto& [token, work] : transactions())
        if (work->type == TransactionEvent::STARBASE_NEGOTIATE_CONTRACT_REQUEST && work->id == tradeRouteID)
            newest = work;
    return newest;
}

// The type of the work gives a broad kind, which the branches refine, for example from research in
// general to that of ships. If the subject isn't in the models any more, the result stays partly
// or wholly empty, so callers must bear missing names and images.
WorkInfo TransactionController::describe(const TransactionVO& work) const {
    const WorkInfo::Kind kind = WorkType::of(work.type).kind;
    const std::string& id = work.id;
    const char* repair = "CodeString.Transaction.BtnText.Repair";
    WorkInfo info;
    // The parameter `kind` hides the outer one: it is the kind to show, which may differ from the
    // broad kind. Name and image are set only if there is a subject.
    auto tell = [&](WorkInfo::Kind kind, const std::string& detail, const IPrototype* subject) {
        info.kind = kind;
        info.detail = Localization::getString(detail);
        if (!subject) return;
        info.name = Localization::getString(assetOf(*subject).visibleName);
        info.image = assetOf(*subject).mediumImage;
    };
    // Called after tell(), so the large picture of the hull replaces the medium one. Without an
    // asset, the earlier image stays.
    auto showHull = [&](const std::string& name) {
        if (auto asset = AssetModel::instance().getEntityData(name)) info.image = asset->largeImage;
    };
    if (kind == WorkInfo::FLEET_REPAIR) {
        tell(WorkInfo::FLEET_REPAIR, repair, nullptr);
        const auto fleet = _fleetModel->getFleet(id);
        if (!fleet) return info;
        info.name = fleet->name();
        showHull(fleet->asset());
    } else if (kind == WorkInfo::SHIP) {
        const auto ship = _fleetModel->getShip(id);
        tell(WorkInfo::SHIP, ship ? StringUtil::getLocalizedResearch(ship->itemClass()) : "", ship.get());
        if (!ship) return info;
        showHull(ship->asset());
        info.ship = ship->refitShipName;
    } else if (kind == WorkInfo::TECH_RESEARCH) {
        // The building that a research needs decides the kind that is shown: one that needs the
        // SHIPYARD becomes SHIP_RESEARCH. If the class isn't listed here, or the research is gone,
        // `info` stays empty.
        constexpr std::pair<std::string_view, WorkInfo::Kind> LABORATORIES[] = {
            {TypeEnum::DEFENSE_DESIGN, WorkInfo::DEFENSE_RESEARCH},
            {TypeEnum::SHIPYARD, WorkInfo::SHIP_RESEARCH},
            {TypeEnum::WEAPONS_FACILITY, WorkInfo::WEAPON_RESEARCH},
            {TypeEnum::ADVANCED_TECH, WorkInfo::TECH_RESEARCH}};
        const auto research = _starbaseModel->getResearchByID(id, false);
        for (const auto& [laboratory, field] : LABORATORIES)
            if (research && research->requiredBuildingClass() == laboratory)
                tell(field, StringUtil::getLocalizedResearch(research->itemClass()), research.get());
    } else if (kind == WorkInfo::BASE_REPAIR) {
        const auto building = _starbaseModel->findBuilding(id);
        tell(WorkInfo::BASE_REPAIR, repair, building.get());
        // A repair whose building isn't known gets the general name for the health of the base.
        if (!building) info.name = Localization::getString("CodeString.BattleLog.BaseHealth");
    } else if (kind == WorkInfo::BASE) {
        const auto building = _starbaseModel->findBuilding(id);
        if (!building) return info;
        const bool isBase = building->constructionCategory() == StarbaseConstructionEnum::BASE;
        // All categories other than BASE, platforms included, are shown as DEFENSE.
        tell(isBase ? WorkInfo::BASE : WorkInfo::DEFENSE, "", building.get());
        info.isPlatform = building->constructionCategory() == StarbaseConstructionEnum::PLATFORM;
        info.detail = Localization::getStringWithTokens("CodeString.Shared.Level",
                                                        {{"[[Number.Level]]", std::to_string(building->level())}});
        // There is room for one name only, so the last slot with a module wins. Slots without a
        // module are passed over.
        for (const auto& [slot, module] : building->refitModules())
            if (module) info.module = Localization::getString(assetOf(*module).visibleName);
    }
    return info;
}
