#pragma once
#include <string>

#include "base/Clock.h"
#include "enum/server/StarbaseTransactionStateEnum.h"
#include "service/server/IServerData.h"

// One purchasable action that the server runs, often on a timer: building, research, repairs, purchases. It begins
// pending, and takes over what the answers to its token say.
class TransactionVO : public IServerData {
public:
    std::string id;    // of what it acts on; an answer brings the server's id
    std::string type;  // one of TransactionEvent's; the server does not send it
    int token = 0;
    std::string serverKey;  // by which it is sped up or cancelled
    int messageID = 0;      // of the request that began it
    bool success = false;
    int state = StarbaseTransactionStateEnum::PENDING;
    int timeMS = -1;
    int serverTimeRemainingMS = -1;  // as it was on receipt
    double began = 0;
    double ends = 0;
    std::string baseID;
    std::string reason;

    void init(const std::string& id, const std::string& type, int token);
    void setPendingState();
    void importData(const TransactionVO& answer);
    void fields(Fields& f) override;

    double timeRemainingMS() const;  // -1 while pending
    double percentComplete() const;  // 0 to 1; not a number for an action without duration

private:
    double _clientTime = Clock::lasting();  // of the receipt
};
