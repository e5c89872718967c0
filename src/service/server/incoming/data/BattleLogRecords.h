#pragma once
#include <vector>

#include "service/server/IServerData.h"

// Finished battles. They come as messages or, with a battle web path, as JSON.

struct BattleLogPlayerSummaryInfo : IServerData {
    std::string name;
    std::string playerKey;
    std::string race;
    std::string faction;
    bool wasBase = false;  // fought with a base
    int rating = 0;        // of that base, else of the fleet
    bool victor = false;   // JSON only, where winners and losers share a list

    void fields(Fields& f) override;
};

struct BattleLogSummaryInfo : IServerData {
    std::string battleKey;
    std::vector<std::shared_ptr<BattleLogPlayerSummaryInfo>> winners;
    std::vector<std::shared_ptr<BattleLogPlayerSummaryInfo>> losers;
    double startTime = 0;  // milliseconds since 1970
    double endTime = 0;
    bool hasReplay = false;  // JSON only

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
    bool tellsCargo = true;  // JSON may leave these three out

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
    std::shared_ptr<BattleLogFleetDetailInfo> fleet;  // none when it fought without
    std::shared_ptr<BattleLogBaseDetailInfo> base;    // likewise
    int level = 0;                                    // not in JSON
    int creditsGained = 0;
    std::string blueprintGained;
    bool victor = false;  // JSON only

    void fields(Fields& f) override;
};

// The participants of one battle: two lists in a message, one in JSON.
void battleLogSides(Fields& f, std::vector<std::shared_ptr<BattleLogPlayerDetailInfo>>& winners,
                    std::vector<std::shared_ptr<BattleLogPlayerDetailInfo>>& losers);
