#pragma once
#include "server/Rules.h"

// The events in the game's tables, each with a beginning and an end. While one lasts, its buffs apply to all bases, and
// captains whose scores are high enough win its prizes.
class Events {
public:
    explicit Events(const Rules& rules) : _rules(rules) {}

    const IPrototype* at(double time) const;  // the event at that time (milliseconds since 1970), or null
    double change(double time) const;         // when the next event begins or ends after `time`; infinity for never

    // Makes this the captain's current event, with its buffs; null for none.
    void celebrate(Account& captain, const IPrototype* event) const;
    void reward(Account& captain) const;  // grants the event prizes won since the last call

private:
    const Rules& _rules;
};
