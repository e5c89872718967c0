#pragma once
#include "tests/play/Session.h"

class FTEController;
class MissionModel;

// A new captain who follows the training: he clicks the marked object, or anywhere if a step marks none.
class Pupil : public Session {
public:
    static constexpr Point SCREEN{807, 505};  // the smallest window in which all panels fit

    Pupil(const std::string& people, const std::string& race);  // starts a server for this captain
    explicit Pupil(const ServerProcess& server);

    void learn(const std::string& mission = "");  // until this mission ends; if empty, until the training does
    void learnUntil(const std::function<bool()>& done);
    std::string mission() const;  // name of the current mission

    FTEController& training;

private:
    void act();
    void attack();
    bool isWorkOver();  // true also if no work is under way
    const MissionModel& _missions;
};
