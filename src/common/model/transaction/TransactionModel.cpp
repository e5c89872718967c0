/*
 * Tracks each request from sending to removal in two maps that share the token as key: the order
 * with what the client knows, and the transaction with the server's state. addTransaction()
 * assigns the token and fills the maps, handleResponse() merges an answer into them, and
 * removeTransaction() clears both. handleResponse() sends no signal, so listeners learn of an
 * answer only through updatedTransaction(). The queries walk the maps in ascending order of
 * tokens, which decides what counts as first, next or last.
 */
#include "model/transaction/TransactionModel.h"

#include <algorithm>
#include <utility>

#include "base/Numbers.h"
#include "base/ObjectPool.h"
#include "enum/server/StarbaseTransactionStateEnum.h"
#include "event/TransactionEvent.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/Order.h"
#include "model/transaction/TransactionVO.h"
#include "model/transaction/WorkType.h"
#include "service/server/IRequest.h"
#include "service/server/IResponse.h"

namespace {

// The next token. Wraps around after the highest one: a server may send any token.
int after(int token) {
    // Adds as a double, because adding 1 to the highest int would overflow, which is undefined for
    // signed numbers.
    return toInt(double(token) + 1);
}

bool isBuildingWork(const TransactionVO& transaction) {
    // Recycling is named separately because its kind in WorkType is NONE. Work that was done at
    // once has a timeMS of 0 and is left out; pending work has -1 and is let in by its state.
    const bool isWork = WorkType::of(transaction.type).kind == WorkInfo::BASE ||
                        transaction.type == TransactionEvent::STARBASE_BUILDING_RECYCLE;
    return isWork && (transaction.timeMS > 0 || transaction.state == StarbaseTransactionStateEnum::PENDING);
}

}  // namespace

void TransactionModel::inject(Context& context) {
    Model::inject(context);
    context.fill(_starbaseModel);
}

int TransactionModel::takeToken() {
    return std::exchange(_nextToken, after(_nextToken));
}

void TransactionModel::addTransaction(ITransactionRequest& request, const std::shared_ptr<Order>& order, bool tracked) {
    // The order's id and type must be set before this call, as the transaction copies them below.
    // The token is written to both the request and the order, so that the answer can be matched.
    const int token = request.token = order->token = takeToken();
    _orders[token] = order;
    if (!tracked) return;
    auto transaction = ObjectPool::get<TransactionVO>();
    transaction->init(order->id, order->type, token);
    _transactions[token] = transaction;
    updatedTransaction(transaction);
}

// Leaves response.data pointing at the stored transaction, so callers and listeners work with the
// same object. An untracked order gets its transaction here, with the first answer.
std::shared_ptr<Order> TransactionModel::handleResponse(ITransactionResponse& response, const std::string& type) {
    const int token = response.token();
    response.data->type = type;
    // If the next token is 3 and an answer carries 7, the next one becomes 8.
    if (_nextToken <= token) _nextToken = after(token);  // never use a token of an earlier connection again
    // The lookup inserts an empty entry for an unknown token, which is filled below. References
    // into a std::map stay valid when other entries are added.
    auto& known = _transactions[token];
    if (known) {
        // Updates the existing object instead of replacing it, since others may hold a pointer to
        // it. Its type stays, as importData() doesn't copy that.
        known->importData(*response.data);
        response.data = known;
    } else {
        known = response.data;
    }
    auto& order = _orders[token];
    if (!order) order = std::make_shared<Order>(Order{.token = token, .type = type, .id = known->id});
    return order;
}

void TransactionModel::updatedTransaction(const TransactionPtr& transaction) {
    _signal.dispatch(TransactionSignal::TRANSACTION_UPDATED, transaction.get());
}

void TransactionModel::removeTransaction(int token) {
    _orders.erase(token);
    // The entry leaves the map before the signal, so listeners that query the model no longer find
    // it, nor its order. The extracted node keeps the object alive until they have run. An order
    // without a transaction goes silently.
    auto removed = _transactions.extract(token);
    if (removed.empty()) return;
    _signal.dispatch(TransactionSignal::TRANSACTION_REMOVED, removed.mapped().get());
    // From here on the pool may hand the object out again, so listeners must not keep the pointer
    // they were given.
    ObjectPool::give(removed.mapped());
}

void TransactionModel::dataImported() {
    // This signal carries no transaction: its listeners get null.
    _signal.dispatch(TransactionSignal::DATA_IMPORTED, nullptr);
}

TransactionPtr TransactionModel::getTransactionByID(const std::string& id) const {
    for (auto& [token, transaction] : _transactions)
        if (transaction->id == id) return transaction;
    return nullptr;
}

