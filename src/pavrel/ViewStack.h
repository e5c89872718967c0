#pragma once
#include "platform/Container.h"

// The kinds of screens. Each kind has its layer over the game's world, the first one at the bottom.
enum class ViewEnum { UI, MODAL, ALERT, HOVER, LOADING, ERROR };

Container& layer(ViewEnum type);
