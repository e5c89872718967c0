#pragma once
#include "model/prototype/PrototypeVO.h"
#include "server/Works.h"

// The task in space that a captain's current mission asks for: a fleet to beat or a place to visit.
struct Errand {
    std::string id;  // a new one for each step of a mission; empty: nothing to do in space now
    std::string sector;
    std::string task;  // "Kill", "Collect", "Escort" or "Scan"; `task` and `target` come from the objective's record
    std::string target;
    int level = 0;
    bool atGate = false;  // the target lies beside a transgate
};

// The story, mission by mission. A mission asks either for a state (buildings, ships, running contracts, research),
// which check() measures, or for deeds, which are counted as they happen. Both count once the captain has accepted the
// mission: a state that is reached by then fulfils it at once.
class Missions : public Object {
public:
    Missions(Desk& desk, Rules& rules, Works& works, World& world);

    Signal<const Account&> onAccept;  // a captain has accepted a mission

    void begin(Account& captain, const std::string& mission) const;
    // Goes on with the story after a restart, if the captain's last mission is finished: the tables may have a new end
    // of the story, or lack the mission `current` of the saved state, which was removed then.
    void resume(Account& captain, const std::string& current) const;
    void check(Account& captain);  // updates the progress of training lessons, and of missions that ask for a state
    void progress(Account& captain, int amount);
    Errand errand(const Account& captain) const;
    void found(Account& captain);  // counts one more deed for the current mission
    // Id of the current mission if that fleet must be beaten for it, else empty.
    std::string missionOf(const Account& captain, const std::string& fleet) const;
    // Whether `goal` is the target of a mission that isn't accepted yet.
    bool unheard(const Account& captain, const std::string& goal) const;
    using Bodies = std::vector<std::shared_ptr<const SectorEntityData>>;
    void defeated(Account& captain, const Bodies& enemies);  // counts a victory over the server's fleets
    void endFirstBattle(Account& captain);                   // of the training: counts it, whatever its outcome

private:
    void accept(Account& captain, StarbaseMissionAcceptRequest& request);
    void step(Account& captain, StarbaseMissionStepRequest& request);
    void acceptRewards(Account& captain, StarbaseMissionAcceptRewardsRequest& request);
    void skipTraining(Account& captain, StarbaseSkipTrainingRequest& request);
    void endTraining(Account& captain) const;
    void reward(Account& captain, const std::shared_ptr<MissionData>& mission);
    void pay(Account& captain, const std::string& mission) const;  // the reward of this mission's record
    void finished(Account& captain, const TransactionVO& work);
    bool isLessonDone(const Account& captain, const std::string& lesson) const;
    std::string next(const std::string& mission) const;
    std::string nextByPlace(const std::string& faction, const std::string& mission) const;
    PrototypeVOPtr objective(const Account& captain) const;  // of the current mission, or null
    // How far the objective is reached; nullopt if the objective asks for deeds, which are counted as they happen.
    std::optional<int> amountReached(const Account& captain, const IPrototype& objective) const;
    int researchAskedBefore(const MissionData& mission) const;
    int researchLeft(const Account& captain) const;
    bool counts(const Account& captain, const Bodies& enemies) const;

    Rules& _rules;
    World& _world;
    Works& _works;
};

bool inTraining(const Account& captain);
// Adds parts of a blueprint, which also count for the score of collected parts.
void grantBlueprint(Account& captain, const std::string& prototype, int parts);
// Grants parts as a reward. Parts that the captain no longer needs go to other incomplete blueprints, first to equally
// rare ones. For parts that are left when all are complete, the captain gets the palladium price of uncommon parts.
void rewardBlueprint(Account& captain, const Rules& rules, const std::string& prototype, int parts);
// Takes away a part of the blueprint `given`, and adds a part of `wanted`. The score of collected parts stays the same.
void exchangePart(Account& captain, const std::string& given, const std::string& wanted);
// The incomplete blueprints that the captain's faction can use: first those that the captain has begun, in the order of
// their missing parts.
std::vector<PrototypeVOPtr> lackedBlueprints(const Account& captain, const Rules& rules);
