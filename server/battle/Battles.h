#pragma once
#include "base/Signal.h"
#include "server/Account.h"
#include "service/server/incoming/data/SectorRecords.h"

// A fleet or base that fights, as its sector tells of it, and the player whose it is. Captains come with what they own.
// What the others bring follows from their people and the body's level.
struct Contender {
    std::shared_ptr<const SectorEntityData> body;
    std::shared_ptr<PlayerVO> player;
};

// What a battle has left of each fleet and base that fought in it.
struct BattleEnd {
    struct Fate {
        std::string body;
        double health = 0;  // 0 to 1; of a fleet with none nothing is left
        bool won = false;
        bool retreated = false;  // before the end
    };
    std::string battle;
    std::string sector;
    std::vector<Fate> fates;
};

// All battles that are being fought. A sector that lets two bodies meet calls `begin`, puts the record on its map, and
// hears of the end by `onEnd`: captains' ships, cargo, rewards and logs are up to date by then.
class Battles : public Object {
public:
    // Both stand where their records say. None when they can't fight each other: of the same people, already in battle,
    // or without anything that could fight.
    std::shared_ptr<SectorBattleData> begin(const SectorData& sector, const Contender& attacker,
                                            const Contender& defender);

    // One more fleet, on the side of its people. False when there is no room for it.
    bool join(const std::string& battle, const Contender& contender);

    std::string battleOf(const std::string& body) const;  // in which that fleet or base fights; empty for none

    Signal<const BattleEnd&> onEnd;
};
