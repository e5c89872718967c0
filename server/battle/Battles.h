#pragma once
#include "base/Signal.h"
#include "server/Desk.h"
#include "server/Missions.h"
#include "server/World.h"
#include "server/battle/Archive.h"
#include "server/battle/Battle.h"
#include "service/server/outgoing/BattleRequests.h"
#include "service/server/outgoing/ProxyRequests.h"

class Timer;

// The state in which a battle leaves each fleet and base that didn't retreat.
struct BattleEnd {
    struct Fate {
        std::string body;
        double health = 0;          // 0 to 1; a fleet with 0 is destroyed
        std::vector<double> ships;  // health of each ship: see Battle::shipsOf()
    };
    std::string battle;
    std::string sector;
    std::vector<Fate> fates;
};

// All battles under way. Journeys begins one when a fleet attacks, and shows it on the map from onMark to onEnd. When
// onEnd is sent, the captains' ships, cargo, rewards and logs are up to date.
class Battles : public Object {
public:
    Battles(Desk& desk, Rules& rules, Works& works, World& world, Missions& missions, const Archive& archive);

    // Begins a battle. The place in both bodies' records must be their present one. False if they can't fight each
    // other: they are of the same faction, already in battle or under protection, or one of them has nothing that could
    // fight.
    bool begin(const SectorData& sector, const Contender& attacker, const Contender& defender);

    // Whether the players' levels and the training allow the attack. Levels don't matter for joining a battle between
    // fleets. False if the target is neither a fleet nor a base.
    bool mayAttack(const Contender& attacker, const Contender& target) const;

    // Adds a fleet on the side of its faction. False if that faction doesn't fight there, if the side is full, or if
    // the fleet would attack a base that is protected by now. A captain who joins an attack on another captain's base
    // loses the protection of his own base.
    bool join(const std::string& battle, const Contender& contender);

    // The base that this fleet defends in battle; if `body` is a besieged base, that base itself. Null for attackers,
    // and if there is no siege.
    const Contender* defendedBase(const std::string& body) const;

    std::string battleOf(const std::string& body) const;  // key of its battle; empty for none
    bool isBusy(const Account& captain) const;            // whether the captain fights or watches anywhere

    // A battle has begun, or its parties have changed: the sector's id, and the battle's record for the map.
    Signal<const std::string&, const std::shared_ptr<SectorBattleData>&> onMark;
    Signal<const BattleEnd&> onEnd;
    Signal<const std::string&, const std::string&> onRetreat;  // a fleet begins to retreat: the sector's and its own id

    Signal<Account&, const Account&> onSiege;  // a captain has begun or joined an attack on the base of another one

    // Sends the battles of the captain's base and fleets, and the list of all battles.
    void greet(Account& captain) const;

    // Continues the battles that were under way when the server ended.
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
    std::shared_ptr<Battle> createBattle(const SectorData& sector, const Contender& attacker,
                                         const Contender& defender);
    void besiege(Account& attacker, const Account& owner);
    void announceBattle(const std::shared_ptr<Battle>& battle);
    void releaseParty(const Battle& battle, const Battle::Party& party);
    void keep();
    void moveTimes(double milliseconds);
    void tellDamage(const Battle& battle) const;
    void finish(const std::shared_ptr<Battle>& battle);
    void train(const std::shared_ptr<Account>& captain);
    void onTick();
    void alert(Account& captain) const;
    template <class Found>
    std::shared_ptr<Battle> findBattle(Found found) const;
    std::shared_ptr<Battle> watchedBy(const Account& captain) const;

    Rules& _rules;
    Works& _works;
    World& _world;
    Missions& _missions;
    const Archive& _archive;
    std::vector<std::shared_ptr<Battle>> _battles;
    std::shared_ptr<Timer> _clock;
    int _lastNumber = 0;
};
