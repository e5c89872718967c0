#include "game/entity/components/starbase/State.h"

#include <algorithm>

#include "Application.h"
#include "model/transaction/TransactionVO.h"
#include "model/transaction/WorkType.h"
#include "util/StringUtil.h"

// Pending transactions have no time: the last known one stays visible. The bar has no room for two units of time in
// languages other than English.
void State::readTime() {
    if (transaction().timeMS <= 0) return;
    percentageDone = transaction().percentComplete();
    remaining = StringUtil::getBuildTime(transaction().timeRemainingMS() / 1000, application->LANGUAGE == "en" ? 2 : 1);
}

bool State::showConstruction() const {
    return std::ranges::any_of(transactions, [](auto& one) {
        const WorkInfo::Kind kind = WorkType::of(one->type).kind;
        return kind == WorkInfo::BASE || kind == WorkInfo::BASE_REPAIR;
    });
}
