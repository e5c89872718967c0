#pragma once
#include <map>

#include "event/signal/TransactionSignal.h"
#include "model/Model.h"

class ITransactionRequest;
class ITransactionResponse;
class TransactionVO;
struct ClientData;
using TransactionPtr = std::shared_ptr<TransactionVO>;

// The starbase transactions of the player, each under the client token by which its answers name it.
class TransactionModel : public Model {
public:
    using Transactions = std::map<int, TransactionPtr>;

    // Before a request is sent. Only a tracked transaction is seen as pending until the answer comes.
    void addTransaction(ITransactionRequest& request, const std::string& id, const std::string& type,
                        std::shared_ptr<ClientData> clientData, bool tracked = true);

    // Gives back what the requester kept with the token; none for a token of another client.
    std::shared_ptr<ClientData> handleResponse(ITransactionResponse& response);
    void updatedTransaction(const TransactionPtr& transaction);
    void removeTransaction(int token);
    void clear();
    void dataImported();

    TransactionPtr getTransactionByID(const std::string& id) const;
    TransactionPtr getTransactionByToken(int token) const;
    const Transactions& transactions() const { return _transactions; }
    std::vector<std::shared_ptr<ClientData>> unanswered() const;  // the latest first

    // The kinds are TransactionSignal's.
    void addListener(int kind, const Listener<TransactionVO*>& listener) { _signal.add(kind, listener); }
    void removeListener(const Listener<TransactionVO*>& listener) { _signal.remove(listener); }

private:
    Transactions _transactions;
    std::map<int, std::shared_ptr<ClientData>> _clientData;
    int _nextToken = 0;
    TransactionSignal _signal;
};
