#pragma once
#include "server/Works.h"

enum class UnavailableRerollEnum : int;

// Offers after a won battle: for a little palladium the battle's wrecks are scanned for a blueprint part, or the part
// that was found in them is exchanged for another one. Chance decides what the captain gets.
class Scans {
public:
    static constexpr int LEVELS_A_RARITY = 12;  // enemy levels from one rarity of blueprints to the next

    Scans(Desk& desk, Rules& rules, Works& works);

    // The name of a blueprint that the captain lacks, other than `except`, drawn by chance. Its rarity follows from the
    // enemy's level. Empty if the captain lacks no other one of that rarity.
    std::string draw(const Account& captain, int level, const std::string& except = "") const;

    // Offers a scan of the wrecks, or an exchange if `blueprint` was found in them. To be called after a won battle,
    // before clients are told of its end.
    void offer(Account& captain, const std::string& battle, int level, const std::string& blueprint) const;
    // Tells the client why there is no offer.
    void refuse(Account& captain, const std::string& battle, UnavailableRerollEnum reason) const;
    void greet(Account& captain) const;  // sends the offers that are still open

private:
    void tell(Account& captain, const ScanOffer& offer) const;
    void scan(Account& captain, StarbaseRerollBlueprintChanceRequest& request);
    void exchange(Account& captain, StarbaseRerollBlueprintReceivedRequest& request);
    enum class Kind { SCAN, EXCHANGE };
    std::shared_ptr<ScanOffer> takeOffer(Account& captain, const std::string& battle, Kind kind) const;

    Rules& _rules;
    Works& _works;
};

// Withdraws the offers to exchange a part of that blueprint, after the captain has bought parts of it or begun its
// research.
void forgetFind(Account& captain, const std::string& blueprint);
