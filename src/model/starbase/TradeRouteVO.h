#pragma once
#include <limits>

#include "model/prototype/PrototypeVO.h"

struct TradeRouteData;

// The standing of a base with one corporation, and its contract while one runs. A term that nobody has set yet is not
// a number.
class TradeRouteVO : public Object {
public:
    static constexpr double UNSET = std::numeric_limits<double>::quiet_NaN();
    static std::string TEMP_ID();  // a new one at every call

    std::string id;
    std::string baseID;
    double reputation = 0;
    double pointValueRolled = 0;  // of a negotiation
    double productivity = UNSET;
    double payout = UNSET;  // the corporation's share
    double duration = UNSET;
    double frequency = UNSET;  // minutes between deliveries
    double security = UNSET;
    double bribe = UNSET;
    double reputationWhenBegun = UNSET;
    bool rejected = false;  // the last offer
    unsigned offerExpires = 0;
    unsigned began = 0;
    unsigned end = 0;  // 0 while no contract runs

    // An open route, known by its corporation alone.
    TradeRouteVO(std::string id, std::string baseID, PrototypeVOPtr factionPrototype);
    void importData(const TradeRouteData& data);
    void reset();

    // For a negotiation: the same terms under an id of its own.
    std::shared_ptr<TradeRouteVO> clone() const;

    const PrototypeVOPtr& factionPrototype() const { return _factionPrototype; }
    std::string corporation() const { return _factionPrototype->name(); }
    const std::string& contractGroup() const { return _factionPrototype->getUnsafeValue("contractGroup").text(); }
    std::string name() const;  // a text key

    const PrototypeVOPtr& contractPrototype() const { return _contractPrototype; }  // none without a contract
    void setContractPrototype(PrototypeVOPtr contract);
    const Resources& scale() const { return _scale; }  // what of the base's incomes it brings
    double reputationScale() const { return _reputationScale; }

private:
    PrototypeVOPtr _factionPrototype;
    PrototypeVOPtr _contractPrototype;
    Resources _scale;  // of the last contract
    double _reputationScale = 0;
};
