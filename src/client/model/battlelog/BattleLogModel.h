#pragma once
#include <map>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/battlelog/BattleLogVO.h"

struct BattleLogListResponse;

// The finished battles that the server has listed.
class BattleLogModel : public Model {
public:
    using BattleLogs = std::vector<std::shared_ptr<BattleLogVO>>;

    void addBattleLogList(const BattleLogListResponse& response);
    void addBattleLogDetail(const BattleLogDetailsResponse& details);

    // Returns the resources that the player won in a recorded battle; lost ones are negative. 0 until its details are
    // loaded.
    Resources lootOf(const std::string& recording) const;

    // Enters the blueprint that a scan or an exchange has brought after the battle. Details that aren't loaded yet will
    // contain it.
    void enterFind(const std::string& recording, const std::string& blueprint);

    Signal<const BattleLogs&> battleLogListUpdated;
    Signal<BattleLogVO&> battleLogDetailUpdated;

private:
    std::map<std::string, std::shared_ptr<BattleLogVO>> _battleLogs;
};
