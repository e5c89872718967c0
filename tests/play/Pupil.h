#pragma once
#include "tests/play/Session.h"

class FTEController;
class MissionModel;

// A new captain who does as he is told: he clicks where the training points, else anywhere.
class Pupil : public Session {
public:
    Pupil(const std::string& people, const std::string& race);  // on a server of his own
    explicit Pupil(const ServerProcess& server);                // in the smallest window that shows everything

    void learn(const std::string& mission = "");  // as long as this is the current one, or to the end
    void learnUntil(const std::function<bool()>& done);
    std::string mission() const;  // the current one

    FTEController& training;

private:
    void act();
    void attack();
    const MissionModel& _missions;
};
