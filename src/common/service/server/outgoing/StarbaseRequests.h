/*
 * Declares the requests about the player's base, ships, fleets, contracts, missions and purchases,
 * along with battle logs and achievements. A sender fills in the members, and fields() passes them
 * to Fields. Three aliases fix the protocol and choose the base class: StarbaseTransaction adds
 * purchaseType and expectedCost through TransactionRequest, StarbaseTokenlessRequest builds on
 * ITokenlessRequest and StarbaseRequest on plain IRequest. The alias thus decides what kind of
 * request a struct is, not just how its name is written. Plain numbers start at 0 and flags at
 * false, and are sent that way if nobody sets them.
 */
#pragma once
#include <string>
#include <vector>

#include "enum/server/ProtocolEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "enum/server/RequestEnum.h"
#include "service/server/BookmarkData.h"
#include "service/server/IRequest.h"
#include "service/server/Message.h"
#include "service/server/ModuleSlot.h"

// The price as the client computes it.
struct StarbaseTransactionExpectedCost {
    // A 32-bit int holds about 24.8 days in milliseconds (2,147,483,647 / 86,400,000); a longer
    // time doesn't fit.
    int time_cost_milliseconds = 0;
    int alloyCost = 0;
    int syntheticCost = 0;
    int energyCost = 0;
    int creditsCost = 0;
    int hardCurrencyCost = 0;

    // Isn't virtual, since this struct is no message itself but a part that requests write into
    // theirs.
    void fields(Fields& f);
};

// purchaseType and expectedCost are only sent by requests whose fields() contains them.
class TransactionRequest : public ITransactionRequest {
public:
    // Applies unless the sender sets another type, so a request that is to be paid for in a
    // different way has to change it.
    PurchaseTypeEnum purchaseType = PurchaseTypeEnum::INSTANT;
    // Starts at zero in all parts. Nothing here computes it, so the sender has to fill it in
    // before the request goes out.
    StarbaseTransactionExpectedCost expectedCost;
};

// For requests that build on ITransactionRequest. They have purchaseType and expectedCost as
// members even if their message leaves them out.
template <int HEADER>
using StarbaseTransaction = Message<TransactionRequest, ProtocolEnum::STARBASE_CLIENT, HEADER>;
// Used for the client settings, the bookmarks and marking a message as read, none of which has a
// price.
template <int HEADER>
using StarbaseTokenlessRequest = Message<ITokenlessRequest, ProtocolEnum::STARBASE_CLIENT, HEADER>;
// For requests without purchaseType and expectedCost, such as those for battle logs and
// achievements.
template <int HEADER>
using StarbaseRequest = Message<IRequest, ProtocolEnum::STARBASE_CLIENT, HEADER>;

struct StarbaseBuildShipRequest : StarbaseTransaction<RequestEnum::STARBASE_BUILD_SHIP> {
    std::string shipPrototype;
    std::vector<ModuleSlot> modules;  // one entry for every slot of the hull
    bool centerSpaceBase = false;

    void fields(Fields& f) override;
};

struct StarbaseUpdateFleetRequest : StarbaseTransaction<RequestEnum::STARBASE_UPDATE_FLEET> {
    std::string fleetId;
    // With ships in the first and third of three slots, the list is id, empty, id. Leaving out the
    // empty one would move the last ship to the second slot.
    std::vector<std::string> ships;  // one id for each slot of the fleet, empty for an empty slot

    void fields(Fields& f) override;
};

struct StarbaseLaunchFleetRequest : StarbaseTransaction<RequestEnum::STARBASE_LAUNCH_FLEET> {
    // Launching takes a list of fleets, whereas StarbaseRecallFleetRequest names a single one.
    std::vector<std::string> fleets;

    void fields(Fields& f) override;
};

struct StarbaseRecallFleetRequest : StarbaseTransaction<RequestEnum::STARBASE_RECALL_FLEET> {
    std::string fleet;

    void fields(Fields& f) override;
};

// The only fleet request here that sends a purchaseType and a price.
struct StarbaseRepairFleetRequest : StarbaseTransaction<RequestEnum::STARBASE_REPAIR_FLEET> {
    std::string fleetId;

    void fields(Fields& f) override;
};

struct StarbaseRenameFleetRequest : StarbaseTransaction<RequestEnum::STARBASE_RENAME_FLEET> {
    std::string fleetId;
    std::string newName;

    void fields(Fields& f) override;
};

