/*
 * Holds the social side of the server's data in plain records: rankings, messages of the day,
 * mail, scores, achievements, alliances and battles to watch. Each record derives from IServerData
 * and overrides fields, which moves its members in a fixed order for both reading and writing.
 * Members have defaults, so a new record is defined before anything is read into it. The order of
 * declaration isn't always the order of transfer, so a change here has to be matched by hand in
 * the fields method.
 */
#pragma once
#include <vector>

#include "enum/LeaderboardEnum.h"
#include "enum/server/AllianceRankEnum.h"
#include "service/server/IServerData.h"

// A player's row in a leaderboard: first the scores, then the ranks.
struct LeaderboardPlayerData : IServerData {
    std::string playerKey;
    std::string name;
    std::string racePrototype;
    // The counters from here to draws are unsigned but are sent as 64-bit integers. With a 32-bit
    // unsigned, the largest count that a member can hold is 4,294,967,295.
    unsigned experience = 0;
    unsigned commendationPointsPvE = 0;
    unsigned commendationPointsPvP = 0;
    unsigned wins = 0;
    unsigned losses = 0;
    unsigned draws = 0;
    // The scores from here to WinsVsBase are doubles that are sent as 64-bit integers. A double
    // holds whole numbers exactly up to 2 to the power of 53.
    double qualifiedWinsPvP = 0;
    double BubbleHoursGranted = 0;
    double currentPVPEvent = 0;
    double currentPVPEventQuarter = 0;
    double CreditsTradeRoute = 0;
    double ResourcesTradeRoute = 0;
    double ResourcesSalvaged = 0;
    double CreditsBounty = 0;
    double WinsVsBase = 0;
    std::string allianceKey;
    std::string allianceName;
    std::string sectorOwner;
    int baseRating = 0;
    int highestFleetRating = 0;
    int blueprintPartsCollected = 0;
    int baseRatingRank = 0;
    int experienceRank = 0;
    // This rank and kdrRank have no score of the same name in the row, so ranks and scores can't
    // be paired by position.
    int commendiationCombinedRank = 0;
    int winsRank = 0;
    int kdrRank = 0;
    int highestFleetRank = 0;
    int blueprintPartsRank = 0;
    int qualifiedWinsPvPRank = 0;
    int BubbleHoursGrantedRank = 0;
    int currentPVPEventRank = 0;
    int currentPVPEventQuarterRank = 0;
    int CreditsTradeRouteRank = 0;
    int ResourcesTradeRouteRank = 0;
    int ResourcesSalvagedRank = 0;
    int CreditsBountyRank = 0;
    int WinsVsBaseRank = 0;

    void fields(Fields& f) override;
};

// An alliance's row in a leaderboard: totals and averages of its members.
struct LeaderboardAllianceData : IServerData {
    std::string key;
    std::string name;
    std::string factionPrototype;
    bool publicAlliance = false;
    int numMembers = 0;
    // The total is an integer of 32 bits in the transfer, while the average below is a float. Both
    // are sent, so neither is computed here.
    int totalRating = 0;
    double avgRating = 0;
    // A double here, although the same score in a player's row is unsigned: a sum over many
    // members can exceed 32 bits.
    double totalExperience = 0;
    unsigned totalCommendationPointsPvE = 0;
    unsigned totalCommendationPointsPvP = 0;
    unsigned totalWins = 0;
    unsigned totalLosses = 0;
    // For the highest fleet rating there is both a total and an average, and each has its own rank
    // further down.
    double totalHighestFleetRating = 0;
    double avgHighestFleetRating = 0;
    double totalBlueprintPartsCollected = 0;
    double totalqualifiedWinsPvP = 0;
    double totalBubbleHoursGranted = 0;
    double totalcurrentPVPEvent = 0;
    double totalcurrentPVPEventQuarter = 0;
    double totalCreditsTradeRoute = 0;
    double totalResourcesTradeRoute = 0;
    double totalResourcesSalvaged = 0;
    double totalCreditsBounty = 0;
    double totalWinsVsBase = 0;
    int numMembersRank = 0;
    // The rank that belongs to totalRating, in spite of the longer name; the next one belongs to
    // avgRating.
    int totalBaseRatingRank = 0;
    int avgBaseRatingRank = 0;
    int totalExperienceRank = 0;
    int totalCommendiationCombinedRank = 0;
    int totalWinsRank = 0;
    int totalKdrRank = 0;
    int totalHighestFleetRank = 0;
    int avgHighestFleetRank = 0;
    int totalBlueprintPartsRank = 0;
    int totalqualifiedWinsPvPRank = 0;
    int totalBubbleHoursGrantedRank = 0;
    int totalcurrentPVPEventRank = 0;
    int totalcurrentPVPEventQuarterRank = 0;
    int totalCreditsTradeRouteRank = 0;
    int totalResourcesTradeRouteRank = 0;
    int totalResourcesSalvagedRank = 0;
    int totalCreditsBountyRank = 0;
    int totalWinsVsBaseRank = 0;

