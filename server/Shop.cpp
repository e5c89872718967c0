/*
 * Handles the purchases that clients request. A handler that sells something checks the request
 * first, takes the palladium next, and only then changes the captain's property, so a refusal
 * costs nothing. Most purchases are complete at once, but a buff also starts a work that carries
 * the buff's id, and endBuff() removes the buff when that work is over. For protection the base's
 * `bubbleEnds` is kept along with the buff, and the two are compared to see whether the buff still
 * matters.
 */
#include "server/Shop.h"

#include <algorithm>

#include "base/Clock.h"
#include "model/mission/BlueprintVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuffVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "requirements/Purchases.h"
#include "server/Alliances.h"
#include "server/Missions.h"
#include "server/Scans.h"
#include "util/PlayerText.h"

namespace {

constexpr const char* SHIP_SLOTS = "shipSlots";

bool isProtection(const IPrototype& buff) {
    return buff.getValue("buffType").text() == "Protection";
}

// Removes the buff that has the same effect, and returns how many milliseconds of it were left. For protection the
// base's `bubbleEnds` counts, not the buff's end, as an attack may have ended the protection early.
double removeEqualBuff(Account& captain, const Rules& rules, Works& works, const IPrototype& wanted) {
    auto& buffs = captain.property->buffs;
    auto same = std::ranges::find_if(buffs, [&](auto& buff) {
        auto record = rules.tables.getBuffPrototype(buff->prototype);
        return record && BuffVO::doTheSame(*record, wanted);
    });
    double ends = 0;
    if (same != buffs.end()) {
        // Copied, as erasing the entry may destroy the buff, while its id is still needed to
        // remove it from the calculators and to drop its work.
        const std::string id = (*same)->id;
        ends = (*same)->ends;
        buffs.erase(same);
        rules.bases.removeBuffByID(id);
        works.drop(captain, id);
    }
    // This also holds if no equal buff was found: the base may still be protected, and that time
    // counts.
    if (isProtection(wanted)) ends = captain.base().bubbleEnds;
    // An end that has passed, or the 0 of a missing buff, yields 0. A negative rest would shorten
    // the new buff.
    return std::max(0.0, ends - Clock::epoch());
}

// Replaces a buff of the same effect and appends its remaining time: with 3 hours left, a new buff
// of 8 hours ends 11 hours from now. `prototype` must name a buff in the tables, which buyBuff()
// checks beforehand. The caller has to start the work that ends the buff.
std::shared_ptr<BuffData> addBuff(Account& captain, const Rules& rules, Works& works, const std::string& prototype,
                                  std::optional<double> hours = {}) {
    auto record = rules.tables.getBuffPrototype(prototype);
    const double rest = removeEqualBuff(captain, rules, works, *record);
    auto buff = make<BuffData>();
    buff->id = captain.newID("buff");
    buff->prototype = prototype;
    buff->baseID = captain.base().id;
    buff->playerOwnerID = captain.key();
    buff->began = Clock::epoch();
    // Both sources become milliseconds: `hours` counts hours, the record counts seconds.
    const double lasts = hours ? *hours * Rules::HOUR : record->getValue("durationSeconds").number() * 1000;
    buff->ends = buff->began + rest + lasts;
    captain.property->buffs.push_back(buff);
    captain.changed(buff);
    // From here on `bubbleEnds` equals the buff's end exactly. endBuff() relies on that: any
    // difference means that the protection was changed in the meantime.
    if (isProtection(*record)) {
        captain.base().bubbleEnds = buff->ends;
        captain.stockChanged();
    }
    return buff;
}

}  // namespace

void giveBuff(Account& captain, const Rules& rules, Works& works, const std::string& prototype,
              std::optional<double> hours) {
    auto buff = addBuff(captain, rules, works, prototype, hours);
    // The work lasts as long as the buff, including the time taken over from the former one, but
    // is measured in seconds.
    works.run(captain, RequestEnum::STARBASE_BUY_STORE_ITEM, buff->id, (buff->ends - buff->began) / 1000);
}

Shop::Shop(Desk& desk, Rules& rules, Works& works, World& world, const Alliances& alliances)
    : _rules(rules), _works(works), _world(world), _alliances(alliances) {
    desk.take(this, &Shop::buyResource);
    desk.take(this, &Shop::buyBuff);
    desk.take(this, &Shop::buyOther);
    desk.take(this, &Shop::buyBlueprintParts);
    desk.take(this, &Shop::completeBlueprint);
    desk.take(this, &Shop::renamePlayer);
    desk.take(this, &Shop::mint);
    // giveBuff() starts its works under the same request type, so endBuff() serves both bought
    // buffs and those given for free.
    works.kind(this, RequestEnum::STARBASE_BUY_STORE_ITEM, &Shop::endBuff);
}

void Shop::endBuff(Account& captain, const TransactionVO& work) {
    const auto buff = byID(captain.property->buffs, work.id);
    // The buff may already be gone, and then nothing is left to end.
    if (!buff) return;
    // If the protection has ended early or was prolonged, the end of this buff means nothing: clients announce no end
    // of an action without a duration.
    if (isProtection(*_rules.tables.getBuffPrototype(buff->prototype)) && captain.base().bubbleEnds != buff->ends)
        workOn(captain, buff->id)->state->timeMS = 0;
    std::erase(captain.property->buffs, buff);
    _rules.bases.removeBuffByID(work.id);
}

