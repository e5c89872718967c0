#pragma once
#include <map>
#include <optional>

#include "event/signal/TransactionSignal.h"
#include "model/Model.h"

class IPrototype;
class ITransactionRequest;
class ITransactionResponse;
class StarbaseModel;
class TransactionVO;
struct Order;
using TransactionPtr = std::shared_ptr<TransactionVO>;

// The player's starbase transactions by token, and the orders that started them. The server's answers refer to a
// transaction by its token.
class TransactionModel : public Model, public Reachable<TransactionModel> {
public:
    using Transactions = std::map<int, TransactionPtr>;

    void inject(Context& context) override;
    int takeToken();  // for the next request

    // Gives the request and its order a token, and stores the order: call this before sending the request. Only a
    // tracked transaction is visible as pending before the server's answer.
    void addTransaction(ITransactionRequest& request, const std::shared_ptr<Order>& order, bool tracked = true);

    // Returns the transaction's order. For transactions that this client hasn't requested, a new order of the given
    // type is created.
    std::shared_ptr<Order> handleResponse(ITransactionResponse& response, const std::string& type);
    void updatedTransaction(const TransactionPtr& transaction);
    void removeTransaction(int token);
    void dataImported();

    TransactionPtr getTransactionByID(const std::string& id) const;
    TransactionPtr getTransactionByToken(int token) const;
    // The transaction with this token while its work goes on. Null before the server has answered, and once no time
    // remains.
    TransactionPtr running(int token) const;
    std::shared_ptr<Order> getOrderByToken(int token) const;
    const Transactions& transactions() const { return _transactions; }
    bool changesWork() const;  // whether a request to speed up or cancel running work is unanswered
    bool ordered(const std::string& type) const;
    bool ordered(const std::string& type, const std::string& id) const;
    // Whether an untracked purchase, or an untracked order of this type for this thing, hasn't been answered yet.
    bool awaits(const IPrototype& bought) const;
    bool awaits(const std::string& type, const std::string& id) const;
    // a later order of the same type for the same thing; null if there is none
    std::shared_ptr<Order> next(const Order& order) const;
    // the latest order, or the latest one before that token; null if there is none
    std::shared_ptr<Order> last(std::optional<int> before = {}) const;

    // Each returns the first transaction that matches, or null.
    TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory,
                                                  const std::string& buildingID = "") const;  // either may match
    TransactionPtr getStarbaseResearchTransactionByBuildingType(const std::string& buildingClass) const;
    std::vector<TransactionPtr> getAllStarbaseBuildingTransactions() const;
    // Returns false while the research is still under way. `buildingClass` is the laboratory that does it.
    bool isResearched(const std::string& research, const std::string& buildingClass) const;

    void addListener(TransactionSignal::Kind kind, const Listener<TransactionVO*>& listener) {
        _signal.add(kind, listener);
    }
    void removeListener(const Listener<TransactionVO*>& listener) { _signal.remove(listener); }

private:
    bool isAnswered(const Order& order) const;

    Transactions _transactions;
    std::map<int, std::shared_ptr<Order>> _orders;
    int _nextToken = 0;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionSignal _signal;
};
