#pragma once
#include <map>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/battlelog/BattleLogVO.h"

struct BattleLogListResponse;

// The battles of the past of which the player has been told.
class BattleLogModel : public Model {
public:
    using BattleLogs = std::vector<std::shared_ptr<BattleLogVO>>;

    void addBattleLogList(const BattleLogListResponse& response);
    void addBattleLogDetail(const BattleLogDetailsResponse& details);

    // What the player has won or lost there. Nothing while its details aren't known.
    Resources lootOf(const std::string& recording) const;

    Signal<const BattleLogs&> battleLogListUpdated;
    Signal<BattleLogVO&> battleLogDetailUpdated;

private:
    std::map<std::string, std::shared_ptr<BattleLogVO>> _battleLogs;
};
