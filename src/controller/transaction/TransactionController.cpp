/*
 * Sends requests to the server, keeps them in the transaction model and turns the answers into
 * events. A request is entered in the model first and then sent; its answer reaches
 * handleResponse, which updates the model and dispatches a TransactionEvent to whoever carries out
 * the outcome. beginSession dispatches the same kind of event for requests left unanswered. The
 * getters keep nothing of their own: they search the model's transactions at each call. inject has
 * to run before init, which already uses the pointers it sets.
 */
#include "controller/transaction/TransactionController.h"

#include <algorithm>

#include "base/Log.h"
#include "controller/ServerController.h"
#include "controller/transaction/requirements/Purchases.h"
#include "event/TransactionEvent.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/outgoing/StarbaseRequests.h"

namespace {

const Logger theLog("TransactionController");

// The type alone doesn't make it work under way: there must also be time on it, or it must be
// pending. An upgrade with timeMS 0 counts while its state is PENDING, but not in another state.
bool isBuildingWork(const TransactionVO& transaction) {
    const std::string& type = transaction.type;
    bool isWork =
        type == TransactionEvent::STARBASE_BUILDING_BUILD || type == TransactionEvent::STARBASE_BUILDING_UPGRADE ||
        type == TransactionEvent::STARBASE_BUILDING_RECYCLE || type == TransactionEvent::STARBASE_REFIT_BUILDING;
    return isWork && (transaction.timeMS > 0 || transaction.state == StarbaseTransactionStateEnum::PENDING);
}

}  // namespace

void TransactionController::inject(Context& context) {
    _events = &context.events;
    context.fill(_purchases, _serverController, _starbaseModel, _transactionModel);
}

void TransactionController::init() {
    _serverController->receive<StarbaseTransactionResponse>(on<&TransactionController::handleResponse>(this));
}

void TransactionController::addTransaction(ITransactionRequest& request, const std::string& id, const std::string& type,
                                           ClientData clientData, bool tracked) {
    // Entered before it is sent, so that the model already knows the request when its answer
    // arrives.
    _transactionModel->addTransaction(request, id, type, std::make_shared<ClientData>(std::move(clientData)), tracked);
    theLog.debug("Adding New Transaction Type: {0}, Token: {1}", type, request.token);
    _serverController->send(request);
}

void TransactionController::handleResponse(ITransactionResponse& response) {
    int token = response.token();
    theLog.debug("Response Transaction Token: {}", token);
    // The model takes in the answer before the event goes out, so listeners find it up to date.
    auto clientData = _transactionModel->handleResponse(response);
    const std::string& type = response.data->type;
    // An answer without a type brings about no event; its transaction is only dropped, by token.
    if (type.empty())
        _transactionModel->removeTransaction(token);
    else
        _events->dispatch(TransactionEvent(type, token, clientData, response.data));
}

// Of what it has never answered it may not have heard: that is taken back like what it refuses.
void TransactionController::beginSession() {
    for (const auto& asked : _transactionModel->unanswered()) {
        auto refusal = _transactionModel->getTransactionByToken(asked->token);
        if (!refusal) {  // it was not seen while it ran
            refusal = make<TransactionVO>();
            refusal->init(asked->id, asked->type, asked->token);
        }
        // Set on a transaction from the model as well as on a new one, so listeners get CANCELLED
        // either way and need no case of their own for a lost answer.
        refusal->state = StarbaseTransactionStateEnum::CANCELLED;
        _events->dispatch(TransactionEvent(asked->type, asked->token, asked, refusal));
    }
    // This comes last, because the loop still looks up transactions by token.
    _transactionModel->clear();
}

void TransactionController::transactionCancel(const std::string& id) {
    auto transaction = _transactionModel->getTransactionByID(id);
    // For an id that the model doesn't know, nothing is sent.
    if (!transaction) return;
    StarbaseCancelTransactionRequest request;
    request.serverKey = transaction->serverKey;
    setPending(transaction);
    send(request, TransactionEvent::STARBASE_CANCEL_TRANSACTION);
}

