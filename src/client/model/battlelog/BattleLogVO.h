#pragma once
#include <string>
#include <vector>

#include "model/prototype/Resources.h"
#include "service/server/incoming/data/BattleLogRecords.h"

struct BattleLogDetailsResponse;
using BattleLogFleetInfoVO = BattleLogFleetDetailInfo;
using BattleLogBaseInfoVO = BattleLogBaseDetailInfo;
using BattleLogEntityInfoVO = BattleLogEntityDetailInfo;  // a ship of the fleet

// A participant of a battle.
struct BattleLogPlayerInfoVO {
    explicit BattleLogPlayerInfoVO(const BattleLogPlayerSummaryInfo& summary);

    std::string name;
    std::string playerKey;
    std::string race;
    std::string faction;
    int rating;  // rating of the base if the player fought with it, otherwise of the fleet
    bool wasBase;

    // Only set when the details are loaded.
    std::shared_ptr<BattleLogFleetInfoVO> fleet;
    std::shared_ptr<BattleLogBaseInfoVO> base;
    int level = 0;
    int creditsGained = 0;
    std::string blueprintGained;  // prototype key; empty for none

    Resources gained() const;
};

// A finished battle.
class BattleLogVO {
public:
    using Players = std::vector<BattleLogPlayerInfoVO>;

    explicit BattleLogVO(const BattleLogSummaryInfo& summary);

    const std::string battleKey;
    const double startTime;  // milliseconds since 1970
    const double endTime;
    const bool hasReplay;
    const Players& winners() const { return _winners; }
    const Players& losers() const { return _losers; }
    bool hasDetails() const { return _hasDetails; }
    std::string recording() const;  // key of the recording
    double timeSince() const;       // milliseconds since the battle

    void updateWithDetails(const BattleLogDetailsResponse& details);
    void setBlueprint(const std::string& winner, const std::string& blueprint);

private:
    Players _winners;
    Players _losers;
    bool _hasDetails = false;
};