struct StarbaseBuildNewBuildingRequest : StarbaseTransaction<RequestEnum::STARBASE_BUILD_NEW_BUILDING> {
    std::string buildingPrototype;
    int locationX = 0;  // on the build grid
    int locationY = 0;
    bool centerSpaceBase = false;

    void fields(Fields& f) override;
};

struct StarbaseSetClientSettingsRequest : StarbaseTokenlessRequest<RequestEnum::STARBASE_SET_CLIENT_SETTINGS> {
    // Sent as one string; fields() doesn't look into the JSON.
    std::string settings;  // JSON

    void fields(Fields& f) override;
};

// Sends no target level, just the building, the purchaseType and the price.
struct StarbaseUpgradeBuildingRequest : StarbaseTransaction<RequestEnum::STARBASE_UPGRADE_BUILDING> {
    std::string buildingPersistence;

    void fields(Fields& f) override;
};

// Sends the price but not the purchaseType, which can keep its default.
struct StarbaseRecycleBuildingRequest : StarbaseTransaction<RequestEnum::STARBASE_RECYCLE_BUILDING> {
    std::string buildingPersistence;

    void fields(Fields& f) override;
};

struct StarbaseRefitBuildingRequest : StarbaseTransaction<RequestEnum::STARBASE_REFIT_BUILDING> {
    std::string buildingPersistence;
    // Unlike a ship's refit, this needs the unchanged slots as well.
    std::vector<ModuleSlot> modules;  // one entry for every slot of the building

    void fields(Fields& f) override;
};

// Of the two inherited members, only purchaseType reaches the message.
struct StarbaseRepairBaseRequest : StarbaseTransaction<RequestEnum::STARBASE_REPAIR_BASE> {
    bool centerSpaceBase = false;

    void fields(Fields& f) override;
};

struct StarbaseSpeedUpTransactionRequest : StarbaseTransaction<RequestEnum::STARBASE_SPEED_UP_TRANSACTION> {
    std::string serverKey;
    // One minute is 60000.
    int milliseconds = 0;  // -1 finishes the work at once

    void fields(Fields& f) override;
};

// Sends an expected cost like a purchase does, but no purchaseType.
struct StarbaseCancelTransactionRequest : StarbaseTransaction<RequestEnum::STARBASE_CANCEL_TRANSACTION> {
    std::string serverKey;

    void fields(Fields& f) override;
};

// Values set in purchaseType or expectedCost don't reach the message.
struct StarbaseMoveBuildingRequest : StarbaseTransaction<RequestEnum::STARBASE_MOVE_BUILDING> {
    std::string buildingKey;
    int locationX = 0;
    int locationY = 0;
    bool centerSpaceBase = false;

    void fields(Fields& f) override;
};

struct StarbaseResearchRequest : StarbaseTransaction<RequestEnum::STARBASE_RESEARCH> {
    std::string researchPrototype;
    bool centerSpaceBase = false;

    void fields(Fields& f) override;
};

struct StarbaseBuyResourceRequest : StarbaseTransaction<RequestEnum::STARBASE_BUY_RESOURCE> {
    std::string resource;
    // An int, so fractions of a percent can't be asked for.
    int percent = 0;
    bool centerSpaceBase = false;

    void fields(Fields& f) override;
};

// The price is sent without a purchaseType, as in StarbaseBuyResourceRequest and
// StarbaseBuyOtherStoreItemRequest.
struct StarbaseBuyStoreItemRequest : StarbaseTransaction<RequestEnum::STARBASE_BUY_STORE_ITEM> {
    std::string buffPrototype;
    bool centerSpaceBase = false;

    void fields(Fields& f) override;
};

struct StarbaseRecycleShipRequest : StarbaseTransaction<RequestEnum::STARBASE_RECYCLE_SHIP> {
    std::string shipPersistence;

    void fields(Fields& f) override;
};

struct StarbaseRefitShipRequest : StarbaseTransaction<RequestEnum::STARBASE_REFIT_SHIP> {
    std::string shipPersistence;
    // Sent with every refit, even if only modules change, so a name left unset goes out empty.
    std::string shipName;
    // Changing one slot of five takes one entry, whereas StarbaseBuildShipRequest needs all five.
    std::vector<ModuleSlot> modules;  // only the slots that change

    void fields(Fields& f) override;
};

