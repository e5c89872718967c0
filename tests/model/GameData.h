#pragma once
#include "base/Context.h"

// The game's own tables and its texts, as the client has them once it has loaded.
struct GameData {
    explicit GameData(const std::string& language = "en");

    Context context;
};

// As long as it lives, the tables are another server's: their records have only what each of its kind must have.
struct BareTables {
    BareTables();
    ~BareTables();
};
