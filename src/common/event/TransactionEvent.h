/*
 * Holds the texts that serve as transaction types, some spelled out and some as short codes. They
 * are pointers to characters, so comparing two of them with == compares addresses, not texts: have
 * a std::string on at least one side. Each text must stay unique, or two kinds of transaction
 * could no longer be told apart.
 */
#pragma once

// Types of starbase transactions. Screens recognise a transaction by its type, and OrderKind::ofType() returns how the
// client handles the server's answers to it.
struct TransactionEvent {
    static constexpr const char* STARBASE_BUILDING_BUILD = "BuildingBuild";
    static constexpr const char* STARBASE_BUILDING_MOVE = "BuildingMove";
    static constexpr const char* STARBASE_BUILDING_RECYCLE = "BuildingRecycle";
    static constexpr const char* STARBASE_BUILDING_UPGRADE = "BuildingUpgrade";
    static constexpr const char* STARBASE_BUILD_SHIP = "BuildShip";
    static constexpr const char* STARBASE_LAUNCH_FLEET = "LaunchFleet";
    static constexpr const char* STARBASE_RENAME_FLEET = "RenameFleet";
    static constexpr const char* STARBASE_REPAIR_FLEET = "RepairFleet";
    static constexpr const char* STARBASE_RECALL_FLEET = "RecallFleet";
    static constexpr const char* STARBASE_REPAIR_BASE = "RepairBase";
    static constexpr const char* STARBASE_REFIT_BUILDING = "RefitBuilding";
    static constexpr const char* STARBASE_UPDATE_FLEET = "UpdateFleet";
    static constexpr const char* STARBASE_BUY_RESOURCES = "BuyResources";
    static constexpr const char* STARBASE_BUY_OTHER_STORE_ITEM = "BuyOtherStoreItem";
    static constexpr const char* STARBASE_RECYCLE_SHIP = "RecycleShip";
    static constexpr const char* STARBASE_REFIT_SHIP = "RefitShip";
    // The short codes from here on differ by a single letter in places, as SNCR and SCCR do, so
    // use the constants instead of typing the texts.
    static constexpr const char* STARBASE_NEGOTIATE_CONTRACT_REQUEST = "SNCR";
    static constexpr const char* STARBASE_CANCEL_CONTRACT_REQUEST = "SCCR";
    static constexpr const char* STARBASE_MISSION_STEP = "SBMS";
    // This text is also the beginning of SBMAR, the type for accepting rewards, so compare whole
    // texts and never just a prefix.
    static constexpr const char* STARBASE_MISSION_ACCEPT = "SBMA";
    static constexpr const char* STARBASE_MISSION_ACCEPT_REWARD = "SBMAR";
    static constexpr const char* STARBASE_BLUEPRINT_PURCHASE = "SBBPP";
    static constexpr const char* STARBASE_REROLL_BLUEPRINT_CHANCE = "SBRBC";
    static constexpr const char* STARBASE_REROLL_RECIEVED_BLUEPRINT = "SBRRB";
    static constexpr const char* STARBASE_RENAME_PLAYER = "SBRP";
    static constexpr const char* STARBASE_RELOCATE_STARBASE = "SBRSB";
    static constexpr const char* STARBASE_INSTANCED_MISSION_START = "SIMS";
    static constexpr const char* STARBASE_MINT_NFT = "SMNFT";
    // Stands apart from BuyOtherStoreItem above; code that is to handle both purchases has to test
    // for both types.
    static constexpr const char* STARBASE_BUY_STORE_ITEM = "BuyStoreItem";
    static constexpr const char* STARBASE_RESEARCH = "Research";
};
