#pragma once
#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"

// What clients put down for later, their settings and marked places, and what they report. Nobody waits for an answer.
class Notebook {
public:
    Notebook(Desk& desk, World& world);

private:
    void keepSettings(Captain& captain, StarbaseSetClientSettingsRequest& request);
    void addBookmark(Captain& captain, StarbaseBookmarkSaveRequest& request);
    void changeBookmark(Captain& captain, StarbaseBookmarkUpdateRequest& request);
    void removeBookmark(Captain& captain, StarbaseBookmarkDeleteRequest& request);
    void trainingStep(Captain& captain, ProxyTutorialStepCompletedMessage& request);
    void crash(Captain& captain, ProxyReportCrashRequest& request);
    void loginTimes(Captain& captain, ProxyReportLoginDataRequest& request);

    World& _world;
};
