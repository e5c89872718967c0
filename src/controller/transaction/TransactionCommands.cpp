#include "controller/transaction/TransactionCommands.h"

#include "base/Context.h"
#include "event/TransactionEvent.h"
#include "model/fleet/FleetModel.h"
#include "model/transaction/ClientData.h"
#include "model/transaction/TransactionModel.h"
#include "model/transaction/TransactionVO.h"

namespace {

using State = StarbaseTransactionStateEnum;

bool isUnderWay(const TransactionEvent& event) {
    int state = event.responseData->state;
    return state == State::SAVED || state == State::TIMER_RUNNING;
}

bool isDone(const TransactionEvent& event) {
    return event.responseData->state == State::TIMER_DONE;
}

bool isRefused(const TransactionEvent& event) {
    int state = event.responseData->state;
    return state == State::CANCELLED || state == State::FAILED;
}

// Tells of the new state, or that the transaction is gone.
void follow(Context& context, TransactionEvent& event) {
    auto& transactions = context.get<TransactionModel>();
    if (isUnderWay(event)) transactions.updatedTransaction(event.responseData);
    if (isDone(event) || isRefused(event)) transactions.removeTransaction(event.transactionToken);
}

}  // namespace

void StarbaseNegotiateContractCommand::execute(TransactionEvent& event) {
    bool isSettled = isUnderWay(event) || isRefused(event);
    if (isSettled && event.clientData && event.clientData->callback) event.clientData->callback();
    follow(context, event);
}

void StarbaseRecycleShipCommand::execute(TransactionEvent& event) {
    if (isDone(event) && event.clientData) context.get<FleetModel>().removeShip(event.clientData->id);
    if (!isUnderWay(event)) follow(context, event);
}

void StarbaseUpdateFleetCommand::execute(TransactionEvent& event) {
    follow(context, event);
}
