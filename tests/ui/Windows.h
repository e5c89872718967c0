#pragma once
#include "tests/ui/Player.h"

// Opens each window in all languages, and checks that no text is cut or missing, that nothing sticks out, that a closed
// window leaves no objects behind, and that a double click acts once. Each area of the game has a test that passes its
// windows, filled with as much as possible:
//     lookThrough({[] { return showView<WarfrontView>(); }, …});
// If the environment variable CASTOVAR_PICTURES names a folder, it gets a picture of each window. `career` selects a
// new player or one with a large base, as their windows differ.
using Open = std::function<std::shared_ptr<View>()>;
void lookThrough(const std::vector<Open>& windows, Career career = Career::GROWN);
