#pragma once
#include "server/Works.h"

enum class UnavailableRerollEnum : int;

// Offers after a won battle: for a little palladium the battle's wrecks are scanned for a blueprint part, or the part
// that was found in them is exchanged for another one. Chance decides what the captain gets.
class Scans {
public:
    Scans(Desk& desk, Rules& rules, Works& works, const World& world);
    void greet(Account& captain) const;  // sends the offers that are still open

private:
    void scan(Account& captain, StarbaseRerollBlueprintChanceRequest& request);
    void exchange(Account& captain, StarbaseRerollBlueprintReceivedRequest& request);
    enum class Kind { SCAN, EXCHANGE };
    std::shared_ptr<ScanOffer> takeOffer(Account& captain, const std::string& battle, Kind kind) const;
    void enterFind(const Account& captain, const std::string& battle, const std::string& blueprint) const;

    Rules& _rules;
    Works& _works;
    const World& _world;
};

constexpr int LEVELS_A_RARITY = 12;  // enemy levels from one rarity of blueprints to the next

// The name of a blueprint that the captain lacks, other than `except`, drawn by chance: mostly one that the captain has
// begun. Its rarity follows from the enemy's level, or is the next lower one if the captain has begun that blueprint or
// can't research rarer ones soon. Empty if the captain lacks no other one of these.
std::string drawBlueprint(const Account& captain, const Rules& rules, int level, const std::string& except = "");

// Offers a scan of the wrecks, or an exchange if `blueprint` was found in them. To be called after a won battle, before
// clients are told of its end.
void offerScan(Account& captain, const Rules& rules, const std::string& battle, int level,
               const std::string& blueprint);
// Tells the client why there is no offer.
void refuseScan(Account& captain, const std::string& battle, UnavailableRerollEnum reason);

// Withdraws the offers to exchange a part of that blueprint, after the captain has bought parts of it or begun its
// research.
void forgetFind(Account& captain, const std::string& blueprint);
