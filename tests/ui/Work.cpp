/*
 * Builds server messages about ordered work and hands them to the TransactionController of the
 * latest Context, as if they had arrived, so that tests can have work in progress without a
 * server.
 */
#include "tests/ui/Work.h"

#include "base/Context.h"
#include "controller/transaction/TransactionController.h"
#include "model/transaction/TransactionVO.h"
#include "service/server/incoming/StarbaseResponses.h"

void hearOfWork(int token, int request, const std::string& id, double left, StarbaseTransactionStateEnum state) {
    StarbaseTransactionResponse news;
    TransactionVO& work = *news.data;
    work.token = token;
    work.messageID = request;
    work.id = id;
    work.baseID = "7.base1";
    work.serverKey = "work" + std::to_string(token);
    // Each state except FAILED counts as success, also that of work still running.
    work.success = state != StarbaseTransactionStateEnum::FAILED;
    work.state = state;
    // Total and remaining time are equal, as for work that has just begun. An int holds about 24
    // days of milliseconds; 26 hours are 93,600,000.
    work.timeMS = work.serverTimeRemainingMS = int(left);
    Context::latest().get<TransactionController>().handleResponse(news);
}

void workEverywhere() {
    constexpr int MINUTE = 60'000, HOUR = 60 * MINUTE;
    hearOfWork(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1", 26 * HOUR);
    hearOfWork(2, RequestEnum::STARBASE_REFIT_BUILDING, "7.base1.building0", 4 * MINUTE);
    hearOfWork(3, RequestEnum::STARBASE_REPAIR_FLEET, "7.base1.fleet1", HOUR);
    hearOfWork(4, RequestEnum::STARBASE_REPAIR_BASE, "7.base1.building2", HOUR);
    hearOfWork(5, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship0", 3 * HOUR);
    hearOfWork(6, RequestEnum::STARBASE_RESEARCH, "7.base1.research3", 3 * HOUR);
}