bool TransactionModel::changesWork() const {
    return std::ranges::any_of(_transactions, [](auto& one) {
        // setPendingState() keeps the server's key, so a key on a pending transaction tells work
        // put back to pending from a new request.
        return one.second->state == StarbaseTransactionStateEnum::PENDING && !one.second->serverKey.empty();
    });
}

bool TransactionModel::ordered(const std::string& type) const {
    return std::ranges::any_of(_orders, [&](auto& one) { return one.second->type == type; });
}

bool TransactionModel::ordered(const std::string& type, const std::string& id) const {
    return std::ranges::any_of(_orders, [&](auto& one) { return one.second->type == type && one.second->id == id; });
}

bool TransactionModel::isAnswered(const Order& order) const {
    const auto answered = getTransactionByToken(order.token);
    // A tracked order has a pending transaction from the start, and that counts as answered here.
    // This is why awaits() is meant for untracked orders, which have no transaction until the
    // first answer. SAVING still counts as unanswered.
    return answered && answered->state != StarbaseTransactionStateEnum::SAVING;
}

bool TransactionModel::awaits(const IPrototype& bought) const {
    return std::ranges::any_of(
        _orders, [&](auto& one) { return one.second->item.get() == &bought && !isAnswered(*one.second); });
}

bool TransactionModel::awaits(const std::string& type, const std::string& id) const {
    return std::ranges::any_of(_orders, [&](auto& one) {
        return one.second->type == type && one.second->id == id && !isAnswered(*one.second);
    });
}

std::shared_ptr<Order> TransactionModel::next(const Order& order) const {
    for (auto later = _orders.upper_bound(order.token); later != _orders.end(); ++later)
        if (later->second->type == order.type && later->second->id == order.id) return later->second;
    return nullptr;
}

std::shared_ptr<Order> TransactionModel::last(std::optional<int> before) const {
    // With tokens 2, 5 and 7, last(5) gives the order of 2 and last() that of 7. The test against
    // begin() covers both an empty map and a token with nothing before it.
    const auto later = before ? _orders.lower_bound(*before) : _orders.end();
    return later == _orders.begin() ? nullptr : std::prev(later)->second;
}

TransactionPtr TransactionModel::getTransactionByToken(int token) const {
    auto found = _transactions.find(token);
    return found == _transactions.end() ? nullptr : found->second;
}

TransactionPtr TransactionModel::running(int token) const {
    auto transaction = getTransactionByToken(token);
    // Pending work reports -1 and finished work 0, so one comparison excludes both.
    return transaction && transaction->timeRemainingMS() > 0 ? transaction : nullptr;
}

std::shared_ptr<Order> TransactionModel::getOrderByToken(int token) const {
    auto found = _orders.find(token);
    return found == _orders.end() ? nullptr : found->second;
}

TransactionPtr TransactionModel::getStarbaseBuildingTransaction(const std::string& constructionCategory,
                                                                const std::string& buildingID) const {
    for (const auto& transaction : getAllStarbaseBuildingTransactions()) {
        auto building = _starbaseModel->getBuildingByID(transaction->id);
        if (!building) continue;
        // An empty category never matches, which leaves the search to the building's id alone.
        // Transactions whose building isn't in the model are skipped.
        const bool isOfKind = !constructionCategory.empty() && building->constructionCategory() == constructionCategory;
        if (isOfKind || building->id == buildingID) return transaction;
    }
    return nullptr;
}

TransactionPtr TransactionModel::getStarbaseResearchTransactionByBuildingType(const std::string& buildingClass) const {
    for (auto& [token, transaction] : _transactions) {
        if (transaction->type != TransactionEvent::STARBASE_RESEARCH) continue;
        auto research = _starbaseModel->getResearchByID(transaction->id);
        if (research && research->requiredBuildingClass() == buildingClass) return transaction;
    }
    return nullptr;
}

// The result shares ownership, so its transactions outlive a removal from the map while the caller
// loops over them.
std::vector<TransactionPtr> TransactionModel::getAllStarbaseBuildingTransactions() const {
    std::vector<TransactionPtr> found;
    for (auto& [token, transaction] : _transactions)
        if (isBuildingWork(*transaction)) found.push_back(transaction);
    return found;
}

bool TransactionModel::isResearched(const std::string& research, const std::string& buildingClass) const {
    auto running = getStarbaseResearchTransactionByBuildingType(buildingClass);
    // The research can't be null here, as the search returns only transactions whose research it
    // has found. This check comes first because the models are changed as soon as a request is
    // sent, so the base may already list research that is still running.
    if (running && _starbaseModel->getResearchByID(running->id)->name() == research) return false;
    return _starbaseModel->isResearched(research);
}