// Carries all the terms at once. They are written in the order of declaration, except that the
// price goes between fullBribe and accepted.
struct StarbaseNegotiateContractRequest : StarbaseTransaction<RequestEnum::STARBASE_NEGOTIATE_CONTRACT> {
    bool centerSpaceBase = false;
    std::string contractPrototype;
    std::string factionPrototype;
    // These five are sent even if they are still 0, so a sender has to set all the terms, not just
    // those that changed.
    double productivity = 0;
    double payout = 0;
    double duration = 0;
    double frequency = 0;
    double security = 0;
    bool fullBribe = false;
    // Stays false unless the sender sets it, so a request made with the defaults doesn't accept
    // anything.
    bool accepted = false;

    void fields(Fields& f) override;
};

struct StarbaseBribeContractRequest : StarbaseTransaction<RequestEnum::STARBASE_BRIBE_CONTRACT> {
    std::string tradeRoutePersistence;
    int pointsBought = 0;

    void fields(Fields& f) override;
};

// Cancelling sends an expected cost, too.
struct StarbaseCancelContractRequest : StarbaseTransaction<RequestEnum::STARBASE_CANCEL_CONTRACT> {
    std::string tradeRoutePersistence;

    void fields(Fields& f) override;
};

struct StarbaseExtendContractRequest : StarbaseTransaction<RequestEnum::STARBASE_EXTEND_CONTRACT> {
    std::string tradeRoutePersistence;
    // May have a fraction: 1.5 stands for 90 minutes.
    double extensionHours = 0;

    void fields(Fields& f) override;
};

struct StarbaseResecureContractRequest : StarbaseTransaction<RequestEnum::STARBASE_RESECURE_CONTRACT> {
    std::string tradeRoutePersistence;
    double efficiencySecured = 0;

    void fields(Fields& f) override;
};

struct StarbaseMissionStepRequest : StarbaseTransaction<RequestEnum::STARBASE_MISSION_STEP> {
    // Progress names the mission by its prototype, whereas accepting it and accepting its rewards
    // go by missionPersistence.
    std::string missionPrototype;
    int progress = 0;

    void fields(Fields& f) override;
};

struct StarbaseMissionAcceptRequest : StarbaseTransaction<RequestEnum::STARBASE_MISSION_ACCEPT> {
    std::string missionPersistence;

    void fields(Fields& f) override;
};

// Holds the same data as StarbaseMissionAcceptRequest, so the header makes the whole difference.
struct StarbaseMissionAcceptRewardsRequest : StarbaseTransaction<RequestEnum::STARBASE_MISSION_ACCEPT_REWARDS> {
    std::string missionPersistence;

    void fields(Fields& f) override;
};

// Names the blueprint like StarbaseCompleteBlueprintResearchRequest, but also sends a price and a
// number of parts.
struct StarbaseBuyoutBlueprintRequest : StarbaseTransaction<RequestEnum::STARBASE_BUYOUT_BLUEPRINT> {
    std::string blueprintPersistence;
    int partsPurchased = 0;

    void fields(Fields& f) override;
};

// Has no index, which updating and deleting need to name a bookmark.
struct StarbaseBookmarkSaveRequest : StarbaseTokenlessRequest<RequestEnum::STARBASE_BOOKMARK_SAVE> {
    BookmarkData bookmark;

    void fields(Fields& f) override;
};

struct StarbaseBookmarkDeleteRequest : StarbaseTokenlessRequest<RequestEnum::STARBASE_BOOKMARK_DELETE> {
    // An index left unset is sent as 0, and nothing here notices.
    int index = 0;

    void fields(Fields& f) override;
};

struct StarbaseBookmarkUpdateRequest : StarbaseTokenlessRequest<RequestEnum::STARBASE_BOOKMARK_UPDATE> {
    int index = 0;
    // Sent as a whole, so a sender has to fill in the unchanged parts of the bookmark, too.
    BookmarkData bookmark;

    void fields(Fields& f) override;
};

struct StarbaseMotDReadRequest : StarbaseTokenlessRequest<RequestEnum::STARBASE_MARK_MOTD_READ_MESSAGE> {
    std::string key;

    void fields(Fields& f) override;
};

// Both reroll requests hold just the battle's key and the price. Mixing them up compiles, as only
// type and header differ.
struct StarbaseRerollBlueprintChanceRequest
    : StarbaseTransaction<RequestEnum::STARBASE_REROLL_BLUEPRINT_CHANCE_MESSAGE> {
    std::string battleKey;

    void fields(Fields& f) override;
};

