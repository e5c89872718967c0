#pragma once
#include "tests/ui/Player.h"

// Opens each window in all languages, as full as its maker gets it: no text is cut or missing, nothing sticks out,
// nothing is left behind; and whoever clicks twice on anything in it does so once. Every area of the game hands over
// its own.
//     lookThrough({[] { return showView<WarfrontView>(); }, …});
// With CASTOVAR_PICTURES=FOLDER it leaves a picture of each, to look at. A newcomer sees other windows than a captain
// who owns most of what there is.
using Open = std::function<std::shared_ptr<View>()>;
void lookThrough(const std::vector<Open>& windows, Career career = Career::GROWN);
