/*
 * Puts the members of the starbase requests through Fields, one call after the other in the order
 * that makes up the message. Some parts are shared: expectedCost.fields() adds the six numbers of
 * the price, moduleSlots() a list of slots and bookmark.fields() a bookmark. Transactions inherit
 * purchaseType and expectedCost, but these go out only where a fields() here names them. Their
 * position differs between requests, so the order of one is no guide to another.
 */
#include "service/server/outgoing/StarbaseRequests.h"

#include "base/Fields.h"

// The requests below call this for their price, so a change here alters the layout of each of
// them.
void StarbaseTransactionExpectedCost::fields(Fields& f) {
    f.i32(time_cost_milliseconds);
    f.i32(alloyCost);
    f.i32(syntheticCost);
    f.i32(energyCost);
    f.i32(creditsCost);
    f.i32(hardCurrencyCost);
}

void StarbaseBuildShipRequest::fields(Fields& f) {
    f.str(shipPrototype);
    f.i32(purchaseType);
    // The refit requests use the same function, so slots have one format in all of them.
    moduleSlots(f, modules);
    f.flag(centerSpaceBase);
    expectedCost.fields(f);
}

void StarbaseUpdateFleetRequest::fields(Fields& f) {
    f.str(fleetId);
    // The position in the list tells the slot, so empty ids have to be sent, too.
    f.strings(ships);
}

void StarbaseLaunchFleetRequest::fields(Fields& f) {
    f.strings(fleets);
}

void StarbaseRecallFleetRequest::fields(Fields& f) {
    f.str(fleet);
}

void StarbaseRepairFleetRequest::fields(Fields& f) {
    f.str(fleetId);
    f.i32(purchaseType);
    // The price follows the purchaseType directly here; in StarbaseBuildShipRequest the slots and
    // a flag come between.
    expectedCost.fields(f);
}

void StarbaseRenameFleetRequest::fields(Fields& f) {
    f.str(fleetId);
    f.str(newName);
}

void StarbaseBuildNewBuildingRequest::fields(Fields& f) {
    f.str(buildingPrototype);
    f.i32(locationX);
    f.i32(locationY);
    f.flag(centerSpaceBase);
    f.i32(purchaseType);
    expectedCost.fields(f);
}

void StarbaseSetClientSettingsRequest::fields(Fields& f) {
    f.str(settings);
}

void StarbaseUpgradeBuildingRequest::fields(Fields& f) {
    f.str(buildingPersistence);
    f.i32(purchaseType);
    expectedCost.fields(f);
}

void StarbaseRecycleBuildingRequest::fields(Fields& f) {
    f.str(buildingPersistence);
    // Sends a price without a purchaseType, so setting that member has no effect on the message.
    expectedCost.fields(f);
}

void StarbaseRefitBuildingRequest::fields(Fields& f) {
    f.str(buildingPersistence);
    f.i32(purchaseType);
    moduleSlots(f, modules);
    expectedCost.fields(f);
}

// The reverse of recycling: the purchaseType is sent, but expectedCost isn't.
void StarbaseRepairBaseRequest::fields(Fields& f) {
    f.i32(purchaseType);
    f.flag(centerSpaceBase);
}

void StarbaseSpeedUpTransactionRequest::fields(Fields& f) {
    f.str(serverKey);
    f.i32(purchaseType);
    // The -1 for finishing at once goes out like any other number.
    f.i32(milliseconds);
    expectedCost.fields(f);
}

void StarbaseCancelTransactionRequest::fields(Fields& f) {
    f.str(serverKey);
    expectedCost.fields(f);
}

// Sends neither purchaseType nor expectedCost.
void StarbaseMoveBuildingRequest::fields(Fields& f) {
    f.str(buildingKey);
    f.i32(locationX);
    f.i32(locationY);
    f.flag(centerSpaceBase);
}

void StarbaseResearchRequest::fields(Fields& f) {
    f.str(researchPrototype);
    f.i32(purchaseType);
    f.flag(centerSpaceBase);
    expectedCost.fields(f);
}

void StarbaseBuyResourceRequest::fields(Fields& f) {
    f.str(resource);
    f.i32(percent);
    f.flag(centerSpaceBase);
    expectedCost.fields(f);
}

void StarbaseBuyStoreItemRequest::fields(Fields& f) {
    f.str(buffPrototype);
    f.flag(centerSpaceBase);
    expectedCost.fields(f);
}

void StarbaseRecycleShipRequest::fields(Fields& f) {
    f.str(shipPersistence);
    expectedCost.fields(f);
}

void StarbaseRefitShipRequest::fields(Fields& f) {
    f.str(shipPersistence);
    f.str(shipName);
    f.i32(purchaseType);
    moduleSlots(f, modules);
    expectedCost.fields(f);
}

