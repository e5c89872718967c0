#pragma once
#include "server/Works.h"

// The chance game after a battle: for a little palladium its wrecks are scanned for a blueprint, or the part that was
// found in them is exchanged for another one.
class Scans {
public:
    static constexpr int LEVELS_A_RARITY = 12;  // of the enemy

    Scans(Desk& desk, Rules& rules, Works& works);

    // A part that an enemy of such a level may have carried: the stronger he was, the rarer. None when the captain has
    // all of them.
    std::string draw(const Account& captain, int level, const std::string& except = "") const;

    // After a won battle, before its end is told: with the blueprint that was found, or without one.
    void offer(Account& captain, const std::string& battle, int level, const std::string& blueprint) const;
    void refuse(Account& captain, const std::string& battle, int reason) const;  // UnavailableRerollEnum
    void greet(Account& captain) const;                                          // what is still open

private:
    void tell(Account& captain, const ScanOffer& offer) const;
    void scan(Account& captain, StarbaseRerollBlueprintChanceRequest& request);
    void exchange(Account& captain, StarbaseRerollBlueprintReceivedRequest& request);
    std::shared_ptr<ScanOffer> take(Account& captain, const std::string& battle, bool found, const char* price) const;

    Rules& _rules;
    Works& _works;
};

// He has used that blueprint: what was found of it in the last battles can't be exchanged any more.
void forgetFind(Account& captain, const std::string& blueprint);
