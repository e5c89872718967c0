/*
 * Holds the state of a battle and the blueprint offers by battle key. Server data becomes entity
 * records for the panels, while offers are stored on arrival, changed by scan and reroll results,
 * and announced through signals. No timer removes expired offers: they go when
 * getAvailableRerollByID() or getAllAvailableRerolls() comes across them. cleanup() leaves the
 * offers alone, as they are still wanted after the battle.
 */
#include "model/battle/BattleModel.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Numbers.h"
#include "enum/CategoryEnum.h"
#include "enum/server/BattleEntityTypeEnum.h"
#include "event/BattleEvent.h"
#include "model/Simulation.h"
#include "model/battle/BattleEntityVO.h"
#include "model/battle/BattleRerollVO.h"
#include "model/prototype/PrototypeModel.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/incoming/data/BattleRecords.h"

namespace {
const Logger logger("BattleModel");
}

int BattleModel::timeRemaining() const {
    if (finished) return 0;
    // Before the battle starts, the time counts from its first tick, so the full length is
    // returned. With 10 ticks a second, 50 remaining ticks would give 5000.
    double now = std::max(simulation->SIMULATED_TICK, battleStartTick);
    return toInt(std::max(0.0, battleEndTick - now) * 1000 / Simulation::TICKS_A_SECOND);
}

int BattleModel::getParticipantRating(const std::string& playerID) const {
    auto rating = participantRatings.find(playerID);
    return rating == participantRatings.end() ? 1 : rating->second;
}

void BattleModel::addParticipant(const std::string& playerID) {
    if (std::ranges::find(participants, playerID) == participants.end()) participants.push_back(playerID);
    // Sent for a player who is already listed, too, so listeners must cope with repeated ids.
    onParticipantsAdded.dispatch(playerID);
}

void BattleModel::addBattleEntity(const BattleEntityData& data) {
    const PrototypeModel& prototypes = PrototypeModel::instance();
    bool ship = data.type == BattleEntityTypeEnum::SHIP;
    auto entity = std::make_shared<BattleEntityVO>();
    entity->id = data.id;
    entity->ownerID = data.ownerId;
    entity->category = ship ? CategoryEnum::SHIP : CategoryEnum::BUILDING;
    entity->prototype = ship ? prototypes.getShipPrototype(data.shipPrototype)
                             : prototypes.getBuildingPrototype(data.buildingPrototype);
    // Negative health counts as 0, and a maximum of 0 as 1, which avoids a division by zero. 30 of
    // 120 gives 0.25.
    entity->healthPercent = double(std::max(0, data.currentHealth)) / std::max(1, data.maxHealth);
    // The entity is added even so. Whoever reads the prototype must check it for null.
    if (!entity->prototype) logger.warn("Nobody knows what {} is.", data.id);
    _battleEntities.add(entity);
}

std::vector<std::shared_ptr<BattleEntityVO>> BattleModel::getBattleEntitiesByPlayer(std::string_view ownerID,
                                                                                    std::string_view category) const {
    std::vector<std::shared_ptr<BattleEntityVO>> found;
    for (const auto& entity : _battleEntities)
        if (entity->ownerID == ownerID && entity->category == category) found.push_back(entity);
    return found;
}

void BattleModel::reconnect() {
    _events->dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, battleServerAddress));
}

void BattleModel::cleanup() {
    _battleEntities = {};
    focusLocation = {};
    participants.clear();
    participantRatings.clear();
}

void BattleModel::addAvailableReroll(const StarbaseAvailableRerollResponse& offer) {
    auto reroll = std::make_shared<BattleRerollVO>(offer.battleKey, offer.blueprintPrototype, offer.timeoutDelta);
    // A second offer for the same battle replaces the first. Those who still hold the old object
    // see no further results in it.
    _availableRerolls[offer.battleKey] = reroll;
    onRerollAdded.dispatch(reroll);
}

void BattleModel::addUnavailableReroll(const StarbaseUnavailableRerollResponse& refusal) {
    _unavailableReroll[refusal.battleKey] = refusal.reason;
}

bool BattleModel::updateRerollFromScan(const StarbaseRerollChanceResultResponse& result) {
    // The local pointer keeps the offer alive during the dispatch, even if a listener removes it
    // from the map. Results without a stored offer are ignored.
    Reroll reroll = rerollOf(result.battleKey);
    if (!reroll) return false;
    reroll->scanned(result.blueprintPrototype, result.reward);
    onRerollUpdated.dispatch(reroll);
    return reroll->isShown;
}

bool BattleModel::updateRerollFromReroll(const StarbaseRerollReceivedResultResponse& result) {
    Reroll reroll = rerollOf(result.battleKey);
    if (!reroll) return false;
    reroll->rerolled(result.blueprintPrototype);
    onRerollUpdated.dispatch(reroll);
    return reroll->isShown;
}

void BattleModel::keepReroll(const Reroll& removed) {
    // If a new offer for this battle has arrived in the meantime, try_emplace() keeps that one.
    _availableRerolls.try_emplace(removed->battleKey, removed);
}

// Doesn't look at the remaining time, so a result that arrives after the offer has expired still
// reaches it.
BattleModel::Reroll BattleModel::rerollOf(const std::string& battleKey) const {
    auto found = _availableRerolls.find(battleKey);
    return found == _availableRerolls.end() ? nullptr : found->second;
}

BattleModel::Reroll BattleModel::getAvailableRerollByID(const std::string& battleKey) {
    Reroll reroll = rerollOf(battleKey);
    // An offer that is paid for is still returned here, whereas getAllAvailableRerolls() drops it.
    if (reroll && reroll->timeRemaining() > 0) return reroll;
    removeRerollByID(battleKey);
    return nullptr;
}

std::vector<BattleModel::Reroll> BattleModel::getAllAvailableRerolls() {
    std::erase_if(_availableRerolls,
                  [](auto& entry) { return entry.second->hasPaid() || entry.second->timeRemaining() <= 0; });
    std::vector<Reroll> rerolls;
    for (const auto& [battleKey, reroll] : _availableRerolls) rerolls.push_back(reroll);
    return rerolls;
}

UnavailableRerollEnum BattleModel::getUnavailableRerollByID(const std::string& battleKey) {
    // extract() removes the entry and hands it over in one step. The handle is empty if there was
    // no reason for this battle.
    auto reason = _unavailableReroll.extract(battleKey);
    return reason.empty() ? UnavailableRerollEnum::UNKNOWN : reason.mapped();
}
