#pragma once
#include "server/Rules.h"

// What is on in the galaxy for a while: its buffs hold for every base, and who reaches its scores has its prizes.
class Events {
public:
    explicit Events(const Rules& rules) : _rules(rules) {}

    void keepUp(Account& captain);  // now and then

private:
    void grant(const Account& captain, const IPrototype& event, bool begins) const;
    void reward(Account& captain, const IPrototype& event) const;

    const Rules& _rules;
    std::map<std::string, const IPrototype*> _granted;  // by base: the event whose buffs it has
};
