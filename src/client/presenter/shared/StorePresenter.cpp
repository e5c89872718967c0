/*
 * Buys store items and tells how a siege affects the home base. A buff is entered in the starbase
 * model before its transaction is started, and both carry one id made by the client; other items
 * get such an id too, but change no model here.
 */
#include "presenter/shared/StorePresenter.h"

#include "base/Clock.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "service/server/incoming/data/StarbaseRecords.h"

namespace {

// Raised before use, so the first id ends in 1 and none repeats while the counter lives.
PerClient<int> buffs;
PerClient<int> otherItems;

}  // namespace

// The item takes effect at once: the client gives the buff an id of its own until the server has saved it.
void StorePresenter::buyItemTransaction(const PrototypeVOPtr& item, int price) {
    auto record = PrototypeModel::instance().getBuffPrototype(item->name());
    // Returns without a message if the item has no buff record or costs too much; a price equal to
    // the balance is accepted.
    if (!record || int(currentUser().wallet.premium()) < price) return;
    BuffData buff;
    buff.id = "clientSide.buff" + std::to_string(++*buffs);
    buff.baseID = _starbaseModel->currentBaseID();
    buff.playerOwnerID = currentUser().id;
    buff.prototype = item->name();
    // Seconds become milliseconds: 3600 gives 3600000.
    buff.timeRemaining = record->getUnsafeValue("durationSeconds").number() * 1000;
    buff.began = Clock::epoch();
    buff.ends = buff.began + buff.timeRemaining;
    _starbaseModel->importBuffData(buff);
    _transactionController->buyStoreItemTransaction(item, buff.id, price);
}

void StorePresenter::buyOtherItemTransaction(const PrototypeVOPtr& item, int amount, int price) {
    const std::string id = "clientSide.otherItem" + std::to_string(++*otherItems);
    _transactionController->buyOtherStoreItemTransaction(item, amount, id, price);
}

bool StorePresenter::isBesieged() const {
    // Without a home base the answer is no.
    const auto base = _starbaseModel->homeBase();
    return base && !base->battleServerAddress.empty();
}

bool StorePresenter::siegeStopsWork() const {
    const auto base = _starbaseModel->homeBase();
    return base && base->siegeStopsWork();
}
