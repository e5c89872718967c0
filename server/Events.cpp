#include "server/Events.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "model/prototype/PrototypeModel.h"
#include "model/starbase/StarbaseModel.h"
#include "server/Missions.h"

const IPrototype* Events::at(double time) const {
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

void Events::celebrate(Account& captain, const IPrototype* event) const {
    if (captain.event == event) return;
    if (captain.event) grant(captain, *captain.event, false);
    if (event) grant(captain, *event, true);
    captain.event = event;
}

// Adds or removes an event's buffs in the server's calculators only: clients apply them by themselves.
void Events::grant(const Account& captain, const IPrototype& event, bool begins) const {
    for (const Value& buff : event.getValue("buffs").list()) {
        BuffData data;
        data.id = captain.base().id + "." + buff.text();
        data.baseID = captain.base().id;
        data.playerOwnerID = captain.key();
        data.prototype = buff.text();
        if (begins)
            _rules.bases.importBuffData(data);
        else
            _rules.bases.removeBuffByID(data.id);
    }
}

void Events::reward(Account& captain) const {
    for (const std::string& blueprint : std::exchange(captain.prizes, {}))
        rewardBlueprint(captain, _rules, blueprint,
                        _rules.tables.getBlueprintPrototype(blueprint)->getValue("parts").integer());
}
