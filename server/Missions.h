#pragma once
#include "server/Works.h"

// The story, mission by mission. What is done at home counts by itself; what is fought for, the battle counts.
class Missions : public Object {
public:
    Missions(Desk& desk, Rules& rules, Works& works);

    void begin(Captain& captain, const std::string& mission) const;
    void check(Captain& captain);  // whether what the current mission asks for is there by now
    void progress(Captain& captain, int amount);

private:
    void accept(Captain& captain, StarbaseMissionAcceptRequest& request);
    void step(Captain& captain, StarbaseMissionStepRequest& request);
    void acceptRewards(Captain& captain, StarbaseMissionAcceptRewardsRequest& request);
    void skipTraining(Captain& captain, StarbaseSkipTrainingRequest& request);
    void startInstanced(Captain& captain, StarbaseInstancedMissionStartRequest& request);
    std::string next(const std::string& mission) const;
    int achieved(const Captain& captain, const IPrototype& objective) const;

    Rules& _rules;
    Works& _works;
};

// Adds parts of a blueprint; the first one brings the blueprint itself.
void grantBlueprint(Captain& captain, const std::string& prototype, int parts);
