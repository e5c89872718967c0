#pragma once
#include "tests/play/Session.h"

class FTEController;
class MissionModel;

// A new captain who does as he is told: he clicks where the training points, else anywhere.
class Pupil : public Session {
public:
    static constexpr Point SCREEN{807, 505};  // the smallest window that shows everything

    Pupil(const std::string& people, const std::string& race);  // on a server of his own
    explicit Pupil(const ServerProcess& server);

    void learn(const std::string& mission = "");  // as long as this is the current one, or to the end
    void learnUntil(const std::function<bool()>& done);
    std::string mission() const;  // the current one

    FTEController& training;

private:
    void act();
    void attack();
    const MissionModel& _missions;
};
