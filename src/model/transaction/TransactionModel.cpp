/*
 * Numbers outgoing requests with a token and matches the server's answers to them by it.
 * addTransaction stores what the sender wants back and, for a tracked request, a pending
 * transaction; handleResponse merges an answer into that transaction or adopts the answer as a new
 * one. Both maps use the same token as key, and removeTransaction clears it from both.
 * handleResponse sends no signal itself: an answer is announced by a separate call of
 * updatedTransaction.
 */
#include "model/transaction/TransactionModel.h"

#include <ranges>
#include <utility>

#include "base/Numbers.h"
#include "base/ObjectPool.h"
#include "enum/server/RequestEnum.h"
#include "event/TransactionEvent.h"
#include "model/transaction/ClientData.h"
#include "model/transaction/TransactionVO.h"
#include "service/server/IRequest.h"
#include "service/server/IResponse.h"

namespace {

// What kind of transaction a request begins. An answer to any other request changes nothing by itself.
const char* typeOf(int requestID) {
    switch (requestID) {
        case RequestEnum::STARBASE_BUILD_SHIP:
            return TransactionEvent::STARBASE_BUILD_SHIP;
        case RequestEnum::STARBASE_UPDATE_FLEET:
            return TransactionEvent::STARBASE_UPDATE_FLEET;
        case RequestEnum::STARBASE_RECALL_FLEET:
            return TransactionEvent::STARBASE_RECALL_FLEET;
        case RequestEnum::STARBASE_REPAIR_FLEET:
            return TransactionEvent::STARBASE_REPAIR_FLEET;
        case RequestEnum::STARBASE_BUILD_NEW_BUILDING:
            return TransactionEvent::STARBASE_BUILDING_BUILD;
        case RequestEnum::STARBASE_UPGRADE_BUILDING:
            return TransactionEvent::STARBASE_BUILDING_UPGRADE;
        case RequestEnum::STARBASE_RECYCLE_BUILDING:
            return TransactionEvent::STARBASE_BUILDING_RECYCLE;
        case RequestEnum::STARBASE_REFIT_BUILDING:
            return TransactionEvent::STARBASE_REFIT_BUILDING;
        case RequestEnum::STARBASE_REPAIR_BASE:
            return TransactionEvent::STARBASE_REPAIR_BASE;
        case RequestEnum::STARBASE_MOVE_BUILDING:
            return TransactionEvent::STARBASE_BUILDING_MOVE;
        case RequestEnum::STARBASE_RESEARCH:
            return TransactionEvent::STARBASE_RESEARCH;
        case RequestEnum::STARBASE_BUY_RESOURCE:
            return TransactionEvent::STARBASE_BUY_RESOURCES;
        case RequestEnum::STARBASE_BUY_STORE_ITEM:
            return TransactionEvent::STARBASE_BUY_STORE_ITEM;
        case RequestEnum::STARBASE_RECYCLE_SHIP:
            return TransactionEvent::STARBASE_RECYCLE_SHIP;
        case RequestEnum::STARBASE_REFIT_SHIP:
            return TransactionEvent::STARBASE_REFIT_SHIP;
        case RequestEnum::STARBASE_NEGOTIATE_CONTRACT:
            return TransactionEvent::STARBASE_NEGOTIATE_CONTRACT_REQUEST;
        case RequestEnum::STARBASE_BUY_OTHER_STORE_ITEM:
            return TransactionEvent::STARBASE_BUY_OTHER_STORE_ITEM;
        default:
            // Must not be a null pointer, since handleResponse assigns the result to a
            // std::string.
            return "";
    }
}

// Goes round after the highest: a server may name any token.
int after(int token) {
    // Added as a double, because 2147483647 + 1 overflows a 32-bit int, which is undefined, while
    // a double holds 2147483648 exactly.
    return toInt(double(token) + 1);
}

}  // namespace

