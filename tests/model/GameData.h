#pragma once
#include "base/Context.h"

// The game's own tables and texts, as the client has them after loading.
struct GameData {
    explicit GameData(const std::string& language = "en");

    Context context;
};

// As long as this object exists, GameData has the tables of another server, whose records only have the required
// fields.
struct BareTables {
    BareTables();
    ~BareTables();
};
