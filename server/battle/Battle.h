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

// A fleet or base that fights, as its sector tells of it, and the player whose it is. Captains come with what they own.
// What the others bring follows from their people and the body's level.
struct Contender {
    std::shared_ptr<const SectorEntityData> body;
    std::shared_ptr<PlayerVO> player;
    bool lent = false;               // a captain commands them, but the ships are not his
    std::vector<double> ships = {};  // the health of each, where they aren't a captain's; none: all have the body's
};

// One battle of the game: the fight, who fights in it, who looks on, and its recording.
class Battle : public Object {
public:
    struct Party : Contender {
        std::shared_ptr<Account> captain;  // none for those whom the server plays
        int side = Fight::ATTACKERS;
        int leaves = 0;        // the tick in which it will have retreated
        bool gone = false;     // it has: whatever happens here, it is elsewhere
        bool awaited = false;  // its captain was there when the server ended, and hasn't come back
        int read = 0;          // ticks that he has had to read of it since then
        std::size_t crew = 0;  // its ships, with those that had fallen before
        bool isBase() const;
    };
    struct Member {  // by unit
        int party = 0;
        std::shared_ptr<const EquippedVO> entity;  // none for a wall
    };

    Battle(std::string key, const SectorData& sector, const Rules& rules);
    Battle(const SavedBattle& before, const SectorData& sector, const Rules& rules);  // whose parties are to be added

    const std::string key;
    const std::string sector;
    double startTime;  // milliseconds since 1970
    Signal<const Battle&, const Party&> onRetreat;
    const std::shared_ptr<SectorBattleData> mark = make<SectorBattleData>();  // on the sector's map

    // False when it brings nothing that could fight, or there is no room for it.
    bool add(const Contender& contender, const std::shared_ptr<Account>& captain, int side);
    bool add(const Party& party);
    void begin(const std::string& mission);  // to which it belongs; empty for none
    void goOn();                             // from where it was when the server ended
    void beginTraining();                    // goes on only while its captain is there, and can't be lost
    void beginSimulation();                  // nothing is lost or won in it, and nobody else hears of it
    void endTraining() { _training = _paused = false; }
    bool training() const { return _training; }
    bool simulated() const { return _teller.known.isInstancedMission; }

    const std::vector<Party>& parties() const { return _parties; }
    const std::vector<Member>& members() const { return _members; }
    const Fight& fight() const { return _fight; }
    Recording& recording() { return _recording; }
    double healthOf(int party) const;               // 0 to 1, as clients show it
    double healthOf(const Account& captain) const;  // of all that he has there
    std::vector<double> shipsOf(int party) const;   // the health of each, 0 for the fallen; none of a captain's own
    bool won(const Party& party) const { return party.side == _fight.winner() && !party.leaves; }
    bool finished() const;

    void tick();
    void keepHealth() const;  // in the captains' own records
    std::shared_ptr<SavedBattle> save() const;

    void watch(const std::shared_ptr<Account>& captain);
    void leave(const Account& captain);
    bool watches(const Account& captain) const;
    void isBack(const Account& captain);                        // he knows of it: nobody waits for him any longer
    void tell(const std::function<void(Account&)>& say) const;  // whoever watches

    // Orders of a captain, for what is his own. All others change nothing.
    void move(const Account& captain, const std::string& unit, Point place);  // as clients see it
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
        bool told = false;  // how things stand
    };
    Battle(std::string key, double startTime, const SectorData& sector, const Rules& rules);
    void addFleet(const std::vector<std::shared_ptr<ShipVO>>& ships);
    double rowOf(int side) const;
    void addBase(const Account& captain);
    void addWalls(const std::vector<std::shared_ptr<const BuildingVO>>& buildings);
    std::vector<Wall> standing(const std::vector<std::shared_ptr<const BuildingVO>>& buildings) const;
    bool fights(const ShipData& ship, const std::string& fleet) const;
    void restore(Fight::Unit& unit) const;
    void addUnit(Fight::Unit unit, const std::shared_ptr<const EquippedVO>& entity, double health);
    void markParty(const Party& party) const;
    std::vector<int> unitsOf(int party) const;
    int ownUnit(const Account& captain, const std::string& id) const;  // -1 for none
    Point berth(const Fight::Unit& ship, Point place) const;
    void takeHelm(const Account& captain, bool takes);
    bool takesPart(const Account& captain) const;  // has or had a fleet or base here
    bool hasOneCaptain() const;
    int lastTick() const;
    void tellUpdate();  // to those who have had the baseline, and to the recording
    void letRead();
    void checkRetreats();
    void leadOthers();

    const Rules& _rules;
    Fight _fight;
    Teller _teller;
    Recording _recording;
    std::vector<Party> _parties;
    std::vector<Member> _members;
    std::map<std::string, int> _units;
    std::map<std::string, std::shared_ptr<SavedBattle::Unit>> _before;  // as they stood; until it goes on
    std::vector<Viewer> _viewers;
    bool _training = false;
    bool _paused = false;
    int _patience = 0;  // ticks until it goes on without those who are awaited
    int _rest = 0;      // ticks since it was decided
};
