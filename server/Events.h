#pragma once
#include "server/Rules.h"

// What is on in the galaxy for a while: its buffs hold for every base, and who reaches its scores has its prizes.
class Events {
public:
    explicit Events(const Rules& rules) : _rules(rules) {}

    const IPrototype* at(double time) const;  // none or one; milliseconds since 1970
    double change(double time) const;         // when the next one begins or ends after that

    void celebrate(Account& captain, const IPrototype* event) const;  // from now on this one, or none
    void reward(Account& captain) const;                              // with all prizes that he has won since

private:
    void grant(const Account& captain, const IPrototype& event, bool begins) const;

    const Rules& _rules;
};
