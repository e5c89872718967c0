#pragma once
#include "pack/core/Pack.h"

// Explosions, smoke and sparks, as animations with 30 frames a second.
Pack::Pictures drawExplosion(const std::string& name, int size, int frames);
Pack::Pictures drawShockWave();
Pack::Pictures drawShipDamage();  // a loop of fire and smoke
Pack::Pictures drawHits();
