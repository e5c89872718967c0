#pragma once
#include "model/prototype/PrototypeVO.h"
#include "server/Works.h"

// What a mission asks its captain for in space.
struct Errand {
    std::string id;  // of its own for each step; empty: it is done at home
    std::string sector;
    std::string task;  // as the objective's record has them
    std::string target;
    int level = 0;
    bool atGate = false;  // where the story says that it is
};

// The story, mission by mission. What it asks for either stands, as a building, a fleet, contracts that run, or it is a
// deed. Both count from the captain's yes on: whoever has already what should stand is done with it.
class Missions : public Object {
public:
    Missions(Desk& desk, Rules& rules, Works& works, World& world);

    void begin(Account& captain, const std::string& mission) const;
    void check(Account& captain);  // whether what the current mission asks for is there by now
    void progress(Account& captain, int amount);
    Errand errand(const Account& captain) const;
    void found(Account& captain);                                                   // what a mission has asked for
    std::string missionOf(const Account& captain, const std::string& fleet) const;  // that waits for him; or empty
    bool unheard(const Account& captain, const std::string& goal) const;            // he has yet to be told what for
    using Bodies = std::vector<std::shared_ptr<const SectorEntityData>>;
    void defeated(Account& captain, const Bodies& enemies, bool training);  // whom the server plays

private:
    void accept(Account& captain, StarbaseMissionAcceptRequest& request);
    void step(Account& captain, StarbaseMissionStepRequest& request);
    void acceptRewards(Account& captain, StarbaseMissionAcceptRewardsRequest& request);
    void skipTraining(Account& captain, StarbaseSkipTrainingRequest& request);
    void reward(Account& captain, const std::shared_ptr<MissionData>& mission);
    void finished(Account& captain, const TransactionVO& work);
    bool learnt(const Account& captain, const std::string& lesson) const;
    std::string next(const std::string& mission) const;
    PrototypeVOPtr objective(const Account& captain) const;  // of the current mission, or none
    std::optional<int> standing(const Account& captain, const IPrototype& objective) const;  // none for deeds
    int researchAskedBefore(const MissionData& mission) const;
    int unknown(const Account& captain) const;
    bool counts(const Account& captain, const Bodies& enemies) const;

    Rules& _rules;
    World& _world;
    Works& _works;
};

bool inTraining(const Account& captain);
// Adds parts of a blueprint; the first one brings the blueprint itself.
void grantBlueprint(Account& captain, const std::string& prototype, int parts);
// As a reward: in parts that he lacks. What is too much for this one goes to others, first to those that are as rare.
void rewardBlueprint(Account& captain, const Rules& rules, const std::string& prototype, int parts);
void exchangePart(Account& captain, const std::string& given, const std::string& wanted);  // counts as no new one
// Those that his people can use, and of which he lacks parts.
std::vector<PrototypeVOPtr> lackedBlueprints(const Account& captain, const Rules& rules);
