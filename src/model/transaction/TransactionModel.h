#pragma once
#include <map>

#include "event/signal/TransactionSignal.h"
#include "model/Model.h"

class IPrototype;
class ITransactionRequest;
class ITransactionResponse;
class TransactionVO;
struct Order;
using TransactionPtr = std::shared_ptr<TransactionVO>;

// The starbase transactions of the player, each under the client token by which its answers name it, and the orders
// from which they come.
class TransactionModel : public Model, public Reachable<TransactionModel> {
public:
    using Transactions = std::map<int, TransactionPtr>;

    int takeToken();  // for the next request

    // Before a request is sent. Only a tracked transaction is seen as pending until the answer comes.
    void addTransaction(ITransactionRequest& request, const std::shared_ptr<Order>& order, bool tracked = true);

    // Gives back the order. What this client hasn't asked for gets one of its own, of that type.
    std::shared_ptr<Order> handleResponse(ITransactionResponse& response, const std::string& type);
    void updatedTransaction(const TransactionPtr& transaction);
    void removeTransaction(int token);
    void dataImported();

    TransactionPtr getTransactionByID(const std::string& id) const;
    TransactionPtr getTransactionByToken(int token) const;
    // For whoever has kept it meanwhile: none once it has ended, or while the server has yet to say what becomes of it.
    TransactionPtr running(int token) const;
    std::shared_ptr<Order> getOrderByToken(int token) const;
    const Transactions& transactions() const { return _transactions; }
    bool changesWork() const;  // the server has yet to say what becomes of something that it has begun
    bool ordered(const std::string& type, const std::string& id) const;
    bool awaits(const IPrototype& bought) const;            // the server has yet to say whether the player gets it
    std::shared_ptr<Order> next(const Order& order) const;  // of the same type, for the same thing
    std::shared_ptr<Order> last() const;                    // of all

    // The kinds are TransactionSignal's.
    void addListener(int kind, const Listener<TransactionVO*>& listener) { _signal.add(kind, listener); }
    void removeListener(const Listener<TransactionVO*>& listener) { _signal.remove(listener); }

private:
    Transactions _transactions;
    std::map<int, std::shared_ptr<Order>> _orders;
    int _nextToken = 0;
    TransactionSignal _signal;
};
