#pragma once
#include "model/transaction/ClientData.h"
#include "model/transaction/TransactionModel.h"

class ServerController;
class StarbaseModel;

// Where the player's purchases and timed actions begin, and where the server's answers to them arrive. Each answer runs
// the command that is mapped to its type of transaction.
class TransactionController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;

    // Sends a request: all others end here. A tracked transaction is seen as pending at once.
    void addTransaction(ITransactionRequest& request, const std::string& id, const std::string& type,
                        ClientData clientData = {}, bool tracked = true);
    void handleResponse(ITransactionResponse& response);

    void transactionCancel(const std::string& id);  // of what it acts on
    void speedUpTransaction(const std::string& serverKey, int token, bool instant, int milliseconds, int premiumCost);

    // The first that fits, or none.
    TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory,
                                                  const std::string& buildingID = "") const;  // either will do
    TransactionPtr getStarbaseResearchTransaction() const;
    TransactionPtr getStarbaseResearchTransactionByBuildingType(const std::string& buildingClass) const;
    TransactionPtr getShipyardTransaction() const;
    TransactionPtr getDockTransaction() const;
    TransactionPtr getBaseRepairTransaction() const;
    TransactionPtr getBuffTransaction(const std::string& buffID) const;
    TransactionPtr getTradeRouteTransaction(const std::string& tradeRouteID) const;
    std::vector<TransactionPtr> getAllStarbaseBuildingTransactions() const;
    bool isResearched(const std::string& research, const std::string& buildingClass) const;  // to its end

    // See TransactionModel.
    const TransactionModel::Transactions& transactions() const { return _transactionModel->transactions(); }
    void dataImported() { _transactionModel->dataImported(); }
    void addListener(int kind, const Listener<TransactionVO*>& listener) {
        _transactionModel->addListener(kind, listener);
    }
    void removeListener(const Listener<TransactionVO*>& listener) { _transactionModel->removeListener(listener); }

private:
    TransactionPtr first(std::initializer_list<std::string_view> types, const std::string* id = nullptr) const;
    void setPending(const TransactionPtr& transaction);

    EventDispatcher* _events = nullptr;
    ServerController* _serverController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionModel* _transactionModel = nullptr;
};