void TransactionModel::addTransaction(ITransactionRequest& request, const std::string& id, const std::string& type,
                                      std::shared_ptr<ClientData> clientData, bool tracked) {
    // The counter moves on before anything is dispatched, so a listener that starts another
    // request gets a different token: with _nextToken at 5, this one takes 5 and the next 6.
    int token = std::exchange(_nextToken, after(_nextToken));
    request.token = token;
    clientData->token = token;
    clientData->type = type;
    // Stored for untracked requests too, so that their answers find it. The pointer is moved away
    // here, so token and type have to be written before.
    _clientData[token] = std::move(clientData);
    if (!tracked) return;
    auto transaction = ObjectPool::get<TransactionVO>();
    transaction->init(id, type, token);
    _transactions[token] = transaction;
    updatedTransaction(transaction);
}

std::shared_ptr<ClientData> TransactionModel::handleResponse(ITransactionResponse& response) {
    int token = response.token();
    response.data->type = typeOf(response.data->messageID);
    // With _nextToken at 3, an answer to token 7 sets it to 8; otherwise a later request would
    // reach 7 and overwrite that transaction.
    if (_nextToken <= token) _nextToken = after(token);  // one of an earlier connection is never handed out again
    // An unknown token gets an empty entry here, which the else branch fills at once.
    auto& known = _transactions[token];
    if (known) {
        known->importData(*response.data);
        // The caller goes on with the object that the map and earlier listeners already know, not
        // with a second one for the same token.
        response.data = known;
    } else {
        known = response.data;
    }
    // The data stays in its map, so further answers to the token find it again. The result is null
    // for a token that this client has stored nothing for.
    auto clientData = _clientData.find(token);
    return clientData == _clientData.end() ? nullptr : clientData->second;
}

void TransactionModel::updatedTransaction(const TransactionPtr& transaction) {
    _signal.dispatch(TransactionSignal::TRANSACTION_UPDATED, transaction.get());
}

void TransactionModel::removeTransaction(int token) {
    // Taken out before the signal, so a listener that looks the token up or removes it again finds
    // nothing. The extracted handle keeps the transaction alive through the dispatch; after that
    // it goes to the pool, so listeners must not keep the bare pointer.
    auto removed = _transactions.extract(token);
    if (removed.empty()) return;
    _clientData.erase(token);
    _signal.dispatch(TransactionSignal::TRANSACTION_REMOVED, removed.mapped().get());
    ObjectPool::give(removed.mapped());
}

void TransactionModel::clear() {
    while (!_transactions.empty()) removeTransaction(_transactions.begin()->first);
    // What is left belongs to untracked requests without an answer: they have no transaction, so
    // removeTransaction passes them by. _nextToken is not reset, so a late answer to an old token
    // does not meet a new request.
    _clientData.clear();
}

void TransactionModel::dataImported() {
    // Listeners of this kind get a null transaction and must not dereference it.
    _signal.dispatch(TransactionSignal::DATA_IMPORTED, nullptr);
}

TransactionPtr TransactionModel::getTransactionByID(const std::string& id) const {
    // Goes through the map in token order: if tokens 4 and 9 act on the same id, the one under 4
    // is returned.
    for (auto& [token, transaction] : _transactions)
        if (transaction->id == id) return transaction;
    return nullptr;
}

std::vector<std::shared_ptr<ClientData>> TransactionModel::unanswered() const {
    std::vector<std::shared_ptr<ClientData>> found;
    // Highest token first: of two moves of one building, 5 and 8, the data of 8 comes first.
    for (auto& [token, clientData] : std::views::reverse(_clientData)) {
        auto transaction = getTransactionByToken(token);
        // An untracked request counts until its first answer creates a transaction; after that, as
        // for a tracked one, the server key decides.
        if (!transaction || transaction->serverKey.empty()) found.push_back(clientData);
    }
    return found;
}

TransactionPtr TransactionModel::getTransactionByToken(int token) const {
    auto found = _transactions.find(token);
    return found == _transactions.end() ? nullptr : found->second;
}