void Shop::buyResource(Account& captain, StarbaseBuyResourceRequest& request) {
    const BaseVO& base = _rules.base(captain);
    Stock bought;
    bool fits = true;
    int price = 0;
    if (double* amount = bought.of(request.resource)) {
        const int capacity = toInt(*base.caps().of(request.resource));
        const int stored = toInt(*captain.base().stock.of(request.resource));
        // A negative percentage from the client counts as 0, and the amount sold follows from the
        // server's own figures for capacity and stock.
        const int sold = Purchases::getStoreAmount(std::max(0, request.percent), capacity, stored);
        *amount = sold;
        // The whole amount must fit: with 900 of 1000 stored, 100 can be sold but 101 can't.
        // Otherwise deposit() would let the excess wait in Account::owed, though it has been paid
        // for.
        fits = sold > 0 && stored + sold <= capacity;
        price = Purchases::getHardCurrencyCostFromResource(sold, request.resource, base);
    }
    if (!fits) return _works.refuse(captain, request, "", "no room there");
    if (!_rules.payOffer(captain, request, price)) return _works.refuse(captain, request, "", "too dear");
    _rules.deposit(captain, bought);
    _works.done(captain, request);
}

void Shop::buyBuff(Account& captain, StarbaseBuyStoreItemRequest& request) {
    const auto item = _rules.tables.getStoreItemPrototypeByName(request.buffPrototype);
    // The name must be in both tables: the store item sets the price, the buff's record the effect
    // and the duration.
    const bool isSold = item && _rules.tables.getBuffPrototype(request.buffPrototype);
    Stock paid;
    if (isSold) paid.palladium = Purchases::getStoreItemCost(*item, _rules.base(captain));
    // `paid` is only set for an item that is sold, and the payment is only tried for such an item.
    if (!isSold || !_rules.payPalladium(captain, paid.palladium))
        return _works.refuse(captain, request, "", "not possible now");
    auto buff = addBuff(captain, _rules, _works, request.buffPrototype);
    _works.accept(captain, request, buff->id, (buff->ends - buff->began) / 1000, paid);
}

void Shop::buyOther(Account& captain, StarbaseBuyOtherStoreItemRequest& request) {
    auto item = _rules.tables.getStoreItemPrototypeByName(request.storeItemPrototype);
    // The payment comes last in this chain, so nothing is taken for an unknown item or one that
    // isn't a ship slot.
    bool sold = item && item->getValue("resourceType").text() == SHIP_SLOTS &&
                _rules.payPalladium(captain, Purchases::getStoreItemCost(*item, _rules.base(captain)));
    if (!sold) return _works.refuse(captain, request, "", "not possible now");
    captain.player().purchasedShipSlots += item->getValue("resourceAmount").integer();
    // Clients only update their number of ship slots when fleets or ships are sent.
    for (auto& fleet : captain.property->fleets) captain.changed(fleet);
    _works.done(captain, request);
}

void Shop::buyBlueprintParts(Account& captain, StarbaseBuyoutBlueprintRequest& request) {
    auto blueprint = byID(captain.property->blueprints, request.blueprintPersistence);
    auto record = blueprint ? _rules.tables.getBlueprintPrototype(blueprint->blueprintPrototype) : nullptr;
    const int added = request.partsPurchased;
    // Counted from the banked parts: with 7 of 10 in the bank, up to 3 can be bought. An unknown
    // blueprint lacks 0, so that every amount is refused below before a price is worked out from
    // the empty `known`.
    const int missing = record ? record->getValue("parts").integer() - blueprint->partsCollectedBank : 0;
    BlueprintVO known;
    if (record) known.importData(*blueprint, record);
    bool sold = added > 0 && added <= missing &&
                _rules.payOffer(captain, request, Purchases::getBlueprintHardCurrencyCost(known, added));
    if (!sold) return _works.refuse(captain, request, request.blueprintPersistence, "not possible now");
    blueprint->partsCollectedBank += added;
    // Raises the collected parts to the banked ones, so parts that were banked before are
    // collected along with the bought ones.
    blueprint->partsCollected = blueprint->partsCollectedBank;
    captain.addScore("BlueprintParts", added);
    forgetFind(captain, blueprint->blueprintPrototype);
    captain.changed(blueprint);
    _works.done(captain, request, blueprint->id);
}

// Takes no payment: once the bank holds all parts, they become the collected ones. A repeated
// request sets the same number again.
void Shop::completeBlueprint(Account& captain, StarbaseCompleteBlueprintResearchRequest& request) {
    auto blueprint = byID(captain.property->blueprints, request.blueprintPersistence);
    auto record = blueprint ? _rules.tables.getBlueprintPrototype(blueprint->blueprintPrototype) : nullptr;
    if (!record || blueprint->partsCollectedBank < record->getValue("parts").integer())
        return _works.refuse(captain, request, request.blueprintPersistence, "parts are missing");
    blueprint->partsCollected = blueprint->partsCollectedBank;
    captain.changed(blueprint);
    _works.done(captain, request, blueprint->id);
}

void Shop::renamePlayer(Account& captain, StarbaseRenamePlayerRequest& request) {
    const std::string name = PlayerText::captainName(request.newName);
    const auto bearer = _world.findByName(name);
    if (name.empty()) return _works.refuse(captain, request, "", "not possible now");
    // A captain who is found as the bearer of the new name may still take it if it is spelled
    // differently from the present one. An unchanged name is refused before it costs anything.
    if (bearer && (bearer.get() != &captain || name == captain.player().name))
        return _works.refuse(captain, request, "", "name taken");
    if (!_rules.payPalladium(captain, _rules.constant("playerRenamePrice")))
        return _works.refuse(captain, request, "", "too dear");
    captain.player().name = name;
    _works.done(captain, request);
    _alliances.tellMembers(captain.player().alliance);
}

// There is no blockchain behind this server, so no tokens can be minted.
void Shop::mint(Account& captain, StarbaseMintNFTRequest& request) {
    _works.refuse(captain, request, "", "not to be had here");
}
