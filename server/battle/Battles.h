#pragma once
#include "base/Signal.h"
#include "server/Desk.h"
#include "server/Missions.h"
#include "server/Scans.h"
#include "server/World.h"
#include "server/battle/Archive.h"
#include "server/battle/Battle.h"
#include "service/server/outgoing/BattleRequests.h"
#include "service/server/outgoing/ProxyRequests.h"

class Rewards;
class Timer;

// What a battle has left of each fleet and base that fought in it to the end.
struct BattleEnd {
    struct Fate {
        std::string body;
        double health = 0;          // 0 to 1; of a fleet with none nothing is left
        std::vector<double> ships;  // as `Battle::shipsOf` tells them
    };
    std::string battle;
    std::string sector;
    std::vector<Fate> fates;
};

// All battles that are being fought. A sector that lets two bodies meet calls `begin`; it shows every battle of its own
// on the map from `onMark` to `onEnd`. By then captains' ships, cargo, rewards and logs are up to date.
class Battles : public Object {
public:
    Battles(Desk& desk, Rules& rules, Works& works, World& world, Missions& missions, Scans& scans,
            const Archive& archive, Rewards& rewards);

    // Both stand where their records say. False when they can't fight each other: they are of the same people, already
    // in battle or under protection, or one of them has nothing that could fight.
    bool begin(const SectorData& sector, const Contender& attacker, const Contender& defender);

    // Whether the players' levels and training allow that attack. Anybody may join a battle between fleets.
    bool mayAttack(const Contender& attacker, const Contender& target) const;

    // One more fleet, on the side of its people. False when there is no room for it. A captain who joins the besiegers
    // of another captain's base gives up the protection of his own.
    bool join(const std::string& battle, const Contender& contender);

    // The base for which that fleet fights, or the besieged base itself. Null for besiegers, and without a siege.
    const Contender* defendedBase(const std::string& body) const;

    std::string battleOf(const std::string& body) const;  // in which that fleet or base fights; empty for none
    bool occupy(const Account& captain) const;            // he fights somewhere, or looks on

    // The sector, and what its map shows: when it begins, and whenever somebody joins or leaves.
    Signal<const std::string&, const std::shared_ptr<SectorBattleData>&> onMark;
    Signal<const BattleEnd&> onEnd;

    void greet(Account& captain) const;  // where he is being fought, and who fights elsewhere

    // Those that were being fought when the server ended go on.
    const std::vector<std::shared_ptr<Battle>>& resume();

private:
    void connect(Account& captain, ProxyConnectToBattleRequest& request);
    void move(Account& captain, BattleMoveOrderRequest& request);
    void attack(Account& captain, BattleAttackOrderRequest& request);
    void toggle(Account& captain, BattleToggleModuleOrderRequest& request);
    void pause(Account& captain, BattlePauseRequest& request);
    void retreat(Account& captain, BattleRetreatRequest& request);
    void simulate(Account& captain, StarbaseInstancedMissionStartRequest& request);

    std::string freshKey();
    std::shared_ptr<Battle> simulationOf(const Account& captain) const;
    std::shared_ptr<Battle> meet(const SectorData& sector, const Contender& attacker, const Contender& defender);
    void open(const std::shared_ptr<Battle>& battle);
    void letGo(const Battle& battle, const Battle::Party& party);
    void keep();
    void moveTimes(double milliseconds);
    void tellDamage(const Battle& battle) const;
    void finish(const std::shared_ptr<Battle>& battle);
    void train(const std::shared_ptr<Account>& captain);
    void onTick();
    void alert(Account& captain) const;
    template <class Found>
    std::shared_ptr<Battle> first(Found found) const;
    std::shared_ptr<Battle> watchedBy(const Account& captain) const;

    Rules& _rules;
    Works& _works;
    World& _world;
    Missions& _missions;
    Scans& _scans;
    const Archive& _archive;
    Rewards& _rewards;
    std::vector<std::shared_ptr<Battle>> _battles;
    std::shared_ptr<Timer> _clock;
    int _begun = 0;
};