struct StarbaseRerollBlueprintReceivedRequest
    : StarbaseTransaction<RequestEnum::STARBASE_REROLL_BLUEPRINT_RECEIVED_MESSAGE> {
    std::string battleKey;

    void fields(Fields& f) override;
};

struct StarbaseRenamePlayerRequest : StarbaseTransaction<RequestEnum::STARBASE_RENAME_PLAYER> {
    std::string newName;

    void fields(Fields& f) override;
};

// Names the destination by a player; StarbaseMoveStarbaseToTransgateRequest does so by a sector
// and a gate.
struct StarbaseMoveStarbaseRequest : StarbaseTransaction<RequestEnum::STARBASE_MOVE_STARBASE> {
    std::string targetPlayer;

    void fields(Fields& f) override;
};

struct StarbaseBuyOtherStoreItemRequest : StarbaseTransaction<RequestEnum::STARBASE_BUY_OTHER_STORE_ITEM> {
    std::string storeItemPrototype;
    std::string itemType;
    // Starts at 0, so a purchase has to set it even for a single item.
    int itemAmount = 0;
    bool centerSpaceBase = false;

    void fields(Fields& f) override;
};

struct StarbaseInstancedMissionStartRequest : StarbaseTransaction<RequestEnum::STARBASE_INSTANCED_MISSION_START> {
    std::string instancedMissionID;

    void fields(Fields& f) override;
};

struct StarbaseMoveStarbaseToTransgateRequest : StarbaseTransaction<RequestEnum::STARBASE_MOVE_STARBASE_TO_TRANSGATE> {
    std::string targetSector;
    std::string targetTransgate;

    void fields(Fields& f) override;
};

// Sends no price, in contrast to StarbaseBuyoutBlueprintRequest.
struct StarbaseCompleteBlueprintResearchRequest
    : StarbaseTransaction<RequestEnum::STARBASE_COMPLETE_BLUEPRINT_RESEARCH> {
    std::string blueprintPersistence;

    void fields(Fields& f) override;
};

// Although this is a transaction, its purchaseType and expectedCost stay out of the message.
struct StarbaseMintNFTRequest : StarbaseTransaction<RequestEnum::STARBASE_MINT_NFT> {
    int tokenType = 0;
    int tokenAmount = 0;
    std::string tokenPrototype;

    void fields(Fields& f) override;
};

// The following requests aren't transactions.
struct BattleLogListRequest : StarbaseRequest<RequestEnum::STARBASE_BATTLELOG_LIST> {
    // Needed even without members, because the message holds an unused i32.
    void fields(Fields& f) override;
};

struct BattleLogDetailRequest : StarbaseRequest<RequestEnum::STARBASE_BATTLELOG_DETAILS> {
    std::string battleLogID;

    void fields(Fields& f) override;
};

// Doesn't override fields(), unlike StarbaseSkipTrainingRequest, which has no members either but
// sends an unused i32.
struct StarbaseClaimDailyRequest : StarbaseRequest<RequestEnum::STARBASE_CLAIM_DAILY_MESSAGE> {};

struct StarbaseSkipTrainingRequest : StarbaseRequest<RequestEnum::STARBASE_SKIP_TRAINING_MESSAGE> {
    // Writes just that unused i32; without the override it would be missing.
    void fields(Fields& f) override;
};

struct StarbaseRequestAchievementsRequest : StarbaseRequest<RequestEnum::STARBASE_REQUEST_ACHIEVEMENTS> {};

struct StarbaseClaimAchievementRewardRequest : StarbaseRequest<RequestEnum::STARBASE_CLAIM_ACHIEVEMENT_REWARD> {
    std::string achievement;

    void fields(Fields& f) override;
};

struct StarbaseGetPaywallPayoutsRequest : StarbaseRequest<RequestEnum::STARBASE_GET_PAYWALL_PAYOUTS> {};

// fields() passes these strings on unchanged and doesn't check that any of them is filled in.
struct StarbaseVerifyPaymentRequest : StarbaseRequest<RequestEnum::STARBASE_VERIFY_PAYMENT> {
    std::string externalTrkid;
    std::string payoutId;
    std::string responseData;
    std::string responseSignature;

    void fields(Fields& f) override;
};

// Adds nothing to what its base class sends, so the header is the whole request.
struct StarbaseAllScoresRequest : StarbaseRequest<RequestEnum::STARBASE_REQUEST_ALL_SCORES> {};
