#pragma once
#include <limits>

#include "model/prototype/PrototypeVO.h"

struct TradeRouteData;

// A base's relation to one corporation, and the current contract if there is one. Terms that aren't set yet are
// not-a-number.
class TradeRouteVO : public Object {
public:
    static constexpr double UNSET = std::numeric_limits<double>::quiet_NaN();
    static std::string TEMP_ID();  // a different id at every call

    std::string id;
    std::string baseID;
    double reputation = 0;
    double pointValueRolled = 0;  // points of the offer in a negotiation
    double productivity = UNSET;
    double payout = UNSET;  // the corporation's share
    double duration = UNSET;
    double frequency = UNSET;  // minutes between deliveries
    double security = UNSET;
    double bribe = UNSET;
    double reputationWhenBegun = UNSET;
    bool rejected = false;  // whether the corporation has refused the last offer
    unsigned offerExpires = 0;
    unsigned began = 0;
    unsigned end = 0;  // low 32 bits of the time in milliseconds; 0 if there is no contract

    // A route without a contract.
    TradeRouteVO(std::string id, std::string baseID, PrototypeVOPtr factionPrototype);
    void importData(const TradeRouteData& data);
    void reset();

    // For negotiations: a copy of the terms with an id of its own.
    std::shared_ptr<TradeRouteVO> clone() const;

    const PrototypeVOPtr& factionPrototype() const { return _factionPrototype; }
    std::string corporation() const { return _factionPrototype->name(); }
    const std::string& contractGroup() const { return _factionPrototype->getUnsafeValue("contractGroup").text(); }
    std::string name() const;  // a text key

    const PrototypeVOPtr& contractPrototype() const { return _contractPrototype; }  // null without a contract
    void setContractPrototype(PrototypeVOPtr contract);
    const Resources& scale() const { return _scale; }  // factors for the base's trade income, by resource
    double reputationScale() const { return _reputationScale; }

private:
    PrototypeVOPtr _factionPrototype;
    PrototypeVOPtr _contractPrototype;
    Resources _scale;  // of the last contract
    double _reputationScale = 0;
};
