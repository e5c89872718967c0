#pragma once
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

// The story, mission by mission. What is done at home counts by itself; what is fought for, the battle counts.
class Missions : public Object {
public:
    Missions(Desk& desk, Rules& rules, Works& works, World& world);

    void begin(Account& captain, const std::string& mission) const;
    void check(Account& captain);  // whether what the current mission asks for is there by now
    void progress(Account& captain, int amount);
    Errand errand(const Account& captain) const;
    void found(Account& captain);                                  // what a mission has asked for
    std::string against(const Account& captain, int level) const;  // the mission for which such an enemy counts
    void defeated(Account& captain, int level, bool training);     // somebody whom the server plays

private:
    void accept(Account& captain, StarbaseMissionAcceptRequest& request);
    void step(Account& captain, StarbaseMissionStepRequest& request);
    void acceptRewards(Account& captain, StarbaseMissionAcceptRewardsRequest& request);
    void skipTraining(Account& captain, StarbaseSkipTrainingRequest& request);
    void reward(Account& captain, const std::shared_ptr<MissionData>& mission);
    bool learnt(const Account& captain, const std::string& lesson) const;
    std::string next(const std::string& mission) const;
    int achieved(const Account& captain, const IPrototype& objective) const;

    Rules& _rules;
    World& _world;
    Works& _works;
};

bool inTraining(const Account& captain);
// Adds parts of a blueprint; the first one brings the blueprint itself.
void grantBlueprint(Account& captain, const std::string& prototype, int parts);
void returnBlueprint(Account& captain, const std::string& prototype);  // a part of it
