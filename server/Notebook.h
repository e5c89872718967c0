/*
 * Declares a set of request handlers around a shared World. They are private because they are
 * reached through the desk, where the constructor registers them, so other code only has to create
 * the object.
 */
#pragma once
#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"

// Stores the clients' settings and bookmarks, and logs their reports.
class Notebook {
public:
    Notebook(Desk& desk, World& world);

private:
    void keepSettings(Account& captain, StarbaseSetClientSettingsRequest& request);
    // Not a handler itself: the common last step of the three bookmark handlers below.
    void keepBookmarks(Account& captain, std::vector<BookmarkData> bookmarks);
    void addBookmark(Account& captain, StarbaseBookmarkSaveRequest& request);
    void changeBookmark(Account& captain, StarbaseBookmarkUpdateRequest& request);
    void removeBookmark(Account& captain, StarbaseBookmarkDeleteRequest& request);
    void trainingStep(Account& captain, ProxyTutorialStepCompletedMessage& request);
    void crash(Account& captain, ProxyReportCrashRequest& request);
    void loginTimes(Account& captain, ProxyReportLoginDataRequest& request);

    World& _world;
};
