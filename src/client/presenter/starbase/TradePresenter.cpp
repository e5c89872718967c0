/*
 * Looks up contracts, agents and agent dialog in the prototype tables, and sends contract requests
 * to the server. The lookups share one filter on a text field; the balanced contract and the agent
 * are then picked from its result. Both request methods fill the same kind of request and hand it
 * to the transaction controller together with the callback: requestContract() with the default
 * terms, negotiate() with those of a given trade route.
 */
#include "presenter/starbase/TradePresenter.h"

#include <algorithm>

#include "model/prototype/PrototypeModel.h"
#include "model/starbase/TradeRouteVO.h"
#include "service/server/outgoing/StarbaseRequests.h"

namespace {

// Keeps the order of the records, which matters to the callers that pick the last match.
PrototypeList allWith(const PrototypeList& records, const char* field, const std::string& text) {
    PrototypeList found;
    if (text.empty()) return found;  // an empty text would match all records that lack the field
    std::ranges::copy_if(records, std::back_inserter(found),
                         [&](auto& record) { return record->getUnsafeValue(field).text() == text; });
    return found;
}

// The goods that each corporation prefers, as they appear in the names of its contracts.
const std::map<std::string, const char*> PREFERRED = {{"Starwind", "SyntheticsPreferred"},
                                                      {"Solaris", "EnergyPreferred"},
                                                      {"BlueComet", "CreditsPreferred"},
                                                      {"WhiteDwarf", "AlloyPreferred"},
                                                      {"AcmeUniversal", "Balanced"}};

}  // namespace

PrototypeList TradePresenter::getContractsFromFaction(const std::string& corporation) const {
    return allWith(PrototypeModel::instance().getContractPrototypes(), "contractGroup", corporation);
}

// Returns null if the corporation has no entry in PREFERRED or none of its contracts has the
// preferred word in its name.
PrototypeVOPtr TradePresenter::getBalancedContractFromFaction(const std::string& corporation) const {
    auto preferred = PREFERRED.find(corporation);
    if (preferred == PREFERRED.end()) return nullptr;
    PrototypeVOPtr last;
    // The loop doesn't stop at a match, so the last one in table order wins: of two
    // "AcmeUniversal" contracts with "Balanced" in their names, the second is returned.
    for (const auto& contract : getContractsFromFaction(corporation))
        if (contract->name().find(preferred->second) != std::string::npos) last = contract;
    return last;
}

void TradePresenter::requestContract(const std::string& contract, const std::string& corporation,
                                     std::function<void(bool signs)> answered) {
    const TradeRouteUtil::Terms terms = TradeRouteUtil::defaultTerms();
    StarbaseNegotiateContractRequest request;
    request.contractPrototype = contract;
    request.factionPrototype = corporation;
    request.productivity = terms.productivity;
    request.payout = terms.payout;
    request.duration = terms.duration;
    request.frequency = terms.frequency;
    request.security = terms.security;
    _transactionController->requestContract(request, std::move(answered));
}

void TradePresenter::negotiate(const TradeRouteVO& contract, bool bought, std::function<void(bool signs)> answered) {
    StarbaseNegotiateContractRequest request;
    // The route must have a contract prototype, since its name is read without a check.
    request.contractPrototype = contract.contractPrototype()->name();
    request.factionPrototype = contract.corporation();
    request.productivity = contract.productivity;
    request.payout = contract.payout;
    request.duration = contract.duration;
    request.frequency = contract.frequency;
    request.security = contract.security;
    // Only this method sets the flag; requestContract() leaves it at the request's default.
    request.fullBribe = bought;
    _transactionController->requestContract(request, std::move(answered));
}

// The agent whose range contains the reputation; above all ranges, the last one.
PrototypeVOPtr TradePresenter::getAgent(const std::string& corporation, double reputation) const {
    auto agents = allWith(PrototypeModel::instance().getAgentPrototypes(), "faction", corporation);
    // Both limits belong to the range, so where two ranges touch, the earlier agent wins: with 0
    // to 10 and 10 to 20, a reputation of 10 gives the first.
    for (const auto& agent : agents)
        if (agent->getUnsafeValue("minRep").number() <= reputation &&
            reputation <= agent->getUnsafeValue("maxRep").number())
            return agent;
    // Null means that the corporation has no agents at all.
    return agents.empty() ? nullptr : agents.back();
}

// An empty group gives an empty list, not the dialogs without a group.
PrototypeList TradePresenter::getAgentDialogByGroup(const std::string& dialogGroup) const {
    return allWith(PrototypeModel::instance().getDialogPrototypes(), "dialogGroup", dialogGroup);
}
