/*
 * Declares the requests about achievements, daily messages and rewards, and bookmarks, with a
 * private handler for the answer to a redeemed offer. The three models and the server connection
 * start out null, so nothing that uses them may run before inject.
 */
#pragma once
#include "base/Context.h"

class AchievementModel;
class MotDDailyRewardModel;
class MotDModel;
class ServerController;
struct BookmarkVO;
struct StarbaseOfferRedeemedResponse;

// What is the player's alone: his achievements, the messages and rewards of the day, his offers and bookmarks.
class PlayerController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;

    void requestAchievements();
    void requestAllScores();
    void claimAchievementReward(const std::string& achievementKey);
    void requestMotDRead(const std::string& messageKey);
    void requestDailyClaim();
    void bookmarkSave(const BookmarkVO& bookmark);
    void bookmarkUpdate(const BookmarkVO& bookmark);
    // Goes by a bare index, whereas saving and updating take the whole record.
    void bookmarkDelete(int index);

private:
    void handleStarbaseOfferRedeemed(StarbaseOfferRedeemedResponse& response);

    AchievementModel* _achievementModel = nullptr;
    MotDDailyRewardModel* _dailyRewardModel = nullptr;
    MotDModel* _motdModel = nullptr;
    ServerController* _serverController = nullptr;
};
