/*
 * Sends the player's own requests to the server and routes the replies into models or events. The
 * request methods return nothing: what comes back arrives later through the handlers that init()
 * registers. Achievements, scores and daily rewards go straight into their models, while the
 * paywall's offers and later messages of the day go out as events through _events. inject() must
 * run before init(), because init() registers on _serverController and binds the pointers of the
 * models as they are at that moment.
 */
#include "controller/PlayerController.h"

#include <algorithm>

#include "Application.h"
#include "base/Log.h"
#include "controller/ServerController.h"
#include "event/PaywallEvent.h"
#include "event/ToastEvent.h"
#include "model/achievement/AchievementModel.h"
#include "model/motd/MotDDailyRewardModel.h"
#include "model/motd/MotDModel.h"
#include "model/player/CurrentUser.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/outgoing/StarbaseRequests.h"

namespace {

const Logger logger("PlayerController");

// Reduces the prototypes of a bookmark to their names for the server. A prototype that is null
// becomes an empty name, so a bookmark that lacks one can still be sent. The index isn't part of
// the result; bookmarkUpdate() sends it separately.
BookmarkData dataOf(const BookmarkVO& bookmark) {
    auto nameOf = [](const PrototypeVOPtr& prototype) { return prototype ? prototype->name() : ""; };
    return {.name = bookmark.name,
            .sector = bookmark.sector,
            .sectorNamePrototype = nameOf(bookmark.sectorNamePrototype),
            .sectorEnumPrototype = nameOf(bookmark.sectorEnumPrototype),
            .sectorPrototype = nameOf(bookmark.sectorPrototype),
            .x = bookmark.x,
            .y = bookmark.y};
}

// The kind of notice for news. The titles of other servers may be plain texts: only the ends of these keys tell what is
// good, and what warns of an attack on the player's base.
const ToastKind& kindOf(const std::string& title) {
    constexpr const char* GOOD[] = {".News.Crate.Title", ".News.Defended.Title", ".News.Saved.Title",
                                    ".News.Won.Title"};
    constexpr const char* RAIDERS[] = {".News.Enemy.Title", ".News.Patrol.Title"};
    auto isTitle = [&](const char* end) { return title.ends_with(end); };
    // No ending stands in both lists, so the order of the two tests doesn't matter. A title that
    // ends with ".News.Patrol.Title" gives RAIDERS, one with ".News.Won.Title" gives GOOD_NEWS,
    // and a plain text falls through to NEWS.
    if (std::ranges::any_of(RAIDERS, isTitle)) return ToastEnum::RAIDERS;
    return std::ranges::any_of(GOOD, isTitle) ? ToastEnum::GOOD_NEWS : ToastEnum::NEWS;
}

}  // namespace

void PlayerController::inject(Context& context) {
    _events = &context.events;
    context.fill(_achievementModel, _dailyRewardModel, _motdModel, _serverController);
}

void PlayerController::init() {
    ServerController& server = *_serverController;
    server.receive<StarbaseMotdListResponse>(on<&PlayerController::handleStarbaseMotdList>(this));
    // These three messages need no decision here, so they are bound directly to the methods of the
    // models.
    server.receive<StarbaseDailyResponse>(on<&MotDDailyRewardModel::addData>(_dailyRewardModel));
    server.receive<StarbaseAchievementsResponse>(on<&AchievementModel::addData>(_achievementModel));
    server.receive<StarbaseAllScoresResponse>(on<&AchievementModel::addAllScoreData>(_achievementModel));
    server.receive<StarbaseGetPaywallPayoutsResponse>(
        on<&PlayerController::handleStarbaseGetPaywallPayoutsResponse>(this));
    server.receive<StarbaseOfferRedeemedResponse>(on<&PlayerController::handleStarbaseOfferRedeemed>(this));
}

