/*
 * Keeps the state of one transaction and works out its remaining time from the server's last
 * figure and the client's clock. init() starts it as pending, and importData() takes over each
 * answer along with its arrival time. hold() and resume() stop and restart the countdown in
 * between, without the server.
 */
#include "model/transaction/TransactionVO.h"

#include <algorithm>
#include <utility>

#include "base/Arrival.h"
#include "base/Fields.h"
#include "base/Numbers.h"

void TransactionVO::init(const std::string& id, const std::string& type, int token) {
    this->id = id;
    this->type = type;
    this->token = token;
    setPendingState();
}

// The id, type, token and server key survive, so held work can still be matched with its answer.
void TransactionVO::setPendingState() {
    state = StarbaseTransactionStateEnum::PENDING;
    timeMS = -1;
    serverTimeRemainingMS = -1;
    began = 0;
    ends = 0;
    _heldTimeMS = 0;
}

void TransactionVO::hold() {
    if (timeMS <= 0) return;  // pending, or over already
    // Must be read before the state changes, since pending work reports -1 as its remaining time.
    // A second hold() never gets here because timeMS is then -1, so the saved values aren't
    // overwritten.
    const int length = timeMS, remaining = toInt(timeRemainingMS());
    setPendingState();
    _heldTimeMS = length;
    _heldRemainingMS = remaining;
}

void TransactionVO::resume() {
    if (_heldTimeMS == 0) return;
    state = StarbaseTransactionStateEnum::TIMER_RUNNING;
    timeMS = std::exchange(_heldTimeMS, 0);
    serverTimeRemainingMS = _heldRemainingMS;
    // Restarts the countdown from now: work held with 20000 ms left has 20000 ms left again,
    // however long the hold took.
    _clientTime = Clock::lasting();
}

void TransactionVO::importData(const TransactionVO& answer) {
    id = answer.id;
    token = answer.token;
    serverKey = answer.serverKey;
    messageID = answer.messageID;
    success = answer.success;
    state = answer.state;
    timeMS = answer.timeMS;
    serverTimeRemainingMS = answer.serverTimeRemainingMS;
    began = answer.began;
    ends = answer.ends;
    baseID = answer.baseID;
    reason = answer.reason;
    _clientTime = answer._clientTime;
    // The answer has replaced the times, so a later resume() must not bring back the old ones.
    _heldTimeMS = 0;
}

void TransactionVO::fields(Fields& f) {
    f.token();
    f.i32(token, "token");
    f.str(serverKey, "transactionKey");
    f.str(id, "key");
    f.i8(messageID, "messageId");
    f.flag(success, "succes");
    f.i32(state, "state");
    f.i32(timeMS, "time_cost_milliseconds");
    f.i64(began, "began");
    f.i64(ends, "ends");
    f.i32(serverTimeRemainingMS, "timeRemainingMS");
    f.str(baseID, "basePersistence");
    f.str(reason, "reason");
    f.token();
    // Only reading sets the arrival time; writing the object out must not restart its countdown.
    if (f.reads()) _clientTime = Arrival::time();
}

double TransactionVO::timeRemainingMS() const {
    if (state == StarbaseTransactionStateEnum::PENDING) return -1;
    // With 20000 ms left on arrival and 5000 ms gone since, 15000 remain. Stops at 0 when the
    // client's countdown ends before the server's next answer.
    return std::max(0.0, double(serverTimeRemainingMS) - millis(Clock::lasting() - _clientTime));
}

double TransactionVO::percentComplete() const {
    // With 15000 of 60000 ms left this gives 0.75. While pending, -1 / -1 is 1, which gives 0.
    return std::clamp(1 - timeRemainingMS() / timeMS, 0.0, 1.0);
}
