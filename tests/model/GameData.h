#pragma once
#include "base/Context.h"

// The game's own tables and texts, as the client has them after loading.
struct GameData {
    explicit GameData(const std::string& language = "en");

    Context context;
};

// Texts that explain the server's own rules. The client shows them only if the server has them.
inline constexpr const char* RULE_TEXTS[] = {
    "CodeString.BattleEnd.BaseFallen", "CodeString.BattleEnd.BaseHeld",         "CodeString.BattleEnd.BaseRelieved",
    "CodeString.BattleEnd.NobodyLeft", "CodeString.CaptainsLog.SimulationText", "CodeString.Store.ProtectionInSiege",
    "CodeString.Toast.TakeBase",       "CodeString.UnavailableReroll.NoVictor"};

// As long as this object exists, GameData has the tables of another server, whose records only have the required
// fields, and none of the RULE_TEXTS.
struct BareTables {
    BareTables();
    ~BareTables();
};
