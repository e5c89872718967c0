#include "server/Events.h"

#include <algorithm>

#include "base/Clock.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/StarbaseModel.h"
#include "server/Missions.h"

// There is never more than one at a time.
void Events::keepUp(Account& captain) {
    const IPrototype* current = nullptr;
    for (const auto& event : _rules.tables.getEventPrototypes()) {
        const double now = Clock::epoch();
        if (event->getValue("eventBegins").number() <= now && now < event->getValue("eventEnds").number())
            current = event.get();
    }
    const IPrototype*& granted = _granted[captain.base().id];
    if (granted != current) {
        if (granted) grant(captain, *granted, false);
        if (current) grant(captain, *current, true);
        granted = current;
    }
    if (current) reward(captain, *current);
}

// Clients reckon with these buffs by themselves; so do the server's calculators.
void Events::grant(const Account& captain, const IPrototype& event, bool begins) const {
    for (const Value& buff : event.getValue("buffs").list()) {
        BuffData data;
        data.id = captain.base().id + "." + buff.text();
        data.baseID = captain.base().id;
        data.playerOwnerID = captain.key();
        data.prototype = buff.text();
        data.began = event.getValue("eventBegins").number();
        data.ends = event.getValue("eventEnds").number();
        data.timeRemaining = data.ends - Clock::epoch();
        if (begins)
            _rules.bases.importBuffData(data);
        else
            _rules.bases.removeBuffByID(data.id);
    }
}

void Events::reward(Account& captain, const IPrototype& event) const {
    const std::string& score = event.getValue("scoreKey").text();
    captain.addScore(score, 0);  // from now on it counts
    for (const Value& prize : event.getValue("rewards").list()) {
        if (captain.score(score) < prize["scoreRequirement"].number()) continue;
        grantWholeBlueprint(captain, _rules, prize["blueprint"].text());
    }
}
