/*
 * Holds the terms of one trade route and keeps the contract prototype and the factors read from it
 * in step. Server data enters through importData(), while clone() makes a separate object whose
 * terms can change without touching the original. Both pass the contract through
 * setContractPrototype(), which fills the scales, so these need no copying of their own. reset()
 * clears the contract but keeps the ids, the reputation and the faction.
 */
#include "model/starbase/TradeRouteVO.h"

#include "base/PerClient.h"
#include "model/asset/AssetRecords.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "service/server/incoming/data/StarbaseRecords.h"

// The counter goes up before it is used: if it stands at 4 and the user is called Ann, the result
// is "player.Ann.5".
std::string TradeRouteVO::TEMP_ID() {
    static PerClient<int> count;
    return "player." + currentUser().name + "." + std::to_string(++*count);
}

TradeRouteVO::TradeRouteVO(std::string id, std::string baseID, PrototypeVOPtr factionPrototype)
    : id(std::move(id)), baseID(std::move(baseID)), _factionPrototype(std::move(factionPrototype)) {}

void TradeRouteVO::importData(const TradeRouteData& data) {
    baseID = data.baseID;
    reputation = data.reputation;
    offerExpires = data.offerExpires;
    productivity = data.productivity;
    payout = data.payout;
    duration = data.duration;
    frequency = data.frequency;
    security = data.security;
    reputationWhenBegun = data.reputationWhenBegun;
    began = data.began;
    end = data.end;
    bribe = data.bribe;
    rejected = data.offerRejected;
    // Goes through the setter because the scales are derived from the prototype. The id and
    // pointValueRolled aren't part of the data and keep their values.
    setContractPrototype(PrototypeModel::instance().getContractPrototypeByName(data.contractPrototype));
}

void TradeRouteVO::reset() {
    pointValueRolled = 0;
    // Terms become 0 here, not UNSET as in a new route, so a test for not-a-number doesn't
    // recognise a route that was reset.
    productivity = payout = duration = frequency = security = bribe = reputationWhenBegun = 0;
    offerExpires = began = end = 0;
    _contractPrototype = nullptr;
    _scale = {};
    _reputationScale = 0;
    rejected = true;
}

std::shared_ptr<TradeRouteVO> TradeRouteVO::clone() const {
    auto copy = make<TradeRouteVO>(TEMP_ID(), baseID, _factionPrototype);
    copy->reputation = reputation;
    copy->pointValueRolled = pointValueRolled;
    copy->offerExpires = offerExpires;
    copy->productivity = productivity;
    copy->payout = payout;
    copy->duration = duration;
    copy->frequency = frequency;
    copy->security = security;
    copy->began = began;
    copy->end = end;
    // Also computes the copy's scales. The bribe, the rejection and reputationWhenBegun aren't
    // copied and start with the defaults of a new route.
    copy->setContractPrototype(_contractPrototype);
    return copy;
}

std::string TradeRouteVO::name() const {
    auto asset = AssetRecords::instance().getEntityData(_factionPrototype->uiAsset());
    return asset ? asset->visibleName : corporation();
}

void TradeRouteVO::setContractPrototype(PrototypeVOPtr contract) {
    _contractPrototype = std::move(contract);
    // Without a contract the scales keep their last values; reset() is what clears them.
    if (!_contractPrototype) return;
    auto scale = [&](const char* column) { return _contractPrototype->getUnsafeValue(column).number(); };
    _scale = {.credits = scale("creditScale"),
              .alloy = scale("alloyScale"),
              .energy = scale("energyScale"),
              .synthetic = scale("syntheticsScale")};
    _reputationScale = scale("reputationScale");
}
