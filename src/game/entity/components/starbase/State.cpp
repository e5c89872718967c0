#include "game/entity/components/starbase/State.h"

#include <algorithm>

#include "Application.h"
#include "event/TransactionEvent.h"
#include "model/transaction/TransactionVO.h"
#include "util/StringUtil.h"

// Pending transactions have no time: the last known one stays visible. The bar has no room for two units of time in
// languages other than English.
void State::readTime() {
    if (transaction().timeMS <= 0) return;
    percentageDone = transaction().percentComplete();
    remaining = StringUtil::getBuildTime(transaction().timeRemainingMS() / 1000, application->LANGUAGE == "en" ? 2 : 1);
}

bool State::showConstruction() const {
    constexpr std::string_view SEEN[] = {
        TransactionEvent::STARBASE_BUILDING_BUILD, TransactionEvent::STARBASE_BUILDING_UPGRADE,
        TransactionEvent::STARBASE_REFIT_BUILDING, TransactionEvent::STARBASE_REPAIR_BASE};
    return std::ranges::any_of(transactions,
                               [&](auto& one) { return std::ranges::find(SEEN, one->type) != std::end(SEEN); });
}
