/*
 * Declares the controller that turns calls about the player's own affairs into messages to the
 * server. The public requests return no result: it shows up later in a model or as an event,
 * through the private handlers that init() registers.
 */
#pragma once
#include "base/Context.h"

class AchievementModel;
class MotDDailyRewardModel;
class MotDModel;
class ServerController;
struct BookmarkVO;
struct StarbaseGetPaywallPayoutsResponse;
struct StarbaseMotdListResponse;
struct StarbaseOfferRedeemedResponse;

// Handles what concerns only this player: achievements, messages and rewards of the day, offers, payments and
// bookmarks.
class PlayerController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;

    void requestAchievements();
    void requestAllScores();
    void claimAchievementReward(const std::string& achievementKey);
    void requestMotDRead(const std::string& messageKey);
    // Does nothing unless MotDDailyRewardModel says that the reward is claimable.
    void requestDailyClaim();
    void requestPaywallPayouts();  // PaywallEvent::OPEN_PAYWALL brings the offers for palladium
    void requestPaymentVerification(const std::string& externalTrkid = "", const std::string& payoutId = "",
                                    const std::string& responseData = "", const std::string& responseSignature = "");
    void bookmarkSave(const BookmarkVO& bookmark);
    // Needs the bookmark's index, which is sent along with its data.
    void bookmarkUpdate(const BookmarkVO& bookmark);
    void bookmarkDelete(int index);

private:
    // Both sources of offers, Facebook and the server, end here.
    void openPaywall(const std::string& offers);
    void handleStarbaseMotdList(StarbaseMotdListResponse& response);
    void handleStarbaseGetPaywallPayoutsResponse(StarbaseGetPaywallPayoutsResponse& response);
    void handleStarbaseOfferRedeemed(StarbaseOfferRedeemedResponse& response);

    // Set by inject() and not owned. They are null until then, so init() and the requests must
    // come later.
    EventDispatcher* _events = nullptr;
    AchievementModel* _achievementModel = nullptr;
    MotDDailyRewardModel* _dailyRewardModel = nullptr;
    MotDModel* _motdModel = nullptr;
    ServerController* _serverController = nullptr;
};
