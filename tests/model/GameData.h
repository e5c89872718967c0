#pragma once
#include "base/Context.h"

// The game's own tables and its English texts, as the client has them once it has loaded.
struct GameData {
    GameData();

    Context context;
};
