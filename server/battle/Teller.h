#pragma once
#include <functional>

#include "model/starbase/Walls.h"
#include "server/battle/Fight.h"
#include "service/server/incoming/BattleResponses.h"
#include "service/server/incoming/data/BattleData.h"

class EquippedVO;

// Writes the messages that tell clients what a fight does, tick by tick. `known` is what they know by now: an update
// has the differences to it, a baseline all of it. All clients share one table of texts. So before a new viewer's
// baseline the others need an update, if there are units that they don't know yet.
class Teller {
public:
    static constexpr double FLAT = 0.5;  // factor from a y on the ground to the clients' y

    explicit Teller(const Fight& fight);

    BattleData known;  // Battle fills in what never changes

    // To be called for each unit of the fight, in its order. Scenery isn't among the units.
    void add(const EquippedVO& entity, const PlayerVO& owner);
    void addWall(const Wall& wall, const PlayerVO& owner);
    void addScenery(const BuildingVO& platform, const PlayerVO& owner);
    void addPlayer(const std::shared_ptr<PlayerVO>& player, int level);

    void setState(BattleData::State state, int startTick, int endTick);

    std::shared_ptr<BattleDataResponse> baseline();
    std::shared_ptr<BattleDataResponse> update();  // the changes since the last update; call it after each tick

private:
    class Changes;
    template <class Set, class Record>
    void join(Set& set, int property, const std::shared_ptr<Record>& record);
    std::shared_ptr<BattleEntityData> entityOf(const Fight::Unit& unit, const PlayerVO& owner) const;
    std::shared_ptr<BattleDataResponse> makeMessage(int header);

    void begin(Changes& changes, const Fight::Shot& shot);
    void fly(Changes& changes, const Fight::Shot& shot);
    void end(Changes& changes, const Fight::News::Ended& ended);
    void changeAll(Changes& changes) const;
    void change(Changes& changes, const Fight::Unit& unit, BattleEntityData& entity) const;
    void changeGuns(Changes& changes, const Fight::Unit& unit, BattleEntityData& entity) const;
    void changeDebuffs(Changes& changes, const Fight::Unit& unit, BattleEntityData& entity) const;
    void leave(Changes& changes, int unit);
    const std::string& idOf(int unit) const;

    const Fight& _fight;
    StringInputCache _texts;
    std::vector<std::shared_ptr<BattleEntityData>> _entities;    // by index of the unit; null once the unit is gone
    std::vector<std::function<void(Changes&)>> _pendingChanges;  // what the next update has to tell first
    bool _hasBaseline = false;
};
