#pragma once
#include "platform/Container.h"

// The types of screens. Each type has its own layer above the world, in this order from the bottom up.
enum class ViewEnum { UI, MODAL, ALERT, HOVER, LOADING, ERROR };

Container& layer(ViewEnum type);