    void fields(Fields& f) override;
};

// One leaderboard with its rows. Type and scope say which one it is, and the rows are kept in two
// separate lists because players and alliances have different columns.
struct LeaderboardData : IServerData {
    // The empty braces give both enums the value 0 until they are read. They are transferred as
    // 32-bit integers.
    LeaderboardEnum::Type leaderboardType{};
    LeaderboardEnum::Scope leaderboardScope{};
    std::vector<std::shared_ptr<LeaderboardPlayerData>> players;
    std::vector<std::shared_ptr<LeaderboardAllianceData>> alliances;

    void fields(Fields& f) override;
};

// A message of the day.
struct MotdData : IServerData {
    std::string key;
    // Sent as a 64-bit integer; the double keeps more than 32 bits of it.
    double startTime = 0;
    std::string title;
    std::string subtitle;
    std::string text;      // HTML
    std::string imageURL;  // below "assets/"
    // Transferred after all other members, behind the record's last token.
    bool isRead = false;

    void fields(Fields& f) override;
};

// A letter without its text.
struct MailInboxData : IServerData {
    std::string key;
    std::string sender;
    std::string subject;
    bool isRead = false;
    // As with startTime, a double that is sent as a 64-bit integer.
    double timeSent = 0;

    void fields(Fields& f) override;
};

// A single named number. The record has its own key besides scoreKey, so the two must not be mixed
// up in lookups.
struct ScoreData : IServerData {
    std::string key;
    std::string scoreKey;  // the name by which events and achievements refer to the score
    double value = 0;

    void fields(Fields& f) override;
};

// The best time for one mission, which is identified by a number instead of a prototype's key.
struct MissionScoreData : IServerData {
    std::string key;
    int instancedMissionID = 0;
    int bestTime = 0;

    void fields(Fields& f) override;
};

// Refers to its prototype by key and adds only whether it was claimed. The transfer has a second
// flag, which isn't kept.
struct AchievementData : IServerData {
    std::string key;
    std::string achievementPrototype;
    bool claimedFlag = false;

    void fields(Fields& f) override;
};

// An alliance as shown to players. Not every member is transferred: fields leaves out
// factionPrototype and sets publicAlliance by itself when it reads.
struct AllianceData : IServerData {
    std::string key;
    std::string name;
    std::string factionPrototype;  // empty for the signed-in player's own faction
    std::string motd;
    std::string description;
    bool publicAlliance = false;
    // Declared last but transferred right after the name, before the two texts.
    int memberCount = 0;

    // Reads or writes the form that the list of public alliances uses.
    void fields(Fields& f) override;
};

// One member in an alliance's roster. The alliance itself isn't named in the record, so whoever
// keeps the roster has to know which one it belongs to.
struct AllianceMemberData : IServerData {
    std::string key;
    std::string name;
    unsigned xp = 0;
    // Sent as a 64-bit integer but kept as unsigned, like xp.
    unsigned lastOnline = 0;
    // Sent as a 32-bit integer, so the numeric values of the enum are part of the format. Until it
    // is read, the member counts as unaffiliated.
    AllianceRankEnum rank = AllianceRankEnum::UNAFFILIATED;

    void fields(Fields& f) override;
};

// A battle between players that others may watch.
struct WarfrontData : IServerData {
    std::string id;
    std::string battleServerAddress;
    std::string attackerID;
    std::string attackerName;
    std::string attackerRace;
    int attackerFleetRating = 0;
    std::string defenderID;
    std::string defenderName;
    std::string defenderRace;
    int defenderFleetRating = 0;
    // Only the defender has a base rating; there is no such value for the attacker.
    int defenderBaseRating = 0;
    std::string sector;
    double sectorX = 0;
    double sectorY = 0;

    void fields(Fields& f) override;
};
