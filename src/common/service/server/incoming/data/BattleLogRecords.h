#pragma once
#include <vector>

#include "service/server/IServerData.h"

// Records of finished battles. They arrive in messages, or as JSON from the battle web path.

struct BattleLogPlayerSummaryInfo : IServerData {
    std::string name;
    std::string playerKey;
    std::string race;
    std::string faction;
    bool wasBase = false;  // whether the player fought with a base
    int rating = 0;        // of that base, otherwise of the fleet
    bool victor = false;   // only in JSON, where winners and losers are in one list

    void fields(Fields& f) override;
};

struct BattleLogSummaryInfo : IServerData {
    std::string battleKey;
    std::vector<std::shared_ptr<BattleLogPlayerSummaryInfo>> winners;
    std::vector<std::shared_ptr<BattleLogPlayerSummaryInfo>> losers;
    double startTime = 0;  // milliseconds since 1970
    double endTime = 0;
    bool hasReplay = false;  // only in JSON

    void fields(Fields& f) override;
};

struct BattleLogEntityDetailInfo : IServerData {
    std::string protoName;
    double health = 0;  // 0 to 1

    void fields(Fields& f) override;
};

struct BattleLogFleetDetailInfo : IServerData {
    std::string name;
    std::vector<std::shared_ptr<BattleLogEntityDetailInfo>> ships;
    int fleetRating = 0;
    double fleetHealth = 0;
    int alloyGained = 0;
    int energyGained = 0;
    int syntheticGained = 0;
    bool tellsCargo = true;  // false if the JSON lacks the three amounts above

    void fields(Fields& f) override;
};

struct BattleLogBaseDetailInfo : IServerData {
    double baseHealth = 0;
    int baseRating = 0;

    void fields(Fields& f) override;
};

struct BattleLogPlayerDetailInfo : IServerData {
    std::string name;
    std::string playerKey;
    std::string race;
    std::string faction;
    std::shared_ptr<BattleLogFleetDetailInfo> fleet;  // null if the player had no fleet in the battle
    std::shared_ptr<BattleLogBaseDetailInfo> base;    // null if the player had no base in the battle
    int level = 0;                                    // not in JSON
    int creditsGained = 0;
    std::string blueprintGained;
    bool victor = false;  // only in JSON

    void fields(Fields& f) override;
};

// The participants of a battle: two lists in a message, one in JSON.
void battleLogSides(Fields& f, std::vector<std::shared_ptr<BattleLogPlayerDetailInfo>>& winners,
                    std::vector<std::shared_ptr<BattleLogPlayerDetailInfo>>& losers);