void StarbaseNegotiateContractRequest::fields(Fields& f) {
    // Comes first here, while the other requests that have this flag send it later.
    f.flag(centerSpaceBase);
    f.str(contractPrototype);
    f.str(factionPrototype);
    f.f64(productivity);
    f.f64(payout);
    f.f64(duration);
    f.f64(frequency);
    f.f64(security);
    f.flag(fullBribe);
    expectedCost.fields(f);
    // Follows the price, which therefore isn't the end of this message.
    f.flag(accepted);
}

void StarbaseBribeContractRequest::fields(Fields& f) {
    f.str(tradeRoutePersistence);
    f.i32(pointsBought);
    expectedCost.fields(f);
}

void StarbaseCancelContractRequest::fields(Fields& f) {
    f.str(tradeRoutePersistence);
    expectedCost.fields(f);
}

void StarbaseExtendContractRequest::fields(Fields& f) {
    f.str(tradeRoutePersistence);
    // Sent as f64, so parts of an hour are possible.
    f.f64(extensionHours);
    expectedCost.fields(f);
}

void StarbaseResecureContractRequest::fields(Fields& f) {
    f.str(tradeRoutePersistence);
    f.f64(efficiencySecured);
    expectedCost.fields(f);
}

void StarbaseMissionStepRequest::fields(Fields& f) {
    f.str(missionPrototype);
    f.i32(progress);
}

void StarbaseMissionAcceptRequest::fields(Fields& f) {
    f.str(missionPersistence);
}

void StarbaseMissionAcceptRewardsRequest::fields(Fields& f) {
    f.str(missionPersistence);
}

void StarbaseBuyoutBlueprintRequest::fields(Fields& f) {
    f.str(blueprintPersistence);
    expectedCost.fields(f);
    // Comes after the price, unlike pointsBought in StarbaseBribeContractRequest.
    f.i32(partsPurchased);
}

// Sends the bookmark without an index; StarbaseBookmarkUpdateRequest puts one in front of the same
// data.
void StarbaseBookmarkSaveRequest::fields(Fields& f) {
    bookmark.fields(f);
}

void StarbaseBookmarkDeleteRequest::fields(Fields& f) {
    f.i32(index);
}

void StarbaseBookmarkUpdateRequest::fields(Fields& f) {
    f.i32(index);
    bookmark.fields(f);
}

void StarbaseMotDReadRequest::fields(Fields& f) {
    f.str(key);
}

void StarbaseRerollBlueprintChanceRequest::fields(Fields& f) {
    f.str(battleKey);
    expectedCost.fields(f);
}

// Has the same layout as StarbaseRerollBlueprintChanceRequest, so only the header tells the two
// apart.
void StarbaseRerollBlueprintReceivedRequest::fields(Fields& f) {
    f.str(battleKey);
    expectedCost.fields(f);
}

void StarbaseRenamePlayerRequest::fields(Fields& f) {
    f.str(newName);
    expectedCost.fields(f);
}

void StarbaseMoveStarbaseRequest::fields(Fields& f) {
    f.str(targetPlayer);
    expectedCost.fields(f);
}

void StarbaseBuyOtherStoreItemRequest::fields(Fields& f) {
    f.str(storeItemPrototype);
    f.str(itemType);
    f.i32(itemAmount);
    f.flag(centerSpaceBase);
    expectedCost.fields(f);
}

void StarbaseInstancedMissionStartRequest::fields(Fields& f) {
    f.str(instancedMissionID);
}

void StarbaseMoveStarbaseToTransgateRequest::fields(Fields& f) {
    // Two strings in a row: swapped, they would still make a well-formed message, but with the
    // sector and the gate in each other's place.
    f.str(targetSector);
    f.str(targetTransgate);
    expectedCost.fields(f);
}

void StarbaseCompleteBlueprintResearchRequest::fields(Fields& f) {
    f.str(blueprintPersistence);
}

// Is a transaction, but sends neither purchaseType nor expectedCost.
void StarbaseMintNFTRequest::fields(Fields& f) {
    f.i32(tokenType);
    f.i32(tokenAmount);
    f.str(tokenPrototype);
}

void BattleLogListRequest::fields(Fields& f) {
    // The message has an i32 here for which the request has no member. The call keeps its place in
    // the layout.
    f.unused(Fields::I32);
}

void BattleLogDetailRequest::fields(Fields& f) {
    // Has to stay in front of battleLogID, which would otherwise sit at the wrong place in the
    // message.
    f.unused(Fields::I32);
    f.str(battleLogID);
}

void StarbaseSkipTrainingRequest::fields(Fields& f) {
    // This i32 is all that the request itself adds to the message.
    f.unused(Fields::I32);
}

void StarbaseClaimAchievementRewardRequest::fields(Fields& f) {
    f.str(achievement);
}

void StarbaseVerifyPaymentRequest::fields(Fields& f) {
    // All four values are strings, so a wrong order would go unnoticed when they are written.
    f.str(externalTrkid);
    f.str(payoutId);
    f.str(responseData);
    f.str(responseSignature);
}
