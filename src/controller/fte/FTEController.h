#pragma once
#include "base/Context.h"

class MissionVO;

// The first-time training. None runs yet: to all who ask, the player has had his.
class FTEController : public Injectable {
public:
    bool running() const { return false; }
    bool complete() const { return true; }
    bool startInSector() const { return false; }  // a beginner's first place
    int step() const { return 0; }

    // Once it is complete, all of these do nothing.
    void setReady() {}  // a place of the game can be seen
    void nextStep() {}  // the player has done what the step asked for
    void skipFTE() {}
    void checkMissionRequired(const MissionVO&) {}
};