// The first messages are shown by MessageOfTheDayView. A later message may be urgent, so it causes a notice.
void PlayerController::handleStarbaseMotdList(StarbaseMotdListResponse& response) {
    // The size must be taken before addMessages(), as only its growth causes a notice. From 0 to 4
    // messages nothing is announced; from 3 to 5 there is a single notice, for the last message of
    // the list.
    const std::size_t known = _motdModel->motd().size();
    _motdModel->addMessages(response);
    if (known == 0 || _motdModel->motd().size() <= known) return;
    const auto news = _motdModel->motd().back();
    ToastEvent toast(kindOf(news->title));
    toast.strings = {news->title};
    // The lambda keeps a copy of the announced title, so that it can tell when the message no
    // longer bears it. The notice has ended then.
    toast.ended = [news, title = news->title] { return news->title != title; };
    _events->dispatch(toast);
}

void PlayerController::requestAchievements() {
    _serverController->send(StarbaseRequestAchievementsRequest());
}

void PlayerController::requestAllScores() {
    _serverController->send(StarbaseAllScoresRequest());
}

void PlayerController::claimAchievementReward(const std::string& achievementKey) {
    // The pointer to the member tells send() both the type of the request and the field that gets
    // the value.
    _serverController->send(&StarbaseClaimAchievementRewardRequest::achievement, achievementKey);
}

void PlayerController::requestMotDRead(const std::string& messageKey) {
    _serverController->send(&StarbaseMotDReadRequest::key, messageKey);
}

void PlayerController::requestDailyClaim() {
    // Without a claimable reward neither the model nor the server hears of the call.
    if (!_dailyRewardModel->claimable()) return;
    _dailyRewardModel->ask();
    _serverController->send(StarbaseClaimDailyRequest());
}

void PlayerController::requestPaywallPayouts() {
    // On Facebook the offers are at hand and the paywall opens within this call. Elsewhere it
    // opens when the server's answer arrives. Both ways end in openPaywall(), so listeners get the
    // same event.
    if (application->NETWORK == Application::NETWORK_FACEBOOK)
        openPaywall(ExternalInterfaceAPI::GetFacebookItems());
    else
        _serverController->send(StarbaseGetPaywallPayoutsRequest());
}

void PlayerController::handleStarbaseGetPaywallPayoutsResponse(StarbaseGetPaywallPayoutsResponse& response) {
    openPaywall(response.data);
}

void PlayerController::openPaywall(const std::string& offers) {
    PaywallEvent open(PaywallEvent::OPEN_PAYWALL);
    open.paywallData = offers;
    _events->dispatch(open);
}

void PlayerController::requestPaymentVerification(const std::string& externalTrkid, const std::string& payoutId,
                                                  const std::string& responseData,
                                                  const std::string& responseSignature) {
    // The texts are passed on as they came, empty ones included, since the header gives each of
    // them an empty default.
    StarbaseVerifyPaymentRequest request;
    request.externalTrkid = externalTrkid;
    request.payoutId = payoutId;
    request.responseData = responseData;
    request.responseSignature = responseSignature;
    _serverController->send(request);
    logger.debug("The payment {} for {} is to be verified.", externalTrkid, payoutId);
}

void PlayerController::bookmarkSave(const BookmarkVO& bookmark) {
    _serverController->send(&StarbaseBookmarkSaveRequest::bookmark, dataOf(bookmark));
}

void PlayerController::bookmarkUpdate(const BookmarkVO& bookmark) {
    StarbaseBookmarkUpdateRequest request;
    // The index tells the server which bookmark the data belongs to; bookmarkSave() sends none.
    request.index = bookmark.index;
    request.bookmark = dataOf(bookmark);
    _serverController->send(request);
}

void PlayerController::bookmarkDelete(int index) {
    _serverController->send(&StarbaseBookmarkDeleteRequest::index, index);
}

void PlayerController::handleStarbaseOfferRedeemed(StarbaseOfferRedeemedResponse& response) {
    // The offer is removed when the server reports it as redeemed, not when a payment is sent for
    // verification.
    currentUser().removeOffer(response.offerPrototype);
}