void TransactionController::speedUpTransaction(const std::string& serverKey, int token, bool instant, int milliseconds,
                                               int premiumCost) {
    StarbaseSpeedUpTransactionRequest request;
    request.purchaseType = instant ? PurchaseTypeEnum::INSTANT : PurchaseTypeEnum::NORMAL;
    request.milliseconds = milliseconds;
    request.serverKey = serverKey;
    // The request names the work by serverKey; the token only finds the local transaction to mark.
    // If there is none, the request goes out all the same.
    if (auto transaction = _transactionModel->getTransactionByToken(token)) setPending(transaction);
    send(request, TransactionEvent::STARBASE_SPEED_UP_TRANSACTION, {}, premiumCost);
}

// Until the server has told its new time.
void TransactionController::setPending(const TransactionPtr& transaction) {
    // The state changes first, so that the model is told of a transaction that is already pending.
    transaction->setPendingState();
    _transactionModel->updatedTransaction(transaction);
}

TransactionPtr TransactionController::getStarbaseBuildingTransaction(const std::string& constructionCategory,
                                                                     const std::string& buildingID) const {
    for (const auto& transaction : getAllStarbaseBuildingTransactions()) {
        auto building = _starbaseModel->getBuildingByID(transaction->id);
        if (!building) continue;
        // An empty category fits no building, so then buildingID alone decides. If both are given,
        // the first transaction that fits either one is returned, even if a later one fits the ID.
        const bool isOfKind = !constructionCategory.empty() && building->constructionCategory() == constructionCategory;
        if (isOfKind || building->id == buildingID) return transaction;
    }
    return nullptr;
}

TransactionPtr TransactionController::getStarbaseResearchTransactionByBuildingType(
    const std::string& buildingClass) const {
    for (auto& [token, transaction] : transactions()) {
        if (transaction->type != TransactionEvent::STARBASE_RESEARCH) continue;
        auto research = _starbaseModel->getResearchByID(transaction->id);
        if (research && research->requiredBuildingClass() == buildingClass) return transaction;
    }
    return nullptr;
}

// The order of the transactions decides which is found, not the order of the types. A null id lets
// any transaction of these types through, while an empty string fits only an empty id.
TransactionPtr TransactionController::first(std::initializer_list<std::string_view> types,
                                            const std::string* id) const {
    for (auto& [token, transaction] : transactions())
        if (std::ranges::count(types, transaction->type) && (!id || transaction->id == *id)) return transaction;
    return nullptr;
}

TransactionPtr TransactionController::getStarbaseResearchTransaction() const {
    return first({TransactionEvent::STARBASE_RESEARCH});
}

TransactionPtr TransactionController::getShipyardTransaction() const {
    return first({TransactionEvent::STARBASE_BUILD_SHIP, TransactionEvent::STARBASE_RECYCLE_SHIP,
                  TransactionEvent::STARBASE_REFIT_SHIP});
}

TransactionPtr TransactionController::getDockTransaction() const {
    return first({TransactionEvent::STARBASE_REPAIR_FLEET});
}

TransactionPtr TransactionController::getBaseRepairTransaction() const {
    return first({TransactionEvent::STARBASE_REPAIR_BASE});
}

TransactionPtr TransactionController::getBuffTransaction(const std::string& buffID) const {
    return first({TransactionEvent::STARBASE_BUY_STORE_ITEM}, &buffID);
}

TransactionPtr TransactionController::getTradeRouteTransaction(const std::string& tradeRouteID) const {
    return first({TransactionEvent::STARBASE_NEGOTIATE_CONTRACT_REQUEST}, &tradeRouteID);
}

std::vector<TransactionPtr> TransactionController::getAllStarbaseBuildingTransactions() const {
    std::vector<TransactionPtr> found;
    for (auto& [token, transaction] : transactions())
        if (isBuildingWork(*transaction)) found.push_back(transaction);
    return found;
}

bool TransactionController::isResearched(const std::string& research, const std::string& buildingClass) const {
    auto running = getStarbaseResearchTransactionByBuildingType(buildingClass);
    // The lookup can be used unchecked: a running transaction is returned only if its research was
    // found. While it runs, its own name gives false whatever the model says; for another name the
    // model decides.
    if (running && _starbaseModel->getResearchByID(running->id)->name() == research) return false;
    return _starbaseModel->isResearched(research);
}
