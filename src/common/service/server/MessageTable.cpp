/*
 * Lists which class stands for which pair of protocol and message id, with one table for each
 * direction. Each row is derived from the message class itself: request() and response() take the
 * ids from its constants and add a function that creates an instance. PacketFactory obtains the
 * tables through the two functions at the end, indexes them by protocol and id on first use, and
 * calls the stored function for each message it creates. A class without a row can't be created
 * from its ids, so a new one needs its header included here and a row in the table for its
 * direction.
 */
#include "service/server/MessageTable.h"

#include "service/server/incoming/AllianceResponses.h"
#include "service/server/incoming/BattleResponses.h"
#include "service/server/incoming/ChatResponses.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/MailResponses.h"
#include "service/server/incoming/ProxyResponses.h"
#include "service/server/incoming/SectorResponses.h"
#include "service/server/incoming/StarbaseBaselineResponse.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/incoming/UniverseResponses.h"
#include "service/server/outgoing/AllianceRequests.h"
#include "service/server/outgoing/BattleRequests.h"
#include "service/server/outgoing/ChatRequests.h"
#include "service/server/outgoing/LeaderboardRequests.h"
#include "service/server/outgoing/MailRequests.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/SectorRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "service/server/outgoing/UniverseRequests.h"

namespace {

// Builds the row for a message that the client sends. T has to derive from IRequest and to offer
// the constants PROTOCOL and HEADER, which the template Message supplies. Both must be
// compile-time constants, because the table that holds the row is constexpr.
template <class T>
constexpr MessageEntry<IRequest> request() {
    // The lambda captures nothing and can therefore convert to the plain function pointer in
    // MessageEntry; with a capture this would not compile. The explicit conversion to a shared
    // pointer to IRequest is needed because the lambda's return type has to match that of the
    // function pointer exactly, and would otherwise be deduced from make().
    return {T::PROTOCOL, T::HEADER, [] { return std::shared_ptr<IRequest>(make<T>()); }};
}

// A class that is used for several ids needs an entry with each `header`.
template <class T>
constexpr MessageEntry<IResponse> response(int header = T::HEADER) {
    // The default argument serves a class with a single id. An explicit header changes only the id
    // of the row: BattleDataResponse is listed under its own HEADER and again under BATTLE_UPDATE,
    // and both rows create the same class. The constructor from Message sets HEADER in either
    // case, so PacketFactory stores the requested id in the object afterwards.
    return {T::PROTOCOL, header, [] { return std::shared_ptr<IResponse>(make<T>()); }};
}

// The order of the rows has no effect on the lookup, since PacketFactory puts them into a map. The
// pair of protocol and id has to be unique, though: of two rows with the same pair, the later
// would silently replace the earlier. Equal ids under different protocols don't collide.
constexpr MessageEntry<IRequest> OUTGOING[] = {
    request<TimeSyncRequest>(),
    request<ProxyConnectToBattleRequest>(),
    request<ProxyConnectToSectorRequest>(),
    request<ClientLoginRequest>(),
    request<ProxyReportCrashRequest>(),
    request<ProxyReportLoginDataRequest>(),
    request<ProxyTutorialStepCompletedMessage>(),

    request<SectorSetViewLocationRequest>(),
    request<SectorOrderRequest>(),
    request<SectorRequestBaselineRequest>(),

    request<BattleMoveOrderRequest>(),
    request<BattleAttackOrderRequest>(),
    request<BattleToggleModuleOrderRequest>(),
    request<BattlePauseRequest>(),
    request<BattleRetreatRequest>(),

    request<StarbaseBuildShipRequest>(),
    request<StarbaseUpdateFleetRequest>(),
    request<StarbaseLaunchFleetRequest>(),
    request<StarbaseRecallFleetRequest>(),
    request<StarbaseRepairFleetRequest>(),
    request<StarbaseRenameFleetRequest>(),
    request<StarbaseBuildNewBuildingRequest>(),
    request<StarbaseSetClientSettingsRequest>(),
    request<StarbaseUpgradeBuildingRequest>(),
    request<StarbaseRecycleBuildingRequest>(),
    request<StarbaseRefitBuildingRequest>(),
    request<StarbaseRepairBaseRequest>(),
    request<StarbaseSpeedUpTransactionRequest>(),
    request<StarbaseCancelTransactionRequest>(),
    request<StarbaseMoveBuildingRequest>(),
    request<StarbaseResearchRequest>(),
    request<StarbaseBuyResourceRequest>(),
    request<StarbaseBuyStoreItemRequest>(),
    request<StarbaseRecycleShipRequest>(),
    request<StarbaseRefitShipRequest>(),
    request<StarbaseNegotiateContractRequest>(),
    request<StarbaseBribeContractRequest>(),
    request<StarbaseCancelContractRequest>(),
    request<StarbaseExtendContractRequest>(),
    request<StarbaseResecureContractRequest>(),
    request<StarbaseMissionStepRequest>(),
    request<StarbaseMissionAcceptRequest>(),
    request<StarbaseMissionAcceptRewardsRequest>(),
    request<StarbaseBuyoutBlueprintRequest>(),
    request<BattleLogListRequest>(),
    request<BattleLogDetailRequest>(),
    request<StarbaseBookmarkSaveRequest>(),
    request<StarbaseBookmarkDeleteRequest>(),
    request<StarbaseBookmarkUpdateRequest>(),
    request<StarbaseMotDReadRequest>(),
    request<StarbaseClaimDailyRequest>(),
    request<StarbaseSkipTrainingRequest>(),
    request<StarbaseRerollBlueprintChanceRequest>(),
    request<StarbaseRerollBlueprintReceivedRequest>(),
    request<StarbaseRenamePlayerRequest>(),
    request<StarbaseMoveStarbaseRequest>(),
    request<StarbaseRequestAchievementsRequest>(),
    request<StarbaseClaimAchievementRewardRequest>(),
    request<StarbaseGetPaywallPayoutsRequest>(),
    request<StarbaseVerifyPaymentRequest>(),
    request<StarbaseBuyOtherStoreItemRequest>(),
    request<StarbaseInstancedMissionStartRequest>(),
    request<StarbaseMoveStarbaseToTransgateRequest>(),
    request<StarbaseCompleteBlueprintResearchRequest>(),
    request<StarbaseAllScoresRequest>(),
    request<StarbaseMintNFTRequest>(),

    request<MailRequestInboxRequest>(),
    request<MailSendMailRequest>(),
    request<MailDeleteMailRequest>(),
    request<MailReadMailRequest>(),
    request<MailSendAllianceMailRequest>(),

    request<AllianceRequestBaselineRequest>(),
    request<AllianceRequestRosterRequest>(),
    request<AllianceCreateAllianceRequest>(),
    request<AllianceSetMOTDRequest>(),
    request<AllianceSetDescriptionRequest>(),
    request<AllianceSetPublicRequest>(),
    request<AlliancePromoteRequest>(),
    request<AllianceDemoteRequest>(),
    request<AllianceKickRequest>(),
    request<AllianceLeaveRequest>(),
    request<AllianceJoinRequest>(),
    request<AllianceSendInviteRequest>(),
    request<AllianceIgnoreInvitesRequest>(),
    request<AllianceRequestPublicsRequest>(),

    request<ChatSendChatRequest>(),
    request<ChatIgnoreChatRequest>(),
    request<ChatReportChatRequest>(),
    request<ChatChangeRoomRequest>(),

    request<LeaderboardRequest>(),
    request<LeaderboardRequestPlayerProfileRequest>(),

    request<UniverseCreateCharacterRequest>(),
};

// Four classes have two rows: BattleDataResponse and three reroll responses, whose second row is
// for crew members. If a frame passes the protocol filter but its ids aren't listed here,
// FrameReader gets null from PacketFactory, logs the ids and dispatches onUnknownMessage. The
// frames after it can still be read, because their position follows from the frame's length and
// not from its content.
constexpr MessageEntry<IResponse> INCOMING[] = {
    response<TimeSyncResponse>(),
    response<ProxyBattleDisconnectedResponse>(),
    response<ProxySectorDisconnectedResponse>(),
    response<ProxyStarbaseDisconnectedResponse>(),

    response<SectorBaselineResponse>(),
    response<SectorUpdateResponse>(),
    response<SectorAlwaysVisibleBaselineResponse>(),
    response<SectorAlwaysVisibleUpdateResponse>(),
    response<SectorFleetTravelAlertResponse>(),

    response<BattleDataResponse>(),
    response<BattleDataResponse>(ResponseEnum::BATTLE_UPDATE),
    response<BattleDebugLinesResponse>(),
    response<BattleHasEndedResponse>(),

    response<StarbaseBaselineResponse>(),
    response<StarbaseTransactionResponse>(),
    response<StarbaseBattleAlertResponse>(),
    response<StarbaseMissionCompleteResponse>(),
    response<StarbaseFleetDockedResponse>(),
    response<StarbaseBountyRewardResponse>(),
    response<BattleLogListResponse>(),
    response<BattleLogDetailsResponse>(),
    response<StarbaseOfferRedeemedResponse>(),
    response<StarbaseMotdListResponse>(),
    response<StarbaseDailyResponse>(),
    response<StarbaseDailyRewardResponse>(),
    response<StarbaseAvailableRerollResponse>(),
    response<StarbaseRerollChanceResultResponse>(),
    response<StarbaseRerollReceivedResultResponse>(),
    response<StarbaseMoveStarbaseResponse>(),
    response<StarbaseAchievementsResponse>(),
    response<StarbaseGetPaywallPayoutsResponse>(),
    response<StarbaseUnavailableRerollResponse>(),
    response<StarbaseAvailableRerollResponse>(ResponseEnum::STARBASE_AVAILABLE_CREWMEMBER_REROLL),
    response<StarbaseUnavailableRerollResponse>(ResponseEnum::STARBASE_UNAVAILABLE_CREWMEMBER_REROLL),
    response<StarbaseRerollReceivedResultResponse>(ResponseEnum::STARBASE_REROLL_CREWMEMBER_RECEIVED_RESULT),
    response<StarbaseInstancedMissionAlertResponse>(),
    response<StarbaseAllScoresResponse>(),

    response<MailUnreadResponse>(),
    response<MailInboxResponse>(),
    response<MailDetailResponse>(),

    response<AllianceBaselineResponse>(),
    response<AllianceRosterResponse>(),
    response<AllianceGenericResponse>(),
    response<PublicAlliancesResponse>(),
    response<AllianceInviteResponse>(),

    response<ChatBaselineResponse>(),
    response<ChatResponse>(),
    response<ChatEventResponse>(),

    response<LeaderboardResponse>(),
    response<PlayerProfileResponse>(),
    response<WarfrontUpdateResponse>(),

    response<UniverseNeedCharacterCreateResponse>(),
    response<UniverseSectorListResponse>(),
};

}  // namespace

// The span refers to the array itself, which has static storage, so it stays valid until the
// program ends and copies no rows.
std::span<const MessageEntry<IRequest>> outgoingMessages() {
    return OUTGOING;
}

// The element type differs from that of outgoingMessages(), so PacketFactory keeps a separate
// index for each direction. The same protocol and id may therefore stand for a request in one
// table and a response in the other.
std::span<const MessageEntry<IResponse>> incomingMessages() {
    return INCOMING;
}
