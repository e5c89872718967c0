#pragma once
#include <string>

#include "base/Clock.h"
#include "enum/server/StarbaseTransactionStateEnum.h"
#include "service/server/IServerData.h"

// An action of the starbase that the server carries out, often over some time: construction, research, repairs,
// purchases. It starts as pending, and is updated by the server's answers to its token.
class TransactionVO : public IServerData {
public:
    std::string id;    // id of the building, ship or the like; the server's answer replaces the client's own
    std::string type;  // TransactionEvent; not sent by the server
    int token = 0;
    std::string serverKey;  // key for speeding it up and cancelling it
    int messageID = 0;      // id of the request that started it
    bool success = false;
    StarbaseTransactionStateEnum state = StarbaseTransactionStateEnum::PENDING;
    int timeMS = -1;
    int serverTimeRemainingMS = -1;  // at the time when the message arrived
    double began = 0;
    double ends = 0;
    std::string baseID;
    std::string reason;

    void init(const std::string& id, const std::string& type, int token);
    void setPendingState();
    void hold();    // stops the time and shows the work as pending, until resume() or the server's next answer
    void resume();  // does nothing unless the work is held up
    void importData(const TransactionVO& answer);
    void fields(Fields& f) override;

    bool isOver() const { return timeMS == 0; }  // done at once: some servers send no further answer
    double timeRemainingMS() const;              // -1 while pending
    double percentComplete() const;              // 0 to 1; not-a-number if it has no duration

private:
    Milliseconds _clientTime = Clock::lasting();  // when the message arrived
    int _heldTimeMS = 0;                          // timeMS before hold(); 0 if the work isn't held up
    int _heldRemainingMS = 0;
};
