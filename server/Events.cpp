/*
 * Finds the event that runs at a given time and the moment of the next change, both from the
 * tables. celebrate moves a captain from one event's buffs to another's, with captain.event as the
 * memory of what is applied. reward turns the prizes collected in the captain's account into
 * blueprints.
 */
#include "server/Events.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "model/prototype/PrototypeModel.h"
#include "model/starbase/StarbaseModel.h"
#include "server/Missions.h"

namespace {

std::vector<std::shared_ptr<BuffData>> buffsOf(const IPrototype& event, const Account& captain) {
    std::vector<std::shared_ptr<BuffData>> buffs;
    for (const Value& buff : event.getValue("buffs").list()) {
        BuffData& data = *buffs.emplace_back(make<BuffData>());
        // Made from the base and the buff's name, so celebrate can build the same ids again to
        // remove the buffs, and needn't store them.
        data.id = captain.base().id + "." + buff.text();
        data.baseID = captain.base().id;
        data.playerOwnerID = captain.key();
        data.prototype = buff.text();
    }
    return buffs;
}

}  // namespace

const IPrototype* Events::at(double time) const {
    // The beginning belongs to an event, the end doesn't: one from 100 to 200 is found at 100, but
    // not at 200. If two overlap, the first in the table counts.
    for (const auto& event : _rules.tables.getEventPrototypes())
        if (event->getValue("eventBegins").number() <= time && time < event->getValue("eventEnds").number())
            return event.get();
    return nullptr;
}

double Events::change(double time) const {
    double next = std::numeric_limits<double>::infinity();
    for (const auto& event : _rules.tables.getEventPrototypes())
        for (const char* field : {"eventBegins", "eventEnds"})
            if (const double moment = event->getValue(field).number(); moment > time) next = std::min(next, moment);
    return next;
}

// Changes the buffs in the server's calculators only: clients apply those of events by themselves.
void Events::celebrate(Account& captain, const IPrototype* event) const {
    if (captain.event == event) return;
    if (captain.event)
        for (const auto& buff : buffsOf(*captain.event, captain)) _rules.bases.removeBuffByID(buff->id);
    if (event)
        for (const auto& buff : buffsOf(*event, captain)) _rules.bases.importBuffData(*buff);
    captain.event = event;
}

void Events::reward(Account& captain) const {
    // The exchange empties the list, so a prize is granted once.
    for (const std::string& blueprint : std::exchange(captain.prizes, {}))
        rewardBlueprint(captain, _rules, blueprint,
                        _rules.tables.getBlueprintPrototype(blueprint)->getValue("parts").integer());
}
