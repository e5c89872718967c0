#pragma once
#include <functional>

#include "base/Signal.h"
#include "server/Rules.h"
#include "server/battle/Fight.h"
#include "server/battle/Recording.h"
#include "server/battle/SavedBattle.h"
#include "server/battle/Teller.h"

class BuildingVO;
class ShipVO;

// A fleet or base that takes part in a battle, and its owner. Captains fight with their own ships and buildings. The
// ships of other fleets follow from the owner's faction and the body's level.
struct Contender {
    std::shared_ptr<const SectorEntityData> body;
    std::shared_ptr<PlayerVO> player;
    bool lent = false;  // the owner is a captain, but the ships are made for this battle
    // Health of each ship, 0 to 1, unless they are a captain's own; empty: all have that of `body`.
    std::vector<double> ships = {};
};

// One battle: the fight, the parties in it, the captains who watch, and the recording.
class Battle : public Object {
public:
    struct Party : Contender {
        std::shared_ptr<Account> captain;  // null if the owner is no captain
        Fight::Side side = Fight::ATTACKERS;
        int leaves = 0;        // tick in which its retreat is complete; 0 without a retreat
        bool gone = false;     // the party has retreated: the rest of the battle doesn't concern it
        bool awaited = false;  // after a restart: its captain was online before, and doesn't know of the battle yet
        int read = 0;          // ticks since the restart in which its captain was online, and could read of the battle
        // Number of its ships at the beginning. Fleets played by the server also count ships lost in earlier battles.
        std::size_t crew = 0;
        bool isBase() const;
    };
    struct Member {  // same index as its unit in the fight
        int party = 0;
        std::shared_ptr<const EquippedVO> entity;  // null for a wall
    };

    Battle(std::string key, const SectorData& sector, const Rules& rules);
    // Resumes a saved battle; its parties are added next.
    Battle(const SavedBattle& before, const SectorData& sector, const Rules& rules);

    const std::string key;
    const std::string sector;
    double startTime;  // milliseconds since 1970
    Signal<const Battle&, const Party&> onRetreat;
    const std::shared_ptr<SectorBattleData> mark = make<SectorBattleData>();  // the battle on the sector map

    // Adds a party. False if it has no ship that could fight or was added before, if its side is full, or if the battle
    // is decided.
    bool add(const Contender& contender, const std::shared_ptr<Account>& captain, Fight::Side side);
    bool add(const Party& party);
    void begin(const std::string& mission);  // id of the mission that it belongs to; empty for none
    void goOn();                             // lets a saved battle run, once its parties are added
    void beginTraining();                    // runs only while its captain watches, and can't be lost
    void beginSimulation();                  // nothing is lost or won in it, and no other captain is told of it
    void endTraining() { _training = _paused = false; }
    bool training() const { return _training; }
    bool simulated() const { return _teller.known.isInstancedMission; }

    const std::vector<Party>& parties() const { return _parties; }
    const std::vector<Member>& members() const { return _members; }
    const Fight& fight() const { return _fight; }
    Recording& recording() { return _recording; }
    double healthOf(int party) const;               // 0 to 1, as clients show it
    double healthOf(const Account& captain) const;  // 0 to 1, of all the captain's units that haven't retreated
    // health of each, 0 to 1, 0 for the fallen; empty for a captain's own
    std::vector<double> shipsOf(int party) const;
    bool won(const Party& party) const { return party.side == _fight.winner() && !party.leaves; }
    bool finished() const;

    void tick();
    void keepHealth() const;  // copies the units' health to the captains' ships and buildings
    std::shared_ptr<SavedBattle> save() const;

    void watch(const std::shared_ptr<Account>& captain);
    void leave(const Account& captain);
    bool watches(const Account& captain) const;
    void isBack(const Account& captain);  // the captain knows of the battle: it no longer waits for him
    void tell(const std::function<void(Account&)>& say) const;  // calls `say` for all captains who watch

    // Orders of a captain. They have no effect on units of others.
    void move(const Account& captain, const std::string& unit, Point place);  // `place` in the clients' coordinates
    void attack(const Account& captain, const std::string& unit, const std::string& target, bool closeIn);
    void toggle(const Account& captain, const std::string& unit, int module);
    void pause(const Account& captain, bool pause);
    void retreat(const Account& captain);

private:
    template <class Weight>
    double health(Weight weight) const;
    struct Viewer {
        std::shared_ptr<Account> captain;
        std::shared_ptr<ProxyLink> link;
        bool told = false;  // the baseline was sent
    };
    Battle(std::string key, double startTime, const SectorData& sector, const Rules& rules);
    void addFleet(const std::vector<std::shared_ptr<ShipVO>>& ships);
    double rowOf(Fight::Side side) const;
    void addBase(const Account& captain);
    void addWalls(const std::vector<std::shared_ptr<const BuildingVO>>& buildings);
    std::vector<Wall> wallsToBuild(const std::vector<std::shared_ptr<const BuildingVO>>& buildings) const;
    bool belongsTo(const ShipData& ship, const std::string& fleet) const;
    void restore(Fight::Unit& unit) const;
    void addUnit(Fight::Unit unit, const std::shared_ptr<const EquippedVO>& entity, double health);
    void markParty(const Party& party) const;
    int levelOf(const Party& party) const;
    std::vector<int> unitsOf(int party) const;
    // -1 if the captain can't command that unit: it is another's, destroyed or retreating
    int ownUnit(const Account& captain, const std::string& id) const;
    Point freePlace(const Fight::Unit& ship, Point place) const;
    void updateCommand(const Account& captain);
    bool takesPart(const Account& captain) const;  // has or had a fleet or base here
    bool hasOneCaptain() const;
    bool mayPause(const Account& captain) const { return takesPart(captain) && hasOneCaptain(); }
    int lastTick() const;
    void announceEnd();
    void tellUpdate();  // to viewers who have the baseline, and to the recording
    void countReadingTime();
    void checkRetreats();
    void commandOthers();

    const Rules& _rules;
    Fight _fight;
    Teller _teller;
    Recording _recording;
    std::vector<Party> _parties;
    std::vector<Member> _members;
    std::map<std::string, int> _units;
    // By id: units of a saved battle, until it is resumed.
    std::map<std::string, std::shared_ptr<SavedBattle::Unit>> _savedUnits;
    std::vector<Viewer> _viewers;
    bool _training = false;
    bool _paused = false;
    int _waitingTicks = 0;   // ticks for which the battle still waits for absent captains
    int _ticksSinceEnd = 0;  // ticks since the fight was decided
};
